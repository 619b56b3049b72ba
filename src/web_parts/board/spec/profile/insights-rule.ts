/*
 * Checks that what an Insights block cites are figure cards it can quote, following each id to its
 * component and on to the entry behind that card's data. A block gets one issue at most, for the
 * first bad citation in its own order.
 */
import { type A2uiSpecIssue, a2uiPointerKey, isA2uiDerivedDescriptor, ownEntry } from '../../contract/surface-spec'
import type { A2uiComponent, A2uiSurface } from '../catalogue/component-schema'

/** The sources whose figure cards an Insights block can quote. */
const A2UI_INSIGHT_SOURCES: readonly string[] = ['ga4.report', 'shopify.orders', 'shopify.analytics', 'klaviyo.revenue']

/** The first thing wrong with what each Insights block cites. */
export function a2uiInsightsIssues(spec: A2uiSurface): readonly A2uiSpecIssue[] {
  const byId = new Map(spec.components.map((node) => [node.id, node]))
  return spec.components.flatMap((node) => {
    if (node.component !== 'Insights') return []
    // `flatMap` drops the citations without a problem, so the first message left belongs to the
    // earliest bad one. A block that cites nothing passes.
    const [message] = node.cites.flatMap((id) => citeProblem(id, byId.get(id), spec) ?? [])
    return message === undefined ? [] : [{ path: `components.${node.id}.cites`, message }]
  })
}

function citeProblem(id: string, cited: A2uiComponent | undefined, { dataModel }: A2uiSurface): string | null {
  if (!cited) return `cites "${id}", which is not a component on this surface`
  if (cited.component !== 'MetricCard') {
    return `cites "${id}", a ${cited.component} — an Insights block talks only about MetricCards`
  }
  const entry = ownEntry(dataModel.sources, a2uiPointerKey(cited.data.path))
  if (!entry) return `cites "${id}", whose data does not resolve`
  // A derived entry is accepted without a look at its operands' sources.
  if (isA2uiDerivedDescriptor(entry) || A2UI_INSIGHT_SOURCES.includes(entry.source)) return null
  return `cites "${id}", a MetricCard over "${entry.source}" — an Insights block can quote MetricCards over ${A2UI_INSIGHT_SOURCES.join(', ')}, or over a derived entry`
}
