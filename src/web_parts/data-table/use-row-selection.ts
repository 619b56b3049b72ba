import { useMemo, useRef, useState } from 'react'
import type { TableRowEntry } from './table-model'

type SelectionOptions = {
  /** The caller's selection. Without it the table keeps its own. */
  readonly selectedRowIds?: readonly string[]
  readonly defaultSelectedRowIds?: readonly string[]
  readonly onSelectionChange?: (ids: string[]) => void
}

/** `shown` are the rows in their order. Ids of others may be selected, and stay so. */
export function useRowSelection<Row>(
  shown: readonly TableRowEntry<Row>[],
  { selectedRowIds, defaultSelectedRowIds, onSelectionChange }: SelectionOptions,
) {
  const [own, setOwn] = useState<ReadonlySet<string>>(() => new Set(defaultSelectedRowIds))
  const selected = useMemo(() => (selectedRowIds ? new Set(selectedRowIds) : own), [selectedRowIds, own])
  const lastToggled = useRef<string | null>(null)
  const shownSelected = useMemo(() => shown.filter(({ id }) => selected.has(id)).length, [shown, selected])
  const allSelected = shown.length > 0 && shownSelected === shown.length

  function change(ids: readonly string[], on: boolean) {
    const next = new Set(selected)
    for (const id of ids) {
      if (on) next.add(id)
      else next.delete(id)
    }
    if (!selectedRowIds) setOwn(next)
    onSelectionChange?.([...next])
  }

  /** A range reaches from the row toggled last to this one, and all of it becomes as this one does. */
  function toggleRow(id: string, isRange = false) {
    const to = shown.findIndex((entry) => entry.id === id)
    const from = isRange ? shown.findIndex((entry) => entry.id === lastToggled.current) : -1
    lastToggled.current = id
    const range = shown.slice(Math.min(from, to), Math.max(from, to) + 1).map((entry) => entry.id)
    change(from < 0 || to < 0 ? [id] : range, !selected.has(id))
  }

  return {
    selected,
    allSelected,
    someSelected: shownSelected > 0,
    toggleAll: () =>
      change(
        shown.map(({ id }) => id),
        !allSelected,
      ),
    toggleRow,
  }
}
