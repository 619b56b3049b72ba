import { expect, test } from 'vitest'
import { mediumUtcDay, shortUtcDay, utcInstantLabel } from './utc-day'

test.each([
  ['2025-03-05', 'Mar 5', 'Mar 5, 2025'],
  ['2025-12-31T23:30:00-08:00', 'Dec 31', 'Dec 31, 2025'],
  ['2025-13-01', null, null],
  ['next week', null, null],
])('%s reads %j and %j', (iso, short, medium) => {
  expect([shortUtcDay(iso), mediumUtcDay(iso)]).toEqual([short, medium])
})

test('an instant needs a time of day', () => {
  expect(['2025-03-05T09:07:00Z', '2025-03-05'].map(utcInstantLabel)).toEqual(['Mar 5, 09:07 UTC', null])
})
