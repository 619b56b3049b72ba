import { A2uiChartSwitch, type ChartPick } from '../../blocks/chart-switch'
import { LineChartView } from '../../charts/lines/line-chart-view'
import { resolveA2uiBoundSource } from '../../contract/bound-answer'
import { A2UI_DEFAULT_VIEW } from '../../contract/control-values'
import { a2uiDrawnView } from '../../contract/resolved-controls'
import { isA2uiDerivedDescriptor } from '../../contract/surface-spec'
import { a2uiStoreCardsChoiceOf } from '../../controls/card-choices'
import { shopifyOrdersFocusedStoreName } from '../../series/stores/focused-store-name'
import { DataView } from '../../views/data-view'
import type { A2uiNodeContext, BoundViewProps } from '../board-view'

const KLAVIYO_REVENUE_SOURCE_ID = 'klaviyo.revenue'

/** Several measures over time, or one by store or client. Tabs can switch it. */
export function BoardLineChart({ node, context, title, source, params, data }: BoundViewProps<'LineChart'>) {
  const { id, measures, groupBy, formats, series, measureSwitch } = node
  const table = <DataView kind="table" title={title} source={source} params={params} data={data} tableId={id} />
  const chart = (pick: ChartPick) => (
    <LineChartView
      title={pick.title ?? title}
      source={pick.entry?.source ?? source}
      data={pick.entry ? pick.entry.data : data}
      measures={pick.measures}
      groupBy={groupBy}
      formats={formats}
      fallback={table}
    />
  )
  if (!measureSwitch || !series) return chart({ measures })
  const store = a2uiStoreCardsChoiceOf(context.spec, context.bound)?.shown ?? null
  return (
    <A2uiChartSwitch
      nodeId={id}
      source={source}
      data={data}
      measures={measures}
      extra={series === 'store' ? klaviyoEntryOf(context) : null}
      focusedStore={shopifyOrdersFocusedStoreName(data, store)}
      draw={chart}
    />
  )
}

/** In the views that have both, Klaviyo's revenue is one more tab. */
function klaviyoEntryOf({ spec, bound }: A2uiNodeContext) {
  const view = a2uiDrawnView(bound.controls)?.view ?? A2UI_DEFAULT_VIEW
  if (view !== 'dual' && view !== 'all') return null
  const found = Object.entries(spec.dataModel.sources).find(
    ([, entry]) => !isA2uiDerivedDescriptor(entry) && entry.source === KLAVIYO_REVENUE_SOURCE_ID,
  )
  const entry = found && resolveA2uiBoundSource(bound, found[0])
  return entry?.ok ? { source: KLAVIYO_REVENUE_SOURCE_ID, data: entry.data } : null
}
