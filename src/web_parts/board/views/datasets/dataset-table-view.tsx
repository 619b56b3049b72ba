/*
 * Draws a dataset as a table with sorting, paging, totals, rates, tints and optional row groups.
 * Rows are first shaped by the card's request, then re-sorted if the reader picks a column, and
 * then paged by PlainTable or GroupedTable. Both tables get the same frame of head, foot, notes
 * and row drawer. Totals, groups and color ranges are worked out from all rows of the dataset, so
 * paging and sorting don't change them.
 */
import { type ReactNode, useMemo } from 'react'
import { ChartCaption } from '../../charts/card/card-notes'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { fullCellText, isDatasetRowKey, keptMarkerWord } from '../../data/datasets/dataset-cells'
import { DATASET_ROW_KEY } from '../../data/datasets/dataset-limits'
import {
  type GroupedRows,
  groupDatasetRows,
  orderGroupedRows,
  pageGroupedRows,
  type RowGroups,
  rowsWithoutGroupSums,
} from '../../data/datasets/dataset-row-groups'
import { projectDatasetColumns, resolveDatasetTotals } from '../../data/datasets/dataset-table-columns'
import { rowsWithoutTotals } from '../../data/datasets/dataset-total-rows'
import type { Dataset, DatasetColumn, DatasetRow, ListTasks } from '../../data/datasets/tabular-dataset'
import { isSpreadsheetRate } from '../../data/measures/column-facts'
import { tableColorScaleNamesColumn, tableColorScaleRange } from '../../series/tables/color-scale'
import { CardTable } from '../../tables/card-table'
import { tableColorScaleShadeClassName } from '../../tables/color-scale-class'
import { columnNamesRows } from '../../tables/column-names-rows'
import { ListTaskCell, useListTaskCells } from '../../tables/list-task-cells'
import { RateCells, RateHeads } from '../../tables/rate-cells'
import { resolveTableTotalsWithRates, type TableTotalsRequest } from '../../tables/resolve-table-totals'
import { TableHead, TableRow, Td, Th } from '../../tables/table-cells'
import { TABLE_PAGE_SIZE } from '../../tables/table-page-size'
import { TablePageBody, TablePager, usePageCursor, usePagedRows } from '../../tables/table-paging'
import { type ResolvedTableRate, rateTotalsColumns } from '../../tables/table-rates'
import {
  TableRowTintLegend,
  tableRowTintClassName,
  useChangeColumnNamer,
  useTableRowTint,
} from '../../tables/table-row-tint'
import { cycleTableSort, sortTableRows, type TableRowShapeRequest } from '../../tables/table-sort'
import { TableRatesNote, TableTotalsFoot, TableTotalsNotes, useTableTotalsIdPrefix } from '../../tables/table-totals'
import { useRequestedTableSort } from '../../tables/use-requested-table-sort'
import { useShapedTableRows } from '../../tables/use-shaped-table-rows'
import { datasetCellText, formatDatasetCell, personHeaderLabel } from './dataset-cell'
import { groupedPaging, RowGroupLabel, rowGroupToggleFor, useFoldedGroups } from './dataset-group-rows'

export type DatasetTableViewProps = {
  readonly title: string
  /** What the card was to be. */
  readonly kind: string
  readonly dataset: Dataset
  /**
   * Keys of the columns to show. When missing or empty, there is no note about unmatched columns.
   */
  readonly columns?: readonly string[] | undefined
  readonly totals?: TableTotalsRequest | null | undefined
  readonly colorScale?: readonly string[] | undefined
  readonly changeColumns?: readonly string[] | undefined
  /**
   * The limit, sort order and rates that the card asks for.
   */
  readonly shape?: TableRowShapeRequest | undefined
  readonly rowGroups?: RowGroups | undefined
  /** For the tasks of a List. */
  readonly listTasks?: ListTasks | undefined
}

/** The rows of a dataset, sorted, paged, and folded under their group rows. */
export function DatasetTableView(props: DatasetTableViewProps) {
  const { title, kind, dataset, totals, shape, rowGroups } = props
  const idPrefix = useTableTotalsIdPrefix()
  const columns = useMemo(() => projectDatasetColumns(dataset.columns, props.columns), [dataset.columns, props.columns])
  const shapeColumns = useMemo(() => {
    // Rows can also be sorted and divided by a column that isn't shown.
    const hidden = dataset.columns.filter((column) => !columns.includes(column))
    // Shown columns come first, so that an index below columns.length means the same column in
    // both lists. With b shown out of a, b and c, the order is b, a, c.
    return [...columns, ...hidden].map((column) => ({
      ...column,
      numeric: column.type === 'number',
      isRate: isSpreadsheetRate(column),
      value: cellOf(column.key),
    }))
  }, [columns, dataset.columns])
  // Gives the rows by the card's request, along with the resolved rates, the page size and whether
  // rows were capped.
  const shaped = useShapedTableRows(dataset.rows, shape, shapeColumns)
  const { rates } = shaped
  const { sort, resort, setSort } = useRequestedTableSort(shaped.requestedSort)
  // Undefined if the index lies past the shown columns. The memo below then leaves the rows in
  // their shaped order.
  const sortColumn = resort && columns[resort.column]
  const rows = useMemo(() => {
    if (!resort || !sortColumn) return shaped.rows
    // As it is stored: the text of a date begins with its month.
    const textOf = (row: DatasetRow) => String(row[sortColumn.key] ?? '')
    return sortTableRows(shaped.rows, textOf, sortColumn.type === 'number', resort.direction)
  }, [shaped.rows, resort, sortColumn])
  // Groups are formed over the full dataset, not over the shaped rows. Without rowGroups this
  // stays undefined.
  const grouping = useMemo(() => rowGroups && groupDatasetRows(dataset, rowGroups), [dataset, rowGroups])
  const totalled = useMemo(() => {
    const grouped = grouping?.kind === 'grouped' ? grouping.grouped : null
    // Each column is resolved by itself, because the rows to leave out depend on the column. With
    // a group row of 30 over details of 10 and 20, counting all three would give 60.
    const resolve = (request: TableTotalsRequest) =>
      request.columns.flatMap((key) => {
        // First the sums of groups, which a total of all rows doesn't count either.
        const added = grouped ? rowsWithoutGroupSums(dataset.rows, grouped, key) : dataset.rows
        // The tasks of a List skip this step and keep all their rows. Other datasets lose their
        // total rows, so that a total isn't added to itself.
        const rows = props.listTasks ? added : rowsWithoutTotals({ ...dataset, rows: added })
        return resolveDatasetTotals({ ...request, columns: [key] }, { ...dataset, rows })
      })
    // Works from dataset.rows even when a limit hides some of them. The foot is told so through
    // shaped.capped.
    return resolveTableTotalsWithRates(totals, dataset.rows, rates, shapeColumns, resolve)
  }, [totals, dataset, props.listTasks, grouping, rates, shapeColumns])
  // Judged by the first shown column over all rows. It changes how that column's unknown values
  // are labelled, both in the cells and in the tint's text.
  const firstNamesRows = useMemo(() => namesRows(dataset, columns[0]), [dataset, columns])
  const tintColumns = useMemo(
    () =>
      columns.map((column, place) => ({
        key: column.key,
        label: column.label,
        changes: column.type === 'number',
        text: (row: DatasetRow) => datasetCellText(row, column, place === 0 && firstNamesRows),
      })),
    [columns, firstNamesRows],
  )
  // Takes the shaped rows and not the re-sorted ones, so a click on a header leaves its input as
  // it was.
  const tint = useTableRowTint(shaped.rows, tintColumns)
  const tintOf = (row: DatasetRow) => tableRowTintClassName(tint, row)
  const rowViewOf = useDatasetRow(props, { columns, rates, firstNamesRows, tintOf })
  const ownTotalsColumns = columns.map(({ key, label, type }) => ({
    key,
    label: personHeaderLabel(label),
    numeric: type === 'number',
  }))
  // Rate columns follow the dataset's own, in the same order as in the head and in each row.
  const totalsProps = { ...totalled, columns: [...ownTotalsColumns, ...rateTotalsColumns(rates)], idPrefix }

  // Compares by identity: getting the very same array back from projectDatasetColumns is read as
  // no match. If that function returned a copy instead, the note about unmatched columns would be
  // lost.
  const projectionMatched = !props.columns?.length || columns !== dataset.columns
  const notes = datasetViewNotes({ kind, requestedColumns: props.columns, projectionMatched })
  // A refusal gives its reason. Groups that were formed can carry a note too, and without grouping
  // there is none.
  const groupingNote = grouping?.kind === 'refused' ? grouping.reason : grouping?.note
  // The reset key changes with the sort column or its direction and is handed to both pagers. It
  // is null while nothing is sorted.
  const frame = {
    head: (
      <TableHead>
        {columns.map(({ key, label, type }, index) => (
          <Th
            key={key}
            numeric={type === 'number'}
            sortDirection={sort?.column === index ? sort.direction : null}
            onSort={() => setSort((previous) => cycleTableSort(previous, index, type === 'number'))}
          >
            {personHeaderLabel(label)}
          </Th>
        ))}
        <RateHeads rates={rates} start={shaped.rateColumnStart} sort={sort} />
      </TableHead>
    ),
    foot: <TableTotalsFoot {...totalsProps} ofAllRows={shaped.capped} />,
    notes: (
      <>
        <TableRatesNote rates={rates} />
        <TableTotalsNotes {...totalsProps} />
      </>
    ),
    rowViewOf,
    resetKey: sort ? `${sort.column} ${sort.direction}` : null,
  }
  // A refused grouping, or one that found no groups, falls back to the plain table.
  const isGrouped = grouping?.kind === 'grouped' && grouping.grouped.groups.length > 0
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <TableRowTintLegend tint={tint} />
        {dataset.rows.length === 0 ? (
          <p className="mt-2 text-muted">No rows.</p>
        ) : isGrouped ? (
          <GroupedTable {...frame} grouped={grouping.grouped} order={rows} />
        ) : (
          <PlainTable {...frame} rows={rows} pageSize={shaped.pageSize} columnCount={columns.length + rates.length} />
        )}
        {[...notes, groupingNote].map((note) => note && <ChartCaption key={note}>{note}</ChartCaption>)}
      </div>
    </ChatCard>
  )
}

/**
 * A row outside any group has no look. The lead holds the fold toggle and is drawn just in the
 * first cell of a heading.
 */
type RowLook = { readonly look?: 'heading' | 'detail'; readonly lead?: ReactNode }
type TableParts = {
  readonly head: ReactNode
  readonly foot: ReactNode
  /** Stand between the table and its pager. */
  readonly notes: ReactNode
  /**
   * The key is the row's place on its page, used where the row has no key of its own.
   */
  readonly rowViewOf: (row: DatasetRow, key: number, look?: RowLook) => ReactNode
  readonly resetKey: string | null
}

function PlainTable({
  head,
  foot,
  notes,
  rowViewOf,
  resetKey,
  rows,
  pageSize,
  columnCount,
}: TableParts & {
  readonly rows: readonly DatasetRow[]
  readonly pageSize: number
  readonly columnCount: number
}) {
  // The last argument is the number of cells, rates included: 200 rows of 6 columns make 1200.
  const paging = usePagedRows(rows, resetKey, pageSize, rows.length * columnCount)
  return (
    <>
      <CardTable paging={paging}>
        {head}
        <TablePageBody paging={paging}>{paging.pageRows.map((row, index) => rowViewOf(row, index))}</TablePageBody>
        {foot}
      </CardTable>
      {notes}
      <TablePager paging={paging} />
    </>
  )
}

function GroupedTable({
  head,
  foot,
  notes,
  rowViewOf,
  resetKey,
  grouped,
  order,
}: TableParts & { readonly grouped: GroupedRows; readonly order: readonly DatasetRow[] }) {
  // Groups follow the order of the sorted rows and are cut by the fixed page size, not by the one
  // in the card's shape.
  const pages = useMemo(() => pageGroupedRows(orderGroupedRows(grouped, order), TABLE_PAGE_SIZE), [grouped, order])
  const paging = groupedPaging(usePageCursor(pages.length, resetKey), pages)
  // Kept by group key in this component, so a fold outlasts a change of page or sort.
  const folded = useFoldedGroups()
  return (
    <>
      <CardTable paging={paging}>
        {head}
        <TablePageBody paging={paging}>
          {paging.pageRows.map((item, index) => {
            if (item.kind === 'ungrouped') return rowViewOf(item.row, index)
            const isOpen = folded.isOpen(item.group.key)
            // A folded detail draws nothing but keeps its place in pageRows, so the indexes and
            // page counts stay the same.
            if (item.kind === 'detail') return isOpen && rowViewOf(item.row, index, { look: 'detail' })
            // The slot is empty for a group that has no details to fold.
            const lead = rowGroupToggleFor(item.group, isOpen, () => folded.toggle(item.group.key))
            return rowViewOf(item.row, index, { look: 'heading', lead })
          })}
        </TablePageBody>
        {foot}
      </CardTable>
      {notes}
      <TablePager paging={paging} />
    </>
  )
}

type RowParts = {
  readonly columns: readonly DatasetColumn[]
  readonly rates: readonly ResolvedTableRate<DatasetRow>[]
  readonly firstNamesRows: boolean
  readonly tintOf: (row: DatasetRow) => string | null
}

/** Draws one row, cell by cell. */
function useDatasetRow(props: DatasetTableViewProps, parts: RowParts): TableParts['rowViewOf'] {
  const { dataset, colorScale, changeColumns, listTasks } = props
  const { columns, rates, firstNamesRows, tintOf } = parts
  const labels = useMemo(() => Object.fromEntries(columns.map(({ key, label }) => [key, label])), [columns])
  const editableCell = useListTaskCells(dataset.rows, listTasks, labels)
  // Each shaded column gets its range from all rows, so a value has the same shade on whichever
  // page it appears.
  const ranges = useMemo(() => {
    const shaded = columns.filter(({ key, label }) => tableColorScaleNamesColumn(colorScale, key, label))
    return new Map(shaded.map(({ key }) => [key, tableColorScaleRange(dataset.rows.map(cellOf(key)))]))
  }, [columns, colorScale, dataset.rows])
  const isChange = useChangeColumnNamer(changeColumns)

  // The hooks have all run by now. This function calls none itself, so the tables can call it in a
  // loop or skip it for folded rows.
  return (row, index, { look, lead } = {}) => {
    // A row's own key moves with it when the order changes. By index alone, React would keep a
    // cell's state at the old place and show it on another row.
    const rowKey = row[DATASET_ROW_KEY]
    return (
      <TableRow key={isDatasetRowKey(rowKey) ? rowKey : index} heading={look === 'heading'} tintClassName={tintOf(row)}>
        {columns.map((column, place) => {
          const { key, label, type } = column
          // A missing key counts as an empty cell.
          const cell = row[key] ?? null
          const isFirst = place === 0
          // A word kept from the source in place of a value. It is shown instead of the empty mark
          // and rules out styling as a change.
          const word = keptMarkerWord(row, key)
          const content = formatDatasetCell(cell, column, isFirst && firstNamesRows, word, fullCellText(row, key))
          const isLead = isFirst && look === 'heading'
          // Group headings can't be edited. For other rows the lookup gives nothing when the cell
          // has no task to edit.
          const editable = look === 'heading' ? null : editableCell?.(row, key)
          const isNumber = type === 'number'
          // The card may name the column by its key, its raw label or the label as displayed, so
          // "net_change" and "Net change" both have to match.
          const isChangeCell =
            isNumber && !word && !isLead && (isChange(key, label) || isChange(key, personHeaderLabel(label)))
          // An editable cell repeats its text as a title. Headings are left unshaded, and the
          // change text is made without the label for a column that names rows.
          return (
            <Td
              key={key}
              numeric={isNumber}
              indent={isFirst && look === 'detail'}
              title={editable && typeof content === 'string' ? content : undefined}
              change={isChangeCell}
              changeValue={cell}
              changeDisplay={isChangeCell ? datasetCellText(row, column, false) : undefined}
              shadeClassName={look === 'heading' ? null : tableColorScaleShadeClassName(cell, ranges.get(key) ?? null)}
            >
              {isLead ? (
                <span className="inline-flex items-center gap-1">
                  {lead}
                  <RowGroupLabel content={content} numeric={isNumber} />
                </span>
              ) : editable ? (
                <ListTaskCell key={editable.taskId} cell={editable} numeric={isNumber}>
                  {content}
                </ListTaskCell>
              ) : (
                content
              )}
            </Td>
          )
        })}
        <RateCells rates={rates} row={row} />
      </TableRow>
    )
  }
}

function datasetViewNotes({
  kind,
  requestedColumns,
  projectionMatched,
}: {
  readonly kind: string
  readonly requestedColumns?: readonly string[] | undefined
  /**
   * True also when no columns were asked for.
   */
  readonly projectionMatched: boolean
}): string[] {
  // Gives from none to two notes. The caller uses each text as a React key, so no two may be the
  // same.
  return [
    ...(kind === 'metric'
      ? [
          'This asked for a single figure but did not say which column to work it out of, so every row is shown instead.',
        ]
      : []),
    ...(requestedColumns?.length && !projectionMatched
      ? ['None of the columns this asked for are in the dataset, so every column is shown.']
      : []),
  ]
}

/**
 * Without any column there is nothing to name the rows, so the answer is false.
 */
function namesRows({ rows }: Dataset, column: DatasetColumn | undefined): boolean {
  return column !== undefined && columnNamesRows(rows.map(cellOf(column.key)))
}

/**
 * Builds a reader for one column that turns undefined into null, so sorting, ranges and naming all
 * see the same empty value.
 */
function cellOf(key: string) {
  return (row: DatasetRow) => row[key] ?? null
}
