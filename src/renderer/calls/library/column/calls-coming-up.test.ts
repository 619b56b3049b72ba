/*
 * Pins the labels for a meeting's start. The starts are built from local date parts, so the
 * expected local times hold in whatever time zone the tests run.
 */
import { expect, test } from 'vitest'
import { utcInstantLabel } from '../../../shared/dates/utc-day'
import { joinsAtLabel } from './calls-coming-up'

/**
 * Months count from zero here, so this is noon on March 10, 2026.
 */
const NOW = new Date(2026, 2, 10, 12)

test.each([
  { start: new Date(2026, 2, 10, 14, 5), label: 'Joins at 14:05' },
  { start: new Date(2026, 2, 11, 9), label: 'Joins Mar 11 at 09:00' },
  { start: new Date(2027, 0, 2, 9), label: 'Joins Jan 2, 2027 at 09:00' },
])('$label', ({ start, label }) => expect(joinsAtLabel(start.toISOString(), NOW)).toBe(label))

test('the tooltip shows the UTC time, and nothing for an invalid date', () => {
  expect(utcInstantLabel('2026-03-10T14:05:00Z')).toBe('Mar 10, 14:05 UTC')
  expect([utcInstantLabel('soon'), joinsAtLabel('soon', NOW)]).toEqual([null, null])
})
