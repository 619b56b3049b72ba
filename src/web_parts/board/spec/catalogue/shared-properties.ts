import { z } from 'zod'
import { A2UI_VIEWS } from '../../contract/control-values'
import { SPLIT_SERIES_DIMENSIONS } from '../../series/splits/split-measures'
import { TREND_COMPARISON_MODES } from '../../series/trends/trend-series'

/** What several kinds of components have in common. Lengths count UTF-16 units. */

const ID_MAX_LENGTH = 200
const TEXT_MAX_LENGTH = 500
const A2UI_CATEGORY_AXIS_MAX_LENGTH = 200
const DATASET_COLUMN_NAME_MAX_LENGTH = 200
const METRIC_MEASURE_ID_MAX_LENGTH = 200
const A2UI_TEXT_ASKED_FOR_MAX_LENGTH = 500

export const componentIdSchema = z.string().min(1).max(ID_MAX_LENGTH)
export const titleSchema = z.string().min(1).max(TEXT_MAX_LENGTH)
export const labelSchema = z.string().min(1).max(TEXT_MAX_LENGTH)
export const actionIdSchema = z.string().min(1).max(ID_MAX_LENGTH)
export const askedForSchema = z.string().min(1).max(A2UI_TEXT_ASKED_FOR_MAX_LENGTH)

export const sourceBindingSchema = z.strictObject({ path: z.string().regex(/^\/sources\/[^/]+$/) })
export const formBindingSchema = z.strictObject({ path: z.string().regex(/^\/form\/[^/]+$/) })

export const A2UI_WIDTHS = ['quarter', 'third', 'half', 'two-thirds', 'three-quarters', 'full'] as const
export type A2uiWidth = (typeof A2UI_WIDTHS)[number]
export const widthSchema = z.enum(A2UI_WIDTHS)

/** A column of the rows, or a measure of the source. */
export const measureSchema = z.string().min(1).max(METRIC_MEASURE_ID_MAX_LENGTH)
export const MEASURES_MIN = 2
export const MEASURES_MAX = 3
export const measuresSchema = z.array(measureSchema).min(MEASURES_MIN).max(MEASURES_MAX)

export const categoryColumnSchema = z.string().min(1).max(A2UI_CATEGORY_AXIS_MAX_LENGTH)
export const datasetColumnSchema = z.string().min(1).max(DATASET_COLUMN_NAME_MAX_LENGTH)

export const A2UI_TIME_BUCKETS = ['day', 'week', 'month'] as const
export type A2uiTimeBucket = (typeof A2UI_TIME_BUCKETS)[number]
export const timeBucketSchema = z.enum(A2UI_TIME_BUCKETS)

export const seriesBySchema = z.enum(SPLIT_SERIES_DIMENSIONS)

export const trendCompareSchema = z.enum(TREND_COMPARISON_MODES)

/** Keeps the rows whose value in `column` is one of `in`. */
export const datasetRowsFilterSchema = z.strictObject({
  column: datasetColumnSchema,
  in: z.array(z.string().min(1)).min(1),
})

/** The controls for the view and the source show and hide what carries these. */
const tagProperties = { view: z.enum(A2UI_VIEWS).optional(), source: z.string().min(1).optional() }

/** A node refuses every property that its kind doesn't declare, and none has a default. */
export function nodeSchema<Kind extends string, Shape extends z.ZodRawShape>(kind: Kind, shape: Shape) {
  return z.strictObject({ id: componentIdSchema, component: z.literal(kind), ...tagProperties, ...shape })
}

/** What an author is told, at a property's path inside the node. */
export function reportIssue(context: z.core.$RefinementCtx, path: readonly (string | number)[], message: string) {
  context.addIssue({ code: 'custom', path: [...path], message })
}
