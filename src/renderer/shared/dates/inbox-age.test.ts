import { expect, test } from 'vitest'
import { inboxAge } from './inbox-age'

const NOW = Date.parse('2026-03-10T12:00:00Z')

test.each([
  ['2026-03-10T11:59:01Z', 'just now'],
  ['2026-03-10T12:30:00Z', 'just now'],
  ['2026-03-10T10:59:00Z', '1h ago'],
  ['2026-03-03T13:00:00Z', '6d ago'],
  ['2026-03-03T12:00:00Z', '2026-03-03'],
  ['soon', null],
])('%s is %s', (time, text) => {
  expect(inboxAge(time, NOW)).toBe(text)
})
