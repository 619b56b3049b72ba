/*
 * Checks how the values of a board's controls are resolved, and the day arithmetic beneath. Tables
 * of rows cover presets, benchmark windows, accepted values and refusals. The accepted and refused
 * rows go through `resolve`, which wraps one control in a board of its own with a fixed day and
 * context. The last tests look at withheld controls and at boards with several keys.
 */
import { expect, test } from 'vitest'
import type { A2uiBenchmark, A2uiDateRangePreset } from '../../contract/control-values'
import type { DeclaredControl } from '../../contract/declared-controls'
import { a2uiBenchmarkWindow, a2uiDayInZone } from '../days/benchmarks'
import { resolveA2uiDateRangePreset } from '../days/date-ranges'
import { type ControlsContext, resolveA2uiControls } from './resolve-controls'

/**
 * Each row holds the preset, today, and the expected first and last day. These ranges end before
 * today, so `month_to_date` on the first of March covers the whole of February. `sep_15_21` still
 * means last year's week on 21 September, and this year's from the 22nd, once its last day is
 * over.
 */
const PRESETS: readonly [A2uiDateRangePreset, string, string, string][] = [
  ['last_7_days', '2024-03-01', '2024-02-23', '2024-02-29'],
  ['month_to_date', '2024-03-01', '2024-02-01', '2024-02-29'],
  ['month_to_date', '2024-03-02', '2024-03-01', '2024-03-01'],
  ['this_quarter', '2024-04-01', '2024-01-01', '2024-03-31'],
  ['last_month', '2025-01-01', '2024-12-01', '2024-12-31'],
  ['last_quarter', '2024-05-15', '2024-01-01', '2024-03-31'],
  ['last_quarter', '2024-02-15', '2023-10-01', '2023-12-31'],
  ['sep_15_21', '2025-09-21', '2024-09-15', '2024-09-21'],
  ['sep_15_21', '2025-09-22', '2025-09-15', '2025-09-21'],
]

test.each(PRESETS)('%s seen from %s is %s to %s', (preset, today, start, end) => {
  expect(resolveA2uiDateRangePreset(preset, today)).toEqual({ start, end })
})

/**
 * Each row holds the benchmark, the range, and the expected window. A day that the other month
 * lacks falls back to that month's last one: 29 February 2024 becomes 28 February 2023, and both
 * 30 and 31 March 2024 become 29 February.
 */
const WINDOWS: readonly [A2uiBenchmark['kind'], string, string, string, string][] = [
  ['previous_period', '2024-01-08', '2024-01-14', '2024-01-01', '2024-01-07'],
  ['previous_period', '2024-03-01', '2024-03-01', '2024-02-29', '2024-02-29'],
  ['last_year', '2024-02-29', '2024-03-31', '2023-02-28', '2023-03-31'],
  ['previous_month', '2024-03-30', '2024-03-31', '2024-02-29', '2024-02-29'],
]

test.each(WINDOWS)('%s of %s to %s is %s to %s', (kind, from, to, start, end) => {
  // The cast is needed because `kind` may be `custom` as far as the types know, and that one has
  // days as well.
  expect(a2uiBenchmarkWindow({ start: from, end: to }, { kind } as A2uiBenchmark)).toEqual({ start, end })
})

test('a day in a time zone ends with its own midnight, on days of 23 and 25 hours too', () => {
  // Each moment is 23:59 in Los Angeles. The clocks go forward on 8 March, so that day ends at
  // 07:00 UTC and not at 08:00. They go back on 1 November, so that day ends at 08:00 UTC.
  const dayAt = (moment: string) => a2uiDayInZone(Date.parse(moment), 'America/Los_Angeles')
  expect(dayAt('2026-03-08T07:59:00Z')).toBe('2026-03-07')
  expect(dayAt('2026-03-09T06:59:00Z')).toBe('2026-03-08')
  expect(dayAt('2026-11-02T07:59:00Z')).toBe('2026-11-01')
})

const TODAY = '2026-03-11' // A Wednesday.
/**
 * `c1` is picked though `choices` is empty, which works because a client is checked against the
 * draw. `c2` alone has both flags, so it is the one client of the `dual` view. With just the group
 * `Stores`, a pick of `klaviyo` falls back to `shopify`.
 */
const CONTEXT: ControlsContext = {
  storeChoices: ['a.example'],
  storeNames: { 'a.example': 'Shop A' },
  client: { picked: { id: 'c1', name: 'Harbour Hall' }, choices: [] },
  viewRoster: [
    { id: 'c1', name: 'Harbour Hall', hasStore: true, hasKlaviyo: false },
    { id: 'c2', name: 'Alameda', hasStore: true, hasKlaviyo: true },
  ],
  sourceEnabled: true,
  sourceGroups: ['Stores'],
}

/** The control, or why it was refused. */
function resolve(declared: DeclaredControl, value: unknown = null, context: ControlsContext = CONTEXT) {
  // The one key is `it`, which is why the expected messages speak of control "it".
  const resolved = resolveA2uiControls({ it: declared }, { it: value }, TODAY, context)
  return resolved.ok ? resolved.controls.it : resolved.error
}

const filter: DeclaredControl = { kind: 'filter', dimension: 'country', choices: ['Norway', 'Spain'] }
const account: DeclaredControl = { kind: 'account', connectorType: 'ga', accounts: [{ value: 'p', label: 'Site' }] }

// Rows name just the fields that matter, as `toMatchObject` ignores the others. The range from
// 2024-03-10 to 2026-03-10 is exactly 731 days with both ends counted, the longest that passes.
// The week range that ends on Wednesday selects the week of Monday 2026-03-09.
test.each<[DeclaredControl, unknown, object]>([
  [{ kind: 'dateRange', defaultPreset: 'last_7_days' }, null, { preset: 'last_7_days', end: '2026-03-10' }],
  [{ kind: 'dateRange', presets: ['last_month'] }, { preset: 'last_7_days' }, { preset: 'last_month' }],
  [{ kind: 'dateRange' }, { start: '2024-03-10', end: '2026-03-10' }, { preset: null, start: '2024-03-10' }],
  [{ kind: 'weekRange', defaultWeeks: 2 }, null, { start: '2026-02-23', end: '2026-03-08' }],
  [{ kind: 'weekRange' }, { start: '2026-03-02', end: TODAY }, { selectedWeekStart: '2026-03-09' }],
  [{ kind: 'compare' }, null, { kind: 'compare', on: false }],
  [{ kind: 'compare' }, true, { kind: 'compare', on: true }],
  [{ kind: 'compare' }, { benchmark: 'previous_month' }, { on: true, benchmark: { kind: 'previous_month' } }],
  [filter, { choice: 'Spain' }, { value: 'Spain' }],
  [{ kind: 'store' }, { store: 'a.example' }, { store: 'a.example', names: { 'a.example': 'Shop A' } }],
  [{ kind: 'client' }, { client: 'c1' }, { client: 'c1', name: 'Harbour Hall' }],
  [{ kind: 'view' }, { view: 'dual' }, { clients: [{ id: 'c2', name: 'Alameda' }] }],
  [{ kind: 'source' }, { source: 'klaviyo' }, { source: 'shopify', choices: ['shopify', 'triple_whale'] }],
  [account, { account: 'p' }, { account: 'p' }],
  [{ kind: 'attributionModel' }, { model: 'linear' }, { model: 'linear' }],
])('%o with %o', (declared, value, expected) => {
  expect(resolve(declared, value)).toMatchObject(expected)
})

// Each row gives a piece of the expected message. The range from 2024-03-09 is one day longer than
// the longest accepted above. A date range that ends today is refused, while a week range may end
// today but not tomorrow.
test.each<[DeclaredControl, unknown, string]>([
  [{ kind: 'dateRange' }, { start: '2026-02-31', end: '2026-03-01' }, 'names "2026-02-31", which is not a real cal'],
  [{ kind: 'dateRange' }, { start: '2026-03-01', end: TODAY }, 'so 2026-03-10 at the latest'],
  [{ kind: 'dateRange' }, { start: '2024-03-09', end: '2026-03-10' }, 'spans more than 731 days'],
  [{ kind: 'dateRange' }, { benchmark: 'custom', start: '2026-01-01', end: '2026-01-02' }, 'is a date range — its'],
  [{ kind: 'weekRange' }, { start: '2026-03-03', end: '2026-03-08' }, 'which is not a Monday'],
  [{ kind: 'weekRange' }, { start: '2026-03-02', end: '2026-03-12' }, 'cannot reach into the future'],
  [{ kind: 'compare' }, { benchmark: 'never' }, 'is a compare control — its value must be true'],
  [filter, { choice: 'Japan' }, 'control "it" offers no choice "Japan" — pick one of: "Norway", "Spain"'],
  [{ kind: 'store' }, { store: 'b.example' }, 'offers no store "b.example"'],
  [{ kind: 'client' }, { client: 'all' }, 'control "it" offers no client "all"'],
  [{ kind: 'view' }, 3, 'one of "cro", "retention", "dual", "all"'],
  [{ kind: 'source' }, { source: 'x' }, 'is a source picker'],
  [account, { account: 'x' }, 'offers no account "x"'],
  [{ kind: 'attributionModel' }, { model: 'x' }, 'is an attribution model picker'],
])('%o refuses %o', (declared, value, error) => {
  expect(resolve(declared, value)).toContain(error)
})

test('what a viewer may not see is off, whatever the value', () => {
  // The context given here replaces `CONTEXT` as a whole, so the two calls with `{}` have neither
  // sources nor stores.
  expect(resolve({ kind: 'view' }, { view: 'cro' }, { viewWithheld: true })).toEqual({
    ...{ kind: 'view', view: 'all', clients: null, withheld: true },
  })
  expect(resolve({ kind: 'source' }, { source: 'klaviyo' }, {})).toMatchObject({ source: 'shopify', withheld: true })
  expect(resolve({ kind: 'store' }, { store: 'a.example' }, {})).toContain('cannot be narrowed to one store')
})

test('a board with dates compares by itself, and knows its controls by their own keys', () => {
  // The comparison is declared before the dates, so this also shows that the order of the keys
  // doesn't matter.
  const declared = { vs: { kind: 'compare' }, dates: { kind: 'dateRange' } } as const
  const resolved = resolveA2uiControls(declared, undefined, TODAY)
  // No benchmark is named in the result, because the previous period is left unstated.
  expect(resolved.ok && resolved.controls.vs).toEqual({ kind: 'compare', on: true })
  // Each plain object inherits `constructor`, so a lookup that isn't limited to own keys would
  // take it for a declared control.
  expect(resolveA2uiControls(declared, { constructor: null }, TODAY)).toEqual({
    ...{ ok: false, error: 'control "constructor" is not declared on this board' },
  })
  // A bad `today` throws, while a bad value comes back as a refusal.
  expect(() => resolveA2uiControls(declared, {}, '2026-02-30')).toThrow(RangeError)
})
