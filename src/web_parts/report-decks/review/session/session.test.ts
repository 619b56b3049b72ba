/*
 * Runs the session functions on small sessions built in memory, with fixed times and ids. Most
 * sessions start empty and are built up through `applied`, which sends each patch through its
 * schema and the merge, so the tests cover both together. The later tests chain the modules: a
 * decision becomes a patch, the patch a session, and the session's journal the source of the undo.
 */
import { expect, test } from 'vitest'
import { conflictingSpots, isAttentionState, overlayStateOf } from './overlay-states'
import { type DecidedRow, decisionPatch, lastOperation, undoPatch } from './review-operations'
import {
  boundToken,
  perSlideSpotsFor,
  type ReviewProposal,
  sameSessionDisposition,
  UNRESOLVED,
} from './review-proposal'
import {
  applyReviewSessionPatch,
  dropVanishedDecisions,
  type ReviewSessionPatch,
  reviewSessionPatchSchema,
} from './session-patch'
import {
  emptyDurableConfirmations,
  emptyReviewSession,
  type ReviewSessionPayload,
  storedReviewSessionPayloadSchema,
  upgradeReviewSessionPayload,
} from './session-payload'

/**
 * Matched and with a token, so it counts as filled even while its decision is unresolved.
 */
const ORDERS: ReviewProposal = { find: '507', token: 'orders', status: 'matched', suggestions: [] }
const accept = { kind: 'accept' } as const
const literal = { kind: 'literal' } as const

/**
 * Throws if the schema rejects the patch or the merge refuses it, so a broken setup fails with its
 * reason instead of a confusing comparison later.
 */
function applied(session: ReviewSessionPayload, patch: ReviewSessionPatch): ReviewSessionPayload {
  const outcome = applyReviewSessionPatch(session, reviewSessionPatchSchema.parse(patch))
  if (outcome.status !== 'applied') throw new Error(outcome.reason)
  return outcome.session
}

/**
 * Entries differ by id alone, so a test can tell which one was kept and which fields were
 * overwritten.
 */
const entry = (id: string) => ({ id, at: '2026-04-01', kind: 'accept', decidedBy: 'person' as const, before: [] })

test('older sessions are lifted, and a current one keeps only what its version names', () => {
  // Takes out the three fields that version 2 doesn't have yet. `second` is what remains, and each
  // case below adds back what its version knows.
  const { tables, confirmations, addedSpots, ...second } = { ...emptyReviewSession(), byFind: { '507': accept } }
  const table = { rows: { Orders: 'orders' }, columns: {} }
  const read = (stored: unknown) => upgradeReviewSessionPayload(storedReviewSessionPayloadSchema.parse(stored))
  expect(read({ ...second, v: 2 })).toEqual({ ...second, v: 5, tables, confirmations, addedSpots })
  const third = read({ ...second, v: 3, tables: { sales: table } })
  // Version 3 brings its tables along, but gets empty confirmations.
  expect([third.tables, third.confirmations]).toEqual([{ sales: table }, emptyDurableConfirmations()])
  const confirmed = { ...emptyDurableConfirmations(), cells: { 'sales:1': true } }
  expect(read({ ...second, v: 4, tables, confirmations: confirmed }).confirmations).toEqual(confirmed)
  const current = emptyReviewSession()
  // A current session comes back as the same object, not as a copy.
  expect(upgradeReviewSessionPayload(current)).toBe(current)
  // The schema strips a field that it doesn't name, without failing.
  expect(read({ ...current, later: 1 })).toEqual(current)
  // A version that isn't in the union is rejected, not read as the nearest known one.
  expect(storedReviewSessionPayloadSchema.safeParse({ ...current, v: 6 }).success).toBe(false)
})

test('decisions compare by what they bind', () => {
  const bindAll = (confirmedOccurrences: number) => ({ kind: 'bind_all', token: 'a', confirmedOccurrences }) as const
  // The same token isn't enough: the number of occurrences that the person confirmed counts, too.
  expect(sameSessionDisposition(bindAll(3), bindAll(4))).toBe(false)
  expect(sameSessionDisposition(accept, { ...accept })).toBe(true)
  expect(sameSessionDisposition(literal, { kind: 'dismiss' })).toBe(false)
  expect(boundToken(ORDERS, bindAll(2))).toBe('a')
  // `literal` carries no token, so the proposal's is returned.
  expect(boundToken(ORDERS, literal)).toBe('orders')
  // Slide 3 comes first, so the result is right only if it is sorted, not left in the order of
  // appearance.
  const locations = [3, 0, 3].map((slideIndex) => ({ slideIndex }))
  expect(perSlideSpotsFor(locations)).toEqual([
    { slideIndex: 0, count: 1 },
    { slideIndex: 3, count: 2 },
  ])
})

test('a patch sets, clears and keeps, also for a text like "constructor"', () => {
  // Plain objects inherit a property named "constructor". A lookup that doesn't ask for own keys
  // would find that one for a text of this name.
  const first = applied(emptyReviewSession(), {
    byFind: { constructor: accept, '507': literal },
    spotsByFind: { constructor: { a: accept, b: literal } },
    tables: { sales: { rows: {}, columns: {} } },
    viewerId: 'window',
  })
  expect(first.tables.sales?.viewerId).toBe('window')
  // One find is cleared, one of two spots is cleared, and an empty `tables` map changes nothing.
  const second = applied(first, { byFind: { '507': null }, spotsByFind: { constructor: { a: null } }, tables: {} })
  expect(second.byFind).toEqual({ constructor: accept })
  expect(second.spotsByFind).toEqual({ constructor: { b: literal } })
  // With its last spot gone, the find leaves no empty map behind.
  expect(applied(second, { spotsByFind: { constructor: { b: null } } }).spotsByFind).toEqual({})
  expect(second.tables).toEqual(first.tables)
})

test('spots keep their numbers, and two windows never give out the same one', () => {
  const first = applied(emptyReviewSession(), { numbering: { numberByKey: { a: 1, b: 2 }, next: 3 } })
  // `a` keeps 1, but its sent 7 still lifts the next number to 8. The 2 sent for `c` belongs to
  // `b`, so `c` gets 8 and the next one is 9.
  const { numbering } = applied(first, { numbering: { numberByKey: { a: 7, c: 2 }, next: 2 } })
  expect(numbering?.numberByKey).toEqual({ a: 1, b: 2, c: 8 })
  expect(numbering?.next).toBe(9)
})

test('the journal keeps the newest fifty entries, so the session can be read again', () => {
  const full = applied(emptyReviewSession(), { opLog: Array.from({ length: 50 }, (_, index) => entry(`${index}`)) })
  // "49" is stored already, so its changed `kind` must be ignored and only `undone` taken over.
  // "new" is the 51st entry and pushes out "0".
  const next = applied(full, { opLog: [{ ...entry('49'), kind: 'literal', undone: true }, entry('new')] })
  expect(next.opLog).toHaveLength(50)
  expect(next.opLog?.[0]?.id).toBe('1')
  expect(next.opLog?.slice(-2)).toEqual([{ ...entry('49'), undone: true }, entry('new')])
  expect(storedReviewSessionPayloadSchema.safeParse(next).success).toBe(true)
})

test('a patch whose result would be too large changes nothing', () => {
  // 150 tables fit into one patch. The prefix keeps the two sets apart, so together they make 300
  // and fail only after merging.
  const tables = (name: string) =>
    Object.fromEntries(Array.from({ length: 150 }, (_, index) => [`${name}${index}`, { rows: {}, columns: {} }]))
  const session = applied(emptyReviewSession(), { tables: tables('a') })
  expect(applyReviewSessionPatch(session, { tables: tables('b') })).toEqual({
    status: 'refused',
    reason: 'at most 200 tables',
  })
})

test('what has left the deck is forgotten, unless the window says nothing about it', () => {
  const session = applied(emptyReviewSession(), {
    byFind: { kept: accept, gone: accept },
    spotsByFind: { kept: { a: accept, b: accept }, gone: { c: accept } },
    tables: { sales: { rows: {}, columns: {} } },
    tableDecisions: { cells: { 'sales:1': 'accept', 'sales:2': 'accept' } },
  })
  // Names neither tables nor table decisions, so both must come through unchanged.
  const live = { finds: ['kept'], spotsByFind: { kept: ['a'] } }
  const dropped = dropVanishedDecisions(session, live)
  expect([dropped.byFind, dropped.spotsByFind]).toEqual([{ kept: accept }, { kept: { a: accept } }])
  expect([dropped.tables, dropped.tableDecisions]).toEqual([session.tables, session.tableDecisions])
  // An empty `tableIds` does say something: no table is left. For the cells, only the listed one
  // stays.
  const told = dropVanishedDecisions(session, { ...live, tableIds: [], tableDecisionKeys: { cells: ['sales:1'] } })
  expect([told.tables, told.tableDecisions?.cells]).toEqual([{}, { 'sales:1': 'accept' }])
})

test('an operation is undone once, and gives each spot what it held before', () => {
  const whole: DecidedRow = { find: '507', spotIds: ['a', 'b'], isWholeFind: true, held: literal }
  const single: DecidedRow = { find: '2.4%', spotIds: ['c'], isWholeFind: false, held: undefined }
  // Both spots of the whole find lead to the same row, as `undoPatch` expects of its lookup.
  const rows = new Map([whole, single].flatMap((row) => row.spotIds.map((id) => [id, row] as const)))
  const before = applied(emptyReviewSession(), { byFind: { '507': literal } })
  const operation = { id: 'first', at: new Date(0), kind: 'accept' }
  // The journal records `literal` for `a` and `b`, and null for `c`, which held nothing.
  const decided = applied(before, decisionPatch([whole, single], accept, operation))
  expect([decided.byFind, decided.spotsByFind]).toEqual([{ '507': accept }, { '2.4%': { c: accept } }])
  const last = lastOperation(decided)
  const undone =
    last &&
    applied(
      decided,
      undoPatch(last, (id) => rows.get(id)),
    )
  // `a` and `b` both write `literal` back to their find, which gives the same result as once. The
  // null for `c` clears its decision, and its find goes with it.
  expect([undone?.byFind, undone?.spotsByFind]).toEqual([before.byFind, {}])
  // The entry is still in the journal, but is skipped as undone.
  expect(undone && lastOperation(undone)).toBeUndefined()
})

test('each box shows its state', () => {
  // Its token is still there: the status alone makes it need a decision.
  const unsure: ReviewProposal = { ...ORDERS, status: 'likely' }
  // Starts from an unresolved sure match, so each case names only what differs. The parameter type
  // is taken from the function because its interface isn't exported.
  const state = (more: Partial<Parameters<typeof overlayStateOf>[0]>) =>
    overlayStateOf({ proposal: ORDERS, disposition: UNRESOLVED, ...more })
  expect(state({})).toBe('pre-accepted')
  expect(state({ isVerified: true })).toBe('pre-accepted-verified')
  expect(state({ proposal: unsure })).toBe('needs-review')
  // A person's decision counts whatever the status of the proposal.
  expect(state({ proposal: unsure, disposition: accept })).toBe('pre-accepted')
  expect(state({ isInConflict: true })).toBe('conflict')
  // Fixed text isn't filled by a field, so the collision doesn't show.
  expect(state({ isInConflict: true, disposition: literal })).toBe('literal')
  // `false` differs from leaving it out: without the flag, this spot would show as pre-accepted.
  expect(state({ isMarkerInDeck: false })).toBe('drift')
  expect(state({ isLocked: true })).toBe('locked')
  expect(isAttentionState('drift')).toBe(true)
})

test('spots of one text collide when different fields are to fill them', () => {
  // The token in the decision overrides that of `ORDERS`, so the spots can share a proposal and
  // still differ.
  const spot = (id: string, token: string, kind: 'rebind' | 'human_input' = 'rebind') => ({
    id,
    proposal: ORDERS,
    disposition: { kind, token },
  })
  // Every spot that takes part is reported, not just the second one.
  expect([...conflictingSpots([spot('a', 'orders'), spot('b', 'unique_customers')])]).toEqual(['a', 'b'])
  expect(conflictingSpots([spot('a', 'orders'), spot('b', 'orders')]).size).toBe(0)
  // A text written by a person isn't counted among the fields, which leaves one token and no
  // collision.
  expect(conflictingSpots([spot('a', 'orders'), spot('b', 'next_steps', 'human_input')]).size).toBe(0)
})
