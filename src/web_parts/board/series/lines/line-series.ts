/*
 * Turns the payload of a source into lines over one axis, or into a refusal with a reason, or into
 * null when it has no lines. The special readers are asked first and tabular datasets come after
 * them; whichever answers, the axis is put in order and cut as the last step. A chart can then
 * test whether the result is worth drawing, and take its empty text or its notes from here. Both
 * the cut and the texts depend on whether the labels are dates, since dates keep their newest end
 * and other labels their head.
 */
import { isDateCell } from '../../data/datasets/dataset-cells'
import { datasetMultiMeasureSeries, type MeasureFormats } from '../../data/datasets/dataset-series'
import { datasetWithoutTotalRows } from '../../data/datasets/dataset-total-rows'
import { isTabularSourceId, TABULAR_SOURCE_IDS } from '../../data/datasets/tabular-sources'
import { isSourceAvailable } from '../../data/registry/source-registry'
import { quickbooksPnlMeasureSeries } from '../books/quickbooks-measure-series'
import type { SharedAxisOptions } from '../categories/align-measures'
import { joinNamesForReader } from '../categories/category-labels'
import type { AxisCut, MeasureAxisSeries, MeasureSeries, SeriesRefusal } from '../categories/category-series'
import { differentCurrenciesRefusal } from '../categories/different-currencies'
import { chronologicalGroups } from '../measures/grouped-bar-series'
import { AVAILABLE_MULTI_MEASURE_PAYLOAD_SOURCES } from '../measures/multi-measure-sources'
import { pickPlaces } from '../measures/pick-places'
import { shopifyAnalyticsMeasureSeries } from '../shopify/shopify-measure-series'
import { shopifyOrdersStoreNotes } from '../stores/store-notes'
import { shopifyOrdersStoreSeries } from '../stores/store-series'
import { ga4ReportMeasureSeries } from './ga4-measure-series'
import { klaviyoClientNotes, klaviyoClientSeries } from './klaviyo-client-series'

const LINE_CHART_MAX_POINTS = 60
const LINE_CHART_MIN_POINTS = 2
/** Readers hand over every point, and the axis is cut once, in order of time. */
const UNCAPPED = Number.MAX_SAFE_INTEGER
/**
 * The same options go to each reader and to the datasets. The source's order has to survive until
 * the cut, because an axis without dates keeps its head in that order.
 */
const LINE_AXIS_OPTIONS: SharedAxisOptions = {
  keepEmptyCategories: true,
  preserveSourceOrder: true,
  ownScaleForASecondKind: true,
}

/**
 * Null means that the payload isn't this reader's and the next one is asked. A refusal is an
 * answer and ends the search.
 */
type LineReader = (
  source: string,
  data: unknown,
  measures: readonly string[],
  groupBy: string | null | undefined,
  max: number,
  options: SharedAxisOptions,
) => MeasureAxisSeries | SeriesRefusal | null

/** The payloads that only a line chart draws. */
const LINE_ONLY_PAYLOAD_ARMS: readonly (readonly [source: string, read: LineReader])[] = [
  ['shopify.analytics', shopifyAnalyticsMeasureSeries],
  ['ga4.report', ga4ReportMeasureSeries],
  ['shopify.orders', shopifyOrdersStoreSeries],
]

/** @public */
export const LINE_CHARTABLE_SOURCES: readonly string[] = [
  ...TABULAR_SOURCE_IDS,
  ...AVAILABLE_MULTI_MEASURE_PAYLOAD_SOURCES,
  ...LINE_ONLY_PAYLOAD_ARMS.map(([source]) => source).filter(isSourceAvailable),
]

/**
 * The line-only readers come from the same list as the chartable sources, so an entry added there
 * is read here as well.
 */
const READERS: readonly LineReader[] = [
  quickbooksPnlMeasureSeries,
  klaviyoClientSeries,
  ...LINE_ONLY_PAYLOAD_ARMS.map(([, read]) => read),
]

/**
 * What a line chart draws, or why it can't. Nothing for a payload that has no lines. The first reader that knows the
 * payload decides.
 */
export function normalizeLineMeasureSeries(
  source: string,
  data: unknown,
  measures: readonly string[],
  groupBy?: string,
  max = LINE_CHART_MAX_POINTS,
  formats?: MeasureFormats,
): MeasureAxisSeries | SeriesRefusal | null {
  for (const read of READERS) {
    // A reader that capped its points could drop the newest days before they are put in order: the
    // first 60 of 61 rising dates would lose the latest one.
    const result = read(source, data, measures, groupBy, UNCAPPED, LINE_AXIS_OPTIONS)
    if (result) return cutSeries(result, max)
  }
  // Reached only when no reader has answered, and settled before the dataset is read, so mixed
  // currencies give a reason and not a misleading chart.
  const reason = differentCurrenciesRefusal(source, data, measures, 'lines')
  if (reason) return { kind: 'refusal', code: 'shared-axis', reason }
  // A total row would otherwise be plotted as one more point on the axis.
  const bound = isTabularSourceId(source) ? datasetWithoutTotalRows(data) : null
  const result = bound && datasetMultiMeasureSeries(bound, measures, groupBy, UNCAPPED, LINE_AXIS_OPTIONS, formats)
  return result && cutSeries(result, max)
}

function cutSeries(result: MeasureAxisSeries | SeriesRefusal, max: number): MeasureAxisSeries | SeriesRefusal {
  return result.kind === 'series' ? orderAndCut(result, max) : result
}

/** Dates are put in order, and the newest are kept. Any other axis keeps its order, and its head. */
export function orderAndCut(result: MeasureAxisSeries, max: number): MeasureAxisSeries {
  const dated = chronologicalGroups(result, max)
  if (dated) return dated
  // Places are kept instead of labels, so that the labels and the slices of each line can be cut
  // alike. The lower bound of 0 matters because slice reads a negative end as counting from the
  // back.
  const kept = [...result.labels.keys()].slice(0, Math.max(0, max))
  // Adds to what the reader had already left out: 0 before, 70 labels and 60 kept give 10.
  const omitted = result.omitted + result.labels.length - kept.length
  return { ...pickPlaces(result, kept), axisCut: 'first', omitted }
}

/**
 * Needs two labels and at least one value, in whichever line, that isn't null. A 0 counts only in
 * a line whose zeros are readings, so a chart of plain zeros gets the empty text instead.
 */
export function lineSeriesIsDrawable(result: MeasureAxisSeries | SeriesRefusal | null): result is MeasureAxisSeries {
  if (result?.kind !== 'series' || result.labels.length < LINE_CHART_MIN_POINTS) return false
  return result.series.some(({ slices, zeroIsReading }) =>
    slices.some(({ value }) => value !== null && (value !== 0 || zeroIsReading)),
  )
}

/** Stands in for lines without anything to draw. */
export function lineChartEmptyStateMessage(
  measures: readonly string[],
  { labels }: Pick<MeasureAxisSeries, 'labels'>,
): string {
  const [one, many] = axisSubject(labels)
  if (labels.length < LINE_CHART_MIN_POINTS) {
    const counted = labels.length === 0 ? `No ${many}` : `Only ${labels.length} ${one}`
    return `${counted} to plot — a line needs at least ${LINE_CHART_MIN_POINTS}.`
  }
  // "net_sales" is read as "net sales", and names that are blank after trimming are dropped. If
  // none is left, the sentence goes without its "for" part.
  const names = joinNamesForReader(measures.map((name) => name.trim().replaceAll(/_+/g, ' ')).filter(Boolean))
  return `No ${many} with values to plot${names && ` for ${names}`} yet.`
}

function axisSubject(labels: readonly string[]): readonly [one: string, many: string] {
  // An empty list passes this test too, so a chart without labels says "No dates". One label that
  // isn't a date is enough to speak of rows.
  return labels.every(isIsoCalendarLabel) ? ['date', 'dates'] : ['row', 'rows']
}

/**
 * Keyed by each kind of cut, so a new kind doesn't compile until it has a sentence here.
 */
const CUT_NOTES: Readonly<Record<AxisCut, (shown: number, total: number) => string>> = {
  recent: (shown, total) => `Showing the most recent ${shown} of ${total} dates`,
  first: (shown, total) => `Showing the first ${shown} of ${total} rows`,
  ranked: (shown, total) => `Showing the largest ${shown} of ${total} categories`,
}

export function lineTruncationNote(shown: number, total: number, axisCut: AxisCut): string {
  return CUT_NOTES[axisCut](shown, total)
}

/**
 * Null for none, so that no note is shown for a complete axis.
 */
export function blankDateNote(blankDates: number): string | null {
  if (blankDates <= 0) return null
  return blankDates === 1 ? '1 date with no value' : `${blankDates} dates with no values`
}

/** What the lines of stores and clients leave out. */
export function lineChartNotes(source: string, data: unknown, measures: readonly string[]): readonly string[] {
  // Both are asked whatever the source is; the store notes come first.
  return [...shopifyOrdersStoreNotes(source, data, measures), ...klaviyoClientNotes(source, data, measures)]
}

/** A day or a month. */
export function isIsoCalendarLabel(label: string): boolean {
  return isDateCell(label)
}

export function isLineTotalSeries({ role }: MeasureSeries): boolean {
  return role === 'total'
}

/** Money and counts, or money in two currencies, have no common axis. */
export function measuresNeedOwnScales([first, ...others]: readonly MeasureSeries[]): boolean {
  // Comparing with the first line is enough: if all the others match it, they match each other.
  // Currency matters only between lines of money, where a known and an unknown currency also count
  // as different. A single line, or none, gives false.
  return others.some(
    ({ format, currency }) => format !== first?.format || (format === 'currency' && currency !== first.currency),
  )
}
