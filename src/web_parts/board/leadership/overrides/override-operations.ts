/*
 * Turns a decision about one cell into the operations to send, each with the version it expects to
 * find there. A change whose row kept its key takes one operation. If the row has another key by
 * now, it takes two: a reset under the old key, then a set under the new one that expects no
 * change there.
 */
import type {
  OverrideMark,
  OverrideOperation,
  OverrideReference,
  OverrideTarget,
  SetOverrideOperation,
} from './leadership-override'

/** What a save sends to keep, set or reset a change. */

type NewValue = Pick<SetOverrideOperation, 'value' | 'madeAgainst' | 'previousValue'>

/** A stale change is kept, and counts as made against what its source has by now. */
export function keepOverrideOperations(mark: OverrideMark): OverrideOperation[] {
  const { entity, key, field, sourceValue, version, movedToKey, value } = mark
  // `keep` carries no value: the stored one stays, and what it was made against is replaced.
  if (movedToKey === undefined) {
    return [{ op: 'keep', entity, key, field, madeAgainst: sourceValue, expectedVersion: version }]
  }
  const target = { entity, key: movedToKey, field }
  // While a change is stale the board shows the source's value, so that is also the previous value
  // here.
  const moved = setOperation(target, { value, madeAgainst: sourceValue, previousValue: sourceValue }, null)
  return [...resetOverrideOperations(mark), moved]
}

/** `mark` is the change that stands on the cell. */
export function setOverrideOperations(
  mark: OverrideReference | null | undefined,
  target: OverrideTarget,
  value: unknown,
  madeAgainst: unknown,
  previousValue: unknown,
): OverrideOperation[] {
  const newValue = { value, madeAgainst, previousValue }
  if (!mark) return [setOperation(target, newValue, null)]
  // The caller names the cell by its present key, so a moved change is compared by that key too.
  const key = mark.movedToKey ?? mark.key
  // Without this check, the version of one cell would be sent for another, or a wrong cell reset.
  if (mark.entity !== target.entity || mark.field !== target.field || key !== target.key) {
    const marked = `${mark.entity} ${mark.key} ${mark.field}`
    throw new Error(`The marked change ${marked} is not on ${target.entity} ${target.key} ${target.field}.`)
  }
  if (mark.movedToKey === undefined) return [setOperation(target, newValue, mark.version)]
  return [...resetOverrideOperations(mark), setOperation(target, newValue, null)]
}

/**
 * Uses the key under which the change is stored, even if its row has moved.
 */
export function resetOverrideOperations({ entity, key, field, version }: OverrideReference): OverrideOperation[] {
  return [{ op: 'reset', entity, key, field, expectedVersion: version }]
}

function setOperation(
  { entity, key, field }: OverrideTarget,
  { value, madeAgainst, previousValue }: NewValue,
  expectedVersion: number | null,
): SetOverrideOperation {
  return { op: 'set', entity, key, field, value, madeAgainst, previousValue, expectedVersion }
}
