/*
 * Draws lines either once, from the node's own measures, or through a switch that picks what to
 * draw. Both ways end in the inner `chart` function, which uses the title and entry of the pick
 * and falls back to those of the card.
 */
import { A2uiChartSwitch, type ChartPick } from '../../blocks/chart-switch'
import { CardSourceConnectorsProvider } from '../../charts/card/card-sources'
import { LineChartView } from '../../charts/lines/line-chart-view'
import { a2uiFollowedStore } from '../../controls/followed-choices'
import { a2uiStoreCardsKlaviyoOf } from '../../controls/view-choices'
import { sourceConnectorType } from '../../data/registry/source-registry'
import { shopifyOrdersFocusedStoreName } from '../../series/stores/focused-store-name'
import type { BoundViewProps } from '../../spec/board-view'
import { DataView } from '../../views/data-view'

/** Several measures over time, or one by store or client. Tabs can switch it. */
export function BoardLineChart({ node, context, title, source, params, data }: BoundViewProps<'LineChart'>) {
  const { id, measures, groupBy, formats, series, measureSwitch } = node
  // Stands in when the lines can't be drawn. It keeps to the card's own entry, also when the pick
  // brings another.
  const table = <DataView kind="table" title={title} source={source} params={params} data={data} tableId={id} />
  const chart = (pick: ChartPick) => (
    <LineChartView
      title={pick.title || title}
      source={pick.entry?.source ?? source}
      data={pick.entry ? pick.entry.data : data}
      measures={pick.measures}
      groupBy={groupBy}
      formats={formats}
      fallback={table}
    />
  )
  // A switch needs both the flag and a series. Otherwise the pick holds only measures, so title,
  // source and data are the card's.
  if (!measureSwitch || !series) return chart({ measures })
  // Comes from the controls that this entry follows, and serves to name the store in focus.
  const store = a2uiFollowedStore(context.spec, context.bound, node.data.path)
  return (
    <A2uiChartSwitch
      nodeId={id}
      source={source}
      data={data}
      measures={measures}
      extra={series === 'store' ? a2uiStoreCardsKlaviyoOf(context.spec, context.bound) : null}
      focusedStore={shopifyOrdersFocusedStoreName(data, store)}
      draw={(pick) =>
        pick.entry && pick.entry.source !== source ? (
          <CardSourceConnectorsProvider connector={sourceConnectorType(pick.entry.source)}>
            {chart(pick)}
          </CardSourceConnectorsProvider>
        ) : (
          chart(pick)
        )
      }
    />
  )
}
