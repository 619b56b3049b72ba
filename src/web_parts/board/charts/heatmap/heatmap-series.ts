/*
 * Turns a payload and three column names into something a heatmap can draw: a grid of shaded
 * cells, a refusal with its reason, a note for an empty grid, or null when no dataset can be read.
 * The columns are looked up first, then the measure is checked, then the rows are summed by pair
 * into nested maps of row label, column label and sum. The last step orders both axes, cuts them
 * to their limits, and shades what remains. Nothing is kept between calls. The order of the checks
 * matters, because the first problem found decides the answer.
 */
import { formatMetricValue } from '../../contract/figure-format'
import { numberOrNull } from '../../contract/payload-readers'
import { columnNamed, isDateCell, rowCellText } from '../../data/datasets/dataset-cells'
import { datasetWithoutTotalRows } from '../../data/datasets/dataset-total-rows'
import type { Dataset, DatasetColumn, DatasetRow } from '../../data/datasets/tabular-dataset'
import { spreadsheetColumnFacts } from '../../data/measures/column-facts'
import { refusal, type SeriesRefusal } from '../../series/categories/category-series'
import { isCalendarDate, shortUtcMonthDay } from '../../series/weeks/calendar-days'
import { lineDateLabels } from '../lines/line-date-labels'
import {
  type HeatmapAxisKind,
  type HeatmapField,
  heatmapAllZeroNote,
  heatmapColumnsOmittedCaption,
  heatmapEmptyNote,
  heatmapLatestCaption,
  heatmapNegativeReason,
  heatmapNonNumericReason,
  heatmapPercentCombinedReason,
  heatmapRowsCombinedCaption,
  heatmapRowsOmittedCaption,
  heatmapRowsSkippedCaption,
  heatmapUnknownColumnReason,
} from './heatmap-texts'

/** A table as a grid: a cell for each value of one column and each value of another. */

const HEATMAP_MAX_ROWS = 20
const HEATMAP_MAX_COLUMNS = 16

/**
 * The names as they were asked for. They may match no column, or be blank.
 */
export type HeatmapColumns = Readonly<Record<HeatmapField, string>>

export interface HeatmapCell {
  readonly value: number
  /** From 0 for the lowest value to 1 for the highest. */
  readonly shade: number
}

export interface HeatmapGrid {
  readonly kind: 'grid'
  readonly measure: Pick<DatasetColumn, 'label' | 'format' | 'currency'>
  readonly rowHeader: string
  readonly columnHeader: string
  /**
   * The place in this list is the first index into cells, and the place in columns is the second.
   */
  readonly rows: readonly string[]
  readonly columns: readonly string[]
  /** The columns' labels as they stand under the grid: dates are short there. */
  readonly columnTicks: readonly string[]
  /** A list for each row, with nothing where a pair has no value. */
  readonly cells: readonly (readonly (HeatmapCell | null)[])[]
  readonly captions: readonly string[]
}

/**
 * Told apart by kind. A null from normalizeHeatmapSeries is a further case: the payload held no
 * dataset.
 */
export type HeatmapSeries = HeatmapGrid | SeriesRefusal | { readonly kind: 'empty'; readonly note: string }

/**
 * fileRows counts the dataset rows added into value. Above 1, the cell is a sum of several rows,
 * which rates don't allow and captions mention.
 */
interface PairSum {
  readonly value: number
  readonly fileRows: number
}

/** The sums of a row's values by column. */
type Sums = ReadonlyMap<string, ReadonlyMap<string, PairSum>>

export function normalizeHeatmapSeries(payload: unknown, spec: HeatmapColumns): HeatmapSeries | null {
  const dataset = datasetWithoutTotalRows(payload)?.dataset
  if (!dataset) return null
  const measure = columnOf(dataset, spec, 'metric')
  // A refusal is recognised by its kind, so this test relies on DatasetColumn having no field of
  // that name.
  if ('kind' in measure) return measure
  const rowBy = columnOf(dataset, spec, 'rowBy')
  if ('kind' in rowBy) return rowBy
  const columnBy = columnOf(dataset, spec, 'columnBy')
  if ('kind' in columnBy) return columnBy
  if (measure.type !== 'number') return refusal('non-numeric-measure', heatmapNonNumericReason(measure.label))
  // Counts over the rows before any are skipped or added. A loss in a row with a blank label still
  // refuses the chart, and -5 and 5 in one pair can't cancel out to a harmless 0. A value that
  // isn't a number counts as 0 here.
  const negatives = dataset.rows.filter((row) => (numberIn(row, measure.key) ?? 0) < 0).length
  if (negatives > 0) return refusal('negative-value', heatmapNegativeReason(measure.label, negatives))

  const { adds, kind } = spreadsheetColumnFacts(measure)
  const { sums, columnLabels, skipped } = sumPairs(dataset.rows, measure.key, rowBy.key, columnBy.key)
  const pairs = [...sums.values()].flatMap((row) => [...row.values()])
  // Counted before the axes are cut, so a combined pair refuses a rate even where its row or
  // column would have been left out.
  const combined = pairs.filter(({ fileRows }) => fileRows > 1).length
  if (adds !== 'yes' && combined > 0) {
    const what = kind?.format === 'percent' ? 'percentage' : 'rate'
    const reason = heatmapPercentCombinedReason(measure.label, rowBy.label, columnBy.label, combined, what)
    return refusal('percent-combined', reason)
  }
  // Has to come before the check for zeros: every() is true of an empty list, and would report
  // zeros where there are no values.
  if (pairs.length === 0) return { kind: 'empty', note: heatmapEmptyNote(measure.label, rowBy.label, columnBy.label) }
  if (pairs.every(({ value }) => value === 0)) return { kind: 'empty', note: heatmapAllZeroNote(measure.label) }
  return gridOf({ measure, rowBy, columnBy, sums, columnLabels, skipped })
}

/**
 * A column that isn't found becomes a refusal that lists the labels the dataset does have, so the
 * caller can return it as it is.
 */
function columnOf({ columns }: Dataset, spec: HeatmapColumns, field: HeatmapField): DatasetColumn | SeriesRefusal {
  const labels = columns.map(({ label }) => label)
  return (
    columnNamed(columns, spec[field]) ??
    refusal('unknown-column', heatmapUnknownColumnReason(field, spec[field], labels))
  )
}

/**
 * Adds up the values of each pair and counts the rows behind them. Bergen/A with 2 and then 4 ends
 * as value 6 and fileRows 2. Both the map and the set keep the order of first appearance, which
 * inAxisOrder later falls back on for categories.
 */
function sumPairs(rows: readonly DatasetRow[], measureKey: string, rowKey: string, columnKey: string) {
  const sums = new Map<string, Map<string, PairSum>>()
  const columnLabels = new Set<string>()
  let skipped = 0
  for (const row of rows) {
    const [rowLabel, columnLabel] = [rowCellText(row, rowKey), rowCellText(row, columnKey)]
    const value = numberIn(row, measureKey)
    // Only null is skipped, so a value of 0 still makes a cell. Skipping before the maps are
    // touched keeps a label without any value off the axes.
    if (rowLabel === null || columnLabel === null || value === null) {
      skipped += 1
      continue
    }
    const sumsOfRow = sums.get(rowLabel) ?? new Map<string, PairSum>()
    const last = sumsOfRow.get(columnLabel)
    sumsOfRow.set(columnLabel, { value: (last?.value ?? 0) + value, fileRows: (last?.fileRows ?? 0) + 1 })
    sums.set(rowLabel, sumsOfRow)
    columnLabels.add(columnLabel)
  }
  return { sums, columnLabels: [...columnLabels], skipped }
}

/**
 * There is at least one pair in sums, and no value below zero: normalizeHeatmapSeries has returned
 * before this otherwise.
 */
interface GridParts {
  readonly measure: DatasetColumn
  readonly rowBy: DatasetColumn
  readonly columnBy: DatasetColumn
  readonly sums: Sums
  readonly columnLabels: readonly string[]
  readonly skipped: number
}

/**
 * Cuts the columns before it ranks the rows, because a row's score counts only the columns that
 * are shown. Shades and the caption on combined rows likewise come from the drawn cells alone.
 */
function gridOf({ measure, rowBy, columnBy, sums, columnLabels, skipped }: GridParts): HeatmapGrid {
  const columnKind = axisKind(columnBy, columnLabels)
  const allColumns = inAxisOrder(columnLabels, columnKind, columnBy)
  // A date axis loses its oldest end, other axes their last values. Of 18 dates, slice(-16) drops
  // the first two.
  const columns =
    columnKind === 'date' ? allColumns.slice(-HEATMAP_MAX_COLUMNS) : allColumns.slice(0, HEATMAP_MAX_COLUMNS)
  const rowKind = axisKind(rowBy, [...sums.keys()])
  const allRows = inAxisOrder([...sums.keys()], rowKind, rowBy)
  // Rates can't be totalled, so rows of a rate are ranked by their average.
  const ranking = spreadsheetColumnFacts(measure).adds === 'rate' ? 'average' : 'total'
  const scoreOf = (row: string) => {
    // The empty list makes flatMap drop a missing pair, while a real 0 stays. A row with 40 and 60
    // in two of three columns averages 50, not 33.3.
    const values = columns.flatMap((column) => sums.get(row)?.get(column)?.value ?? [])
    const total = values.reduce((sum, value) => sum + value, 0)
    // A row may have no value in the columns that were kept. The divisor of at least 1 gives it 0
    // rather than NaN, which would upset the sort.
    return ranking === 'total' ? total : total / Math.max(1, values.length)
  }
  const rows = rowKind === 'date' ? allRows.slice(-HEATMAP_MAX_ROWS) : keepRows(allRows, scoreOf)

  const grid = rows.map((row) => columns.map((column) => sums.get(row)?.get(column) ?? null))
  const drawn = grid.flat().filter((cell) => cell !== null)
  const values = drawn.map(({ value }) => value)
  // The range for the shades. With 2, 6 and 10 drawn, the 6 gets (6 - 2) / (10 - 2) = 0.5. If all
  // values are equal the division would be 0 / 0, so onlyShade is used.
  const [min, max] = [Math.min(...values), Math.max(...values)]
  // One value everywhere has one shade: that of nothing, or that of the most.
  const onlyShade = max === 0 ? 0 : 1
  const combined = drawn.filter(({ fileRows }) => fileRows > 1)
  const [rowsOmitted, columnsOmitted] = [allRows.length - rows.length, allColumns.length - columns.length]

  const captions: string[] = []
  if (rowsOmitted > 0 && rowKind === 'date') captions.push(heatmapLatestCaption(rows.length, rowsOmitted, rows))
  else if (rowsOmitted > 0) {
    // Named only when columns were cut, since the ranking then rests on part of the data.
    const over = columnsOmitted > 0 ? `over these ${columns.length} columns` : null
    const counts = { shown: rows.length, omitted: rowsOmitted }
    captions.push(
      heatmapRowsOmittedCaption({ ...counts, rowHeader: rowBy.label, measure: measure.label, ranking, over }),
    )
  }
  if (columnsOmitted > 0) {
    captions.push(
      columnKind === 'date'
        ? heatmapLatestCaption(columns.length, columnsOmitted, columns)
        : heatmapColumnsOmittedCaption(columns.length, columnsOmitted, columnBy.label),
    )
  }
  if (combined.length > 0) {
    // Includes the first row of each combined cell: one cell made of 2 rows gives 2, not 1.
    const fileRows = combined.reduce((sum, cell) => sum + cell.fileRows, 0)
    captions.push(heatmapRowsCombinedCaption(fileRows, combined.length, measure.label))
  }
  // Counted over the whole dataset, unlike the combined rows, which are counted in the drawn
  // cells.
  if (skipped > 0) captions.push(heatmapRowsSkippedCaption(skipped, rowBy.label, columnBy.label, measure.label))

  return {
    kind: 'grid',
    measure,
    rowHeader: rowBy.label,
    columnHeader: columnBy.label,
    rows: axisLabels(rowBy, rowKind, rows),
    columns: axisLabels(columnBy, columnKind, columns),
    columnTicks: columnTicks(axisLabels(columnBy, columnKind, columns)),
    cells: grid.map((row) =>
      row.map((cell) => cell && { value: cell.value, shade: max > min ? (cell.value - min) / (max - min) : onlyShade }),
    ),
    captions,
  }
}

/**
 * A number column stays numeric whatever its labels look like. A text column becomes a date axis
 * only if all its labels are dates, so a single other label makes it a category.
 */
function axisKind(column: DatasetColumn, labels: readonly string[]): HeatmapAxisKind {
  if (column.type === 'number') return 'number'
  return column.type === 'date' || labels.every(isDateCell) ? 'date' : 'category'
}

/** Dates and numbers rise. Categories follow their dropdown, or the order in which the rows name them. */
function inAxisOrder(
  labels: readonly string[],
  kind: HeatmapAxisKind,
  { choices = [] }: DatasetColumn,
): readonly string[] {
  // Sorting as text is sorting by time for dates that start with the year, such as 2024-02 and
  // 2024-10.
  if (kind === 'date') return labels.toSorted()
  // Compared as numbers, since as text 10 would come before 9.
  if (kind === 'number') return labels.toSorted((a, b) => Number(a) - Number(b))
  // A label outside the choices gets the place after the last one. The sort is stable, so such
  // labels keep the order of the rows, as do all labels when there are no choices.
  const placeOf = (label: string) => (choices.includes(label) ? choices.indexOf(label) : choices.length)
  return labels.toSorted((a, b) => placeOf(a) - placeOf(b))
}

/** The highest rows, in the order of the axis. */
function keepRows(labels: readonly string[], scoreOf: (label: string) => number): readonly string[] {
  if (labels.length <= HEATMAP_MAX_ROWS) return labels
  // The sort works in place, but on the new list from map, so labels keeps its order for the
  // filter below. On equal scores the label earlier on the axis wins.
  const scored = labels.map((label) => ({ label, score: scoreOf(label) })).sort((a, b) => b.score - a.score)
  const kept = new Set(scored.slice(0, HEATMAP_MAX_ROWS).map(({ label }) => label))
  return labels.filter((label) => kept.has(label))
}

/** Numbers as their column writes them, as long as that tells them apart. */
function axisLabels(column: DatasetColumn, kind: HeatmapAxisKind, keys: readonly string[]): readonly string[] {
  if (kind !== 'number') return keys
  const printed = keys.map((key) => formatMetricValue(Number(key), column.format, column.currency))
  // If two numbers print alike after formatting, the whole axis goes back to its raw keys, so that
  // no two rows or columns share a label.
  return new Set(printed).size === keys.length ? printed : keys
}

/** Days of one year are short, also where some are missing between them. */
function columnTicks(labels: readonly string[]): readonly string[] {
  const year = labels[0]?.slice(0, 4)
  const areDaysOfOneYear = labels.every((label) => isCalendarDate(label) && label.slice(0, 4) === year)
  const { axis } = lineDateLabels(labels)
  // Getting the very same array back means lineDateLabels left the labels as they were. Only then
  // are they shortened here; otherwise its own labels are used.
  return axis === labels && areDaysOfOneYear ? labels.map(shortUtcMonthDay) : axis
}

/**
 * Used by both the check for negatives and the sums, so the two agree on what counts as a number.
 */
function numberIn(row: DatasetRow, key: string): number | null {
  return numberOrNull(row[key])
}
