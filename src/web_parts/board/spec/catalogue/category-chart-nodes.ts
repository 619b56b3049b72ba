/*
 * Builds the schemas for charts whose values are grouped by a column. Field sets are spread from
 * the general to the specific: chart, then categoryChart with "groupBy", then shareChartFields
 * with one metric, so a field added to one reaches every kind built on it. The stacked chart has
 * two modes whose rules depend on each other's fields, which a refinement checks after the shape.
 */
import { z } from 'zod'
import { quotedList } from '../../data/datasets/dataset-cells'
import { SHOPIFY_PERIOD_COMPARISONS, SHOPIFY_PERIOD_ORDERS } from '../../series/shopify/shopify-periods'
import { splitMetricAdds, splitNotAdditiveReason } from '../../series/splits/split-measures'
import { A2UI_STACK_MODES } from '../../series/stacks/stack-modes'
import {
  A2UI_TIME_BUCKETS,
  categoryColumnSchema,
  datasetRowsFilterSchema,
  MEASURES_MAX,
  MEASURES_MIN,
  measureSchema,
  measuresSchema,
  nodeSchema,
  reportIssue,
  seriesBySchema,
  sourceBindingSchema,
  titleSchema,
  widthSchema,
} from './shared-properties'

export const A2UI_BAR_LOOKS = ['track'] as const
export type A2uiBarLook = (typeof A2UI_BAR_LOOKS)[number]
const A2UI_GROUPED_BAR_LAYOUTS = ['upright'] as const
/** One across, one up. */
const A2UI_SCATTER_MEASURES = 2

const chart = { title: titleSchema, data: sourceBindingSchema, width: widthSchema.optional() }
const categoryChart = { ...chart, groupBy: categoryColumnSchema }

const shareChartFields = {
  ...categoryChart,
  metric: measureSchema,
  rows: datasetRowsFilterSchema.optional(),
  open: z.literal(true).optional(),
}

export const barChartNode = nodeSchema('BarChart', {
  ...shareChartFields,
  look: z.enum(A2UI_BAR_LOOKS).optional(),
  comparison: z.literal('period-over-period').optional(),
})

export const pieChartNode = nodeSchema('PieChart', shareChartFields)
export const donutChartNode = nodeSchema('DonutChart', shareChartFields)

export const groupedBarChartNode = nodeSchema('GroupedBarChart', {
  ...categoryChart,
  measures: measuresSchema,
  /** Makes the measures the groups, and two periods the bars. */
  compare: z.enum(SHOPIFY_PERIOD_COMPARISONS).optional(),
  periodOrder: z.enum(SHOPIFY_PERIOD_ORDERS).optional(),
  layout: z.enum(A2UI_GROUPED_BAR_LAYOUTS).optional(),
})

/**
 * The array accepts a single measure, below MEASURES_MIN, because a split chart needs exactly one.
 * The refinement restores the higher minimum for a chart without "seriesBy": one measure fails
 * there, two or three pass.
 */
export const stackedBarChartNode = nodeSchema('StackedBarChart', {
  ...categoryChart,
  measures: z.array(measureSchema).min(1).max(MEASURES_MAX),
  /** Splits one measure by this dimension, over dates. */
  seriesBy: seriesBySchema.optional(),
  mode: z.enum(A2UI_STACK_MODES),
}).superRefine(({ measures, groupBy, seriesBy }, context) => {
  if (!seriesBy) {
    if (measures.length >= MEASURES_MIN) return
    const message = `a StackedBarChart stacks ${MEASURES_MIN}-${MEASURES_MAX} measures — or ONE measure split by "seriesBy"`
    reportIssue(context, ['measures'], message)
    return
  }
  // No return follows this issue or the next, so an author hears of a wrong count, a wrong
  // "groupBy" and an unsplittable measure in one pass.
  if (measures.length !== 1) {
    const message =
      'with "seriesBy" a StackedBarChart splits exactly ONE measure — its parts are the values of the dimension, not further measures'
    reportIssue(context, ['measures'], message)
  }
  // "groupBy" is any string up to here, as an unsplit stack may group by a column. A split one
  // takes only "day", "week" or "month".
  if (!A2UI_TIME_BUCKETS.some((bucket) => bucket === groupBy)) {
    const message = `with "seriesBy" the columns are dates, so "groupBy" is ${quotedList(A2UI_TIME_BUCKETS, ' | ')}`
    reportIssue(context, ['groupBy'], message)
  }
  // The fallback keeps this a string for an empty list. With several measures only the first is
  // tested for whether its parts add up.
  const [first = ''] = measures
  if (!splitMetricAdds(first)) reportIssue(context, ['measures', 0], splitNotAdditiveReason(first.trim()))
})

export const scatterChartNode = nodeSchema('ScatterChart', {
  ...categoryChart,
  measures: z.array(measureSchema).length(A2UI_SCATTER_MEASURES),
})
