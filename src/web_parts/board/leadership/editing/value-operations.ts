import {
  type OverrideOperation,
  type OverrideReference,
  type OverrideTarget,
  targetIdOf,
} from '../overrides/leadership-override'
import { resetOverrideOperations, setOverrideOperations } from '../overrides/override-operations'
import type { BoardCellMark } from '../view/leadership-board-view'
import type { BoardEditIndex } from './board-edit-index'

/** The change that a cell's mark stands for. It may have been made on a row that has another key by now. */
export function cellMarkRef(
  { entity, key, field }: OverrideTarget,
  { version, movedFrom }: BoardCellMark,
): OverrideReference {
  const onCell = { entity, key, field, version }
  return movedFrom === undefined ? onCell : { ...onCell, key: movedFrom, movedToKey: key }
}

/** What a save sends so that a cell shows a value. Back to the source's value, the change goes. */
export function valueOperations(
  index: BoardEditIndex,
  mark: BoardCellMark | undefined,
  target: OverrideTarget,
  value: unknown,
): OverrideOperation[] {
  const shown = index.shown(target)
  if (sameOverrideValue(value, shown)) return []
  const reference = mark && cellMarkRef(target, mark)
  const source = index.source(target)
  if (reference && mark.state === 'applied' && sameOverrideValue(value, source)) {
    return resetOverrideOperations(reference)
  }
  return setOverrideOperations(reference, target, value, source, shown)
}

/** An empty text is no value. */
export function sameOverrideValue(one: unknown, other: unknown): boolean {
  return valueOrNull(one) === valueOrNull(other)
}

function valueOrNull(value: unknown): unknown {
  return value === undefined || value === '' ? null : value
}

/** The first operation on each cell. */
export function eachValueOnce(operations: readonly OverrideOperation[]): OverrideOperation[] {
  const cells = new Set<string>()
  return operations.filter((operation) => {
    const id = targetIdOf(operation)
    const isFirst = !cells.has(id)
    cells.add(id)
    return isFirst
  })
}
