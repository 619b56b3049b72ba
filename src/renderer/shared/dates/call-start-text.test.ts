import { expect, test, vi } from 'vitest'
import { callStartMockText, formatCallInstant } from './call-start-text'

/** A local time, whichever time zone the test runs in. */
const at = (hours: number, minutes: number) => new Date(2025, 2, 5, hours, minutes)

test.each([
  { iso: at(9, 7).toISOString(), today: new Date(2026, 2, 5), text: 'Wed 5 Mar 2025, 09:07' },
  { iso: at(0, 0).toISOString(), today: at(23, 59), text: 'Today 5 Mar 2025, 00:00' },
  { iso: null, today: at(9, 7), text: 'No date' },
  { iso: 'soon', today: at(9, 7), text: 'No date' },
])('$text', ({ iso, today, text }) => {
  expect(callStartMockText(iso, today)).toBe(text)
})

test('formats the full start time in the local time zone', () => {
  expect(formatCallInstant('2025-03-05T20:07:00Z', 'America/New_York')).toBe('Mar 5, 2025 · 3:07 PM EST')
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(formatCallInstant('2025-03-05T20:07:00Z', 'Atlantis/Harbour')).toBeNull()
})
