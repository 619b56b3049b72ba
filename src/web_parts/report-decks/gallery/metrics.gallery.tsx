/*
 * Prints the registry's metrics as a table for one sample report, which a radio picks by name. A
 * row belongs to a metric that isn't itself the earlier period of another one, and its two earlier
 * figures are found through SIBLINGS_BY_BASE_KEY. All three figures come from the same results
 * map, by metric key. The last column says where the current figure comes from or why there is
 * none.
 */
import { useState } from 'react'
import { SegmentedRadio } from '../../../renderer/shared/controls/segmented-radio'
import { connectorDisplayName, isSourcelessSource } from '../../board/charts/presentation'
import type { MetricResults } from '../registry/compute-metrics'
import type { MetricEntry } from '../registry/metric-entry'
import { METRIC_REGISTRY } from '../registry/metric-registry'
import { CONNECTOR_MISSING, EMPTY_RESULT, type MetricResult } from '../registry/metric-result'
import { printMetric, unavailableText } from '../registry/print-metric'
import { SIBLINGS_BY_BASE_KEY } from '../registry/prior-period-siblings'
import { SHOP_RESULTS } from './shop-results'

/**
 * Metrics of an earlier period get no row of their own, since their figures stand in the columns
 * of the metric they belong to.
 */
const BASES = METRIC_REGISTRY.filter(({ priorPeriodOf }) => !priorPeriodOf)

export const TITLE = 'A month’s metrics of the web shop'

export function Section() {
  // The name is what identifies a report, so names must differ: the search below takes the first
  // match. If nothing matches, the empty map makes every row fall back to its missing results.
  const [shown, setShown] = useState(SHOP_RESULTS[0]?.name ?? '')
  const results = SHOP_RESULTS.find(({ name }) => name === shown)?.results ?? new Map()
  return (
    <div className="grid gap-4">
      <div>
        <SegmentedRadio
          label="Report"
          options={SHOP_RESULTS.map(({ name }) => ({ value: name, label: name }))}
          value={shown}
          onChange={setShown}
        />
      </div>
      <div className="overflow-x-auto">
        <table className="w-full min-w-2xl text-left [&_td]:py-2 [&_td]:pr-4 [&_th]:py-2 [&_th]:pr-4 [&_tr]:border-divider [&_tr]:border-b">
          <thead className="text-secondary type-label">
            <tr>
              <th>Metric</th>
              <th className="text-right">March 2026</th>
              <th className="text-right">Month before</th>
              <th className="text-right">Last year</th>
              <th>From</th>
            </tr>
          </thead>
          <tbody>
            {BASES.map((entry) => (
              <MetricRow key={entry.key} entry={entry} results={results} />
            ))}
          </tbody>
        </table>
      </div>
    </div>
  )
}

function MetricRow({ entry, results }: { entry: MetricEntry; results: MetricResults }) {
  // A missing current figure counts as a missing connector, which gives originOf a reason to
  // print. A missing earlier figure becomes EMPTY_RESULT instead, further down.
  const result = results.get(entry.key) ?? CONNECTOR_MISSING
  // The order of the pair counts: the first goes under "Month before", the second under "Last
  // year". A metric without siblings leaves both undefined.
  const [before, lastYear] = SIBLINGS_BY_BASE_KEY.get(entry.key) ?? []
  return (
    <tr>
      <th scope="row" className="type-strong" data-tip={entry.description}>
        {entry.label}
      </th>
      {[result, results.get(before?.metricKey ?? ''), results.get(lastYear?.metricKey ?? '')].map((figure, column) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the columns never move
        <td key={column} className="text-right tabular-nums">
          {printMetric(figure ?? EMPTY_RESULT)}
        </td>
      ))}
      <td className="text-secondary type-caption">
        {isSourcelessSource(entry.source.connector) ? 'Handed in when the deck is made.' : originOf(result)}
      </td>
    </tr>
  )
}

/**
 * The check for an unavailable result has to come first, because only the other results have
 * sources. Two sources read as "A, first query and B, second query".
 */
function originOf(result: MetricResult): string {
  if (result.source === 'unavailable') return unavailableText(result)
  return result.sources.map(({ connector, query }) => `${connectorDisplayName(connector)}, ${query}`).join(' and ')
}
