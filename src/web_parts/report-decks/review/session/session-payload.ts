import { z } from 'zod'
import { rowDispositionSchema } from './review-proposal'

// The stored review of one deck. Older versions are still read, and lifted to the current one.

const REVIEW_SESSION_PAYLOAD_VERSION = 5

export const MAX_DURABLE_JOURNAL_ENTRIES = 50
export const MAX_JOURNAL_SPOTS_PER_ENTRY = 200
const MAX_ADDED_REPLACEMENTS = 500
const MAX_ADDED_SPOTS = 500
export const MAX_DURABLE_TABLES = 200
export const MAX_DURABLE_TABLE_CELL_DECISIONS = 5000
export const MAX_DURABLE_TABLE_COLUMN_DECISIONS = 1000
export const MAX_DURABLE_DUPLICATE_AXIS_DECISIONS = 5000
export const MAX_DURABLE_CONFIRMED_FINDS = 5000
export const MAX_DURABLE_CONFIRMED_SPOTS_PER_FIND = 500
export const MAX_DURABLE_CONFIRMED_CELLS = 5000
const MAX_DURABLE_SPOT_NUMBERS = 5000
const MAX_SPOT_NUMBER = 1_000_000

const text = (max: number) => z.string().min(1).max(max)
export const findSchema = text(2000)
export const spotIdSchema = text(512)
/** Of a cell or a column of a table. */
export const tableKeySchema = text(2000)
const tokenSchema = text(512)

/** A map with at most so many keys. `label` names them in the message. */
export function boundedMap<Key extends z.ZodType<string>, Value extends z.ZodType>(
  key: Key,
  value: Value,
  max: number,
  label: string,
) {
  return z.record(key, value).refine((map) => Object.keys(map).length <= max, `at most ${max} ${label}`)
}

/** A text that the person added to those that a field replaces. */
const addedReplacementSchema = z.object({ find: findSchema, token: tokenSchema })

/** Where the person is in going through the deck. */
export const reviewSessionWalkSchema = z.object({
  slideIndex: z.int().min(0),
  find: findSchema.nullable(),
  isFinished: z.boolean(),
})

/** What fills the rows and the columns of a table, by their headings. */
export const durableTableSessionSchema = z.object({
  rows: z.record(findSchema, tokenSchema),
  columns: z.record(findSchema, tokenSchema),
  /** The window that wrote it last. It names no person. */
  viewerId: text(128).optional(),
})
const durableTablesSchema = boundedMap(spotIdSchema, durableTableSessionSchema, MAX_DURABLE_TABLES, 'tables')

const confirmed = z.literal(true)
const durableConfirmationsSchema = z.object({
  byFind: boundedMap(findSchema, confirmed, MAX_DURABLE_CONFIRMED_FINDS, 'confirmed finds'),
  spotsByFind: boundedMap(
    findSchema,
    boundedMap(spotIdSchema, confirmed, MAX_DURABLE_CONFIRMED_SPOTS_PER_FIND, 'confirmed spots per find'),
    MAX_DURABLE_CONFIRMED_FINDS,
    'confirmed finds',
  ),
  cells: boundedMap(tableKeySchema, confirmed, MAX_DURABLE_CONFIRMED_CELLS, 'confirmed cells'),
})

export function emptyDurableConfirmations(): z.infer<typeof durableConfirmationsSchema> {
  return { byFind: {}, spotsByFind: {}, cells: {} }
}

/** A figure that the generation missed, and a person marked on its slide. */
export const durableAddedSpotsSchema = z
  .object({ id: spotIdSchema, find: findSchema, slideIndex: z.int().min(0), objectId: spotIdSchema })
  .array()
  .max(MAX_ADDED_SPOTS)

export const tableDecisionVerbSchema = z.enum(['accept', 'literal', 'dismiss'])
export const duplicateAxisDecisionVerbSchema = z.literal('kept')

const durableTableDecisionsSchema = z.object({
  cells: boundedMap(tableKeySchema, tableDecisionVerbSchema, MAX_DURABLE_TABLE_CELL_DECISIONS, 'table cell decisions'),
  columns: boundedMap(
    tableKeySchema,
    tableDecisionVerbSchema,
    MAX_DURABLE_TABLE_COLUMN_DECISIONS,
    'table column decisions',
  ),
  duplicateAxisGroups: boundedMap(
    tableKeySchema,
    duplicateAxisDecisionVerbSchema,
    MAX_DURABLE_DUPLICATE_AXIS_DECISIONS,
    'duplicate axis decisions',
  ).optional(),
})

const spotNumber = z.int().min(1).max(MAX_SPOT_NUMBER)
export const durableSpotNumberingSchema = z.object({
  numberByKey: boundedMap(tableKeySchema, spotNumber, MAX_DURABLE_SPOT_NUMBERS, 'spot numbers'),
  /** The next number to hand out. None is used twice. */
  next: spotNumber,
})

const decisionProvenanceSchema = z.enum(['person', 'agent'])
const decidedFromSchema = z.object({ source: z.enum(['spoken', 'typed']), text: text(2000) })

const spotOpJournalEntrySchema = z.object({
  id: text(128),
  /** An ISO timestamp. */
  at: text(64),
  /** The operation's name. It may be one that only a newer version knows: undoing reads `before` alone. */
  kind: text(64),
  decidedBy: decisionProvenanceSchema,
  /** The person's words, where an instruction caused the operation. */
  utterance: decidedFromSchema.optional(),
  before: z
    .object({ spotId: spotIdSchema, prior: rowDispositionSchema.nullable() })
    .array()
    .max(MAX_JOURNAL_SPOTS_PER_ENTRY),
  undone: z.literal(true).optional(),
})
export const durableOpJournalSchema = spotOpJournalEntrySchema.array().max(MAX_DURABLE_JOURNAL_ENTRIES)

const version2 = z.object({
  v: z.literal(2),
  byFind: z.record(findSchema, rowDispositionSchema),
  spotsByFind: z.record(findSchema, z.record(spotIdSchema, rowDispositionSchema)),
  added: addedReplacementSchema.array().max(MAX_ADDED_REPLACEMENTS),
  walk: reviewSessionWalkSchema,
})
const version3 = version2.extend({ v: z.literal(3), tables: durableTablesSchema })
const version4 = version3.extend({ v: z.literal(4), confirmations: durableConfirmationsSchema })
export const reviewSessionPayloadSchema = version4.extend({
  v: z.literal(REVIEW_SESSION_PAYLOAD_VERSION),
  addedSpots: durableAddedSpotsSchema,
  tableDecisions: durableTableDecisionsSchema.optional(),
  numbering: durableSpotNumberingSchema.optional(),
  opLog: durableOpJournalSchema.optional(),
})

export const storedReviewSessionPayloadSchema = z.discriminatedUnion('v', [
  version2,
  version3,
  version4,
  reviewSessionPayloadSchema,
])

export type StoredReviewSessionPayload = z.infer<typeof storedReviewSessionPayloadSchema>
export type ReviewSessionPayload = z.infer<typeof reviewSessionPayloadSchema>
export type SpotOpJournalEntry = z.infer<typeof spotOpJournalEntrySchema>

export function upgradeReviewSessionPayload(stored: StoredReviewSessionPayload): ReviewSessionPayload {
  if (stored.v === REVIEW_SESSION_PAYLOAD_VERSION) return stored
  return {
    ...stored,
    v: REVIEW_SESSION_PAYLOAD_VERSION,
    tables: stored.v === 2 ? {} : stored.tables,
    confirmations: stored.v === 4 ? stored.confirmations : emptyDurableConfirmations(),
    addedSpots: [],
  }
}

export function emptyReviewSession(): ReviewSessionPayload {
  return {
    v: REVIEW_SESSION_PAYLOAD_VERSION,
    byFind: {},
    spotsByFind: {},
    added: [],
    walk: { slideIndex: 0, find: null, isFinished: false },
    tables: {},
    confirmations: emptyDurableConfirmations(),
    addedSpots: [],
  }
}
