import type { ConnectorSlug } from './connector-slug'

/** The query or report that a figure was read from. */
export interface MetricProvenance {
  readonly connector: ConnectorSlug
  readonly query: string
}

/** A currency code, "count", "ratio" (0.25 is a quarter), "percent" (25 is a quarter) or "position". */
export type ResultUnit = string

/**
 * "connector_missing", "empty_result", "mixed_currency", "zero_denominator", "query_rejected", or the word with which a
 * connector says why its reading has no figures.
 */
export type UnavailableReason = string

export interface ComputedMetric {
  readonly source: 'computed'
  readonly value: number
  readonly unit: ResultUnit
  readonly sources: readonly MetricProvenance[]
}

export interface UnavailableMetric {
  readonly source: 'unavailable'
  readonly value: null
  readonly reason: UnavailableReason
  /** The currencies that can't be added or divided, sorted. */
  readonly currencies?: readonly string[]
}

export type MetricResult = ComputedMetric | UnavailableMetric

export const CONNECTOR_MISSING = unavailable('connector_missing')
export const EMPTY_RESULT = unavailable('empty_result')
export const ZERO_DENOMINATOR = unavailable('zero_denominator')

export function unavailable(reason: UnavailableReason): UnavailableMetric {
  return { source: 'unavailable', value: null, reason }
}

export function mixedCurrency(currencies: Iterable<string>): UnavailableMetric {
  return { ...unavailable('mixed_currency'), currencies: [...new Set(currencies)].sort() }
}

/** A figure that was never read, or that no number can hold, is an empty result. */
export function computed(
  value: number | null | undefined,
  unit: ResultUnit,
  sources: readonly MetricProvenance[],
): MetricResult {
  return typeof value === 'number' && Number.isFinite(value)
    ? { source: 'computed', value, unit, sources }
    : EMPTY_RESULT
}
