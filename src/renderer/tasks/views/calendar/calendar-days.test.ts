/*
 * Checks the first and last day of a calendar window, across a year's end and a leap day too, and
 * when the shown period moves along with today.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { calendarWindow, useCalendarDays } from './calendar-days'

test.each([
  ['week', '2026-03-08', '2026-03-02', '2026-03-08'],
  ['week', '2027-01-01', '2026-12-28', '2027-01-03'],
  ['month', '2027-02-14', '2027-02-01', '2027-02-28'],
  ['month', '2028-02-29', '2028-01-31', '2028-03-05'],
  ['month', '2026-08-01', '2026-07-27', '2026-09-06'],
] as const)('the %s of %s runs from %s to %s', (range, day, from, to) => {
  expect(calendarWindow(day, range)).toEqual({ from, to })
})

test('on a new day the calendar follows today, unless it shows another week or month', () => {
  const { result, rerender } = renderHook(useCalendarDays, { initialProps: '2027-02-26' })
  rerender('2027-03-01')
  expect(result.current.anchor).toBe('2027-03-01')
  act(() => result.current.setRange('month'))
  // March was today's month, so the view moves on to April.
  rerender('2027-04-02')
  expect(result.current.anchor).toBe('2027-04-01')
  act(() => result.current.step(-1))
  // The step went back to March while today was in April, so a new today leaves the view alone.
  rerender('2027-05-01')
  expect(result.current.anchor).toBe('2027-03-01')
})
