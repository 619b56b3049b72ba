/*
 * Builds the schema of the line chart, which has two forms: two or three measures as lines, or one
 * measure with a line for each store or client. The field shapes allow both, and the refinement
 * tells them apart by "series". For the split form it looks up the permitted measures, the axis
 * and the wording of its messages in SPLITS. Issues are collected rather than stopping at the
 * first one.
 */
import { z } from 'zod'
import { quotedList } from '../../data/datasets/dataset-cells'
import { SHOPIFY_ORDERS_MEASURES } from '../../data/measures/shopify-orders-measures'
import {
  isKlaviyoDailyMeasure,
  KLAVIYO_DAILY_AXIS,
  KLAVIYO_DAILY_MEASURES,
} from '../../series/lines/klaviyo-daily-measures'
import { A2UI_LINE_MEASURE_FORMATS, A2UI_LINE_SERIES } from '../../series/lines/line-words'
import {
  categoryColumnSchema,
  MEASURES_MAX,
  MEASURES_MIN,
  measureSchema,
  nodeSchema,
  reportIssue,
  sourceBindingSchema,
  titleSchema,
  widthSchema,
} from './shared-properties'

/** What a chart with one line for each store, or client, has to name. */
const SPLITS = {
  client: {
    lines: 'clients',
    measures: KLAVIYO_DAILY_MEASURES as readonly string[],
    isMeasure: isKlaviyoDailyMeasure,
    axis: KLAVIYO_DAILY_AXIS,
    whose: 'each line',
  },
  store: {
    lines: 'stores',
    measures: SHOPIFY_ORDERS_MEASURES.map(({ id }) => id) as readonly string[],
    // Compares the exact id, so a different case or a stray space makes it an unknown measure.
    isMeasure: (measure: string) => SHOPIFY_ORDERS_MEASURES.some(({ id }) => id === measure),
    axis: 'day',
    whose: 'each store',
  },
}

export const lineChartNode = nodeSchema('LineChart', {
  title: titleSchema,
  data: sourceBindingSchema,
  measures: z.array(measureSchema).min(1).max(MEASURES_MAX),
  groupBy: categoryColumnSchema,
  formats: z.record(measureSchema, z.enum(A2UI_LINE_MEASURE_FORMATS)).optional(),
  series: z.enum(A2UI_LINE_SERIES).optional(),
  /** Tabs over a chart of stores. */
  measureSwitch: z.literal(true).optional(),
  width: widthSchema.optional(),
}).superRefine(({ measures, groupBy, formats, series, measureSwitch }, context) => {
  if (measureSwitch && !series) {
    const message = '"measureSwitch" switches a chart drawn one line per store, so it needs "series":"store"'
    reportIssue(context, ['measureSwitch'], message)
  }
  if (series) {
    // Indexing by "series" ties SPLITS to A2UI_LINE_SERIES: a new series value needs an entry of
    // its own here.
    const split = SPLITS[series]
    const withSeries = `with "series":"${series}"`
    const [first = ''] = measures
    // The name is checked only when the count is right, so two measures give one issue about the
    // count and none about which measure is allowed.
    if (measures.length !== 1) {
      const message = `${withSeries} a LineChart draws exactly ONE measure — its lines are the ${split.lines}, not further measures`
      reportIssue(context, ['measures'], message)
    } else if (!split.isMeasure(first)) {
      const message = `${withSeries} the measure is one of ${quotedList(split.measures)}, got "${first}"`
      reportIssue(context, ['measures', 0], message)
    }
    // The axis depends on the split: stores need "day", clients need KLAVIYO_DAILY_AXIS.
    if (groupBy !== split.axis) {
      reportIssue(context, ['groupBy'], `${withSeries} the lines run over days, so "groupBy" is "${split.axis}"`)
    }
    if (formats) {
      const message = `${withSeries} ${split.whose} already says which figures are money, so drop "formats"`
      reportIssue(context, ['formats'], message)
    }
  } else if (measures.length < MEASURES_MIN) {
    const message = `a LineChart draws ${MEASURES_MIN}-${MEASURES_MAX} measures — or ONE measure split by "series":"store"`
    reportIssue(context, ['measures'], message)
  }
  // This runs for both forms. With measures ["a", "b"] and formats for "a" and "c", only "c" is
  // reported, at ["formats", "c"]. Measures left out of "formats" are accepted.
  for (const name of Object.keys(formats ?? {}).filter((format) => !measures.includes(format))) {
    const message = `"formats" names "${name}", which is not one of this LineChart's measures (${measures.join(', ')})`
    reportIssue(context, ['formats', name], message)
  }
})
