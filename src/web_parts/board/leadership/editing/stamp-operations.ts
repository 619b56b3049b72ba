import {
  type LeadershipOverride,
  type OverrideOperation,
  type ResetOverrideOperation,
  targetIdOf,
} from '../overrides/leadership-override'
import { parseOverrideValue } from '../overrides/override-fields'
import type { BoardEditIndex } from './board-edit-index'
import { type OverrideConflict, ROW_FIELDS } from './conflicts'
import { changesByCell } from './local-operations'

/**
 * By cell: the version that the leader saw. `null` says that they saw no change there, and a missing cell that nothing is
 * known. Taking one for the other would overwrite a colleague's change without a question.
 */
export type SeenVersions = ReadonlyMap<string, number | null>

/** What this board's own last save did to a cell. */
export type OwnWrite = {
  readonly version: number
  /** False when it was a reset. */
  readonly active: boolean
}

type Stamping = {
  readonly seen: SeenVersions
  readonly confirmed: readonly LeadershipOverride[]
  readonly own: ReadonlyMap<string, OwnWrite>
  /** Of the confirmed changes. */
  readonly values: BoardEditIndex
  /** Takes the versions in `seen` as they are. */
  readonly exact: boolean
  /** Cells on which the server may hold a change that isn't among the confirmed ones: their last save got no answer. */
  readonly unanswered: ReadonlySet<string>
}

type StampedOperations = {
  readonly operations: readonly OverrideOperation[]
  /** Cells that somebody else has changed in the meantime. Nothing is sent then. */
  readonly beaten: readonly OverrideConflict[]
}

/** Gives each operation the version that it expects, so that the server can refuse one made over somebody else's change. */
export function stampOperations(operations: readonly OverrideOperation[], stamping: Stamping): StampedOperations {
  const { seen, own, values, exact, unanswered } = stamping
  const inForce = changesByCell(stamping.confirmed)
  const stamped: OverrideOperation[] = []
  const beaten: OverrideConflict[] = []
  for (const operation of operations) {
    const id = targetIdOf(operation)
    const change = inForce.get(id)
    const now = change?.version ?? null
    const write = own.get(id)
    const isOwnWrite = write !== undefined && (write.active ? write.version : null) === now
    const saw = seen.has(id) ? (seen.get(id) ?? null) : now
    const expectedVersion = !exact && isOwnWrite ? now : saw
    if (operation.op === 'set' || expectedVersion !== null) {
      stamped.push({ ...operation, expectedVersion })
    } else if (operation.op === 'reset' && (change || unanswered.has(id))) {
      const set = sourceValueSet(operation, values)
      if (set) stamped.push(set)
      else if (change) beaten.push(conflictWith(change))
    }
  }
  return beaten.length > 0 ? { operations: [], beaten } : { operations: stamped, beaten }
}

/** A cell that the leader saw unchanged has or may have a change: the source's value then goes out as one of its own. */
function sourceValueSet(operation: ResetOverrideOperation, values: BoardEditIndex): OverrideOperation | null {
  const value = values.source(operation)
  if (ROW_FIELDS.has(operation.field) || !parseOverrideValue(operation, value).ok) return null
  const change = { value, madeAgainst: value, previousValue: values.shown(operation) }
  return { ...operation, op: 'set', ...change, expectedVersion: null }
}

function conflictWith(change: LeadershipOverride): OverrideConflict {
  const { entity, key, field } = change
  return { entity, key, field, current: { ...change, cleared: false } }
}
