import { normalised } from '../../data/datasets/dataset-cells'
import { ga4MetricUnit } from '../../data/ga4/ga4-metric-unit'
import { extractGa4Report, ga4NumericString } from '../../data/ga4/ga4-report'
import { columnAdds, isShortGa4Split } from '../../data/measures/column-facts'
import { type Params, totalFacts } from '../series-total'
import { formatGa4PeriodLabel } from '../trends/ga4-periods'
import {
  categoryPriorPeriodBenchmark,
  categoryPriorPeriodReport,
  ga4ChangePolarity,
  withCategoryChanges,
} from './category-changes'
import type { CategorySeries, CategorySlice } from './category-series'
import { ga4MetricPresentation, ga4ValueFormat } from './ga4-metric'
import { ratioToPercent } from './ratio-to-percent'
import { sumByLabel } from './slices'

/**
 * A report's metric by the dimension that a chart names, or else by its first one. Each category has its change where the
 * payload has an earlier period.
 */
export function fromGa4Report(
  data: unknown,
  metric?: string | null,
  params?: Params,
  groupBy?: string | null,
): CategorySeries | null {
  const series = fromGa4ReportRows(data, metric, params, groupBy)
  const priorReport = categoryPriorPeriodReport(data)
  const prior = series && fromGa4ReportRows(priorReport, metric, undefined, groupBy)
  if (!prior || [data, priorReport].some(isShortSplit)) return series
  const polarity = ga4ChangePolarity(metric ?? '')
  return {
    ...series,
    slices: withCategoryChanges(series.slices, prior.slices, series.adds),
    changeBenchmark: categoryPriorPeriodBenchmark(data),
    ...(polarity && { changePolarity: polarity }),
  }
}

function isShortSplit(data: unknown): boolean {
  const report = extractGa4Report(data)
  return report !== null && isShortGa4Split(report)
}

/**
 * Rows aren't added up by the first dimension: a report that is split by two has a label several times. By another one
 * they are, where all are there and the metric has a sum.
 */
function fromGa4ReportRows(
  data: unknown,
  metric?: string | null,
  params?: Params,
  groupBy?: string | null,
): CategorySeries | null {
  const report = extractGa4Report(data)
  if (!report) return null
  const { index, name } = ga4MetricColumn(report.metricHeaders, metric)
  const isPercent = ga4MetricPresentation(name ?? '').kind === 'percent'
  const wanted = normalised(groupBy ?? '')
  const place = Math.max(
    0,
    report.dimensionHeaders.findIndex((name) => normalised(name) === wanted),
  )
  if (place > 0 && (isShortGa4Split(report) || columnAdds('ga4.report', name ?? '') !== 'yes')) return null
  const dimension = report.dimensionHeaders[place] ?? null
  const slices = report.rows.flatMap(({ dims, metrics }): CategorySlice[] => {
    const label = dims[place]
    const value = ga4NumericString(metrics[index] ?? '')
    if (label === undefined || value === null) return []
    // Google leaves the name of some visits empty, as their landing page.
    // A label without a dimension's name is no date.
    const shown = dimension === null ? label : formatGa4PeriodLabel(label, dimension)
    return [{ label: shown || '(not set)', value: isPercent ? ratioToPercent(value) : value }]
  })
  return {
    slices: place > 0 ? sumByLabel(slices) : slices,
    ...ga4ValueFormat(data, name ?? ''),
    ...totalFacts({ source: 'ga4.report', data, params }, name ?? ''),
    // Named after the column that is drawn, which can be another one than the metric.
    unit: metric?.trim() ? ga4MetricUnit(name ?? metric) : null,
  }
}

/** The column that bears the metric's name, or else the first one. */
export function ga4MetricColumn(
  metricHeaders: readonly string[],
  metric: string | null | undefined,
): { readonly index: number; readonly name: string | null } {
  const index = Math.max(0, metricHeaders.indexOf(metric?.trim() || '\u0000'))
  return { index, name: metricHeaders[index] || null }
}
