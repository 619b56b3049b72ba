/*
 * Merges changes into a stored review and returns new objects, so the session passed in stays as
 * it was. A patch in the shape of the schema goes through `applyReviewSessionPatch`, which merges
 * it part by part and then checks the whole result before handing it on. `dropVanishedDecisions`
 * works from a report of the live deck instead and filters out decisions whose target is gone.
 * Both rest on the small map helpers at the end, which rebuild objects from their entries, because
 * many keys are texts from slides and can equal names such as "constructor".
 */
import { z } from 'zod'
import { ownEntry } from '../../../board/contract/surface-spec'
import { rowDispositionSchema } from './review-proposal'
import {
  boundedMap,
  duplicateAxisDecisionVerbSchema,
  durableAddedSpotsSchema,
  durableOpJournalSchema,
  durableSpotNumberingSchema,
  durableTableSessionSchema,
  findSchema,
  MAX_DURABLE_CONFIRMED_CELLS,
  MAX_DURABLE_CONFIRMED_FINDS,
  MAX_DURABLE_CONFIRMED_SPOTS_PER_FIND,
  MAX_DURABLE_DUPLICATE_AXIS_DECISIONS,
  MAX_DURABLE_JOURNAL_ENTRIES,
  MAX_DURABLE_TABLE_CELL_DECISIONS,
  MAX_DURABLE_TABLE_COLUMN_DECISIONS,
  MAX_DURABLE_TABLES,
  type ReviewSessionPayload,
  reviewSessionPayloadSchema,
  reviewSessionWalkSchema,
  type SpotOpJournalEntry,
  spotIdSchema,
  tableDecisionVerbSchema,
  tableKeySchema,
} from './session-payload'

// What changes a stored review: the patch of one window, and a report of what the deck still holds. In a patch's maps a
// value sets, null clears, and what is left out stays as it is.

const disposition = rowDispositionSchema.nullable()
/**
 * A confirmation is either there or not: `true` sets it and null takes it back. `false` is
 * rejected, so "not confirmed" has one form.
 */
const confirmed = z.literal(true).nullable()

/**
 * Every part is optional, and so are the groups inside `confirmations` and `tableDecisions`, so a
 * window can send one changed map alone. The limits here bound the patch by itself. What it adds
 * up to with the stored maps is checked after merging.
 */
export const reviewSessionPatchSchema = z
  .object({
    byFind: z.record(findSchema, disposition),
    spotsByFind: z.record(findSchema, z.record(spotIdSchema, disposition)),
    /** Replaces the stored list, as `addedSpots` does. */
    added: reviewSessionPayloadSchema.shape.added,
    walk: reviewSessionWalkSchema.partial(),
    numbering: durableSpotNumberingSchema,
    /** Added to the stored entries. */
    opLog: durableOpJournalSchema,
    tables: boundedMap(spotIdSchema, durableTableSessionSchema.nullable(), MAX_DURABLE_TABLES, 'tables'),
    confirmations: z
      .object({
        byFind: boundedMap(findSchema, confirmed, MAX_DURABLE_CONFIRMED_FINDS, 'confirmed finds'),
        spotsByFind: boundedMap(
          findSchema,
          boundedMap(spotIdSchema, confirmed, MAX_DURABLE_CONFIRMED_SPOTS_PER_FIND, 'confirmed spots per find'),
          MAX_DURABLE_CONFIRMED_FINDS,
          'confirmed finds',
        ),
        cells: boundedMap(tableKeySchema, confirmed, MAX_DURABLE_CONFIRMED_CELLS, 'confirmed cells'),
      })
      .partial(),
    addedSpots: durableAddedSpotsSchema,
    tableDecisions: z
      .object({
        cells: boundedMap(
          tableKeySchema,
          tableDecisionVerbSchema.nullable(),
          MAX_DURABLE_TABLE_CELL_DECISIONS,
          'table cell decisions',
        ),
        columns: boundedMap(
          tableKeySchema,
          tableDecisionVerbSchema.nullable(),
          MAX_DURABLE_TABLE_COLUMN_DECISIONS,
          'table column decisions',
        ),
        duplicateAxisGroups: boundedMap(
          tableKeySchema,
          duplicateAxisDecisionVerbSchema.nullable(),
          MAX_DURABLE_DUPLICATE_AXIS_DECISIONS,
          'duplicate axis decisions',
        ),
      })
      .partial(),
    /** The window that writes. It names no person. */
    viewerId: z.string().trim().min(1).max(128),
  })
  .partial()

export type ReviewSessionPatch = z.infer<typeof reviewSessionPatchSchema>

/** What a window still finds in its deck. It leaves out what it hasn't read, and never sends a part of a list. */
export const livePopulationSchema = z.object({
  finds: findSchema.array().max(5000),
  spotsByFind: z.record(findSchema, spotIdSchema.array().max(500)),
  tableIds: spotIdSchema.array().max(MAX_DURABLE_TABLES).optional(),
  tableDecisionKeys: z
    .object({
      cells: tableKeySchema.array().max(MAX_DURABLE_TABLE_CELL_DECISIONS),
      columns: tableKeySchema.array().max(MAX_DURABLE_TABLE_COLUMN_DECISIONS),
    })
    .partial()
    .optional(),
})

export type LivePopulation = z.infer<typeof livePopulationSchema>

export type PatchOutcome =
  | { readonly status: 'applied'; readonly session: ReviewSessionPayload }
  /** The result would be too large to be read again. Nothing is changed. */
  | { readonly status: 'refused'; readonly reason: string }

/**
 * `viewerId` isn't kept on the session itself. It is stamped on the tables that this patch sets,
 * over one that the table brings along. A null table passes through unstamped, so that `merged`
 * still sees the null and removes the table.
 */
export function applyReviewSessionPatch(session: ReviewSessionPayload, patch: ReviewSessionPatch): PatchOutcome {
  const { confirmations, tableDecisions, tables, viewerId } = patch
  const stored = session.tableDecisions
  // `tableDecisions`, `numbering` and `opLog` are optional in the payload. Spreading undefined
  // adds no key, so a session without them stays without them until a patch brings one. `added`
  // and `addedSpots` must arrive as full lists: an empty list replaces the stored one.
  const changed: ReviewSessionPayload = {
    ...session,
    byFind: merged(session.byFind, patch.byFind),
    spotsByFind: mergedMaps(session.spotsByFind, patch.spotsByFind),
    added: patch.added ?? session.added,
    addedSpots: patch.addedSpots ?? session.addedSpots,
    walk: { ...session.walk, ...given(patch.walk) },
    tables: merged(
      session.tables,
      tables && mapValues(tables, (table) => table && { ...table, ...(viewerId && { viewerId }) }),
    ),
    confirmations: {
      byFind: merged(session.confirmations.byFind, confirmations?.byFind),
      spotsByFind: mergedMaps(session.confirmations.spotsByFind, confirmations?.spotsByFind),
      cells: merged(session.confirmations.cells, confirmations?.cells),
    },
    ...(tableDecisions && {
      tableDecisions: {
        cells: merged(stored?.cells ?? {}, tableDecisions.cells),
        columns: merged(stored?.columns ?? {}, tableDecisions.columns),
        duplicateAxisGroups: merged(stored?.duplicateAxisGroups ?? {}, tableDecisions.duplicateAxisGroups),
      },
    }),
    ...(patch.numbering && { numbering: mergedNumbering(session.numbering, patch.numbering) }),
    ...(patch.opLog && { opLog: mergedJournal(session.opLog ?? [], patch.opLog) }),
  }
  // Two valid halves can break a limit together: 3000 stored cell confirmations and 3000 new ones
  // make 6000, over the 5000 allowed.
  const checked = reviewSessionPayloadSchema.safeParse(changed)
  // The merged object is returned, not the parsed copy, so fields that the schema doesn't name
  // aren't stripped here.
  if (checked.success) return { status: 'applied', session: changed }
  return { status: 'refused', reason: checked.error.issues[0]?.message ?? '' }
}

/** Drops the decisions on what the deck no longer holds. */
export function dropVanishedDecisions(session: ReviewSessionPayload, live: LivePopulation): ReviewSessionPayload {
  // The list must be complete: a find that isn't in it loses its decision, its confirmation and
  // those of its spots.
  const finds = new Set(live.finds)
  const keepFinds = <Value>(map: Readonly<Record<string, Value>>) => filtered(map, (find) => finds.has(find))
  const keepSpots = <Value>(map: Readonly<Record<string, Record<string, Value>>>) =>
    withoutEmpty(
      mapValues(keepFinds(map), (spots, find) => {
        // Only the ids listed under this find are kept. If none of its spots remain,
        // `withoutEmpty` removes the find's entry as well.
        const ids = new Set(ownEntry(live.spotsByFind, find))
        return filtered(spots, (id) => ids.has(id))
      }),
    )
  // A list that was left out and an empty one mean different things. Without a list, `known` is
  // undefined and the fallback keeps every key. With `[]`, the set exists, `has` gives false, and
  // every key is dropped.
  const among = (keys: readonly string[] | undefined) => {
    const known = keys && new Set(keys)
    return (key: string) => known?.has(key) ?? true
  }
  // Confirmed cells and cell decisions are filtered by the same list of keys.
  const isLiveCell = among(live.tableDecisionKeys?.cells)
  const { confirmations, tableDecisions } = session
  // What isn't named below passes through, such as the journal, the numbering and the duplicate
  // axis groups. A spot that comes back under the same key therefore finds its old number.
  return {
    ...session,
    byFind: keepFinds(session.byFind),
    spotsByFind: keepSpots(session.spotsByFind),
    tables: filtered(session.tables, among(live.tableIds)),
    confirmations: {
      byFind: keepFinds(confirmations.byFind),
      spotsByFind: keepSpots(confirmations.spotsByFind),
      cells: filtered(confirmations.cells, isLiveCell),
    },
    ...(tableDecisions && {
      tableDecisions: {
        ...tableDecisions,
        cells: filtered(tableDecisions.cells, isLiveCell),
        columns: filtered(tableDecisions.columns, among(live.tableDecisionKeys?.columns)),
      },
    }),
  }
}

type Journal = readonly SpotOpJournalEntry[]

/** Stored entries stay as they are, but learn that they were undone. The oldest make room. */
function mergedJournal(stored: Journal, sent: Journal): SpotOpJournalEntry[] {
  // A map keeps the order of insertion, and setting a known id again leaves it in its place. New
  // entries land at the end.
  const entries = new Map(stored.map((entry) => [entry.id, entry]))
  for (const entry of sent) {
    const known = entries.get(entry.id)
    // For a known id, the `undone` flag is all that is taken from the sent entry. Sending the
    // original again can't clear that flag, because the stored entry wins.
    entries.set(entry.id, known && entry.undone ? { ...known, undone: true } : (known ?? entry))
  }
  // Age is the position in the list; `at` isn't compared.
  return [...entries.values()].slice(-MAX_DURABLE_JOURNAL_ENTRIES)
}

type Numbering = z.infer<typeof durableSpotNumberingSchema>

/** A spot keeps its number. Where two windows gave out the same one, the later spot gets a new one. */
function mergedNumbering(stored: Numbering = { numberByKey: {}, next: 1 }, sent: Numbering): Numbering {
  const numbers = new Map(Object.entries(stored.numberByKey))
  const used = new Set(numbers.values())
  // Starts past all sent numbers, so that a replacement can't take one that a later key in the
  // same patch brings. Stored numbers aren't scanned: `stored.next` has to lie above them already.
  // With `a: 1` and next 2 stored, and `b: 1`, `c: 2` and next 3 sent, this is 3: `b` gets 3, `c`
  // keeps 2, and next ends at 4.
  let next = Math.max(stored.next, sent.next, ...largest(Object.values(sent.numberByKey)))
  for (const [key, number] of Object.entries(sent.numberByKey)) {
    // The stored number wins, even if the window sent another one for this key.
    if (numbers.has(key)) continue
    const isFree = !used.has(number)
    const own = isFree ? number : next
    if (!isFree) next += 1
    numbers.set(key, own)
    // Also catches two sent keys that share a number: the second one finds it used.
    used.add(own)
  }
  return { numberByKey: Object.fromEntries(numbers), next }
}

/** One past the largest number, if there is any. */
function largest(numbers: readonly number[]): readonly number[] {
  // `reduce` without a start value throws on an empty list. The result is a list so that it can be
  // spread into `Math.max`, where an empty one adds no argument.
  return numbers.length === 0 ? [] : [numbers.reduce((a, b) => Math.max(a, b)) + 1]
}

type Entries<Value> = Readonly<Record<string, Value>>

/**
 * Clearing a key that isn't stored does nothing.
 */
function merged<Value>(stored: Entries<Value>, changes: Entries<Value | null> | undefined): Record<string, Value> {
  const map = new Map(Object.entries(stored))
  for (const [key, value] of Object.entries(changes ?? {})) {
    if (value === null) map.delete(key)
    else map.set(key, value)
  }
  return Object.fromEntries(map)
}

function mergedMaps<Value>(stored: Entries<Entries<Value>>, changes: Entries<Entries<Value | null>> | undefined) {
  // Merges inside each find, so a patch for one spot leaves its siblings alone. A find that has
  // nothing stored starts from an empty map.
  const changed = mapValues(changes ?? {}, (inner, key) => merged(ownEntry(stored, key) ?? {}, inner))
  // Changed finds come last and so replace their stored copies. When the last spot of a find is
  // cleared, the find goes too.
  return withoutEmpty({ ...mapValues(stored, (inner) => ({ ...inner })), ...changed })
}

function filtered<Value>(map: Entries<Value>, keeps: (key: string) => boolean): Record<string, Value> {
  return Object.fromEntries(Object.entries(map).filter(([key]) => keeps(key)))
}

function withoutEmpty<Value extends object>(map: Entries<Value>): Record<string, Value> {
  return Object.fromEntries(Object.entries(map).filter(([, inner]) => Object.keys(inner).length > 0))
}

function mapValues<Value, Result>(map: Entries<Value>, change: (value: Value, key: string) => Result) {
  return Object.fromEntries(Object.entries(map).map(([key, value]) => [key, change(value, key)] as const))
}

/** Without the fields that are there but undefined: they would replace stored ones. */
function given<Fields extends object>(fields: Fields | undefined): Partial<Fields> {
  // Null is kept, because `walk.find` uses it as a value: no find is selected.
  return Object.fromEntries(Object.entries(fields ?? {}).filter(([, value]) => value !== undefined)) as Partial<Fields> // The same fields, fewer.
}
