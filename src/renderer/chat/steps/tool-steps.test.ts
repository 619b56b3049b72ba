/*
 * Pins down how tool calls are sorted into parts, folded and marked, with the edge cases of bare
 * prefixes, failures and nulls.
 */
import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import type { ToolOutcome } from '../../../bridge/answers/stream-piece'
import { collapseRepeats, partOf } from './answer-parts'
import { toolMark, toolMarksOf, WEB_MARK } from './tool-mark'

// The same 'create_task' is a step or an event depending on its outcome, and a count of 0 is still
// a success. 'save_dashboard' is a line even while running, as the name is checked before the
// outcome.
test.each<[string, ToolOutcome, object]>([
  ['create_task', { kind: 'running' }, { kind: 'step' }],
  ['create_task', { kind: 'failed', detail: null }, { kind: 'step' }],
  ['create_task', { kind: 'count', count: 0 }, { kind: 'event', text: 'Created a task' }],
  ['move_task', { kind: 'done' }, { kind: 'event', text: 'Move task' }],
  ['propose_', { kind: 'done' }, { kind: 'step' }],
  ['propose_email', { kind: 'done' }, { kind: 'line' }],
  ['save_dashboard', { kind: 'running' }, { kind: 'line' }],
])('%s with %o shows as %o', (name, outcome, part) => {
  expect(partOf({ name, outcome })).toMatchObject(part)
})

test('only neighbours with a text fold', () => {
  const lines = collapseRepeats(['A', 'A', 'B', 'A', null, null], (text) => text)
  expect(lines.map(({ item, count }) => `${item} ${count}`)).toEqual(['A 2', 'B 1', 'A 1', 'null 1', 'null 1'])
})

test.each([
  [' Google_Sheets_read ', 'google_sheets.svg'],
  ['tiktok_ads_report', 'tiktok-ads.svg'],
  ['tiktok_post', 'tiktok.svg'],
  ['pushowl_send', 'pushowl.png'],
  ['google_ads_', null],
  ['slack', null],
  ['slack_', null],
  ['_slack_post', null],
])('the mark of "%s" is %s', (name, mark) => {
  expect(toolMark(name)).toBe(mark)
  // The path is relative, so the tests must run from the folder that holds `src`.
  if (mark) expect(existsSync(`src/renderer/public/connector-icons/${mark}`)).toBe(true)
})

test('a folded list shows the first different marks', () => {
  const names = [
    'web_search',
    'firecrawl_',
    'think',
    'google_sheets_read',
    'sheets_write',
    'hubspot_find',
    'slack_post',
  ]
  // The first two names share the web mark, 'think' has none and both sheets tools share a
  // picture. Slack would be the fourth mark and is cut.
  expect(toolMarksOf(names, 3)).toEqual([WEB_MARK, 'google_sheets.svg', 'hubspot.svg'])
})
