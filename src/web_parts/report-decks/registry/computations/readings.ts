import { CONNECTOR_MISSING, type MetricProvenance, type MetricResult, unavailable } from '../metric-result'
import { isUnavailableMarker, type UnavailableMarker } from '../oracle-inputs'

export const GA4_SESSIONS: readonly MetricProvenance[] = [{ connector: 'ga4', query: 'sessions' }]

/** A missing reading, or one that says why it has no figures, refuses before anything is computed. */
export function fromReading<Figures extends object>(
  reading: Figures | UnavailableMarker | undefined,
  compute: (figures: Figures) => MetricResult,
): MetricResult {
  if (!reading) return CONNECTOR_MISSING
  return isUnavailableMarker(reading) ? unavailable(reading.reason) : compute(reading)
}
