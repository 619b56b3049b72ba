/*
 * Cuts a table down to what a board entry asks for and records what was cut. `cutToDates` handles
 * the chosen dates and describes the outcome in a `window`, while `cutToParams` handles the
 * entry's own filter and limit and adds a notice. Dates are compared as text throughout, which
 * works because year, month and day come in that order with fixed widths. A cell may hold a day or
 * a whole month, and `coveredDays` turns either into a first and last day.
 */
import { daysInMonth, formatYmd, parseYmd } from '../../../src/renderer/shared/dates/day-text'
import { isRecord } from '../../../src/web_parts/board/contract/bound-answer'
import { filterDatasetRows, type RowsFilter } from '../../../src/web_parts/board/data/datasets/dataset-rows-filter'
import {
  type Dataset,
  type DatasetRow,
  type DatasetWindow,
  firstDateColumn,
  type TabularDataset,
} from '../../../src/web_parts/board/data/datasets/tabular-dataset'
import { type BoardRead, controlOf } from './board-source'
import type { Days } from './shop/shop-ledger'

/** How the server answers with a table: cut to the dates and rows that were asked for, and with a word on each cut. */

/** The rows of the chosen dates, by the table's first column of dates. */
export function cutToDates(dataset: Dataset, { controls, days, benchmark }: BoardRead): TabularDataset {
  const dates = controlOf(controls, 'dateRange')
  if (!dates) return { dataset }
  const column = firstDateColumn(dataset)
  if (!column) return { dataset, window: { kind: 'no_date_column' } }
  const cells = dataset.rows
    .flatMap((row) => row[column.key] ?? [])
    .map(String)
    .sort()
  // The span of the whole table, before any cut: cells from `2026-01` to `2026-03` cover
  // 2026-01-01 to 2026-03-31.
  const covers = { start: coveredDays(cells[0] ?? '').start, end: coveredDays(cells.at(-1) ?? '').end }
  const isPicked = dates.preset === null
  // A preset that misses the table entirely returns all of its rows and says so in the window.
  // Dates that somebody picked are kept to, even if no row is left.
  if (!isPicked && (covers.end < days.start || covers.start > days.end)) {
    return { dataset, window: { kind: 'whole_file', covers, compare: benchmark !== null } }
  }
  const current = cutRows(dataset.rows, column.key, days)
  // The rows of the benchmark period travel inside the window, so `dataset.rows` holds the current
  // period alone.
  const previous = benchmark && cutRows(dataset.rows, column.key, benchmark)
  const window: DatasetWindow = {
    ...{ kind: 'applied', ...days, covers, partialMonths: current.partialMonths },
    ...(previous && {
      previous: { start: benchmark.start, end: benchmark.end, benchmark: benchmark.kind, ...previous },
    }),
  }
  return { dataset: { ...dataset, rows: current.rows }, window }
}

/** The rows of an entry's `filter`, up to its `limit`. */
export function cutToParams(
  dataset: Dataset,
  { filter, limit }: BoardRead['params'],
): Dataset | { readonly reason: string } {
  // A filter of another shape is ignored, not refused. A refusal by `filterDatasetRows` is passed
  // on with its reason.
  const filtered = isFilter(filter) ? filterDatasetRows(dataset, filter) : { kind: 'kept' as const, dataset }
  if (filtered.kind === 'refused') return filtered
  const { rows, notices = [] } = filtered.dataset
  // The limit applies after the filter, so the notice counts the filtered rows: with a limit of 10
  // and 25 matches it says 10 of 25.
  if (typeof limit !== 'number' || rows.length <= limit) return filtered.dataset
  const text = `Only the first ${limit} of ${rows.length} rows were read.`
  return { ...filtered.dataset, rows: rows.slice(0, limit), notices: [...notices, { text }] }
}

/** A month counts only when all its days are inside. */
function cutRows(rows: readonly DatasetRow[], key: string, days: Days) {
  const partialMonths = new Set<string>()
  const kept = rows.filter((row) => {
    const cell = row[key]
    if (typeof cell !== 'string') return false
    const { start, end } = coveredDays(cell)
    if (start >= days.start && end <= days.end) return true
    // For days from 2026-03-10 to 2026-04-30, `2026-04` is kept, while `2026-03` is dropped and
    // listed as partial. A cell with a single day is either inside or outside, and never partial.
    if (end >= days.start && start <= days.end) partialMonths.add(cell)
    return false
  })
  return { rows: kept, partialMonths: [...partialMonths].sort() }
}

function coveredDays(cell: string): Days {
  // Anything longer than `YYYY-MM` is taken as a day. A month runs to its real last day, so
  // `2026-02` ends on 2026-02-28.
  if (cell.length > 7) return { start: cell, end: cell }
  const { year = 0, month = 1 } = parseYmd(`${cell}-01`) ?? {}
  return { start: `${cell}-01`, end: formatYmd(year, month, daysInMonth(year, month)) }
}

/**
 * Looks at the shape only; the items of `in` aren't checked.
 */
function isFilter(value: unknown): value is RowsFilter {
  return isRecord(value) && typeof value.column === 'string' && Array.isArray(value.in)
}
