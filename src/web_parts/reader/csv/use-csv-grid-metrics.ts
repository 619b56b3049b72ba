import { useCallback, useLayoutEffect, useState } from 'react'

/** Scroll positions are fractional in a zoomed window. */
const TOLERANCE_PX = 1

/** Some of a grid's cells: their columns, by their row's position in the file. No set is empty. */
export type CellSets = ReadonlyMap<number, ReadonlySet<number>>

/** Measures, before each paint, which cells are cut short and whether the table is wider than its scroll port. */
export function useCsvGridMetrics(visibleIndices: readonly number[]) {
  const [scrollEl, setScrollEl] = useState<HTMLElement | null>(null)
  const [truncated, setTruncated] = useState<CellSets>(new Map())
  const [isOverflowing, setOverflowing] = useState(false)
  const [isAtEnd, setAtEnd] = useState(true)
  const [collapsedCell, setCollapsedCell] = useState<{ readonly row: number; readonly column: number } | null>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: other rows are other cells to measure.
  useLayoutEffect(() => {
    if (!scrollEl) return
    const measure = () => {
      const measured = measureCells(scrollEl)
      setTruncated((previous) => mergeMeasured(previous, measured))
      setOverflowing(scrollEl.scrollWidth > scrollEl.clientWidth)
      setAtEnd(isScrolledToEnd(scrollEl))
    }
    measure()
    if (typeof ResizeObserver === 'undefined') return
    let width = scrollEl.clientWidth
    const observer = new ResizeObserver(() => {
      if (scrollEl.clientWidth !== width) measure()
      width = scrollEl.clientWidth
    })
    observer.observe(scrollEl)
    return () => observer.disconnect()
  }, [scrollEl, visibleIndices])

  useLayoutEffect(() => {
    if (!collapsedCell) return
    const { row, column } = collapsedCell
    const cell = scrollEl?.querySelector(`[data-csv-row="${row}"][data-csv-col="${column}"][data-csv-clamp]`)
    if (cell && !isCutShort(cell)) setTruncated((previous) => withCell(previous, row, column, false))
  }, [scrollEl, collapsedCell])

  return {
    setScrollEl,
    truncated,
    pinned: isOverflowing,
    showEdgeFade: isOverflowing && !isAtEnd,
    handleScroll: () => scrollEl && setAtEnd(isScrolledToEnd(scrollEl)),
    /** For a cell that is collapsing: its column may have grown wide enough for it meanwhile. */
    remeasureCell: useCallback((row: number, column: number) => setCollapsedCell({ row, column }), []),
  }
}

/** The sets with one cell put in or taken out. */
export function withCell(sets: CellSets, row: number, column: number, isIncluded: boolean): CellSets {
  const columns = new Set(sets.get(row))
  if (isIncluded) columns.add(column)
  else columns.delete(column)
  return mergeMeasured(sets, new Map([[row, columns]]))
}

/** Replaces the measured rows. What didn't change keeps its identity, the map too, so that it doesn't render again. */
export function mergeMeasured(previous: CellSets, measured: CellSets): CellSets {
  let merged: Map<number, ReadonlySet<number>> | null = null
  for (const [row, columns] of measured) {
    const before = previous.get(row)
    if (columns.size === (before?.size ?? 0) && [...columns].every((column) => before?.has(column))) continue
    merged ??= new Map(previous)
    if (columns.size === 0) merged.delete(row)
    else merged.set(row, columns)
  }
  return merged ?? previous
}

/** Gives every rendered row a set, also an empty one. An expanded cell counts, because it must stay a button. */
function measureCells(scrollEl: Element): CellSets {
  const measured = new Map<number, Set<number>>()
  for (const cell of scrollEl.querySelectorAll('[data-csv-row]')) {
    const row = Number(cell.getAttribute('data-csv-row'))
    const columns = measured.get(row) ?? new Set()
    measured.set(row, columns)
    if (!cell.hasAttribute('data-csv-clamp') || isCutShort(cell)) columns.add(Number(cell.getAttribute('data-csv-col')))
  }
  return measured
}

const isCutShort = (cell: Element) => cell.scrollHeight > cell.clientHeight + TOLERANCE_PX

const isScrolledToEnd = ({ scrollLeft, clientWidth, scrollWidth }: Element) =>
  scrollLeft + clientWidth >= scrollWidth - TOLERANCE_PX
