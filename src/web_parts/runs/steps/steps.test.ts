/*
 * Checks the pure functions that turn a list of steps into payload fields, rows, labels, an
 * outcome and a merged list. Sample steps are built from short descriptions, either a bare type or
 * a type with its payload, and are numbered from 1. No clock, cache or screen is involved.
 */
import { expect, test } from 'vitest'
import { sampleSteps, toolSteps } from '../sample-steps'
import { deriveTerminalStatus } from './run-endings'
import { mergeRunSteps, parsePayload } from './run-event'
import { currentStepLabel, groupTimeline } from './run-timeline'

type Steps = Parameters<typeof sampleSteps>

const OVERFLOW = ['error', { overflow: true }] as const
const THINKING = ['model_call', { phase: 'start' }] as const
const PLAYBOOK = ['tool_call', { tool: 'run_skill', skill: 'Survey' }] as const

test('a payload that was cut short is read only if its object is whole', () => {
  // The mark is cut off before parsing, so the first text is whole again and the second still
  // breaks. "3" parses, but is no object.
  expect(['{"a":1}…', '{"a":…', '', '3'].map(parsePayload)).toEqual([{ a: 1 }, null, null, null])
})

test.each<[Steps, string | null]>([
  [[], null],
  [toolSteps('list_open_tasks'), 'Reading tasks'],
  [[...toolSteps('search_calls'), OVERFLOW], 'Searching calls'],
  [toolSteps('get_list'), null],
  [['tool_call'], null],
  [[['model_call', { outcome: 'timeout_retry' }]], 'Retrying after a timeout…'],
  [[['step_skipped', { displayName: ' Research ' }]], 'Research step skipped'],
  [[['tool_call', { tool: 'import_scan_board', board: 'Roadmap' }]], 'Scanning Roadmap'],
  [[PLAYBOOK, ['tool_result', { tool: 'run_skill', ok: false }]], 'Could not open the Survey playbook'],
  [[PLAYBOOK, ['tool_result', { tool: 'run_skill', reason: 'held_for_check' }]], 'Held for a person to check'],
])('the current step of %j is %s', (steps, label) => {
  expect(currentStepLabel(sampleSteps(...steps))).toBe(label)
})

test('a call is paired only with the result right after it, and "Thinking…" shows only as the newest step', () => {
  // Step 1 goes because others follow it. Step 5 parts call 4 from result 6, so 4 is a pair
  // without a result and 6 stands alone. Step 7 stays only if nothing more is to come.
  const events = sampleSteps(THINKING, ...toolSteps('a'), 'tool_call', OVERFLOW, 'tool_result', THINKING)
  const rows = (hasMoreAfter: boolean) => groupTimeline(events, { hasMoreAfter }).map(({ kind, key }) => kind + key)
  expect(rows(false)).toEqual(['pair2', 'pair4', 'overflow5', 'single6', 'single7'])
  expect(rows(true)).toEqual(rows(false).slice(0, -1))
})

test.each<[Steps, string | null]>([
  [[], null],
  [['error'], 'failed'],
  [['error', 'run_end'], 'failed'],
  [['run_end', 'error', 'run_end'], 'failed'],
  [['error', 'run_end', 'run_end'], 'succeeded'],
  [[OVERFLOW], null],
  [[OVERFLOW, 'run_end'], 'succeeded'],
])('a run of %j is %s', (steps, status) => {
  // Only what follows the last ending but one counts: an error between two endings fails the run,
  // one before both doesn't.
  expect(deriveTerminalStatus(sampleSteps(...steps))).toBe(status)
})

test('a page is merged in order, and one that adds nothing leaves the very same list', () => {
  const all = sampleSteps('a', 'b', 'c', 'd')
  const held = all.slice(1, 3)
  expect(mergeRunSteps(held, all)).toEqual(all)
  // `toBe` asks for the same array, not an equal one, since a new array would render again.
  expect(mergeRunSteps(held, all.slice(2, 3))).toBe(held)
})
