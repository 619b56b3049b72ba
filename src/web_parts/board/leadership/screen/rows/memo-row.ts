/*
 * Wraps a row in `memo` with a comparison in two steps: first the props other than `ctx`, then the
 * parts of `ctx` that concern this row, flattened into a list.
 */
import { memo, type ReactNode } from 'react'
import { type OverrideTarget, rowCellPrefix } from '../../overrides/leadership-override'
import type { BoardValueContext } from '../cells/board-value-context'

type Row = Omit<OverrideTarget, 'field'>

/** Like `memo`, for a row: a change elsewhere on the board doesn't render it again, though it changes `ctx`. */
export function memoRow<Props extends { readonly ctx: BoardValueContext }>(
  rowOf: (props: Props) => Row,
  draw: (props: Props) => ReactNode,
) {
  return memo(draw, (last, next) => {
    const { ctx: lastCtx, ...lastProps } = last
    const { ctx, ...props } = next
    // Compared with `===`, so a callback made anew on each render would defeat the memo.
    if (!hasSameMembers(Object.values(lastProps), Object.values(props))) return false
    return lastCtx === ctx || hasSameMembers(partsOfRow(lastCtx, rowOf(last)), partsOfRow(ctx, rowOf(next)))
  })
}

/**
 * A skipped row keeps its old `ctx`. Whatever a row draws from it must be in this list, or it goes
 * stale.
 */
function partsOfRow({ marks, editor, tip, emptyText }: BoardValueContext, { entity, key }: Row): readonly unknown[] {
  const prefix = rowCellPrefix(entity, key)
  const ownMarks = Object.entries(marks).flatMap(([id, mark]) => (id.startsWith(prefix) ? [id, mark] : []))
  return [tip, emptyText, ...ownMarks, ...(editor?.partsOfRow(entity, key) ?? [null])]
}

function hasSameMembers(one: readonly unknown[], other: readonly unknown[]): boolean {
  return one.length === other.length && one.every((member, at) => member === other[at])
}
