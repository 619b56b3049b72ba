import {
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { ownEntry } from '../../contract/surface-spec'
import { COLUMN_KEY_ATTRIBUTE, columnIndexOf, headerColumnKeys, sameKeys } from './column-keys'
import { type ColumnWidths, useColumnWidths } from './column-widths'

type ColumnWidthsValue = {
  readonly widths: ColumnWidths
  readonly setWidth: (key: string, width: number | undefined) => void
  readonly persist: () => void
  readonly columnKeys: readonly string[]
  /** Whether a handle may reach over into the next header. */
  readonly reachesNextHeader: boolean
}

const ColumnWidthsContext = createContext<ColumnWidthsValue | null>(null)
/** The places of the columns that the reader has sized. */
const ResizedColumnsContext = createContext<ReadonlySet<number> | null>(null)

/** Nothing outside a table whose columns can be resized. */
export function useColumnWidthsContext(): ColumnWidthsValue | null {
  return useContext(ColumnWidthsContext)
}

/** For the frame of a table. `wrap` puts the table's cells in reach of its widths. */
export function useTableColumnResize(
  storageKey: string | null,
  { reachesNextHeader }: Pick<ColumnWidthsValue, 'reachesNextHeader'>,
) {
  const tableRef = useRef<HTMLTableElement>(null)
  const { columnWidths: widths, setColumnWidth: setWidth, persist } = useColumnWidths(storageKey)
  const [columnKeys, setColumnKeys] = useState<readonly string[]>([])
  useLayoutEffect(() => {
    const keys = tableRef.current ? headerColumnKeys(tableRef.current) : []
    setColumnKeys((kept) => (sameKeys(kept, keys) ? kept : keys))
  })

  const context = useMemo(
    () => ({ widths, setWidth, persist, columnKeys, reachesNextHeader }),
    [widths, setWidth, persist, columnKeys, reachesNextHeader],
  )
  const widthOf = (key: string) => (key === '' ? undefined : ownEntry(widths, key))
  const places = columnKeys.flatMap((key, index) => (widthOf(key) === undefined ? [] : [index])).join(' ')
  const resized = useMemo(() => (places === '' ? null : new Set(places.split(' ').map(Number))), [places])
  return {
    tableRef,
    resizing: resized !== null,
    colgroup: resized && (
      <colgroup>
        {columnKeys.map((key, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a column element is its place.
          <col key={index} style={{ width: widthOf(key) }} className="print:w-auto!" />
        ))}
      </colgroup>
    ),
    wrap: (table: ReactNode) => (
      <ColumnWidthsContext.Provider value={context}>
        <ResizedColumnsContext.Provider value={resized}>{table}</ResizedColumnsContext.Provider>
      </ColumnWidthsContext.Provider>
    ),
  }
}

/** For a header cell. Without a key its column can't be resized. */
export function useHeaderColumn(baseKey: string | null) {
  const columnKeys = useColumnWidthsContext()?.columnKeys
  const thRef = useRef<HTMLTableCellElement>(null)
  const [place, setPlace] = useState(-1)
  useLayoutEffect(() => {
    if (thRef.current) setPlace(columnIndexOf(thRef.current))
  })
  if (baseKey === null || !columnKeys) return { thRef, attributes: {}, key: null }
  return { thRef, attributes: { [COLUMN_KEY_ATTRIBUTE]: baseKey }, key: columnKeys[place] || baseKey }
}

/** Whether the reader has sized the column of a cell, which then isn't kept to the usual width. */
export function useColumnUnclamped(cellRef: RefObject<HTMLTableCellElement | null>): boolean {
  const resized = useContext(ResizedColumnsContext)
  const [isUnclamped, setUnclamped] = useState(false)
  useLayoutEffect(() => {
    const cell = cellRef.current
    setUnclamped(resized !== null && cell !== null && resized.has(columnIndexOf(cell)))
  }, [resized, cellRef])
  return isUnclamped
}
