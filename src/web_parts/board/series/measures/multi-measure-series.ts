/*
 * Turns a payload and a list of measure names into several series over one axis of categories. The
 * source decides who reads it: the books first, then tabular files, then Shopify's analytics, and
 * last a general reader for payloads made of rows. That reader finds the rows and their label
 * field, resolves each name to a column and leaves sorting out the axis to
 * alignMeasuresOnSharedAxis. Null means that the payload can't be read this way, while a refusal
 * carries a reason, so callers have to tell the two apart.
 */
import { isRecord } from '../../contract/bound-answer'
import { datasetMultiMeasureSeries } from '../../data/datasets/dataset-series'
import { datasetWithoutTotalRows } from '../../data/datasets/dataset-total-rows'
import { isTabularSourceId } from '../../data/datasets/tabular-sources'
import { NON_CATEGORICAL_SOURCES } from '../../data/sources/non-categorical-sources'
import { quickbooksPnlMeasureSeries } from '../books/quickbooks-measure-series'
import {
  alignMeasuresOnSharedAxis,
  MULTI_MEASURE_REFUSAL,
  type ResolvedMeasure,
  type SharedAxisOptions,
} from '../categories/align-measures'
import { BAR_MAX_CATEGORIES } from '../categories/category-cuts'
import { measureInSource, numericFields, pickLabelField, pickMetricField } from '../categories/category-fields'
import { type CategoryRow, findCategoryRows, labelsUnder } from '../categories/category-rows'
import type { MeasureAxisSeries, SeriesRefusal } from '../categories/category-series'
import { differentCurrenciesRefusal } from '../categories/different-currencies'
import { fromHubspotPipeline, hubspotPipelineField, ROLLUP_STATUS_LABEL } from '../categories/fixed-sources'
import { seriesForMetricField, withDistinctPeople } from '../categories/row-shaped-payload'
import { shopifyAnalyticsMeasureSeries } from '../shopify/shopify-measure-series'
import { SINGLE_MEASURE_ONLY_SOURCES } from './multi-measure-sources'

/** Several measures of a payload over one axis of categories. Nothing for one that can't be read so. */
export function normalizeMultiMeasureCategorySeries(
  source: string,
  data: unknown,
  measures: readonly string[],
  groupBy?: string,
  max = BAR_MAX_CATEGORIES,
  options: SharedAxisOptions = {},
): MeasureAxisSeries | SeriesRefusal | null {
  if (SINGLE_MEASURE_ONLY_SOURCES.has(source) || !isRecord(data)) return null
  // This runs before the check for sources without categories, so an answer from the books stands
  // whatever that set holds. A refusal is an answer too, and is returned as it is.
  const books = quickbooksPnlMeasureSeries(source, data, measures, groupBy, max, options)
  if (books) return books
  if (NON_CATEGORICAL_SOURCES.has(source)) return null
  if (isTabularSourceId(source)) {
    const dataset = datasetWithoutTotalRows(data)
    return dataset && datasetMultiMeasureSeries(dataset, measures, groupBy, max, options)
  }
  // Its payload says whether a rate is a percentage. The reader below would guess.
  const analytics = shopifyAnalyticsMeasureSeries(source, data, measures, null, max, options)
  // Only null moves on to the general reader. A refusal from the analytics reader is kept, so its
  // reason isn't replaced by a second attempt.
  return analytics ?? rowShapedMeasures(source, data, measures, max, options)
}

function rowShapedMeasures(
  source: string,
  data: Readonly<Record<string, unknown>>,
  measures: readonly string[],
  max: number,
  options: SharedAxisOptions,
): MeasureAxisSeries | SeriesRefusal | null {
  const names = measures.map((name) => name.trim()).filter(Boolean)
  if (names.length === 0) return MULTI_MEASURE_REFUSAL.noneNamed
  const found = findCategoryRows(data)
  const labelField = found && pickLabelField(found)
  if (!found || !labelField) return null
  const rows = withDistinctPeople(source, found, labelField)
  const columns = numericFields(rows, labelField)
  if (columns.length === 0) return null
  // Each name needs a column of its own, so three columns can't serve four names. This is settled
  // before the names are looked up.
  if (columns.length < names.length) return MULTI_MEASURE_REFUSAL.tooFew(columns.length, names.length)

  const resolved: ResolvedMeasure[] = []
  // Names are resolved in the order given, and the first one without a column ends the reading.
  // The chart is refused as a whole and doesn't quietly lose a measure.
  for (const name of names) {
    const measure = resolveMeasure(source, data, rows, labelField, name)
    if (!measure) return MULTI_MEASURE_REFUSAL.unknownMeasure(name)
    resolved.push(measure)
  }
  const fields = resolved.map(({ field }) => field)
  // This check needs the resolved fields, so it can't come earlier, and it has to come before the
  // measures are put on one axis.
  const reason = differentCurrenciesRefusal(source, data, fields, options.mark ?? 'bars')
  if (reason) return { kind: 'refusal', code: 'shared-axis', reason }
  const vocabulary = categoryLabelVocabulary(source)
  // Without a vocabulary a label is shown as it is. With one, a code that it doesn't list gives
  // null. Object.hasOwn keeps a label such as "constructor" from matching a property that every
  // object inherits.
  const shownLabel = (label: string) => {
    if (!vocabulary) return label
    return Object.hasOwn(vocabulary, label) ? (vocabulary[label] ?? null) : null
  }
  return alignMeasuresOnSharedAxis(resolved, labelsUnder(rows, labelField), shownLabel, max, options)
}

/** Two names that mean one column have one field, and are refused as the same measure. */
function resolveMeasure(
  source: string,
  data: Readonly<Record<string, unknown>>,
  rows: readonly CategoryRow[],
  labelField: string,
  name: string,
): ResolvedMeasure | null {
  // For this source the fixed pipeline reader has the first try. A name that it doesn't know still
  // goes through the general search for a column below.
  const pipeline = source === 'hubspot.pipeline' ? fromHubspotPipeline(data, name) : null
  if (pipeline) return { name, field: hubspotPipelineField(name), series: pipeline, ratioScaled: false }
  const field = pickMetricField(rows, measureInSource(source, name), labelField)
  return field ? { name, field, ...seriesForMetricField(rows, labelField, field, { source, data }, name, true) } : null
}

/** The words of a source that sends codes for its categories. */
function categoryLabelVocabulary(source: string): Readonly<Record<string, string>> | null {
  return source === 'agency.client_rollup' ? ROLLUP_STATUS_LABEL : null
}
