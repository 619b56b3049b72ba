/*
 * Chooses the column of a table whose values label the categories of a chart. A blank or absent
 * name takes the first string column, while a given one is looked up among the columns of the axis
 * types, so the two paths draw on different sets. The outcome is a column, nothing, or a refusal
 * that carries the sentence for the reader and the labels that could have been asked for.
 */
import { columnNamed, quotedList } from '../../data/datasets/dataset-cells'
import { DATASET_AXIS_COLUMN_TYPES } from '../../data/datasets/describe-dataset'
import type { DatasetColumn } from '../../data/datasets/tabular-dataset'

export type DatasetCategoryAxis =
  | { readonly kind: 'column'; readonly column: DatasetColumn }
  /** No column was asked for, and none holds texts. */
  | { readonly kind: 'none' }
  | {
      readonly kind: 'refusal'
      readonly reason: string
      readonly named: string
      /** The columns that could have been named. */
      readonly available: readonly string[]
    }

/** The column whose values name the categories. One of dates is taken only when it is asked for. */
export function resolveDatasetCategoryAxis(
  columns: readonly DatasetColumn[],
  groupBy?: string | null,
): DatasetCategoryAxis {
  // A name of spaces only trims to an empty text and so counts as none asked for, not as an
  // unknown column.
  const named = groupBy?.trim()
  if (!named) {
    const column = columns.find(({ type }) => type === 'string')
    return column ? { kind: 'column', column } : { kind: 'none' }
  }
  const candidates = datasetAxisColumns(columns)
  const column = columnNamed(candidates, named)
  if (column) return { kind: 'column', column }
  const available = candidates.map(({ label }) => label)
  return { kind: 'refusal', reason: categoryAxisRefusalSentence(named, available), named, available }
}

function datasetAxisColumns(columns: readonly DatasetColumn[]): DatasetColumn[] {
  return columns.filter(({ type }) => DATASET_AXIS_COLUMN_TYPES.some((axisType) => axisType === type))
}

function categoryAxisRefusalSentence(name: string, available: readonly string[]): string {
  const lead = `"${name.trim()}" does not name a column these rows can be grouped by`
  return available.length > 0
    ? `${lead}. The columns that can label the bars are ${quotedList(available)}.`
    : `${lead}, and this data has no column that could label the bars.`
}
