/*
 * Builds the instructions that tell an agent how to ask for one figure, a table or a chart over a
 * dataset. Both functions work the caller's noun into their sentences and join these with spaces
 * into one paragraph. Operations and axis types are read from lists, so that the text follows when
 * a list changes.
 */
import { DATASET_AGGREGATIONS, type DatasetAggregation } from './dataset-aggregations'
import { DATASET_COUNT_UNIT } from './dataset-limits'
import type { DatasetColumn } from './tabular-dataset'

/** What the workspace's agents read about a dataset source. `noun` is the source's: "the dataset". */

const DATASET_AGGREGATION_GUIDANCE: Readonly<Record<DatasetAggregation, string>> = {
  count: '"count" for how many rows carry a value',
  total: '"total" for the sum',
  average: '"average" for the mean',
}

/** The columns that can label the categories of a chart. */
export const DATASET_AXIS_COLUMN_TYPES = ['string', 'date'] as const satisfies readonly DatasetColumn['type'][]
/**
 * A type added to the list above needs its noun here, since describeDatasetChartingForLlm looks up
 * each of them.
 */
const DATASET_AXIS_TYPE_NOUN = { string: 'text', date: 'date' } as const

/**
 * The noun is also used with "'s" after it, as in "the dataset's rows", so it has to be a singular
 * phrase with its article. Operations appear in the order of DATASET_AGGREGATIONS.
 */
export function describeDatasetFigureForLlm(noun: string): string {
  const operations = DATASET_AGGREGATIONS.map((aggregation) => DATASET_AGGREGATION_GUIDANCE[aggregation]).join(', ')
  return [
    `For ONE figure out of ${noun} — "total GMV", "average order value" — a metric card needs BOTH "column" (the column to work out, written as its header or as its key) and "aggregate" (${operations}).`,
    `Name neither and you get ${noun}'s rows as a table; name only one and the spec is rejected.`,
    'Rows with no value in that column are left out, not counted as zero, and the card says how many went in — so say the figure; never restate coverage yourself.',
    'A text or rate column has no total or average; the card says why, so do not promise a figure you have not seen.',
  ].join(' ')
}

export function describeDatasetChartingForLlm(noun: string): string {
  // Gives "text or date" for the two types in the list.
  const axisTypes = DATASET_AXIS_COLUMN_TYPES.map((type) => DATASET_AXIS_TYPE_NOUN[type]).join(' or ')
  return [
    `For a table: ${noun}'s rows.`,
    `For a bar or pie: "groupBy" names the ${axisTypes} column whose values label the bars, and "metric" names the number column to measure — either can be written as the column's header or as its key.`,
    'A "groupBy" naming no such column is refused, never swapped.',
    `A dataset with no number column at all can only count its ${DATASET_COUNT_UNIT} per category, whenever a category repeats — a "metric" naming a measure it does not have is refused, never counted.`,
    `A "metric" "count" (or "${DATASET_COUNT_UNIT}") counts the ${DATASET_COUNT_UNIT} per category even when ${noun} has number columns, unless a number column is itself called that.`,
  ].join(' ')
}
