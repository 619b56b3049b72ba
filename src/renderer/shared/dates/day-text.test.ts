import { execFileSync } from 'node:child_process'
import { expect, test } from 'vitest'
import { buildMonthMatrix, resolveQuickDate, resolveRangePick } from './date-picking'
import { addDays, dateInputToIso, daysInMonth, shiftMonth, toDateInputValue } from './day-text'
import { relativeInstantLabel } from './relative-instant-label'

test('days and months carry over', () => {
  expect([addDays('2026-02-28', 1), addDays('2024-02-28', 1), addDays('0026-01-01', -1), addDays('soon', 1)]).toEqual([
    '2026-03-01',
    '2024-02-29',
    '0025-12-31',
    'soon',
  ])
  expect([shiftMonth(2025, 12, 1), shiftMonth(2026, 3, -15)]).toEqual([
    { year: 2026, month: 1 },
    { year: 2024, month: 12 },
  ])
  expect([daysInMonth(2024, 2), daysInMonth(2026, 12)]).toEqual([29, 31])
})

test.each([
  { month: 1, first: '2025-12-28', last: '2026-02-07', inMonth: 31 },
  { month: 2, first: '2026-02-01', last: '2026-03-14', inMonth: 28 },
  { month: 4, first: '2026-03-29', last: '2026-05-09', inMonth: 30 },
])('the grid of month $month runs from $first to $last', ({ month, first, last, inMonth }) => {
  const cells = buildMonthMatrix(2026, month).flat()
  expect([cells[0]?.ymd, cells.at(-1)?.ymd, cells.filter((cell) => cell.inMonth).length]).toEqual([
    first,
    last,
    inMonth,
  ])
})

test.each([
  ['this-friday', '2026-12-25', '2027-01-01'],
  ['this-friday', '2026-12-21', '2026-12-25'],
  ['next-monday', '2026-12-21', '2026-12-28'],
  ['next-monday', '2026-12-27', '2026-12-28'],
  ['clear', '2026-12-21', null],
  ['today', 'soon', null],
] as const)('%s from %s is %s', (kind, anchor, day) => {
  expect(resolveQuickDate(kind, anchor)).toBe(day)
})

test.each([
  ['start', '2026-03-10', { kind: 'refuse', reason: 'start-after-due', dueYmd: '2026-03-09' }],
  ['start', '2026-03-09', { kind: 'write', start: '2026-03-09' }],
  ['due', '2026-03-01', { kind: 'refuse', reason: 'due-before-start', startYmd: '2026-03-02' }],
  ['due', '2026-03-02', { kind: 'write', due: '2026-03-02' }],
] as const)('picking the %s day %s in the range from 2 to 9 March', (field, ymd, outcome) => {
  expect(resolveRangePick({ field, ymd, startYmd: '2026-03-02', dueYmd: '2026-03-09' })).toEqual(outcome)
})

test.each([
  ['2026-03-07T11:59:01', '2026-03-07T12:00', 'just now'],
  ['2026-03-07T11:59:00', '2026-03-07T12:00', '1 minute ago'],
  ['2026-03-07T09:01:00', '2026-03-07T12:00', '2 hours ago'],
  ['2026-03-06T23:50:00', '2026-03-07T00:05', 'Yesterday'],
  ['2026-03-05T23:50:00', '2026-03-07T00:05', 'Mar 5'],
  ['2026-03-07T12:00:01', '2026-03-07T12:00', null],
  ['March 5, 2026', '2026-03-07T12:00', null],
])('%s, read at %s, is %s', (iso, now, label) => {
  expect(relativeInstantLabel(iso, new Date(now))).toBe(label)
})

test('a picked day reads back the same in every time zone', () => {
  // A worker thread can't change its zone, so this runs in a process of its own.
  const script = `
    import { dateInputToIso } from './src/renderer/shared/dates/day-text.ts'
    for (process.env.TZ of ['Europe/Berlin', 'Pacific/Kiritimati', 'Etc/GMT+12']) console.log(dateInputToIso('2026-03-07'))`
  const output = execFileSync(process.execPath, ['--import=tsx', '--input-type=module', '--eval', script])
  const instants = String(output).trim().split('\n')
  expect(instants).toEqual(['2026-03-07T11:00:00.000Z', '2026-03-07T00:00:00.000Z', '2026-03-07T23:59:59.999Z'])
  expect(instants.map(toDateInputValue)).toEqual(Array(3).fill('2026-03-07'))
  expect([dateInputToIso(''), toDateInputValue(null), toDateInputValue('soon')]).toEqual([null, '', ''])
})
