import { expect, test } from 'vitest'
import { formatCallDuration } from './format-call-duration'

test.each([
  [400, '0s'],
  [59_600, '60s'],
  [60_000, '1m'],
  [5_400_000, '1h 30m'],
  [7_200_000, '2h'],
])('%i ms is %s', (ms, shown) => expect(formatCallDuration(ms)).toBe(shown))
