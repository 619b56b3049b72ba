import type { MetricRun } from '../metric-entry'
import { CONNECTOR_MISSING, type MetricResult } from '../metric-result'

/** The result of another metric. The entry names it in its `deps`, so that it is computed first. */
export function resultOf({ results }: MetricRun, key: string): MetricResult {
  return results.get(key) ?? CONNECTOR_MISSING
}
