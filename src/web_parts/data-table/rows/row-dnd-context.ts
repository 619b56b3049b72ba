// What a table and the engine that moves its rows know of each other.
import { createContext, useContext } from 'react'

export type RowZone = { readonly containerKey: string; readonly zoneKey: string }

/** They always give the newest lists, also to a drag that began earlier. */
export type RowLookups = {
  /** The rows of a zone that may move. */
  readonly movableRowIds: (zoneKey: string) => readonly string[]
  readonly allRowIds: (zoneKey: string) => readonly string[]
  /** The shown rows of the whole table that may move, in their order. */
  readonly orderedRowIds: () => readonly string[]
  readonly titleOf: (rowId: string) => string
}

export type RowDragData = RowZone & { readonly type: 'row'; readonly rowId: string; readonly lookups: RowLookups }
export type ZoneDropData = RowZone & { readonly type: 'zone'; readonly label: string }

type RegisteredTable = { readonly scroller: HTMLElement; readonly lookups: RowLookups }

export type RowDndApi = {
  /** Undefined counts as yes. */
  readonly accepts: (containers: {
    readonly fromContainer: string
    readonly toContainer: string
  }) => boolean | undefined
  /** Returns a function that takes the table out again. */
  readonly registerTable: (containerKey: string, table: RegisteredTable) => () => void
}

/** It changes when a drag starts or ends, and when a move has been saved. */
export type RowDndState = {
  readonly active: RowDragData | null
  /** They travel with the dragged row, which is one of them. */
  readonly dragSet: ReadonlySet<string>
  /** Their moves are being saved. */
  readonly busy: ReadonlySet<string>
}
const AT_REST: RowDndState = { active: null, dragSet: new Set(), busy: new Set() }

export const RowDndApiContext = createContext<RowDndApi | null>(null)
export const RowDndStateContext = createContext(AT_REST)
/** The zone under a drag. Only the zones follow it. */
export const RowDndOverContext = createContext<RowZone | null>(null)

export const useRowDndApi = () => useContext(RowDndApiContext)
export const useRowDndActiveRowId = () => useContext(RowDndStateContext).active?.rowId ?? null

export function useRowDndMarks() {
  const { dragSet, busy } = useContext(RowDndStateContext)
  return (rowId: string) => ({ busy: busy.has(rowId), inDragSet: dragSet.has(rowId) })
}

export const rowDragId = (containerKey: string, rowId: string) => `row:${containerKey}:${rowId}`
export const zoneDropId = (containerKey: string, zoneKey: string) => `zone:${containerKey}:${zoneKey}`

/** The kit hands a drag's data on without its type. */
export function isRowDragData(data: unknown): data is RowDragData {
  return typeof data === 'object' && data !== null && 'type' in data && data.type === 'row'
}

export const isSameZone = (a: RowZone | null, b: RowZone) =>
  a?.containerKey === b.containerKey && a.zoneKey === b.zoneKey
