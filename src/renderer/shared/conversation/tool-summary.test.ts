/*
 * Checks the readable form of tool names, and the lines that `toolSummary` builds from them.
 */
import { expect, test } from 'vitest'
import { humanizeToolName } from '../../../bridge/chat/humanize-tool-name'
import { toolSummary } from './tool-summary'

// A name of separators alone has no words to show, so it stays as it is.
test.each([
  ['find-Deals__now', 'Find deals now'],
  ['getCallTranscript', 'Get call transcript'],
  ['__', '__'],
])('the tool %s reads %j', (name, readable) => {
  expect(humanizeToolName(name)).toBe(readable)
})

// Zero, one and more each have their own wording, and an empty detail leaves no dash behind.
test.each([
  [{ kind: 'count', count: 0 }, 'Search — no results'],
  [{ kind: 'count', count: 1 }, 'Search — 1 result'],
  [{ kind: 'count', count: 2 }, 'Search — 2 results'],
  [{ kind: 'failed', detail: '' }, 'Search failed'],
  [{ kind: 'failed', detail: 'No access' }, 'Search failed — No access'],
] as const)('%j reads %j', (outcome, line) => {
  expect(toolSummary('search', outcome)).toBe(line)
})
