import { quotedList } from '../../data/datasets/dataset-cells'
import { GA4_TREND_SWITCH } from './ga4-trend-switch'

type Params = Readonly<Record<string, unknown>>

/** Why a chart can't have buttons that flip it between Google Analytics' figures. For whoever wrote the chart. */
export function ga4TrendSwitchIssue(
  source: string,
  params: Params | undefined,
  metric: string | undefined,
): string | null {
  const measures = GA4_TREND_SWITCH.map(({ measure }) => measure)
  const figures = quotedList(measures)
  if (source !== 'ga4.report') {
    return `"measureSwitch" on a TrendChart flips between Google Analytics figures (${figures}), so it needs a "ga4.report" entry — this one reads "${source}". Drop "measureSwitch", or point the chart at a ga4.report entry.`
  }
  if (!measures.some((measure) => measure === metric)) {
    return `"measureSwitch" flips this TrendChart between ${figures}, so its "metric" is one of them — got "${metric ?? ''}".`
  }
  const asked = entryMetrics(params)
  const missing = measures.filter((measure) => !asked.includes(measure))
  if (missing.length === 0) return null
  return `"measureSwitch" redraws the report this TrendChart's entry already reads, so the entry's params.metrics must ask for every figure it switches between (${figures}) — missing ${quotedList(missing)}.`
}

/** A metric is asked for by its name, or by a record with that name. */
function entryMetrics(params: Params | undefined): readonly unknown[] {
  const metrics: readonly unknown[] = Array.isArray(params?.metrics) ? params.metrics : []
  return metrics.map((metric) => (typeof metric === 'object' && metric && 'name' in metric ? metric.name : metric))
}
