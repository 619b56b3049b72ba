// What a table is made of: its columns, its sections, and the items that its body draws.
import type { ReactNode } from 'react'

export type TableColumn<Row> = {
  readonly key: string
  readonly header: ReactNode
  /** The column's name in words, when `header` isn't a text. */
  readonly label?: string
  readonly cell?: (row: Row) => ReactNode
  /** Without a `cell`: the column's text can be changed in its place. */
  readonly editable?: boolean
  readonly align?: 'left' | 'right'
  /** Such as "120px". A column without one takes its share of the table. */
  readonly width?: string
  readonly sortable?: boolean
  /** What the column sorts by. By default the row's member of the column's key. */
  readonly sortValue?: (row: Row) => string | number | null | undefined
  readonly hideable?: boolean
  /** Why it can't be hidden now. */
  readonly hideLockedReason?: string
  readonly removable?: boolean
  /** False makes it a wall, which never moves and which no other column crosses. */
  readonly reorderable?: boolean
  /** The caller lays the header out itself. */
  readonly customHeader?: boolean
  /** Each cell holds one control that fills it. */
  readonly fixed?: boolean
  /** Its cells are hidden from screen readers. */
  readonly decorative?: boolean
  /** A click in its cells never activates the row. */
  readonly ownsClicks?: boolean
}

export type TableRowEntry<Row> = { readonly id: string; readonly row: Row }

export type TableSection<Row> = {
  readonly key: string
  /** The name of its row group. */
  readonly label?: string
  readonly rows: readonly Row[]
  /** A row across the table. It exists whenever the member is set, also to null. */
  readonly header?: ReactNode
  readonly headerHeight?: number
  readonly footer?: ReactNode
  readonly footerHeight?: number
  readonly collapsed?: boolean
  /** Sections with one key form one zone for the moves of rows. */
  readonly scopeKey?: string
}

export type TableSummary = {
  /** The first cell. */
  readonly label: ReactNode
  /** By column key. */
  readonly cells: Readonly<Record<string, ReactNode>>
  readonly className?: string
}

export type TableBodyItem = {
  readonly key: string
  readonly kind: 'section-header' | 'row' | 'section-footer'
  readonly sectionIndex: number
  /** -1 for headers and footers. */
  readonly entryIndex: number
  readonly size: number
}

type Sizes<Row> = {
  readonly rowHeight: number
  readonly getRowHeight?: (row: Row, entryIndex: number) => number
}

export const rowItemKey = (rowId: string) => `row:${rowId}`

export const zoneKeyOf = ({ scopeKey, key }: TableSection<unknown>) => scopeKey ?? key

export function columnName<Row>({ label, header, key }: TableColumn<Row>): string {
  return label ?? (typeof header === 'string' ? header : key)
}

/** The row's own member of that name, for a column that doesn't say how to read it. */
export function memberOf(row: unknown, key: string): unknown {
  return typeof row === 'object' && row !== null ? Reflect.get(row, key) : undefined
}

/** Null for a width that isn't given in pixels. */
export function widthPx({ width }: Pick<TableColumn<unknown>, 'width'>): number | null {
  const pixels = /^(\d+(?:\.\d+)?)px$/.exec(width ?? '')?.[1]
  return pixels === undefined ? null : Number(pixels)
}

/** In the order of the sections. The rows of a collapsed one keep their places among the entries. */
export function bodyItemsOf<Row>(
  sections: readonly TableSection<Row>[] | undefined,
  entries: readonly TableRowEntry<Row>[],
  { rowHeight, getRowHeight }: Sizes<Row>,
): TableBodyItem[] {
  const items: TableBodyItem[] = []
  function addRow(sectionIndex: number, entryIndex: number) {
    const entry = entries[entryIndex]
    if (!entry) return
    const size = getRowHeight?.(entry.row, entryIndex) ?? rowHeight
    items.push({ key: rowItemKey(entry.id), kind: 'row', sectionIndex, entryIndex, size })
  }
  function addRows(sectionIndex: number, from: number, count: number) {
    for (let index = from; index < from + count; index++) addRow(sectionIndex, index)
  }
  if (!sections) addRows(0, 0, entries.length)

  let entryIndex = 0
  sections?.forEach((section, sectionIndex) => {
    const { key, rows, collapsed } = section
    const chrome = { sectionIndex, entryIndex: -1 }
    if (section.header !== undefined) {
      items.push({ key: `header:${key}`, kind: 'section-header', ...chrome, size: section.headerHeight ?? rowHeight })
    }
    if (!collapsed) addRows(sectionIndex, entryIndex, rows.length)
    entryIndex += rows.length
    if (!collapsed && section.footer !== undefined) {
      items.push({ key: `footer:${key}`, kind: 'section-footer', ...chrome, size: section.footerHeight ?? rowHeight })
    }
  })
  return items
}
