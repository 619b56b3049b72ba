/*
 * Checks how stored changes act on a small sheet: which values the board shows, how each change is
 * marked and which keys the rows keep. Further tables check the texts for refused cells and
 * values, and that a save can't mix up two cells. The tests share one parsed `INPUT`, and `change`
 * builds a stored change from an address written as `entity|key|field`.
 */
import { expect, test } from 'vitest'
import { agencyModelInputSchema } from '../model/agency-input'
import { appliedRowKeys } from '../payload/build-board-from-source'
import { applyLeadershipOverrides } from './apply-overrides'
import type { LeadershipOverride } from './leadership-override'
import { parseOverrideValue, targetProblem } from './override-fields'
import { keepOverrideOperations, setOverrideOperations } from './override-operations'

/**
 * `hall` has to stay first, with 9800 as its retainer: tests read it as `clients[0]` and compare
 * against that amount.
 */
const INPUT = agencyModelInputSchema.parse({
  month: '2026-03',
  clients: [
    { clientId: 'hall', name: 'Harbour Hall', mix: 'cro', retainerPerMonth: 9800 },
    { clientId: 'school', name: 'Alameda School', mix: 'both' },
  ],
  roster: [
    { person: 'Noor Haddad', role: 'account_manager', accountsPlanned: 4, salaryPerMonth: 5200 },
    { person: 'Idris Okonjo', role: 'cro_strategist', accountsPlanned: 2 },
  ],
  production: [],
  leadership: [],
  assumptions: { fixedOpex: 2000 },
})

/**
 * `last` has to be one hex digit, or the key no longer has the form that marks an added row.
 */
const ADDED = (last: string) => `added-00000000-0000-4000-8000-00000000000${last}`

/**
 * By default a change is made against `null`, which suits additions, removals and fields that the
 * sheet leaves out. Splitting at `|` leaves the colon in roster keys alone.
 */
function change(target: string, value: unknown, madeAgainst: unknown = null, version = 1): LeadershipOverride {
  const [entity, key = '', field = ''] = target.split('|')
  const author = { version, updatedBy: 'p1', updatedByName: 'Maren Solberg', updatedAt: '2026-03-04T10:00:00Z' }
  // The test names real entities.
  return {
    entity: entity as LeadershipOverride['entity'],
    key,
    field,
    value,
    madeAgainst,
    previousValue: madeAgainst,
    ...author,
  }
}

// The source holds 9800 throughout. Made against 9800, the 9900 is applied; made against 9000, it
// is stale and 9800 stays. The -5 meets the right source value but the row refuses it, and `gone`
// finds no row. In both of those cases `hall` keeps its 9800.
test.each([
  { target: 'client|hall|retainerPerMonth', value: 9900, madeAgainst: 9800, state: 'applied', shown: 9900 },
  { target: 'client|hall|retainerPerMonth', value: 9900, madeAgainst: 9000, state: 'stale', shown: 9800 },
  { target: 'client|hall|retainerPerMonth', value: -5, madeAgainst: 9800, state: 'orphaned', shown: 9800 },
  { target: 'client|gone|retainerPerMonth', value: 9900, madeAgainst: 9800, state: 'orphaned', shown: 9800 },
])('$target made against $madeAgainst is $state', ({ target, value, madeAgainst, state, shown }) => {
  const { input, marks } = applyLeadershipOverrides(INPUT, [change(target, value, madeAgainst)])
  // Also checks the length of the list: one change gives one mark.
  expect(marks).toMatchObject([{ state }])
  expect(input.clients[0]?.retainerPerMonth).toBe(shown)
})

// The key still says `build_am`, while the sheet lists Noor as `account_manager`, so the row is
// found by the name. The change is stale even though the source value, 4, equals what it was made
// against: the move is enough.
test('a change whose person got another role is asked about, and never applied by itself', () => {
  const moved = change('roster|build_am:noor haddad|accountsPlanned', 6, 4)
  const { input, marks } = applyLeadershipOverrides(INPUT, [moved])
  expect(marks).toMatchObject([{ state: 'stale', movedToKey: 'account_manager:noor haddad', sourceValue: 4 }])
  expect(input.roster).toEqual(INPUT.roster)
  // Keeping it clears the old key at version 1 and sets 6 under the new key, where no change is
  // expected yet.
  expect(marks.flatMap(keepOverrideOperations)).toMatchObject([
    { op: 'reset', key: 'build_am:noor haddad', expectedVersion: 1 },
    { op: 'set', key: 'account_manager:noor haddad', value: 6, madeAgainst: 4, expectedVersion: null },
  ])
})

test('rows keep their keys through additions, removals and new names, in any order of the changes', () => {
  const person = (name: string) => ({ person: name, role: 'build_pm', accountsPlanned: 0, salaryPerMonth: 0 })
  // The additions are listed as 9, 1, 5 but shown by key, so 1 comes before 9. Number 5 lacks
  // required fields and makes no row, so it must get no key either.
  const changes = [
    change(`roster|${ADDED('9')}|added`, person('Added last')),
    change(`roster|${ADDED('1')}|added`, person('Added first')),
    change(`roster|${ADDED('1')}|person`, 'Renamed', 'Added first'),
    change(`roster|${ADDED('5')}|added`, { person: 'Without a role' }),
    change('roster|account_manager:noor haddad|removed', true),
    change('roster|cro_strategist:idris okonjo|person', 'Idris O.', 'Idris Okonjo'),
  ]
  // In reverse, the new name for the first added row comes before its addition, and must still
  // reach it.
  for (const order of [changes, changes.toReversed()]) {
    const applied = applyLeadershipOverrides(INPUT, order)
    const rows = applied.input.roster.map((row) => row.person)
    expect(rows).toEqual(['Idris O.', 'Renamed', 'Added last'])
    // Keys and rows have to match by position. 'Idris O.' keeps the key made from his old name, as
    // later changes would otherwise miss the row.
    expect(appliedRowKeys(INPUT, applied).roster).toEqual(['cro_strategist:idris okonjo', ADDED('1'), ADDED('9')])
    expect(applied.removed).toMatchObject([{ entity: 'roster', name: 'Noor Haddad', version: 1 }])
  }
})

// The sheet gives `hall` neither field. Both changes are made against `null` and still apply.
test('a client takes services and a verdict', () => {
  const changes = [change('client|hall|services', ''), change('client|hall|verdict2027', 'Reprice')]
  const { input } = applyLeadershipOverrides(INPUT, changes)
  expect(input.clients[0]).toMatchObject({ services: '', verdict2027: 'Reprice' })
})

test.each([
  { target: 'client|hall|toString', problem: 'client has no field toString.' },
  { target: 'client| hall|name', problem: ' hall is not a client id.' },
  { target: 'client|hall|added', problem: 'Only a row added on the board can carry an addition.' },
  { target: 'roster|director:noor|person', problem: 'director:noor is not <role>:<person key> for the roster.' },
  { target: 'leadership|Noor|person', problem: 'Noor is not a person key (trimmed, lower case).' },
  { target: 'assumption|constructor|value', problem: 'constructor is not an assumption the board can change.' },
  { target: `roster|${ADDED('1')}|added`, problem: null },
  { target: 'roster|zelnor:noor haddad|role', problem: null },
])('$target: $problem', ({ target, problem }) => {
  // The value 1 plays no part, since the address alone is judged.
  expect(targetProblem(change(target, 1))).toBe(problem)
})

// The numbers lie just past their limits: 100 where it must stay below 100, 201 where 200 is the
// most, and -1 below zero.
test.each([
  {
    target: 'assumption|targetOperatingMarginPct|value',
    value: 100,
    error: 'The target operating margin must be below 100%.',
  },
  { target: 'assumption|fixedOpex|value', value: -1, error: "fixedOpex can't be negative." },
  {
    target: 'assumption|zelnorCommissionsScalePct|value',
    value: 201,
    error: 'The commissions scale can be at most 200%.',
  },
  { target: 'client|hall|mix', value: 'ads', error: 'client mix: Pick one of the service mixes.' },
])('refuses $value for $target', ({ target, value, error }) => {
  expect(parseOverrideValue(change(target, value), value)).toEqual({ ok: false, error })
})

// Entity and field agree here and the keys alone differ, which is enough to throw before any
// operation is made.
test('a change is never saved over the change of another cell', () => {
  const mark = change('client|hall|name', 'A')
  expect(() => setOverrideOperations(mark, change('client|school|name', 'B'), 'B', 'A', 'A')).toThrow(
    'The marked change client hall name is not on client school name.',
  )
})
