import { useMemo, useState } from 'react'
import { clamp } from '../../../bridge/clamp'
import type { TableColumn } from '../table-model'

type Wall = Pick<TableColumn<unknown>, 'key' | 'reorderable'>

export const isWall = ({ reorderable }: Wall) => reorderable === false

/** The columns between the walls on both sides of this one: the first index, and the one past the last. */
export function movableBand(columns: readonly Wall[], index: number): readonly [start: number, end: number] {
  const start = columns.findLastIndex((column, at) => at < index && isWall(column)) + 1
  const end = columns.findIndex((column, at) => at > index && isWall(column))
  return [start, end < 0 ? columns.length : end]
}

/** Keeps the order that the person gave the columns, while the caller adds and removes some. */
export function useColumnReorder<Row>(
  columns: readonly TableColumn<Row>[],
  onColumnOrderChange?: (keys: string[]) => void,
) {
  const keys = columns.map(({ key }) => key)
  const [held, setHeld] = useState({ order: keys, seen: keys })
  let { order } = held
  if (!isSame(keys, held.seen)) {
    order = orderAfterChange(held.order, held.seen, keys)
    setHeld({ order, seen: keys })
  }
  const ordered = useMemo(() => {
    const byKey = new Map(columns.map((column) => [column.key, column]))
    return drawnOrder(order, [...byKey.keys()]).flatMap((key) => byKey.get(key) ?? [])
  }, [order, columns])

  function moveColumn(key: string, targetKey: string) {
    const next = movedOrder(ordered, key, targetKey)
    if (!next) return
    setHeld({ order: next, seen: keys })
    onColumnOrderChange?.(next)
  }
  return { ordered, moveColumn }
}

const isSame = (a: readonly string[], b: readonly string[]) =>
  a.length === b.length && a.every((key, index) => key === b[index])

/** The caller's own order wins when it moved columns, not when it only added or removed some. */
export function orderAfterChange(order: readonly string[], seen: readonly string[], keys: readonly string[]): string[] {
  const [before, after] = [new Set(seen), new Set(keys)]
  const common = (list: readonly string[]) => list.filter((key) => before.has(key) && after.has(key))
  return isSame(common(seen), common(keys)) ? order.filter((key) => after.has(key)) : [...keys]
}

/** New columns stand after the one that precedes them in the caller's list. */
export function drawnOrder(order: readonly string[], keys: readonly string[]): string[] {
  const passed = new Set(keys)
  const drawn = order.filter((key) => passed.has(key))
  keys.forEach((key, index) => {
    if (drawn.includes(key)) return
    const previous = keys[index - 1]
    const previousAt = previous === undefined ? -1 : drawn.indexOf(previous)
    drawn.splice(previousAt < 0 ? index : previousAt + 1, 0, key)
  })
  return drawn
}

/** Null when nothing moves: walls hold their places, and no column crosses one. */
export function movedOrder(columns: readonly Wall[], key: string, targetKey: string): string[] | null {
  const from = columns.findIndex((column) => column.key === key)
  const target = columns.findIndex((column) => column.key === targetKey)
  const moved = columns[from]
  if (!moved || target < 0 || isWall(moved)) return null
  const [start, end] = movableBand(columns, from)
  const to = clamp(target, start, end - 1)
  if (to === from) return null
  const keys = columns.map((column) => column.key)
  return keys.toSpliced(from, 1).toSpliced(to, 0, key)
}
