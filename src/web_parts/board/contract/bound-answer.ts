/*
 * Turns the untyped answer for a board into typed maps and looks entries up in them.
 * `parseA2uiBind` insists on a record of sources and treats the other three sections as optional.
 * Sources are read by hand, because a failed one is kept with its error, while the other sections
 * go through `readEach` with a zod schema. Pointers are then resolved against the parsed result,
 * where a denied entry can be told from one that merely failed.
 */
import { z } from 'zod'
import { orNull } from '../../../bridge/or-null'
import { type ResolvedControls, resolvedControlSchema } from './resolved-controls'
import { a2uiPointerKey, ownEntry } from './surface-spec'

/** What the server bound to a board. A part that can't be read costs only itself. */

/** Stands as the error of an entry that this viewer may not see. Its card isn't drawn at all. */
export const A2UI_ACCESS_DENIED = 'access_denied'

export type A2uiBoundAccount = { readonly connector: string; readonly id: string; readonly name: string }

/**
 * `data` stays unknown: nothing here checks its shape, so whoever uses it has to.
 */
export type A2uiBoundSource =
  | { readonly ok: true; readonly data: unknown; readonly account?: A2uiBoundAccount }
  | { readonly ok: false; readonly error: string }

export const boundInsightsSchema = z.looseObject({
  /** Markdown. */
  lines: z.array(z.string()),
  /** An instant, as text. */
  writtenAt: z.string(),
})
export type BoundInsights = z.infer<typeof boundInsightsSchema>

/** The small line under a figure. `series` is a trend series. */
export const boundTileTrendSchema = z.object({
  series: z.looseObject({
    points: z.array(z.object({ label: z.string(), value: z.number(), inProgress: z.literal(true).optional() })).min(1),
    isMoney: z.boolean(),
    currency: orNull(z.string()),
    unit: orNull(z.string()),
    isPercent: z.literal(true).optional(),
    notes: z.array(z.string()).optional(),
  }),
  grain: z.enum(['day', 'week', 'month']),
})
/**
 * `inProgress` and `isPercent` are either true or absent. An explicit false fails the schema, as
 * an empty `points` does, and the whole small line is dropped.
 */
export type BoundTileTrend = z.infer<typeof boundTileTrendSchema>

export type A2uiBound = {
  readonly sources: Readonly<Record<string, A2uiBoundSource>>
  readonly controls?: ResolvedControls
  readonly insights?: Readonly<Record<string, BoundInsights>>
  readonly sparklines?: Readonly<Record<string, BoundTileTrend>>
}

/** `null` when the value is no answer for a board. */
export function parseA2uiBind(value: unknown): A2uiBound | null {
  const sources = readBoundSources(value)
  // `readBoundSources` has already refused a value that is no record; the second check narrows the
  // type for the reads below.
  if (!sources || !isRecord(value)) return null
  const controls = readResolvedControls(value)
  const insights = readBoundInsights(value)
  const sparklines = readBoundSparklines(value)
  // Spreading null adds no key, so a section that wasn't a record is absent. One whose entries all
  // failed is still there as an empty record.
  return { sources, ...(controls && { controls }), ...(insights && { insights }), ...(sparklines && { sparklines }) }
}

function readBoundSources(value: unknown): A2uiBound['sources'] | null {
  if (!isRecord(value) || !isRecord(value.sources)) return null
  const entries = Object.entries(value.sources).flatMap(([key, entry]) => {
    const source = readBoundSource(entry)
    return source ? [[key, source] as const] : []
  })
  return Object.fromEntries(entries)
}

export function readBoundSource(entry: unknown): A2uiBoundSource | null {
  if (!isRecord(entry)) return null
  // The fallback text differs from `A2UI_ACCESS_DENIED`, so a failure without a readable error
  // never counts as denied.
  if (entry.ok === false) return { ok: false, error: typeof entry.error === 'string' ? entry.error : 'bind failed' }
  // Only a real `true` counts as success. An entry with `ok: 'yes'` is dropped.
  if (entry.ok !== true) return null
  const account = readBoundSourceAccount(entry)
  return { ok: true, data: entry.data, ...(account && { account }) }
}

function readBoundSourceAccount(entry: Readonly<Record<string, unknown>>): A2uiBoundAccount | null {
  if (!isRecord(entry.account)) return null
  const { connector, id, name } = entry.account
  const isAccount = typeof connector === 'string' && typeof id === 'string' && typeof name === 'string'
  // All three fields or no account: with an id of 1 instead of '1' the source stays, but without
  // its account.
  return isAccount ? { connector, id, name } : null
}

function readResolvedControls(value: Readonly<Record<string, unknown>>): ResolvedControls | null {
  return readEach(value.controls, resolvedControlSchema)
}

function readBoundInsights(value: Readonly<Record<string, unknown>>): A2uiBound['insights'] | null {
  return readEach(value.insights, boundInsightsSchema)
}

function readBoundSparklines(value: Readonly<Record<string, unknown>>): A2uiBound['sparklines'] | null {
  return readEach(value.sparklines, boundTileTrendSchema)
}

function readEach<Entry>(record: unknown, schema: z.ZodType<Entry>): Record<string, Entry> | null {
  if (!isRecord(record)) return null
  const entries = Object.entries(record).flatMap(([key, value]) => {
    const read = schema.safeParse(value)
    // Takes the schema's output and not the raw value, because parsing fills in what is missing,
    // as a `currency` of null.
    return read.success ? [[key, read.data] as const] : []
  })
  return Object.fromEntries(entries)
}

/** The entry that a component's pointer names, or nothing when the answer holds none. */
export function resolveA2uiBoundSource(bound: A2uiBound, pointer: string): A2uiBoundSource | undefined {
  return ownEntry(bound.sources, a2uiPointerKey(pointer))
}

export function isA2uiSourceDenied(entry: A2uiBoundSource | undefined): boolean {
  // A missing entry is not a denied one, so `undefined` gives false.
  return entry?.ok === false && entry.error === A2UI_ACCESS_DENIED
}

/** A list is no record. */
export function isRecord(value: unknown): value is Readonly<Record<string, unknown>> {
  // `typeof null` is 'object' too, so null needs its own check.
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
