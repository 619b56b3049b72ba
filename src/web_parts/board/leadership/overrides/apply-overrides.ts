/*
 * Lays the stored changes of a board over the figures of its sheet, and reports for each change
 * what became of it. Changes are sorted once and then split by entity; rows go through additions,
 * edits and removals, while assumptions have two paths of their own. A change is applied when the
 * current value equals the one it was made against, stale when that value has moved on, and
 * orphaned when it has no usable target or value. The given input isn't altered: changed rows and
 * assumptions are put into a new one, beside the marks and the removed rows.
 */
import type { AgencyModelInput } from '../model/agency-input'
import {
  type CockpitAssumptionKey,
  type CockpitAssumptionValues,
  cockpitAssumptionsOf,
  isAssumptionKey,
  isCockpitAssumptionKey,
} from '../model/assumptions'
import type {
  BoardRemovedRow,
  LeadershipOverride,
  OverrideEntity,
  OverrideMark,
  OverrideMarkState,
  OverrideRowEntity,
} from './leadership-override'
import { ZELNOR_COMMISSIONS_SCALE_DEFAULT, ZELNOR_COMMISSIONS_SCALE_KEY } from './override-fields'
import { isAddedOverrideKey } from './override-keys'
import { CLIENT_ROWS, LEADERSHIP_ROWS, type OverrideRowKind, PRODUCTION_ROWS, ROSTER_ROWS } from './override-rows'

const ENTITY_ORDER: Readonly<Record<OverrideEntity, number>> = {
  client: 0,
  roster: 1,
  production: 2,
  leadership: 3,
  assumption: 4,
}

export type AppliedOverrides = {
  readonly input: AgencyModelInput
  readonly marks: readonly OverrideMark[]
  readonly removed: readonly BoardRemovedRow[]
}

/** The changes of a board over what its sheet gives. */
export function applyLeadershipOverrides(
  input: AgencyModelInput,
  overrides: readonly LeadershipOverride[],
): AppliedOverrides {
  // Without changes the caller gets the same input object back.
  if (overrides.length === 0) return { input, marks: [], removed: [] }
  const sorted = overrides.toSorted(compareTargets)
  const changesOf = (entity: OverrideEntity) => sorted.filter((change) => change.entity === entity)
  // Shared by the steps below, which append to it as they go.
  const found: Found = { marks: [], removed: [] }
  const clients = applyToRows('client', input.clients, changesOf('client'), CLIENT_ROWS, found)
  const roster = applyToRows('roster', input.roster, changesOf('roster'), ROSTER_ROWS, found)
  const production = applyToRows('production', input.production, changesOf('production'), PRODUCTION_ROWS, found)
  const leadership = applyToRows('leadership', input.leadership, changesOf('leadership'), LEADERSHIP_ROWS, found)
  const assumptions = applyToAssumptions(input.assumptions, changesOf('assumption'), found.marks)
  // Gets the whole input as the sheet gave it, without the changes applied above.
  const cockpit = applyToCockpitAssumptions(input, changesOf('assumption'), found.marks)
  return {
    input: { ...input, clients, roster, production, leadership, assumptions, ...(cockpit && { cockpit }) },
    marks: found.marks.toSorted(compareTargets),
    removed: found.removed,
  }
}

/**
 * The order of changes and of their marks. Added rows stand in this order too, so the keys of the rows can be told from
 * the marks.
 */
function compareTargets(one: LeadershipOverride, other: LeadershipOverride): number {
  // The version comes last, so several changes of one field are applied from the oldest to the
  // newest, each on the result of the one before.
  return (
    ENTITY_ORDER[one.entity] - ENTITY_ORDER[other.entity] ||
    compareTexts(one.key, other.key) ||
    compareTexts(one.field, other.field) ||
    one.version - other.version
  )
}

function compareTexts(one: string, other: string): number {
  if (one === other) return 0
  // Plain comparison of the strings doesn't depend on a locale, so the order is the same wherever
  // this runs.
  return one < other ? -1 : 1
}

type ResolvedOverride = { readonly value: unknown; readonly applied: boolean; readonly stale: boolean }

/** A change holds for as long as its source has the value that it was made against. */
function resolveOverride(
  sourceValue: unknown,
  { value, madeAgainst }: Pick<LeadershipOverride, 'value' | 'madeAgainst'>,
): ResolvedOverride {
  // Both sides are normalised, so a change made against an empty cell still holds whether the
  // source now gives `undefined`, an empty text or `NaN`.
  const source = valueOrNull(sourceValue)
  return source === valueOrNull(madeAgainst)
    ? { value, applied: true, stale: false }
    : { value: source, applied: false, stale: true }
}

/** An empty cell, and a figure that is no number, are no value. */
function valueOrNull(value: unknown): unknown {
  // Zero and `false` are values and pass through.
  const isPresent = value !== undefined && value !== '' && !Number.isNaN(value)
  return isPresent ? value : null
}

/** How much of the forecast commissions a Zelnor Budget board counts, in percent. */
export function commissionsScalePct(overrides: readonly LeadershipOverride[]): number {
  // Takes the first such change in the order given; this list isn't sorted here.
  const change = overrides.find(isCommissionsScale)
  if (!change || !isFiniteNumber(change.value)) return ZELNOR_COMMISSIONS_SCALE_DEFAULT
  // The sheet has no cell for this scale, so the default plays the part of the source. A change
  // made against another default is ignored.
  const { applied } = resolveOverride(ZELNOR_COMMISSIONS_SCALE_DEFAULT, change)
  return applied ? change.value : ZELNOR_COMMISSIONS_SCALE_DEFAULT
}

function isCommissionsScale({ entity, key, field }: LeadershipOverride): boolean {
  return entity === 'assumption' && key === ZELNOR_COMMISSIONS_SCALE_KEY && field === 'value'
}

function markFor(
  change: LeadershipOverride,
  state: OverrideMarkState,
  sourceValue: unknown,
  movedToKey?: string,
): OverrideMark {
  return {
    ...(movedToKey !== undefined && { movedToKey }),
    entity: change.entity,
    key: change.key,
    field: change.field,
    state,
    value: change.value,
    sourceValue: sourceValue ?? null,
    madeAgainst: change.madeAgainst,
    previousValue: change.previousValue,
    ...authorOf(change),
  }
}

function authorOf({ version, updatedBy, updatedByName, updatedAt }: LeadershipOverride) {
  return { version, updatedBy, updatedByName, updatedAt }
}

/**
 * The arrays are filled in place by the functions that receive them.
 */
type Found = { readonly marks: OverrideMark[]; readonly removed: BoardRemovedRow[] }
/** `source` is the row before the changes. */
type Entry<Row> = { readonly key: string; readonly source: Row; row: Row; isRemoved: boolean }

/** Additions come first, so that edits and removals find the added rows. */
function applyToRows<Row extends object>(
  entity: OverrideRowEntity,
  rows: Row[],
  changes: readonly LeadershipOverride[],
  kind: OverrideRowKind<Row>,
  { marks, removed }: Found,
): Row[] {
  if (changes.length === 0) return rows
  const entries = rows.map((row): Entry<Row> => ({ key: kind.key(row), source: row, row, isRemoved: false }))
  const byKey = new Map<string, Entry<Row>>()
  // Where two rows have the same key, the first takes the changes. The others are still returned,
  // untouched.
  for (const entry of entries) if (!byKey.has(entry.key)) byKey.set(entry.key, entry)

  for (const change of changes.filter(({ field }) => field === 'added')) {
    const { key } = change
    // An addition fails if its key isn't of the added kind, if a row already has it, or if
    // `kind.added` can't build a row from the value.
    const row = isAddedOverrideKey(key) && !byKey.has(key) ? kind.added(key, change.value) : null
    marks.push(markFor(change, row ? 'applied' : 'orphaned', null))
    if (!row) continue
    const entry = { key, source: row, row, isRemoved: false }
    entries.push(entry)
    // Registered at once, so a second addition with this key is orphaned and later edits find the
    // row.
    byKey.set(key, entry)
  }
  // Edits run before removals, so the name in the removed list includes an edited name.
  for (const change of changes.filter(({ field }) => field !== 'added' && field !== 'removed')) {
    const entry = byKey.get(change.key)
    marks.push(entry ? editEntry(entry, change, kind) : markOfMoved(change, entries, kind))
  }
  for (const change of changes.filter(({ field }) => field === 'removed')) {
    const entry = byKey.get(change.key)
    // Just the value `true` removes a row. What the removal was made against isn't compared.
    const isRemoval = entry !== undefined && change.value === true
    marks.push(markFor(change, isRemoval ? 'applied' : 'orphaned', null))
    if (!isRemoval) continue
    entry.isRemoved = true
    removed.push({ entity, key: change.key, name: kind.name(entry.row), ...authorOf(change) })
  }
  // Rows are marked and dropped at the end, which keeps sheet order with the additions after it.
  return entries.filter(({ isRemoved }) => !isRemoved).map(({ row }) => row)
}

function editEntry<Row extends object>(
  entry: Entry<Row>,
  change: LeadershipOverride,
  kind: OverrideRowKind<Row>,
): OverrideMark {
  // Read from the row as edited so far. With 100 on the sheet, a change from 100 to 120 and a
  // later one from 120 to 150 both apply; if the later one was made against 100, it is stale with
  // 120 as its source value.
  const sourceValue = fieldValue(entry.row, change.field)
  const resolved = resolveOverride(sourceValue, change)
  if (!resolved.applied) return markFor(change, 'stale', sourceValue)
  const patched = kind.patch(entry.row, change.field, resolved.value)
  // A patch that is refused leaves the row as it was, and the change is orphaned.
  if (patched) entry.row = patched
  return markFor(change, patched ? 'applied' : 'orphaned', sourceValue)
}

/** A change never moves to another row by itself. Where it would still fit, the leader is asked. */
function markOfMoved<Row extends object>(
  change: LeadershipOverride,
  entries: readonly Entry<Row>[],
  kind: OverrideRowKind<Row>,
): OverrideMark {
  // Added rows are left out, since a change whose row has gone from the sheet can have moved just
  // to another row of the sheet.
  const onSheet = entries.filter(({ key }) => !isAddedOverrideKey(key))
  // The search uses the rows before any edits, so other changes to a candidate can't affect
  // whether this one fits.
  const row = kind.moved?.(
    change.key,
    onSheet.map(({ source }) => source),
  )
  // Compared by identity, so `moved` has to return one of the rows it was given, not a copy.
  const movedToKey = onSheet.find(({ source }) => source === row)?.key
  if (!row || movedToKey === undefined) return markFor(change, 'orphaned', null)
  const sourceValue = fieldValue(row, change.field)
  // Being made against nothing is no evidence of a match, because it would fit any row with that
  // cell empty. A change made against 100 is offered the new row if that row has 100 there.
  const fits = resolveOverride(sourceValue, change).applied && valueOrNull(change.madeAgainst) !== null
  return fits ? markFor(change, 'stale', sourceValue, movedToKey) : markFor(change, 'orphaned', null)
}

/** `null` where the row has nothing. */
export function fieldValue(row: object, field: string): unknown {
  // Looks through the row's own entries, so a field called "constructor" gives `null` and not
  // something inherited.
  return valueOrNull(Object.entries(row).find(([name]) => name === field)?.[1])
}

function applyToAssumptions(
  assumptions: AgencyModelInput['assumptions'],
  changes: readonly LeadershipOverride[],
  marks: OverrideMark[],
): AgencyModelInput['assumptions'] {
  let applied = assumptions
  for (const change of changes) {
    const { key, field, value } = change
    // These get their marks in `applyToCockpitAssumptions`; handling them here too would mark them
    // twice.
    if (isCockpitAssumptionKey(key)) continue
    // Just the mark is made here. The scale isn't written into the assumptions;
    // `commissionsScalePct` works out the value.
    if (isCommissionsScale(change) && isFiniteNumber(value)) {
      const resolved = resolveOverride(ZELNOR_COMMISSIONS_SCALE_DEFAULT, change)
      marks.push(markFor(change, resolved.applied ? 'applied' : 'stale', ZELNOR_COMMISSIONS_SCALE_DEFAULT))
    } else if (field !== 'value' || !isAssumptionKey(key) || !isFiniteNumber(value)) {
      // A commissions scale whose value is no finite number ends up here as well.
      marks.push(markFor(change, 'orphaned', null))
    } else {
      // Taken from the running result, so a later change of the same key is checked against the
      // earlier one.
      const sourceValue = applied[key]
      const resolved = resolveOverride(sourceValue, change)
      // Copied on each change, because `applied` starts out as the caller's own object.
      if (resolved.applied) applied = { ...applied, [key]: value }
      marks.push(markFor(change, resolved.applied ? 'applied' : 'stale', sourceValue))
    }
  }
  return applied
}

type Cockpit = NonNullable<AgencyModelInput['cockpit']>

/** `null` without a change on one of them. */
function applyToCockpitAssumptions(
  input: AgencyModelInput,
  changes: readonly LeadershipOverride[],
  marks: OverrideMark[],
): Cockpit | null {
  const own = changes.flatMap((change) => (isCockpitAssumptionKey(change.key) ? [{ change, key: change.key }] : []))
  // The caller then keeps the input's cockpit as it is, and doesn't fill one in from the sheet.
  if (own.length === 0) return null
  // A copy that the loop can write to, starting from the values that hold without changes.
  const assumptions: Record<CockpitAssumptionKey, number | null> = { ...cockpitAssumptionsOf(input) }
  for (const { change, key } of own) {
    const { field, value } = change
    if (field !== 'value' || !isFiniteNumber(value)) {
      marks.push(markFor(change, 'orphaned', null))
      continue
    }
    // As with the rows, this is the value after earlier changes, and it goes into the mark before
    // the new one is written.
    const sourceValue = assumptions[key]
    const resolved = resolveOverride(sourceValue, change)
    if (resolved.applied) assumptions[key] = value
    marks.push(markFor(change, resolved.applied ? 'applied' : 'stale', sourceValue))
  }
  return { assumptions: assumptions satisfies CockpitAssumptionValues }
}

function isFiniteNumber(value: unknown): value is number {
  // `NaN` and the infinities are refused, so they can't get into the model through an assumption.
  return typeof value === 'number' && Number.isFinite(value)
}
