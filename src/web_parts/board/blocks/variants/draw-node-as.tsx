import { type ReactNode, useMemo } from 'react'
import { GroupedBarChartView, UprightGroupedBarChartView } from '../../charts/categories/grouped-bar-chart-view'
import { StackedChartView } from '../../charts/stacks/stacked-chart-view'
import { a2uiTrendCompareLayoutOf, a2uiTrendCompareOf } from '../../data/sources/trend-compare'
import { withoutCategoryPriorPeriod } from '../../series/categories/category-changes'
import type { A2uiComponentOf } from '../../spec/catalogue/component-schema'
import { a2uiCategoryAxis } from '../../spec/category-axis'
import { a2uiDataViewKind } from '../../spec/data-view-kinds'
import type { A2uiVariantComponent } from '../../spec/planning/draw-plan'
import { DataView } from '../../views/data-view'
import type { DataViewProps } from '../../views/data-view-props'

export type VariantNode = A2uiComponentOf<A2uiVariantComponent>

export type DrawInput = {
  readonly title: string
  readonly source: string
  readonly params: Readonly<Record<string, unknown>> | undefined
  /** With the node's row filter applied. */
  readonly data: unknown
  /** The board compares with nothing. */
  readonly compareOff?: boolean
  /** The board has a comparison that the data follows, and it isn't off. */
  readonly compareOn?: boolean
}

/** Draws a node as a component of its family. Another kind than its own drops the options that only its own has. */
export function drawNodeAs(node: VariantNode, component: A2uiVariantComponent, input: DrawInput): ReactNode {
  if (component === 'DataTable') return <NodeTable node={node} input={input} />
  if (component === 'GroupedBarChart') return <GroupedBars node={node} input={input} />
  if (component === 'AreaChart' && node.component === 'AreaChart' && node.seriesBy) {
    return <SplitArea node={node} input={input} />
  }
  const { compareOff = false, compareOn = false, ...data } = input
  const isOwnKind = node.component === component
  const isTrend = node.component === 'TrendChart' || node.component === 'AreaChart'
  const compare = isOwnKind && isTrend ? a2uiTrendCompareOf(node) : null
  const layout = isOwnKind && isTrend ? a2uiTrendCompareLayoutOf(node) : null
  const showsChanges = compareOn && isOwnKind && node.component === 'BarChart' && node.comparison !== undefined
  const View = component === 'BarChart' && !showsChanges ? UnchangedDataView : DataView
  return (
    <View
      {...data}
      kind={a2uiDataViewKind(component) ?? 'table'}
      metric={'metric' in node ? node.metric : measuresOf(node)?.[0]}
      groupBy={a2uiCategoryAxis(node)}
      compare={compare ? { mode: compare, off: compareOff, layout: layout ?? undefined } : undefined}
      trendLayout={isOwnKind && node.component === 'TrendChart' ? node.layout : undefined}
      barLook={isOwnKind && node.component === 'BarChart' ? node.look : undefined}
    />
  )
}

/** An area that is split by a dimension shows its parts. */
function SplitArea({ node, input }: { readonly node: A2uiComponentOf<'AreaChart'>; readonly input: DrawInput }) {
  const { metric, groupBy, seriesBy } = node
  const measures = useMemo(() => [metric], [metric])
  const { title, source, data } = input
  const table = <NodeTable node={node} input={input} />
  return <StackedChartView {...{ title, source, data, measures, groupBy, seriesBy, table }} mode="stacked" />
}

type NodeProps = { readonly node: VariantNode; readonly input: DrawInput }

function NodeTable({ node, input }: NodeProps) {
  const { compareOff: _compareOff, compareOn: _compareOn, ...data } = input
  if (node.component !== 'DataTable') return <DataView {...data} kind="table" tableId={node.id} />
  const { id, component: _component, title: _title, data: _data, width: _width, rows: _rows, ...options } = node
  return <DataView {...data} {...options} kind="table" tableId={id} />
}

/** Bars without how far each of them moved, though the data may say that for other cards. */
function UnchangedDataView({ data, ...view }: DataViewProps) {
  const shown = useMemo(() => withoutCategoryPriorPeriod(data), [data])
  return <DataView {...view} data={shown} />
}

function GroupedBars({ node, input }: NodeProps) {
  const table = <NodeTable node={node} input={input} />
  if (node.component !== 'GroupedBarChart') return table
  const { title, source, data, compareOff = false } = input
  const { measures, groupBy, compare, periodOrder, layout } = node
  const View = layout === 'upright' ? UprightGroupedBarChartView : GroupedBarChartView
  const bars = { title, source, data, measures, groupBy, compare, periodOrder, compareOff }
  return <View {...bars} fallback={table} />
}

function measuresOf(node: VariantNode): readonly string[] | undefined {
  return 'measures' in node ? node.measures : undefined
}
