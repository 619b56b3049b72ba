/*
 * Checks the timeline from its axis to its bars, without rendering anything. The axis tests go
 * from two dates to ticks, and then to the labels that fit a width in px. The layout test passes
 * in bars by hand, so it depends on no normalizing.
 */
import { expect, test } from 'vitest'
import { epochDay } from '../../series/weeks/calendar-days'
import { timelineAxisTicks, timelineTickLabels } from './timeline-axis'
import { timelineDaysText, timelineDrawing } from './timeline-drawing'

const domain = (start: string, end: string) => {
  // The end date is still part of the timeline, while the domain ends before its last day, hence
  // the 1.
  return { startDay: epochDay(start) ?? 0, endDayExclusive: (epochDay(end) ?? 0) + 1 }
}
const labels = (start: string, end: string) => timelineAxisTicks(domain(start, end)).map(({ label }) => label)

test('days over New Year name each year once', () => {
  // These 30 days get a tick every 7. The last one, on Jan 19, has 2 days left, which is less than
  // half a step.
  const ticks = timelineAxisTicks(domain('2025-12-22', '2026-01-20'))
  expect(ticks.map(({ label, year }) => [label, year])).toEqual([
    ['Dec 22', '2025'],
    ['Dec 29', null],
    ['Jan 5', '2026'],
    ['Jan 12', null],
    [null, null], // Two days are no room for a label.
  ])
})

// A month that began before the start has no tick, so the first row begins with Dec. In the third,
// January has 12 days, under half of the 30 counted for a month. It loses its label, and Nov names
// the year instead.
test.each([
  ['2025-11-10', '2026-04-30', ['Dec', '2026', 'Feb', 'Mar', 'Apr']],
  ['2026-02-01', '2026-07-31', ['Feb 2026', 'Mar', 'Apr', 'May', 'Jun', 'Jul']],
  ['2026-10-05', '2027-01-12', ['Nov 2026', 'Dec', null]],
  ['2024-01-01', '2026-12-31', ['2024', 'Jul', '2025', 'Jul', '2026', 'Jul']],
])('from %s to %s, the months are %j', (start, end, expected) => {
  expect(labels(start, end)).toEqual(expected)
})

test('a narrow plot keeps fewer labels, and every year', () => {
  const ticks = timelineAxisTicks(domain('2025-12-08', '2026-01-18'))
  expect(timelineTickLabels(ticks, 120).map(({ label, year }) => [label, year])).toEqual([
    ['Dec 8', '2025'],
    ['Dec 29', null],
  ])
  const months = timelineAxisTicks(domain('2025-11-10', '2026-04-30'))
  expect(timelineTickLabels(months, 150).map(({ label }) => label)).toContain('2026')
  // Ticks are two months apart here. January's 17 days are less than half of that, so Mar carries
  // the year, and every second label is shown.
  const untilJanuary = timelineAxisTicks(domain('2026-02-01', '2027-01-17'))
  expect(timelineTickLabels(untilJanuary, 200).map(({ label }) => label)).toEqual(['Mar 2026', 'Jul', 'Nov'])
})

test('a range names its year once, unless it crosses one', () => {
  expect(timelineDaysText('2026-03-02', '2026-03-02')).toBe('Mar 2, 2026')
  expect(timelineDaysText('2026-03-02', '2026-04-05')).toBe('Mar 2 – Apr 5, 2026')
  expect(timelineDaysText('2025-12-30', '2026-01-02')).toBe('Dec 30, 2025 – Jan 2, 2026')
})

test('bars stand in their lanes, and a label ends where the next bar begins', () => {
  const bar = (label: string, laneIndex: number, subRow: number, startDay: number, endDay: number) => {
    return {
      label,
      lane: `Lane ${laneIndex}`,
      laneIndex,
      subRow,
      start: '1970-01-01',
      end: '1970-01-02',
      startDay,
      endDay,
    }
  }
  // The bars come in out of order on purpose, to show that the layout sorts them.
  const { bars, lanes, rowCount } = timelineDrawing({
    kind: 'bars',
    // The lane between them lost all its bars.
    bars: [bar('c', 2, 0, 0, 9), bar('b', 0, 1, 5, 5), bar('a2', 0, 0, 6, 9), bar('a1', 0, 0, 0, 1)],
    lanes: [
      { name: 'Lane 0', subRows: 2 },
      { name: 'Lane 2', subRows: 1 },
    ],
    domain: { startDay: 0, endDayExclusive: 10 },
    captions: [],
  })
  // Last days count: a1 covers days 0 and 1 of 10, which makes 0.2, and its label may run up to a2
  // at 0.6.
  expect(bars.map(({ label, row, left, width, labelRoom }) => [label, row, left, width, labelRoom])).toEqual([
    ['a1', 0, 0, 0.2, 0.6],
    ['a2', 0, 0.6, 0.4, 0.4],
    ['b', 1, 0.5, 0.1, 0.5],
    ['c', 2, 0, 1, 1],
  ])
  expect([rowCount, lanes[1]?.firstRow, lanes[1]?.color]).toEqual([3, 2, bars[3]?.color])
})
