import { mediumUtcDay } from '../../../../renderer/shared/dates/utc-day'
import {
  type OverrideEntity,
  type OverrideOperation,
  type OverrideTarget,
  type StoredOverride,
  targetIdOf,
} from '../overrides/leadership-override'
import { ZELNOR_COMMISSIONS_SCALE_KEY } from '../overrides/override-fields'
import { isAddedOverrideKey } from '../overrides/override-keys'
import { overrideValueText } from '../view/cell-marks'
import type { BoardEditIndex } from './board-edit-index'

/** These fields stand for a whole row. */
export const ROW_FIELDS: ReadonlySet<string> = new Set(['added', 'removed'])

/** A cell that somebody else changed. `current` is in force, or says that the cell was reset; `null` is no change. */
export type OverrideConflict = OverrideTarget & { readonly current: StoredOverride | null }

/** A question to the leader: theirs or mine? */
export type CellConflict = {
  /** The cell that the save was made for. */
  readonly cell: OverrideTarget
  readonly operations: readonly OverrideOperation[]
  readonly conflicts: readonly OverrideConflict[]
  /** By cell: the value that a kept change has. */
  readonly kept: ReadonlyMap<string, unknown>
  /** The batch that the cell belongs to. */
  readonly batch?: string
}

const ROW_NOUN: Readonly<Record<OverrideEntity, string>> = {
  client: 'client',
  roster: 'person',
  production: 'person',
  leadership: 'person',
  assumption: 'assumption',
}

const RESET_SOURCE_TEXT = {
  sheet: 'the sheet’s value',
  added: 'the value it was added with',
  board: 'the board’s own value',
}
type ResetSource = keyof typeof RESET_SOURCE_TEXT

export function rowNounOf(entity: OverrideEntity): string {
  return ROW_NOUN[entity]
}

export function conflictSentenceOf({ cell, conflicts }: CellConflict): string {
  const ownId = targetIdOf(cell)
  const conflict = conflicts.find((each) => targetIdOf(each) === ownId) ?? conflicts[0]
  if (!conflict) return ''
  const { entity, key, field, current } = conflict
  if (ROW_FIELDS.has(field)) return rowConflictSentence(current, rowNounOf(entity), field)
  const valueText = current && overrideValueText(entity, key, field, current.value)
  return conflictSentence(current, valueText, resetSourceOf(conflict))
}

function conflictSentence(
  current: StoredOverride | null,
  valueText: string | null,
  resetSource: ResetSource = 'sheet',
): string {
  if (!current) return `Someone reset this to ${RESET_SOURCE_TEXT[resetSource]}.`
  const to = current.cleared ? `reset this to ${RESET_SOURCE_TEXT[resetSource]}` : `changed this to ${valueText}`
  return `${authorOf(current)} ${to} at ${utcStamp(current.updatedAt)} UTC.`
}

function rowConflictSentence(current: StoredOverride | null, noun: string, field: string): string {
  const isInForce = current !== null && !current.cleared
  const isGone = isInForce === (field === 'removed')
  const verb = isGone ? 'removed' : field === 'removed' ? 'restored' : 'added'
  if (!current) return `Someone ${verb} this ${noun}.`
  return `${authorOf(current)} ${verb} this ${noun} at ${utcStamp(current.updatedAt)} UTC.`
}

function authorOf({ updatedByName }: StoredOverride): string {
  return updatedByName ?? 'Someone'
}

function resetSourceOf({ key }: OverrideTarget): ResetSource {
  if (key === ZELNOR_COMMISSIONS_SCALE_KEY) return 'board'
  return isAddedOverrideKey(key) ? 'added' : 'sheet'
}

/** "09:07 on Mar 5, 2026". */
function utcStamp(iso: string): string {
  const instant = new Date(iso)
  if (Number.isNaN(instant.getTime())) return 'an unknown time'
  const text = instant.toISOString()
  return `${text.slice(11, 16)} on ${mediumUtcDay(text)}`
}

/** The server doesn't keep what the budget sheet says of people, so the board fills it in. */
export function zelnorRosterConflictsMadeAgainstSource(
  conflicts: readonly OverrideConflict[],
  values: BoardEditIndex,
): OverrideConflict[] {
  return conflicts.map((conflict) => {
    const { entity, current } = conflict
    if (!values.zelnorRoster || entity !== 'roster' || !current || (current.madeAgainst ?? null) !== null) {
      return conflict
    }
    return { ...conflict, current: { ...current, madeAgainst: values.source(conflict) } }
  })
}
