import { z } from 'zod'

/**
 * What leaders change on the board is never written to the sheet. It is stored with the board: one override for each
 * cell, with the value that its source had at the time.
 */

export const OVERRIDE_ROW_ENTITIES = ['client', 'roster', 'production', 'leadership'] as const
export type OverrideRowEntity = (typeof OVERRIDE_ROW_ENTITIES)[number]

const OVERRIDE_ENTITIES = [...OVERRIDE_ROW_ENTITIES, 'assumption'] as const
export type OverrideEntity = (typeof OVERRIDE_ENTITIES)[number]

/** A cell. */
export type OverrideTarget = { readonly entity: OverrideEntity; readonly key: string; readonly field: string }

const authorFields = {
  /** Rises with every change and every reset of the cell. */
  version: z.number(),
  updatedBy: z.string().nullable(),
  updatedByName: z.string().nullable(),
  updatedAt: z.string(),
}

export const leadershipOverrideSchema = z.object({
  entity: z.enum(OVERRIDE_ENTITIES),
  key: z.string(),
  field: z.string(),
  value: z.unknown(),
  /** What the source had when the change was made. */
  madeAgainst: z.unknown(),
  /** What the board showed before the change. */
  previousValue: z.unknown(),
  ...authorFields,
})
export type LeadershipOverride = Readonly<z.infer<typeof leadershipOverrideSchema>>

/** As the server reports it. `cleared` says that this version reset the cell. */
export const storedOverrideSchema = leadershipOverrideSchema.extend({ cleared: z.boolean().default(false) })
export type StoredOverride = Readonly<z.infer<typeof storedOverrideSchema>>

/** The version that the sender expects to be in force on the cell, or `null` for none. */
type Expected = OverrideTarget & { readonly expectedVersion: number | null }
export type SetOverrideOperation = Expected & {
  readonly op: 'set'
  readonly value: unknown
  readonly madeAgainst: unknown
  readonly previousValue: unknown
}
export type ResetOverrideOperation = Expected & { readonly op: 'reset' }
export type KeepOverrideOperation = Expected & { readonly op: 'keep'; readonly madeAgainst: unknown }
export type OverrideOperation = SetOverrideOperation | ResetOverrideOperation | KeepOverrideOperation

/**
 * What became of a change. "stale": its source has another value by now, which is shown. "orphaned": it finds no row, or
 * the row refuses it.
 */
export type OverrideMarkState = 'applied' | 'stale' | 'orphaned'

export type OverrideMark = LeadershipOverride & {
  readonly state: OverrideMarkState
  readonly sourceValue: unknown
  /** The change was made on a row that has another key by now. */
  readonly movedToKey?: string
}

/** What names a change: its cell, and its version. */
export type OverrideReference = OverrideTarget & { readonly version: number; readonly movedToKey?: string }

export const boardRemovedRowSchema = z.object({
  entity: z.enum(OVERRIDE_ROW_ENTITIES),
  key: z.string(),
  name: z.string(),
  ...authorFields,
})
export type BoardRemovedRow = Readonly<z.infer<typeof boardRemovedRowSchema>>

/** Stands for exactly one cell, whatever its key holds. */
export function overrideCellId(entity: string, key: string, field: string): string {
  return JSON.stringify([entity, key, field])
}

/** With what the ids of all cells of a row begin. */
export function rowCellPrefix(entity: string, key: string): string {
  return `${JSON.stringify([entity, key]).slice(0, -1)},`
}

export function targetIdOf({ entity, key, field }: OverrideTarget): string {
  return overrideCellId(entity, key, field)
}
