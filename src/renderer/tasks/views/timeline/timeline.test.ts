import { expect, test } from 'vitest'
import { dateRange } from '../../../shared/tasks/date-range'
import { axisTicks, timelineMark } from './axis/timeline-axis'
import { movedDates, previewDatesOf } from './rows/task-dates'
import { readKeptTimeline } from './timeline-choices'

// Ten days over a leap day.
const AXIS = { from: '2028-02-25', days: 10, ppd: 40 }

test.each([
  [null, '2028-03-01', false, { kind: 'milestone', left: 55 }],
  ['2028-02-25', '2028-03-05', true, { kind: 'milestone', left: 95 }],
  [null, '2028-03-06', false, null],
  ['2028-02-29', null, false, { kind: 'bar', left: 40, width: 10 }],
  ['2028-01-01', '2028-12-31', false, { kind: 'bar', left: 0, width: 100 }],
  ['2028-02-01', '2028-02-24', false, null],
])('places the mark from %s to %s', (startDay, dueDay, milestone, mark) => {
  expect(timelineMark({ startDay, dueDay, milestone }, AXIS)).toEqual(mark)
})

test.each([
  [120, 2, ['Fri 25 Feb', 'Sat 26 Feb']],
  [40, 7, ['25 Feb', '26', '27', '28', '29', '1 Mar', '2']],
  [12, 14, ['28 Feb', '6 Mar']],
  [4, 70, ['Mar', 'Apr', 'May']],
  [1.25, 366, ['Apr', 'Jul', 'Oct', 'Jan 2029']],
])('labels the axis at %d pixels a day', (ppd, days, labels) => {
  expect(axisTicks({ ...AXIS, ppd, days }).map(({ label }) => label)).toEqual(labels)
})

test.each([
  ['move', 2, '2026-03-09', '2026-03-11'],
  ['start', 5, '2026-03-09', '2026-03-09'],
  ['end', -5, '2026-03-07', '2026-03-07'],
] as const)('a drag in the mode %s by %d days never turns a bar around', (mode, days, startDay, dueDay) => {
  expect(movedDates({ startDay: '2026-03-07', dueDay: '2026-03-09' }, mode, days)).toEqual({ startDay, dueDay })
})

test('a preview takes the day from before the first later change', () => {
  const changes = [3, 1, 2].map((seq) => ({ seq, taskId: 'a', field: 'due', before: `2026-03-0${seq}` }))
  expect([...previewDatesOf(changes, { lastSeq: 1 })]).toEqual([['a', { dueDay: '2026-03-02' }]])
})

test.each([
  ['2026-03-03', '3 to 5 Mar 2026'],
  ['2026-02-03', '3 Feb to 5 Mar 2026'],
  ['2025-03-03', '3 Mar 2025 to 5 Mar 2026'],
])('writes the range from %s', (from, text) => {
  expect(dateRange(from, '2026-03-05')).toBe(text)
})

test('stored choices of the wrong shape fall back one by one', () => {
  const stored = { layers: { weekends: false, todayLine: 0, other: true }, collapsed: [7] }
  expect(readKeptTimeline(JSON.stringify(stored))).toEqual({
    layers: { weekends: false, todayLine: true },
    collapsed: [],
  })
  expect(readKeptTimeline('null').layers).toEqual({ weekends: true, todayLine: true })
})
