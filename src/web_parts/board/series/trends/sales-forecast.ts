/*
 * Turns the buckets of a HubSpot sales forecast into a line of deal counts or of money, keeping
 * the order of the buckets. The metric's wording picks one field, which then serves both the
 * points and the search for gaps.
 */
import { isRecord } from '../../contract/bound-answer'
import { numberOrNull } from '../../contract/payload-readers'
import { namesRowNoun } from '../metric-words'
import { hasBlankBetween } from '../series-total'
import type { TrendPoint, TrendSeries } from './trend-series'

const PIPELINE_WORD_RE = /pipeline/i

/** Deals by their expected close: weighted by their chances, or the whole pipeline. */
export function fromSalesForecast(data: Readonly<Record<string, unknown>>, metric?: string | null): TrendSeries | null {
  if (data.source !== 'hubspot.sales_forecast' || !Array.isArray(data.buckets)) return null
  const isCount = namesRowNoun(metric, ['deal'])
  // Deals are tested before the pipeline, so a metric that names both is a count. No metric at all
  // is read as forecastValue.
  const field = isCount ? 'dealCount' : PIPELINE_WORD_RE.test(metric ?? '') ? 'pipelineValue' : 'forecastValue'
  const buckets = data.buckets.filter(isRecord)
  const points = buckets.flatMap((bucket): TrendPoint[] => {
    const { label, [field]: value } = bucket
    // A bucket without a finite number is left out rather than drawn as 0.
    return typeof label === 'string' && typeof value === 'number' && Number.isFinite(value) ? [{ label, value }] : []
  })
  if (points.length === 0) return null
  const currency = typeof data.currency_code === 'string' ? data.currency_code : null
  // Gaps are looked for in the buckets, because the points have already lost the blank ones.
  const hasBlanks = hasBlankBetween(buckets.map(({ [field]: value }) => numberOrNull(value)))
  if (isCount) return { points, isMoney: false, currency: null, unit: 'deals' }
  return { points, isMoney: true, currency, unit: null, ...(hasBlanks && { hasBlanks }) }
}
