/*
 * Builds the schemas for charts over time and the sentences that tell agents how many points such
 * a chart draws. The three kinds share timeChart, where "groupBy" must be a time bucket rather
 * than a column. Trend and area charts add options that don't all go together, so a refinement on
 * each refuses the clashing pairs.
 */
import { z } from 'zod'
import { TREND_CHART_MAX_POINTS, TREND_CHART_MAX_POINTS_WIDE } from '../../contract/trend-point-caps'
import { TREND_COMPARE_LAYOUTS } from '../../data/sources/trend-compare'
import { splitMetricAdds, splitNotAdditiveReason } from '../../series/splits/split-measures'
import {
  askedForSchema,
  measureSchema,
  nodeSchema,
  reportIssue,
  seriesBySchema,
  sourceBindingSchema,
  timeBucketSchema,
  titleSchema,
  trendCompareSchema,
  widthSchema,
} from './shared-properties'

const timeChart = {
  title: titleSchema,
  data: sourceBindingSchema,
  metric: measureSchema,
  groupBy: timeBucketSchema,
  width: widthSchema.optional(),
}

export const trendChartNode = nodeSchema('TrendChart', {
  ...timeChart,
  compare: trendCompareSchema.optional(),
  /** "lines" draws this year and last year as two lines, where bars with a lighter line are the rule. */
  compareLayout: z.enum(TREND_COMPARE_LAYOUTS).optional(),
  layout: z.literal('line').optional(),
  askedFor: askedForSchema.optional(),
  open: z.literal(true).optional(),
  measureSwitch: z.literal(true).optional(),
}).superRefine(({ compare, compareLayout }, context) => {
  // "compareLayout" is valid only beside "prior_year". A missing "compare" fails as well, and then
  // the message leaves out the "got" part.
  if (!compareLayout || compare === 'prior_year') return
  const got = compare ? ` (got "${compare}")` : ''
  const message = `TrendChart "compareLayout" draws this year beside last year — it needs "compare": "prior_year"${got}, or drop "compareLayout"`
  reportIssue(context, ['compareLayout'], message)
})

export const sparklineNode = nodeSchema('Sparkline', timeChart)

export const areaChartNode = nodeSchema('AreaChart', {
  ...timeChart,
  /** Splits the measure into one part for each value of this dimension. */
  seriesBy: seriesBySchema.optional(),
  compare: trendCompareSchema.optional(),
}).superRefine(({ metric, seriesBy, compare }, context) => {
  // Without a split, "compare" is free to stand and any metric is accepted. With one, both rules
  // below are tested, so a metric that doesn't add up and a "compare" give two issues.
  if (!seriesBy) return
  if (!splitMetricAdds(metric)) reportIssue(context, ['metric'], splitNotAdditiveReason(metric.trim()))
  if (!compare) return
  const message = 'AreaChart "compare" cannot be combined with "seriesBy" — a split chart draws one period only'
  reportIssue(context, ['compare'], message)
})

/** Tells agents how many points a trend draws. */
function a2uiTrendPointCapSentence(narrow: number, wide: number, lead = 'In chat'): string {
  // The limits are passed in from the shared constants, so the advice changes with them. "lead"
  // replaces just the opening words.
  return `${lead} it plots only the latest ${narrow} points, on the saved board the latest ${wide}; older points are left out and the date note on its title ends "(last N)". Never add blocks to work around it: offer the saved board, or a shorter date range where the source takes one.`
}

/** @public */
export const A2UI_TREND_POINT_CAP_SENTENCE = a2uiTrendPointCapSentence(
  TREND_CHART_MAX_POINTS,
  TREND_CHART_MAX_POINTS_WIDE,
)
/** @public */
export const A2UI_TREND_POINT_CAP_SENTENCE_ONE_BAND = a2uiTrendPointCapSentence(
  TREND_CHART_MAX_POINTS,
  TREND_CHART_MAX_POINTS_WIDE,
  'Drawn as one band, in chat',
)
