/*
 * Answers a chart that names several measures of the books with one monthly series for each. Names
 * are turned into totals first, and the totals are then laid on a shared axis of months. Null
 * means that the payload isn't for this reader, whereas a refusal means that it is, but can't give
 * what was asked.
 */
import {
  alignMeasuresOnSharedAxis,
  MULTI_MEASURE_REFUSAL,
  type ResolvedMeasure,
  type SharedAxisOptions,
} from '../categories/align-measures'
import type { MeasureAxisSeries, SeriesRefusal } from '../categories/category-series'
import { MULTI_MEASURE_PAYLOAD_SOURCES } from '../measures/multi-measure-sources'
import { readQuickbooksMonthlyPnl } from './monthly-pnl'
import { quickbooksPnlLineForWording } from './pnl-lines'

const PNL_AXIS_LABEL = 'month'
const PNL_AXIS_NAMES: readonly string[] = [PNL_AXIS_LABEL, 'months', 'monthly']

/** The totals of the books by month. Nothing for a payload that is no profit and loss by month. */
export function quickbooksPnlMeasureSeries(
  source: string,
  data: unknown,
  measures: readonly string[],
  groupBy: string | null | undefined,
  max: number,
  options?: SharedAxisOptions,
): MeasureAxisSeries | SeriesRefusal | null {
  const books = MULTI_MEASURE_PAYLOAD_SOURCES.includes(source) ? readQuickbooksMonthlyPnl(data) : null
  if (!books) return null
  const names = measures.map((name) => name.trim()).filter(Boolean)
  if (names.length === 0) return MULTI_MEASURE_REFUSAL.noneNamed
  const axis = groupBy?.trim().toLowerCase()
  // A missing or blank axis passes as months, since the books have no other.
  if (axis && !PNL_AXIS_NAMES.includes(axis)) return MULTI_MEASURE_REFUSAL.unknownAxis(groupBy ?? '', [PNL_AXIS_LABEL])

  const { months, series, currency } = books
  const resolved: ResolvedMeasure[] = []
  for (const name of names) {
    const line = quickbooksPnlLineForWording(name)
    const figures = line && series[line]
    // `net` is null where the server sends none, and is refused here rather than worked out from
    // the other two.
    if (!figures) return MULTI_MEASURE_REFUSAL.unknownMeasure(name)
    const slices = months.map((label, place) => ({ label, value: figures[place] ?? 0 }))
    // The field comes from the total and not from the wording, so "sales" and "revenue" both give
    // `quickbooks.report.income` and are refused as one measure.
    const field = `quickbooks.report.${line}`
    resolved.push({ name, field, series: { slices, format: 'currency', currency, unit: null }, ratioScaled: false })
  }
  return alignMeasuresOnSharedAxis(resolved, months, (month) => month, max, options)
}
