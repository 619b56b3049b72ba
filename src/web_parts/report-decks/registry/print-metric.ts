/*
 * Turns a metric result into text for people: the figure formatted by its unit, or a sentence that
 * explains why there is none.
 */
import { formatMetricValue } from '../../board/contract/figure-format'
import type { ComputedMetric, MetricResult, UnavailableMetric } from './metric-result'

const REASONS: ReadonlyMap<string, string> = new Map([
  ['connector_missing', 'Its source isn’t connected.'],
  ['empty_result', 'Nothing was measured.'],
  ['zero_denominator', 'There is nothing to divide by.'],
  ['query_rejected', 'Its source refused the request.'],
])

/** A figure as a deck prints it, or a dash. */
export function printMetric(result: MetricResult): string {
  return result.source === 'computed' ? printFigure(result) : '—'
}

/** Why a metric has no figure, in one sentence. */
export function unavailableText({ reason, currencies }: UnavailableMetric): string {
  // Comes before the lookup because "mixed_currency" has no sentence in REASONS.
  if (currencies) return `Its amounts are in ${new Intl.ListFormat('en').format(currencies)}, which can’t be added up.`
  return REASONS.get(reason) ?? `Its source has no figures: ${reason}.`
}

/**
 * A ratio of 0.25 and a percent of 25 both reach the formatter as 25. Units not named here are
 * taken for currency codes, so a new plain unit needs its own case.
 */
function printFigure({ value, unit }: ComputedMetric): string {
  switch (unit) {
    case 'ratio':
      return formatMetricValue(value * 100, 'percent')
    case 'percent':
      return formatMetricValue(value, 'percent')
    case 'count':
    case 'position':
      return formatMetricValue(value, 'number', null, unit === 'position' ? 1 : undefined)
    default:
      return formatMetricValue(value, 'currency', unit)
  }
}
