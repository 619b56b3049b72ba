import { expect, onTestFinished, test, vi } from 'vitest'
import { captureException } from './create-logger'
import { MAX_SCRUB_STRING_LENGTH, scrubString, scrubValue } from './scrub-value'

const SECRET = 'A1B2C3D4E5F6G7H8'

test.each([
  [`/sign/a.png?width=4&token=${SECRET}&b=1`, '/sign/a.png?width=4&token=[redacted]&b=1'],
  [`#access_token=${SECRET}`, '#access_token=[redacted]'],
  [`xoxb-1-${SECRET}`, '[redacted-slack-token]'],
  [`sent bearer ${SECRET} twice`, 'sent Bearer [redacted] twice'],
  [`eyJ${SECRET}.${SECRET}.${SECRET}`, '[redacted-jwt]'],
  [`https://ann:${SECRET}@db.test/x`, '[redacted-credential-url]'],
  ['postgresql://db.test/main', '[redacted-db-url]'],
  [`sk_live_${SECRET} sk-${SECRET} ghp_${SECRET}`, '[redacted-api-key] [redacted-api-key] [redacted-api-key]'],
  [`AKIA${SECRET} AIza${SECRET}${SECRET}`, '[redacted-api-key] [redacted-api-key]'],
  ['søren.krag@tidewell.test, a@b.test, ?q=ann%40b.test', 's…@tidewell.test, …@b.test, ?q=a…@b.test'],
  ['task-0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5', 'task-0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5'],
])('%s is logged as %s', (text, logged) => {
  expect(scrubString(text)).toBe(logged)
})

test('denied keys lose their values in any spelling', () => {
  const context = { accessToken: 1, 'X-Api-Key': 'k', PASSWORD_HASH: { a: 1 }, tokenCount: 3, monkey: 'fine' }
  expect(scrubValue([context])).toEqual([
    {
      accessToken: '[redacted]',
      'X-Api-Key': '[redacted]',
      PASSWORD_HASH: '[redacted]',
      tokenCount: 3,
      monkey: 'fine',
    },
  ])
})

test('cycles, depth and length are cut off', () => {
  const cycle: Record<string, unknown> = { deep: [[[[[[1]]]]]], long: 'x'.repeat(MAX_SCRUB_STRING_LENGTH + 1) }
  cycle.self = cycle
  expect(scrubValue(cycle)).toEqual({
    deep: [[[[['[max-depth]']]]]],
    long: `${'x'.repeat(MAX_SCRUB_STRING_LENGTH)}…[truncated]`,
    self: '[circular]',
  })
})

test('a captured error is scrubbed too', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => logged.mockRestore())
  captureException(new Error(`Bearer ${SECRET}`), { tags: { surface: 'editor.emoji-picker', secret: SECRET } })
  expect(JSON.stringify(logged.mock.calls)).toContain('editor.emoji-picker')
  expect(JSON.stringify(logged.mock.calls)).not.toContain(SECRET)
})
