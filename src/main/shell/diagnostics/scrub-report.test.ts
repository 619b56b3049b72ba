/*
 * Runs one report with personal data in several places through the scrubber and compares the whole
 * result, so a field that slips through fails the test.
 */
import { expect, test } from 'vitest'
import { scrubReport } from './scrub-report'

test('a crash report keeps the error and drops personal data', () => {
  const scrubbed = scrubReport({
    type: undefined,
    user: { email: 'mara@example.com' },
    server_name: 'Maras-MacBook',
    release: 'vemra-desktop@1.2.0',
    exception: {
      values: [
        {
          value: 'GET https://api.example.com/me?token=abc refused eyJhbGci.eyJzdWIi.c2lnbmVk for mara@example.com',
          stacktrace: { frames: [{ filename: '/Users/mara/Applications/Vemra.app/main.js', lineno: 7 }] },
        },
      ],
    },
  })
  // `toEqual` ignores keys that are undefined, such as `type`. The line number stays, as only
  // strings are rewritten.
  expect(scrubbed).toEqual({
    release: 'vemra-desktop@1.2.0',
    exception: {
      values: [
        {
          value: 'GET https://api.example.com/me refused [token] for [e-mail]',
          stacktrace: { frames: [{ filename: '/Users/[person]/Applications/Vemra.app/main.js', lineno: 7 }] },
        },
      ],
    },
  })
})
