import { useCallback, useLayoutEffect, useRef, useState } from 'react'
import { readPreference, writePreference } from '../../../../renderer/shared/page-preference'
import { useA2uiBoard } from '../../contract/board-context'
import { isRecord } from '../../contract/bound-answer'
import { useTableLayout } from '../table-layout'

/** In px. A narrower column still takes what its content needs. */
export const COLUMN_MIN_WIDTH = 48
export const COLUMN_MAX_WIDTH = 960

/** By column key, in whole px. Only the columns that the reader has sized. */
export type ColumnWidths = Readonly<Record<string, number>>

export function clampColumnWidth(width: number): number {
  return Math.round(Math.min(COLUMN_MAX_WIDTH, Math.max(COLUMN_MIN_WIDTH, width)))
}

/** Nothing outside a saved board. A component's id is unique only on its board. */
export function useTableColumnWidthsKey(): string | null {
  const { dashboardId, viewerScope } = useA2uiBoard()
  const { tableId } = useTableLayout()
  const isKept = viewerScope && dashboardId && tableId
  return isKept ? `vemra.board.column-widths.v1.${viewerScope}.${dashboardId}.${tableId}` : null
}

/** The widths of a table. `null` keeps them only while it is shown. */
export function useColumnWidths(storageKey: string | null) {
  const [columnWidths, setColumnWidths] = useState<ColumnWidths>({})
  // `persist` can follow a change before the next render.
  const latest = useRef(columnWidths)
  const change = useCallback((next: ColumnWidths) => {
    latest.current = next
    setColumnWidths(next)
  }, [])

  useLayoutEffect(() => {
    const stored = storageKey === null ? null : readPreference(storageKey, 'column widths not read')
    const widths = stored === null ? null : sanitizeWidths(stored)
    if (widths) change(widths)
  }, [storageKey, change])

  const setColumnWidth = useCallback(
    (key: string, width: number | undefined) => {
      const { [key]: before, ...others } = latest.current
      if (width !== before) change(width === undefined ? others : { ...latest.current, [key]: width })
    },
    [change],
  )
  const persist = useCallback(() => {
    if (storageKey !== null) writePreference(storageKey, JSON.stringify(latest.current), 'column widths not saved')
  }, [storageKey])
  return { columnWidths, setColumnWidth, persist }
}

/** Nothing for a text that holds no widths. */
function sanitizeWidths(stored: string): ColumnWidths | null {
  try {
    const widths: unknown = JSON.parse(stored)
    if (!isRecord(widths)) return null
    const usable = Object.entries(widths).flatMap(([key, width]) =>
      typeof width === 'number' && Number.isFinite(width) && width > 0 ? [[key, clampColumnWidth(width)] as const] : [],
    )
    return Object.fromEntries(usable)
  } catch {
    return null
  }
}
