import { type ReactNode, useMemo } from 'react'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { writtenFigureValue } from '../../contract/numeric-string-value'
import { numberOrNull } from '../../contract/payload-readers'
import { type ColorScaleRange, tableColorScaleNamesColumn, tableColorScaleRange } from '../../series/tables/color-scale'
import { CardTable } from '../../tables/card-table'
import { tableColorScaleShadeClassName } from '../../tables/color-scale-class'
import { RateCells, RateHeads } from '../../tables/rate-cells'
import { resolveTableTotalsWithRates } from '../../tables/resolve-table-totals'
import type { ToneOf } from '../../tables/row-tint'
import { EmptyCell, TableHead, TableRow, Td, Th } from '../../tables/table-cells'
import type { TableShapeColumn } from '../../tables/table-column-names'
import { TablePageBody, TablePager, usePagedRows } from '../../tables/table-paging'
import { rateTotalsColumns } from '../../tables/table-rates'
import {
  TableRowTintLegend,
  tableRowTintClassName,
  useChangeColumnNamer,
  useTableRowTint,
} from '../../tables/table-row-tint'
import { cycleTableSort, sortTableRows, type TableSort } from '../../tables/table-sort'
import { TableRatesNote, TableTotalsFoot, TableTotalsNotes, useTableTotalsIdPrefix } from '../../tables/table-totals'
import { useRequestedTableSort } from '../../tables/use-requested-table-sort'
import { useShapedTableRows } from '../../tables/use-shaped-table-rows'
import type { SourceViewProps, TableOptions } from '../source-view-props'

export type RowsColumn<Row> = {
  readonly key: string
  readonly label: string
  readonly numeric?: boolean
  /** As it is, for sorting, rates, shades and changes. Money is in whole units. */
  readonly value: (row: Row) => unknown
  /** As it is shown. Nothing for an empty cell. */
  readonly text: (row: Row) => string | null
  /** What stands in the cell, where that is more than its text. */
  readonly content?: (row: Row) => ReactNode
  /** Its `content` isn't cut to one line. */
  readonly wraps?: boolean
  /** How a board names the column to have it shaded, if not by its key or its label. */
  readonly shadedAs?: string
  /** What a status means, where its words don't say it. */
  readonly toneOf?: ToneOf
  /** What a board can do with the column, if not everything. */
  readonly boardCan?: 'tint' | 'nothing'
  /** For cells beyond the last header. */
  readonly hasNoHeader?: boolean
}

export type RowsTableCardProps<Row> = TableOptions & {
  /** Keep `rows` and `columns` stable between renders. */
  readonly rows: readonly Row[]
  readonly columns: readonly RowsColumn<Row>[]
  /** The board can also sort and divide by these. */
  readonly hiddenColumns?: readonly TableShapeColumn<Row>[]
  readonly totals?: SourceViewProps['totals']
  /** Whether the headers sort. Otherwise only the board does. */
  readonly readerSorts?: boolean
  /** Shows all rows on one page. */
  readonly unpaged?: boolean
  /** Off where the board can't add columns that divide two others. */
  readonly takesRates?: boolean
  /** Stands after the rates. `cell` gives the whole cell. */
  readonly lastColumn?: { readonly label: string; readonly cell: (row: Row) => ReactNode } | null
  readonly tone?: 'neutral' | 'amber' | undefined
  readonly emptyText: string
  /** Stand above and below the table, or the text in its place. */
  readonly above?: ReactNode
  readonly below?: ReactNode
}

const NO_COLUMNS: readonly never[] = []

/** The table of every source whose rows are neither a dataset nor a grid of weeks. */
export function RowsTableCard<Row>(props: RowsTableCardProps<Row>) {
  const { title, columns, tone, emptyText, above, below, unpaged = false, readerSorts = false, lastColumn } = props
  const { own, shaped, ordered, sort, setSort, tint, totalled } = useRowsTable(props)
  const { rates, rateColumnStart, capped } = shaped
  const paging = usePagedRows(
    ordered,
    sort ? `${sort.column} ${sort.direction}` : null,
    unpaged ? ordered.length : shaped.pageSize,
    ordered.length * (columns.length + rates.length),
  )
  const idPrefix = useTableTotalsIdPrefix()
  const totalsColumns = [
    ...columns.map(({ key, label, numeric = false }) => ({ key, label, numeric })),
    ...rateTotalsColumns(rates),
  ]
  const totalsProps = { ...totalled, columns: totalsColumns, idPrefix }
  const cellsOf = useRowCells(props, shaped.rows)

  const drawHeader = (column: RowsColumn<Row>, place: number) => {
    const { label, numeric = false, hasNoHeader } = column
    const id = `${place} ${column.key}`
    if (hasNoHeader) return <td key={id} />
    const index = own.indexOf(column)
    const onSort = () => setSort((previous) => cycleTableSort(previous, index, numeric))
    return (
      <Th
        key={id}
        numeric={numeric}
        sortDirection={index >= 0 && sort?.column === index ? sort.direction : null}
        {...(readerSorts && index >= 0 && { onSort })}
      >
        {label || <span className="sr-only">Column {place + 1}</span>}
      </Th>
    )
  }
  const drawRow = (row: Row, place: number) => (
    <TableRow key={place} tintClassName={tableRowTintClassName(tint, row)}>
      {cellsOf(row)}
      <RateCells rates={rates} row={row} />
      {lastColumn?.cell(row)}
    </TableRow>
  )
  return (
    <ChatCard {...(tone && { tone })}>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <TableRowTintLegend tint={tint} />
        {above}
        {ordered.length === 0 ? (
          <p className="text-muted">{emptyText}</p>
        ) : (
          <>
            <CardTable paging={paging}>
              <TableHead>
                {columns.map(drawHeader)}
                <RateHeads rates={rates} start={rateColumnStart} sort={sort} />
                {lastColumn && <Th numeric>{lastColumn.label}</Th>}
              </TableHead>
              <TablePageBody paging={paging}>{paging.pageRows.map(drawRow)}</TablePageBody>
              <TableTotalsFoot {...totalsProps} ofAllRows={capped} />
            </CardTable>
            <TableRatesNote rates={rates} />
            <TableTotalsNotes {...totalsProps} />
            <TablePager paging={paging} />
          </>
        )}
        {below}
      </div>
    </ChatCard>
  )
}

/** The rows in the order that the board or the reader asks for, with their totals and colours. */
function useRowsTable<Row>({
  rows,
  columns,
  hiddenColumns = NO_COLUMNS,
  shape,
  totals,
  takesRates = true,
}: RowsTableCardProps<Row>) {
  const own = useMemo(() => columns.filter(({ boardCan }) => boardCan === undefined), [columns])
  const shapeColumns = useMemo(() => [...own, ...hiddenColumns], [own, hiddenColumns])
  const request = takesRates ? shape : { ...shape, rates: undefined }
  const shaped = useShapedTableRows(rows, request, shapeColumns)
  const { sort, resort, setSort } = useRequestedTableSort(shaped.requestedSort)
  const sortColumn = resort && own[resort.column]
  const ordered = useMemo(() => {
    if (!resort || !sortColumn) return shaped.rows
    const textOf = (row: Row) => String(sortColumn.value(row) ?? '')
    return sortTableRows(shaped.rows, textOf, sortColumn.numeric ?? false, resort.direction)
  }, [shaped.rows, resort, sortColumn])
  const tintColumns = useMemo(() => {
    const tinting = columns.filter(({ boardCan }) => boardCan !== 'nothing')
    return tinting.map(({ key, label, text, numeric = false, boardCan, toneOf }) => ({
      ...{ key, label, text, toneOf },
      changes: numeric && boardCan === undefined,
    }))
  }, [columns])
  const tint = useTableRowTint(shaped.rows, tintColumns)
  const totalled = useMemo(
    () => resolveTableTotalsWithRates(totals, rows, shaped.rates, shapeColumns),
    [totals, rows, shaped.rates, shapeColumns],
  )
  return { own, shaped, ordered, sort: sort satisfies TableSort | null, setSort, tint, totalled }
}

function useRowCells<Row>(
  { columns, colorScale, changeColumns }: Pick<RowsTableCardProps<Row>, 'columns' | 'colorScale' | 'changeColumns'>,
  rows: readonly Row[],
) {
  const isChange = useChangeColumnNamer(changeColumns)
  const ranges = useMemo(() => {
    const found = new Map<RowsColumn<Row>, ColorScaleRange | null>()
    for (const column of columns) {
      if (!column.numeric || column.boardCan || !isShaded(column, colorScale)) continue
      found.set(column, tableColorScaleRange(rows.map((row) => numberOf(column.value(row)))))
    }
    return found
  }, [columns, colorScale, rows])

  return (row: Row) =>
    columns.map((column, place) => {
      const { key, label, numeric = false, boardCan } = column
      const id = `${place} ${key}`
      const text = column.text(row)
      const value = column.value(row)
      return (
        <Td
          key={id}
          numeric={numeric}
          title={column.wraps ? undefined : (text ?? undefined)}
          change={numeric && !boardCan && isChange(key, label)}
          changeValue={text === null ? null : (numberOf(value) ?? value)}
          changeDisplay={text}
          shadeClassName={tableColorScaleShadeClassName(numberOf(value), ranges.get(column) ?? null)}
        >
          {column.content?.(row) ?? text ?? <EmptyCell />}
        </Td>
      )
    })
}

function isShaded(
  { key, label, shadedAs }: Pick<RowsColumn<never>, 'key' | 'label' | 'shadedAs'>,
  colorScale: readonly string[] | undefined,
): boolean {
  return shadedAs === undefined
    ? tableColorScaleNamesColumn(colorScale, key, label)
    : tableColorScaleNamesColumn(colorScale, shadedAs)
}

/** A cell can hold its number as text. */
function numberOf(value: unknown): number | null {
  return typeof value === 'string' ? writtenFigureValue(value) : numberOrNull(value)
}
