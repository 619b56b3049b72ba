import { isSumOf } from '../../../kit/rounding'
import { numberOrNull } from '../../contract/payload-readers'
import { boundTabularDataset, keepAsChecked } from './bound-tabular-dataset'
import { columnNamed, normalised, quotedList, rowCellText } from './dataset-cells'
import { TABULAR_IDS_TEXT } from './dataset-figure-issues'
import { columnsHere, quotedWithOr, type RowsFilter, unknownFilterColumn } from './dataset-rows-filter'
import type { Dataset, DatasetRow, TabularDataset } from './tabular-dataset'
import { isTabularSourceId } from './tabular-sources'

/** Folds detail rows under the group row that has the same value in `by`. `parent` tells which rows are group rows. */
export type RowGroups = { readonly by: string; readonly parent: RowsFilter }

export type RowGroup<Row = DatasetRow> = {
  /** The compared form of the group row's value. `null` when it has none. */
  readonly key: string | null
  readonly label: string
  readonly heading: Row
  readonly details: readonly Row[]
}

export type GroupedRows<Row = DatasetRow> = {
  readonly groups: readonly RowGroup<Row>[]
  readonly ungrouped: readonly Row[]
  /** Every row that is no group row, in file order. */
  readonly detailRows: readonly Row[]
}

export type GroupedDataset =
  | { readonly kind: 'refused'; readonly reason: string }
  | { readonly kind: 'grouped'; readonly grouped: GroupedRows; readonly note?: string }

export function groupDatasetRows({ columns, rows }: Dataset, { by, parent }: RowGroups): GroupedDataset {
  const byColumn = columnNamed(columns, by)
  if (!byColumn) {
    const lead = `"${by.trim()}" is not a column in this file, so the rows could not be grouped by it.`
    return { kind: 'refused', reason: `${lead}${columnsHere(columns)}` }
  }
  const parentColumn = columnNamed(columns, parent.column)
  if (!parentColumn) return { kind: 'refused', reason: unknownFilterColumn(columns, parent.column) }

  const formOf = (row: DatasetRow, key: string) => {
    const text = rowCellText(row, key)
    return text === null ? null : normalised(text)
  }
  const wanted = new Set(parent.in.map(normalised))
  const met = new Set<string>()
  const headings: DatasetRow[] = []
  const detailRows: DatasetRow[] = []
  for (const row of rows) {
    const form = formOf(row, parentColumn.key)
    if (form !== null && wanted.has(form)) {
      met.add(form)
      headings.push(row)
    } else detailRows.push(row)
  }

  const detailsByKey = new Map<string, DatasetRow[]>()
  const groups = headings.map((heading): RowGroup => {
    const key = formOf(heading, byColumn.key)
    const details: DatasetRow[] = []
    // The first group row of a value gets its details, and later ones get none.
    if (key !== null && !detailsByKey.has(key)) detailsByKey.set(key, details)
    return { key, label: rowCellText(heading, byColumn.key) ?? '', heading, details }
  })
  const ungrouped = detailRows.filter((row) => {
    const details = detailsByKey.get(formOf(row, byColumn.key) ?? '')
    details?.push(row)
    return !details
  })

  const grouped = { groups, ungrouped, detailRows }
  const absent = [...new Map(parent.in.map((value) => [normalised(value), value])).entries()]
    .filter(([form]) => !met.has(form))
    .map(([, value]) => value)
  if (absent.length === 0) return { kind: 'grouped', grouped }
  const end = groups.length === 0 ? ', so the rows are shown without groups.' : '.'
  return { kind: 'grouped', grouped, note: `No row here has ${quotedWithOr(absent)} in "${parentColumn.label}"${end}` }
}

/** What a column adds up: a group row that holds the sum of its details would count them twice. */
export function rowsWithoutGroupSums(
  rows: readonly DatasetRow[],
  grouped: GroupedRows,
  column: string,
): readonly DatasetRow[] {
  const sums = groupSumsIn(grouped, column)
  return sums.size === 0 ? rows : rows.filter((row) => !sums.has(row))
}

/**
 * The payload for another card beside a table that folds its rows, so that both tell the same total. A figure or a
 * heatmap out of one column leaves out the rows that hold sums there. Other charts, which can draw any column, get them
 * without those sums. In a scatter chart by `pointColumn`, a group's row with a point of its own keeps them.
 */
export function withoutGroupSums(
  data: unknown,
  rowGroups: RowGroups,
  figureColumn?: string,
  pointColumn?: string,
): unknown {
  const bound = boundTabularDataset(data)
  if (!bound) return data
  const { dataset, window } = bound
  const { columns } = dataset
  const pointKey = pointColumn === undefined ? undefined : columnNamed(columns, pointColumn)?.key
  const sharesPoint = ({ heading, details }: RowGroup) =>
    pointKey === undefined || details.some((row) => rowCellText(row, pointKey) === rowCellText(heading, pointKey))
  const rowsOf = (rows: readonly DatasetRow[]) => {
    const grouping = groupDatasetRows({ columns, rows }, rowGroups)
    if (grouping.kind === 'refused') return rows
    const grouped = { ...grouping.grouped, groups: grouping.grouped.groups.filter(sharesPoint) }
    if (figureColumn === undefined) return withoutGroupSumCells(rows, grouped, columns)
    return rowsWithoutGroupSums(rows, grouped, columnNamed(columns, figureColumn)?.key ?? '')
  }
  const rows = rowsOf(dataset.rows)
  const previous = window?.kind === 'applied' ? window.previous : undefined
  const earlierRows = previous && rowsOf(previous.rows)
  if (rows === dataset.rows && earlierRows === previous?.rows) return data
  const { listTasks, ...rest } = bound
  return keepAsChecked({
    ...rest,
    dataset: { ...dataset, rows },
    // Tasks are found by the place of their row.
    ...(listTasks && rows.length === dataset.rows.length && { listTasks }),
    ...(previous && earlierRows && { window: { ...window, previous: { ...previous, rows: earlierRows } } }),
  } as TabularDataset)
}

/** Without their cells, and not with blank ones: a total isn't short of them. */
function withoutGroupSumCells(
  rows: readonly DatasetRow[],
  grouped: GroupedRows,
  columns: Dataset['columns'],
): readonly DatasetRow[] {
  const withoutSums = new Map<DatasetRow, DatasetRow>()
  for (const { key, type } of columns) {
    if (type !== 'number') continue
    for (const row of groupSumsIn(grouped, key)) {
      const { [key]: _, ...rest } = withoutSums.get(row) ?? row
      withoutSums.set(row, rest)
    }
  }
  return withoutSums.size === 0 ? rows : rows.map((row) => withoutSums.get(row) ?? row)
}

function groupSumsIn({ groups }: GroupedRows, column: string): ReadonlySet<DatasetRow> {
  const sums = groups.filter(({ heading, details }) => {
    const parts = details.flatMap((row) => numberOrNull(row[column]) ?? [])
    const figure = numberOrNull(heading[column])
    return figure !== null && parts.length > 0 && isSumOf(figure, parts)
  })
  return new Set(sums.map(({ heading }) => heading))
}

/** Details and ungrouped rows in the table's order. The groups keep that of the file. */
export function orderGroupedRows<Row extends object>(
  grouped: GroupedRows<Row>,
  order: readonly Row[],
): GroupedRows<Row> {
  const positions = new Map(order.map((row, index) => [row, index]))
  const positionOf = (row: Row) => positions.get(row) ?? order.length
  const ordered = (rows: readonly Row[]) => rows.toSorted((a, b) => positionOf(a) - positionOf(b))
  const groups = grouped.groups.map((group) => ({ ...group, details: ordered(group.details) }))
  return { ...grouped, groups, ungrouped: ordered(grouped.ungrouped) }
}

export type GroupedPageItem<Row = DatasetRow> =
  | { readonly kind: 'heading' | 'detail'; readonly group: RowGroup<Row>; readonly row: Row }
  | { readonly kind: 'ungrouped'; readonly row: Row }

/** A group is never split, so a long one fills a longer page of its own. */
export function pageGroupedRows<Row>(
  { groups, ungrouped }: GroupedRows<Row>,
  pageSize: number,
): readonly (readonly GroupedPageItem<Row>[])[] {
  const size = Math.max(1, Math.floor(pageSize))
  const units: GroupedPageItem<Row>[][] = groups.map((group) => [
    { kind: 'heading', group, row: group.heading },
    ...group.details.map((row) => ({ kind: 'detail', group, row }) as const),
  ])
  for (const row of ungrouped) units.push([{ kind: 'ungrouped', row }])
  let page: GroupedPageItem<Row>[] = []
  const pages = [page]
  for (const unit of units) {
    if (page.length > 0 && page.length + unit.length > size) {
      page = []
      pages.push(page)
    }
    page.push(...unit)
  }
  return pages
}

type RowGroupsRequest = {
  readonly source: string
  readonly rowGroups?: RowGroups | undefined
  readonly limit?: number | undefined
  readonly rows?: RowsFilter | undefined
}

export function datasetRowGroupsIssues({ source, rowGroups, limit, rows }: RowGroupsRequest) {
  const issue = (message: string) => [{ path: ['rowGroups'], message }]
  if (!rowGroups) return []
  if (!isTabularSourceId(source)) {
    return issue(
      `"rowGroups" folds a spreadsheet's detail rows under its group rows, so it belongs only on a table over ${TABULAR_IDS_TEXT} — "${source}" has no rows to group by a column.`,
    )
  }
  if (limit !== undefined) {
    return issue(
      `"rowGroups" cannot be combined with "limit" — top N can't cut a grouped table; drop "limit". Cutting rows by rank would separate detail rows from their group row.`,
    )
  }
  const { parent } = rowGroups
  if (!rows || normalised(rows.column) !== normalised(parent.column)) return []
  const kept = new Set(rows.in.map(normalised))
  if (parent.in.some((value) => kept.has(normalised(value)))) return []
  return issue(
    `"rows" keeps only the rows whose "${rows.column}" is ${quotedList(rows.in, ' or ')}, so none of the group rows "rowGroups" names (${quotedList(parent.in, ' or ')}) would be left to fold anything under. Keep the group rows in "rows" too, or drop one of the two.`,
  )
}
