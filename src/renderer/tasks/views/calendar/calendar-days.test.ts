import { expect, test } from 'vitest'
import { calendarWindow } from './calendar-days'

test.each([
  ['week', '2026-03-08', '2026-03-02', '2026-03-08'],
  ['week', '2027-01-01', '2026-12-28', '2027-01-03'],
  ['month', '2027-02-14', '2027-02-01', '2027-02-28'],
  ['month', '2028-02-29', '2028-01-31', '2028-03-05'],
  ['month', '2026-08-01', '2026-07-27', '2026-09-06'],
] as const)('the %s of %s runs from %s to %s', (range, day, from, to) => {
  expect(calendarWindow(day, range)).toEqual({ from, to })
})
