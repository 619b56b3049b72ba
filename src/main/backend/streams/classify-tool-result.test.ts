/*
 * Pins the one-line outcome for each shape of tool result, from no text yet to a failure with its
 * detail.
 */
import { expect, test } from 'vitest'
import { classifyToolResult } from './classify-tool-result'

// The order of the checks shows in some rows: "data" holds no list, so "items" gives the count
// before "total" does, and `ok: false` wins over an empty list. The last error is one character
// over the limit.
test.each([
  ['', { kind: 'running' }],
  ['plain words', { kind: 'used' }],
  ['null', { kind: 'done' }],
  ['[1, 2, 3]', { kind: 'count', count: 3 }],
  ['{"data": 7, "items": [1, 2], "total": 40}', { kind: 'count', count: 2 }],
  ['{"total": 0, "status": "ok"}', { kind: 'count', count: 0 }],
  ['{"status": " Queued "}', { kind: 'status', status: 'queued' }],
  ['{"status": "two words"}', { kind: 'done' }],
  ['{"ok": false, "items": []}', { kind: 'failed', detail: null }],
  ['{"error": "denied", "message": "  No access. "}', { kind: 'failed', detail: 'No access.' }],
  ['{"reason": "archived", "message": " "}', { kind: 'failed', detail: 'archived' }],
  ['{"error": "invalid_arguments"}', { kind: 'failed', detail: 'the request was malformed' }],
  [`{"error": "${'x'.repeat(161)}"}`, { kind: 'failed', detail: `${'x'.repeat(157)}…` }],
])('%s', (content, outcome) => {
  expect(classifyToolResult(content)).toEqual(outcome)
})
