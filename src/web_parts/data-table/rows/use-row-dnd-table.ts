/*
 * Connects one table to the surrounding row drag engine. It sorts the table's rows into lists by
 * zone, registers the scroll frame with lookups into those lists, and tells the drawing code which
 * grip, zone and marks a row gets. The lookups keep one identity and read the newest lists through
 * a ref, so changes of rows reach a running drag without a new registration.
 */
import { type RefObject, useId, useLayoutEffect, useMemo } from 'react'
import { useLatest } from '../../../renderer/shared/use-latest'
import { type TableRowEntry, type TableSection, zoneKeyOf } from '../table-model'
import type { TableProps } from '../table-props'
import { type RowLookups, useRowDndActiveRowId, useRowDndApi, useRowDndMarks } from './row-dnd-context'

/**
 * Null draws no grip at all, while 'locked' and 'disabled' draw one that gives a reason.
 */
export type RowGrip = 'active' | 'locked' | 'disabled' | null

type ZoneLists = {
  /**
   * Rows that canReorderRow lets through, by zone key. Those of collapsed sections are included.
   */
  readonly movable: ReadonlyMap<string, readonly string[]>
  readonly all: ReadonlyMap<string, readonly string[]>
  /**
   * Movable rows of the sections that aren't collapsed, from top to bottom across all zones.
   */
  readonly ordered: readonly string[]
}

type RowMoves<Row> = Pick<
  TableProps<Row>,
  | 'sections'
  | 'rowReorderable'
  | 'canReorderRow'
  | 'rowReorderDisabledReason'
  | 'rowReorderLockedReason'
  | 'rowScopeKey'
  | 'containerKey'
> & {
  readonly entries: readonly TableRowEntry<Row>[]
  readonly titleOf: (entry: TableRowEntry<Row>) => string
  readonly frameRef: RefObject<HTMLElement | null>
}

/** A table's part in the moves of rows. Without an engine around it nothing moves. */
export function useRowDndTable<Row>(moves: RowMoves<Row>) {
  const { entries, sections, canReorderRow, rowScopeKey = '', titleOf, frameRef } = moves
  const api = useRowDndApi()
  const activeRowId = useRowDndActiveRowId()
  const marksOf = useRowDndMarks()
  const ownKey = useId()
  // Without a key from the caller, useId keeps two tables under one provider apart.
  const containerKey = moves.containerKey ?? ownKey
  const isOn = api !== null && moves.rowReorderable === true

  const lists = useMemo(
    () => zoneLists(entries, sections, canReorderRow, rowScopeKey),
    [entries, sections, canReorderRow, rowScopeKey],
  )
  const latest = useLatest({ lists, entries, titleOf })
  const lookups = useMemo<RowLookups>(
    () => ({
      // A zone key that the table doesn't know gives an empty list, not an error.
      movableRowIds: (zoneKey) => latest.current.lists.movable.get(zoneKey) ?? [],
      allRowIds: (zoneKey) => latest.current.lists.all.get(zoneKey) ?? [],
      orderedRowIds: () => latest.current.lists.ordered,
      titleOf(rowId) {
        const entry = latest.current.entries.find(({ id }) => id === rowId)
        return entry ? latest.current.titleOf(entry) : ''
      },
    }),
    [latest],
  )
  useLayoutEffect(() => {
    if (!isOn || !frameRef.current) return undefined
    // What registerTable returns becomes the cleanup of the effect, which runs before a new
    // registration and on unmount.
    return api.registerTable(containerKey, { scroller: frameRef.current, lookups })
  }, [isOn, api, containerKey, lookups, frameRef])

  function gripOf(entry: TableRowEntry<Row>): { readonly grip: RowGrip; readonly gripText: string } {
    const { row } = entry
    if (!isOn) return { grip: null, gripText: '' }
    const locked = moves.rowReorderLockedReason
    // The row's own rule is asked before the lock. In a locked table a row that may not move
    // therefore shows its own reason, or no grip if it has none.
    if (canReorderRow?.(row) ?? true) {
      return locked ? { grip: 'locked', gripText: locked } : { grip: 'active', gripText: titleOf(entry) }
    }
    const reason = moves.rowReorderDisabledReason?.(row)
    return { grip: reason ? 'disabled' : null, gripText: reason ?? '' }
  }
  return {
    isOn,
    /** Undefined while nothing moves. */
    zoneOf: isOn ? (section: TableSection<Row> | undefined) => (section ? zoneKeyOf(section) : rowScopeKey) : undefined,
    containerKey,
    lookups,
    gripOf,
    marksOf,
    /** It stays drawn while it is dragged, however far the table is scrolled. */
    heldRowId: isOn && entries.some(({ id }) => id === activeRowId) ? activeRowId : null,
  }
}

/** Sections with one zone key add to the same lists, in their order. */
function zoneLists<Row>(
  entries: readonly TableRowEntry<Row>[],
  sections: readonly TableSection<Row>[] | undefined,
  canReorderRow: TableProps<Row>['canReorderRow'],
  rowScopeKey: string,
): ZoneLists {
  const movable = new Map<string, string[]>()
  const all = new Map<string, string[]>()
  const ordered: string[] = []
  function add(lists: Map<string, string[]>, zoneKey: string, id: string) {
    const list = lists.get(zoneKey)
    if (list) list.push(id)
    else lists.set(zoneKey, [id])
  }
  function addRows(zoneKey: string, from: number, count: number, isShown: boolean) {
    // Entries are one flat list, and a section owns the slice of count rows that begins at from.
    for (const { id, row } of entries.slice(from, from + count)) {
      add(all, zoneKey, id)
      if (!(canReorderRow?.(row) ?? true)) continue
      add(movable, zoneKey, id)
      if (isShown) ordered.push(id)
    }
  }

  if (!sections) addRows(rowScopeKey, 0, entries.length, true)
  let from = 0
  for (const section of sections ?? []) {
    addRows(zoneKeyOf(section), from, section.rows.length, !section.collapsed)
    // Collapsed sections count too, so entries must hold their rows as well. Sections of 3, 1 and
    // 2 rows begin at 0, 3 and 4.
    from += section.rows.length
  }
  return { movable, all, ordered }
}
