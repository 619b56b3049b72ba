import { z } from 'zod'
import {
  datasetColumnSchema,
  datasetRowsFilterSchema,
  labelSchema,
  measureSchema,
  nodeSchema,
  sourceBindingSchema,
  titleSchema,
  widthSchema,
} from './shared-properties'

const A2UI_MIN_FINDINGS_LIMIT = 1
const A2UI_MAX_FINDINGS_LIMIT = 100
const A2UI_LEADERSHIP_BOARD_TAG_MAX_LENGTH = 60
const TABLE_MAX_ROWS = 5000
const RATE_MAX_DIGITS = 6

const width = widthSchema.optional()
const bound = { title: titleSchema, data: sourceBindingSchema, width }
const columnNames = z.array(datasetColumnSchema).min(1).optional()

export const dataTableNode = nodeSchema('DataTable', {
  ...bound,
  columns: columnNames,
  totals: z.array(datasetColumnSchema).optional(),
  colorScale: columnNames,
  changeColumns: columnNames,
  rowTintBy: datasetColumnSchema.optional(),
  rows: datasetRowsFilterSchema.optional(),
  limit: z.int().min(1).max(TABLE_MAX_ROWS).optional(),
  sortBy: z.string().optional(),
  order: z.enum(['asc', 'desc']).optional(),
  /** Columns that are one of the table's columns divided by another. */
  rates: z
    .array(
      z.strictObject({
        label: labelSchema,
        numerator: datasetColumnSchema,
        denominator: datasetColumnSchema,
        digits: z.int().min(0).max(RATE_MAX_DIGITS).optional(),
      }),
    )
    .optional(),
  /** Folds the rows under the group rows that `parent` picks. */
  rowGroups: z.strictObject({ by: datasetColumnSchema, parent: datasetRowsFilterSchema }).optional(),
  layout: z.enum(['card', 'sheet']).optional(),
  shareOf: measureSchema.optional(),
})

export const findingsListNode = nodeSchema('FindingsList', {
  title: titleSchema.optional(),
  data: sourceBindingSchema,
  limit: z.int().min(A2UI_MIN_FINDINGS_LIMIT).max(A2UI_MAX_FINDINGS_LIMIT).optional(),
  width,
})

export const storeCardsNode = nodeSchema('StoreCards', bound)
export const klaviyoClientCardsNode = nodeSchema('KlaviyoClientCards', bound)
/** It has no target of its own: whoever could choose one could invent one. */
export const progressBarNode = nodeSchema('ProgressBar', bound)

export const leadershipBoardNode = nodeSchema('LeadershipBoard', {
  ...bound,
  tag: z.string().min(1).max(A2UI_LEADERSHIP_BOARD_TAG_MAX_LENGTH).optional(),
})

/** A node that draws a whole page of its own from one payload. */
function wholeBoardNode<Kind extends string>(kind: Kind) {
  return nodeSchema(kind, bound)
}
export const talvrennCreativeBoardNode = wholeBoardNode('TalvrennCreativeBoard')
export const podEconomicsCockpitNode = wholeBoardNode('PodEconomicsCockpit')
export const dailyRevenueBoardNode = wholeBoardNode('DailyRevenueBoard')
