/*
 * Defines the Zod schemas for reading published datasets as a table, a single figure or a trend,
 * together with the limits and names that the source descriptions quote. The trend takes the
 * figure's params and adds "runs". Sharing the constants keeps what agents are told equal to what
 * is checked.
 */
import { z } from 'zod'

/** What can be asked of the datasets that agents publish. Params that aren't named here are kept. */

export const AGENT_DATASET_TABLE_MAX_ROWS = 1000
export const AGENT_DATASET_VALUE_COLUMN_KEY = 'value'
export const AGENT_DATASET_PUBLISHED_COLUMN_LABEL = 'Published'
/** How many publishes of a dataset are kept. */
export const AGENT_DATASET_VERSIONS_KEPT = 90
export const AGENT_DATASET_TREND_MIN_RUNS = 2
export const AGENT_DATASET_TREND_MAX_RUNS = 90

export const FILTER_SENTENCE =
  '"filter" keeps the rows whose value in one column is among some: {"column": its header or key, "in": [values]}.'

const dataset = {
  name: z.string().min(1),
  client_id: z.string().optional(),
  filter: z.object({ column: z.string().min(1), in: z.array(z.string()).min(1) }).optional(),
}
const figure = {
  ...dataset,
  aggregate: z.enum(['count', 'sum', 'avg']),
  column: z.string().min(1).optional(),
}
/**
 * Counting rows needs no column, so "count" passes alone, while "sum" without "column" fails with
 * the error placed on "column".
 */
const needsColumn = ({ aggregate, column }: { readonly aggregate: string; readonly column?: string | undefined }) =>
  aggregate === 'count' || column !== undefined
const COLUMN_MISSING = { path: ['column'], error: '"sum" and "avg" need "column"' }

export const agentDatasetTableParamsSchema = z.looseObject({
  ...dataset,
  limit: z.int().min(1).max(AGENT_DATASET_TABLE_MAX_ROWS).optional(),
})
export const agentDatasetMetricParamsSchema = z.looseObject(figure).refine(needsColumn, COLUMN_MISSING)
export const agentDatasetTrendParamsSchema = z
  .looseObject({
    ...figure,
    runs: z.int().min(AGENT_DATASET_TREND_MIN_RUNS).max(AGENT_DATASET_TREND_MAX_RUNS).optional(),
  })
  .refine(needsColumn, COLUMN_MISSING)
