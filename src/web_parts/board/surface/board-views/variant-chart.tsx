/*
 * Draws a node by the plan's decision for it, and puts a switch or a channels table around that
 * view where the node or its source calls for one. Every path goes through `viewOf`.
 */
import { A2uiTrendSwitch } from '../../blocks/trend-switch'
import { A2uiTripleWhaleChannelsTable } from '../../blocks/triple-whale/channels-table'
import { A2uiVariantView } from '../../blocks/variants/a2ui-variant-view'
import { ownEntry } from '../../contract/surface-spec'
import { a2uiAttributionModelChoiceOf } from '../../controls/card-choices'
import { a2uiCompareIsOff, a2uiFollowedCompareSwitch } from '../../controls/followed-choices'
import { type BoundViewProps, TRIPLE_WHALE_ATTRIBUTION_SOURCE } from '../../spec/board-view'
import type { A2uiVariantComponent } from '../../spec/planning/draw-plan'

/** The charts and the table that can stand in for each other. */
export function BoardVariantChart({ node, context, ...entry }: BoundViewProps<A2uiVariantComponent>) {
  const { spec, bound, wide, readOnly, plan } = context
  // Takes the node as a parameter because the trend switch calls it with one of its choosing. The
  // decision and the comparison still come from the original node's id and path.
  const viewOf = (drawn: typeof node) => (
    <A2uiVariantView
      {...entry}
      node={drawn}
      wide={wide}
      readOnly={readOnly}
      decision={ownEntry(plan.decisions, node.id)}
      compareOff={a2uiCompareIsOff(spec, bound, node.data.path)}
      compareOn={a2uiFollowedCompareSwitch(spec, bound, node.data.path) === 'on'}
    />
  )
  if (node.component === 'TrendChart' && node.measureSwitch) {
    return (
      <A2uiTrendSwitch node={node} data={entry.data}>
        {viewOf}
      </A2uiTrendSwitch>
    )
  }
  const view = viewOf(node)
  // Both conditions must hold: a chart over attribution data keeps the plain view, and so does a
  // table over another source.
  if (node.component !== 'DataTable' || entry.source !== TRIPLE_WHALE_ATTRIBUTION_SOURCE) return view
  const choice = a2uiAttributionModelChoiceOf(spec, bound, node.data.path)
  return <A2uiTripleWhaleChannelsTable title={entry.title} data={entry.data} choice={choice} fallback={view} />
}
