import { BASE_METRIC_ENTRIES } from './base-metric-entries'
import type { MetricEntry } from './metric-entry'
import { EMPTY_RESULT, type MetricResult } from './metric-result'
import type { OracleInputs } from './oracle-inputs'
import { PRIOR_PERIOD_SIBLINGS } from './prior-period-siblings'

/** By metric key. */
export type MetricResults = ReadonlyMap<string, MetricResult>

const IN_ORDER_OF_DEPS = inOrderOfDeps(BASE_METRIC_ENTRIES)

/** Computes every base metric over one reporting window. A refused metric refuses all that are built on it. */
export function computeBaseMetrics(inputs: OracleInputs): MetricResults {
  const results = new Map<string, MetricResult>()
  for (const entry of IN_ORDER_OF_DEPS) {
    const result = entry.compute({ inputs, results })
    const isImpossible = entry.neverNegative && result.source === 'computed' && result.value < 0
    results.set(entry.key, isImpossible ? EMPTY_RESULT : result)
  }
  return results
}

/**
 * Adds the siblings: their values are those of their bases over the earlier windows.
 * `resultsBack` holds the results of each window that was collected, by how many months it lies back.
 */
export function mergePriorPeriodSiblings(
  results: MetricResults,
  resultsBack: ReadonlyMap<number, MetricResults>,
): MetricResults {
  const siblings = PRIOR_PERIOD_SIBLINGS.flatMap(({ key, priorPeriodOf }): [string, MetricResult][] => {
    if (!priorPeriodOf) return []
    const earlier = resultsBack.get(priorPeriodOf.monthsBack)
    return [[key, earlier?.get(priorPeriodOf.baseKey) ?? EMPTY_RESULT]]
  })
  return new Map([...results, ...siblings])
}

function inOrderOfDeps(entries: readonly MetricEntry[]): readonly MetricEntry[] {
  const byKey = new Map(entries.map((entry) => [entry.key, entry]))
  const ordered = new Set<MetricEntry>()
  function add(entry: MetricEntry) {
    for (const key of entry.deps) {
      const dep = byKey.get(key)
      if (dep && !ordered.has(dep)) add(dep)
    }
    ordered.add(entry)
  }
  entries.forEach(add)
  return [...ordered]
}
