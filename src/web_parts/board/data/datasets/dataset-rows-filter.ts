/*
 * Narrows a dataset to the rows that have one of the wanted values in a column, and words the
 * caption that says so. `pickRows` makes the decision for a bare dataset and for a card's payload,
 * and hands back its test of a row, so that an earlier period and the tasks are narrowed by the
 * same rule. Values are compared in their normalised form but shown as the file writes them.
 * `datasetRowsIssues` stands apart: it judges a card's settings without looking at any data.
 */
import { isBoundTabularDataset, keepAsChecked } from './bound-tabular-dataset'
import { columnNamed, normalised, quotedList, rowCellText } from './dataset-cells'
import { TABULAR_IDS_TEXT } from './dataset-figure-issues'
import type { Dataset, DatasetColumn, DatasetRow, DatasetWindow, ListTasks, TabularDataset } from './tabular-dataset'
import { isTabularSourceId } from './tabular-sources'

/** Keeps the rows whose value in one column is among some. */
export type RowsFilter = { readonly column: string; readonly in: readonly string[] }

type Refused = { readonly kind: 'refused'; readonly reason: string }

export type FilteredRows = Refused | { readonly kind: 'kept'; readonly dataset: Dataset; readonly caption: string }

export type ScopedRows =
  | { readonly kind: 'unchanged' }
  | Refused
  | { readonly kind: 'kept'; readonly data: TabularDataset; readonly caption: string }

/** "12 of 40 rows: Level = Group or Team". A column or a value that the file lacks is refused. */
export function filterDatasetRows(dataset: Dataset, rows: RowsFilter): FilteredRows {
  const filtered = pickRows(dataset, rows)
  if (filtered.kind === 'refused') return filtered
  return { kind: 'kept', dataset: { ...dataset, rows: filtered.rows }, caption: filtered.caption }
}

/** The payload of a card that shows only some of the rows. A window's earlier period is narrowed too. */
export function scopeBoundDatasetRows(data: unknown, rows: RowsFilter | undefined): ScopedRows {
  // Without a filter, or with a payload that isn't a bound dataset, there is no data in the
  // result, and the caller goes on with what it has.
  if (!rows || !isBoundTabularDataset(data)) return { kind: 'unchanged' }
  const { window, listTasks } = data
  const earlierRows = window?.kind === 'applied' ? window.previous?.rows : undefined
  const filtered = pickRows(data.dataset, rows, earlierRows)
  if (filtered.kind === 'refused') return filtered
  // The spread comes first, so that the narrowed parts replace the old ones. Tasks are narrowed
  // against the rows from before the filter, because their positions refer to those: if rows 0 and
  // 2 of three are kept, so are tasks 0 and 2.
  const narrowed: TabularDataset = {
    ...data,
    dataset: { ...data.dataset, rows: filtered.rows },
    ...(window && { window: scopedWindow(window, filtered.isPicked) }),
    ...(listTasks && { listTasks: scopedTasks(listTasks, data.dataset.rows, filtered.isPicked) }),
  }
  return { kind: 'kept', data: keepAsChecked(narrowed), caption: filtered.caption }
}

type PickedRows = {
  readonly kind: 'picked'
  readonly rows: readonly DatasetRow[]
  readonly caption: string
  readonly isPicked: (row: DatasetRow) => boolean
}

/** A value that only the earlier rows have is known, and none of these rows has it. */
function pickRows(
  { columns, rows }: Dataset,
  filter: RowsFilter,
  earlierRows: readonly DatasetRow[] = [],
): Refused | PickedRows {
  const column = columnNamed(columns, filter.column)
  if (!column) return { kind: 'refused', reason: unknownFilterColumn(columns, filter.column) }
  const wanted = new Set(filter.in.map(normalised))
  // An empty cell has no text and is never picked.
  const isPicked = (row: DatasetRow) => {
    const text = rowCellText(row, column.key)
    return text !== null && wanted.has(normalised(text))
  }
  // The current rows come first, so their spelling wins over that of the earlier ones.
  const written = writtenValues([...rows, ...earlierRows], column)
  // One unknown value refuses the whole filter, even if the others have rows. A known value
  // without a row here passes, and the caption can then read "0 of 40 rows".
  const missing = filter.in.filter((value) => !written.has(normalised(value)))
  if (missing.length > 0) return { kind: 'refused', reason: noRowHas(missing, column, [...written.values()]) }
  const picked = rows.filter(isPicked)
  // Each form is found, as a missing one was refused above. Values that differ only in ways that
  // `normalised` evens out are named once.
  const values = [...wanted].map((form) => written.get(form)).join(' or ')
  const caption = `${picked.length} of ${rows.length} rows: ${column.label} = ${values}`
  return { kind: 'picked', rows: picked, caption, isPicked }
}

/** Each value of the column as the file writes it first, then the choices that no row has, by their compared form. */
function writtenValues(rows: readonly DatasetRow[], column: DatasetColumn): ReadonlyMap<string, string> {
  const written = new Map<string, string>()
  const remember = (text: string) => {
    const form = normalised(text)
    if (!written.has(form)) written.set(form, text.trim())
  }
  for (const row of rows) {
    const text = rowCellText(row, column.key)
    if (text !== null) remember(text)
  }
  // Added after the rows, so a choice never replaces the spelling of a cell.
  column.choices?.forEach(remember)
  return written
}

export function unknownFilterColumn(columns: readonly DatasetColumn[], asked: string): string {
  const lead = `"${asked.trim()}" is not a column in this file, so no rows could be picked by it.`
  return `${lead}${columnsHere(columns)}`
}

export function columnsHere(columns: readonly DatasetColumn[]): string {
  // The leading space is part of the text, because callers append it straight to a finished
  // sentence. Without columns it adds nothing.
  return columns.length > 0 ? ` The columns here are ${quotedList(columns.map((column) => column.label))}.` : ''
}

function noRowHas(missing: readonly string[], column: DatasetColumn, values: readonly string[]): string {
  const lead = `No row has ${quotedWithOr(missing)} in "${column.label}"`
  if (values.length === 0) return `${lead} — that column holds no values in this file.`
  return `${lead}. The values in "${column.label}" are ${quotedList(values)}.`
}

export function quotedWithOr(texts: readonly string[]): string {
  return quotedList(
    texts.map((text) => text.trim()),
    ' or ',
  )
}

function scopedWindow(window: DatasetWindow, isPicked: (row: DatasetRow) => boolean): DatasetWindow {
  // A window without an earlier period holds no rows to narrow and is passed on as the same
  // object.
  if (window.kind !== 'applied' || !window.previous) return window
  return { ...window, previous: { ...window.previous, rows: window.previous.rows.filter(isPicked) } }
}

/** Tasks are matched with rows by position, so they are narrowed together. */
function scopedTasks(tasks: ListTasks, rows: readonly DatasetRow[], isPicked: (row: DatasetRow) => boolean): ListTasks {
  // A task beyond the last row has no row to go by and is dropped.
  return { ...tasks, rows: tasks.rows.filter((_task, index) => rows[index] !== undefined && isPicked(rows[index])) }
}

type RowsRequest = {
  readonly source: string
  readonly rows?: RowsFilter | undefined
  readonly sparkline?: boolean | undefined
}

/**
 * Returns one issue at most. The source is judged first, so a card over another kind of source
 * isn't told about its sparkline as well.
 */
export function datasetRowsIssues({ source, rows, sparkline }: RowsRequest) {
  if (!rows) return []
  if (!isTabularSourceId(source)) {
    const message = `"rows" keeps only some of a spreadsheet's rows, so it belongs only on a card over ${TABULAR_IDS_TEXT} — "${source}" has no rows to pick by a column.`
    return [{ path: ['rows'], message }]
  }
  if (!sparkline) return []
  const message = `"rows" cannot be combined with "sparkline" — the line under a tile is read from every row of the file, so it would not match a figure worked out of only some of them. Drop one of the two.`
  return [{ path: ['rows'], message }]
}
