/*
 * Draws one figure in a full or a compact form, with a sparkline and a change handed down to the
 * card as its footer. `BoardMetricCard` settles the form from the node's place on the board, and
 * `changeOf` decides between a comparison, a notice about the period and nothing. A compact figure
 * without a drawing of its own falls back to the full one.
 */
import type { ReactNode } from 'react'
import { A2uiMetricSparkline } from '../../blocks/nodes/metric-sparkline'
import { A2uiKlaviyoRetentionFigure, a2uiSectionFigureView } from '../../blocks/nodes/section-figures'
import { ChartCaption } from '../../charts/card/card-notes'
import { CardSourceConnectorsProvider } from '../../charts/card/card-sources'
import { A2uiComparison } from '../../charts/changes/comparison'
import { ChatCardFooterProvider } from '../../contract/card-surroundings'
import { isFigureQuantity } from '../../contract/figure-format'
import { ownEntry } from '../../contract/surface-spec'
import { a2uiFileCompareSwitch, a2uiLeafBenchmark } from '../../controls/card-choices'
import { a2uiComparisonUnderControls } from '../../controls/followed-choices'
import { A2UI_VIEW_KLAVIYO_SOURCE } from '../../controls/view-choices'
import { klaviyoRevenueHeadline } from '../../data/klaviyo/klaviyo-revenue'
import { shownMeasure } from '../../data/measures/shown-measure'
import { isComparableSource } from '../../series/comparison/measure-polarity'
import { ownUnavailableReason, readA2uiPeriodNotice } from '../../series/comparison/period-pair'
import type { BoundViewProps } from '../../spec/board-view'
import { DataView } from '../../views/data-view'
import { a2uiIsSectionFigure } from '../layout/sections'

/** Their compact cards state every change in percent, also that of a rate. */
const RELATIVE_CHANGE_SOURCES: readonly string[] = [A2UI_VIEW_KLAVIYO_SOURCE, 'shopify.analytics']

type MetricCardProps = BoundViewProps<'MetricCard'>

/** One figure, with the small line and its change under it. */
export function BoardMetricCard(props: MetricCardProps) {
  const { node, context, data } = props
  const isCompact = a2uiIsSectionFigure(node, context.byId)
  // Trends are kept by node id, not by the path of the entry, so two cards over one entry can each
  // have their own.
  const trend = node.sparkline ? ownEntry(context.bound.sparklines, node.id) : undefined
  // Data that gives a reason for being unavailable gets no trend, even if one was bound.
  const line = trend && ownUnavailableReason(data) === null ? <A2uiMetricSparkline trend={trend} /> : null
  const change = changeOf(props, isCompact)
  // With neither part the footer stays empty instead of becoming a fragment with nothing in it.
  const footer = (line || change) && (
    <>
      {line}
      {change && <div className={isCompact ? 'pt-1' : 'px-4 pb-4'}>{change}</div>}
    </>
  )
  return (
    <ChatCardFooterProvider value={footer}>
      {isCompact ? <CompactFigure {...props} /> : <Figure {...props} />}
    </ChatCardFooterProvider>
  )
}

function Figure({ node, context, title, source, params, data }: MetricCardProps) {
  const { format, column, aggregate, compareColumn, measure } = node
  // The same switch makes `changeOf` return `null`, so the change of a card over a file shows up
  // once, in the metric view, and not again in the footer.
  const compareSwitch = a2uiFileCompareSwitch(context.spec, context.bound, node.data.path)
  const options = { format, column, aggregate, compareColumn, measure, compareSwitch }
  return <DataView kind="metric" title={title} source={source} params={params} data={data} {...options} />
}

/** A figure under a section's heading, which has the marks of the sources. */
function CompactFigure(props: MetricCardProps) {
  const { node, title, source, params, data } = props
  const { format, measure } = node
  // The order matters: a drawing made for the section comes first, then the Klaviyo retention
  // figure, and the full card takes whatever is left.
  const figure = a2uiSectionFigureView({ title, data, source, format, measure, params })
  if (figure) return figure
  if (source === A2UI_VIEW_KLAVIYO_SOURCE) {
    return <A2uiKlaviyoRetentionFigure title={title} data={data} measure={measure} />
  }
  return (
    <CardSourceConnectorsProvider>
      <Figure {...props} />
    </CardSourceConnectorsProvider>
  )
}

/** How the figure changed, or what the source says about its period. */
function changeOf(props: MetricCardProps, isCompact: boolean): ReactNode {
  const { node, context, source, data } = props
  const { spec, bound } = context
  const pointer = node.data.path
  // A full card compares only if its node asks for it, while a compact one also does so unasked
  // over a comparable source. So a node without `comparison` stops here as a full card, but goes
  // on as a compact one if its source allows it.
  if (!a2uiMetricCardCompares(node) && !(isCompact && isComparableSource(source))) {
    const notice = readA2uiPeriodNotice(data)
    return notice && <ChartCaption>{notice.text}</ChartCaption>
  }
  // The card gives its reason by itself, and one over a file draws its own change.
  if (ownUnavailableReason(data) !== null || a2uiFileCompareSwitch(spec, bound, pointer) !== null) return null
  // Without a figure there is nothing to compare.
  if (source === A2UI_VIEW_KLAVIYO_SOURCE && !isFigureQuantity(klaviyoRevenueHeadline(data, node.measure).figure)) {
    return null
  }
  const benchmark = isCompact ? a2uiLeafBenchmark(spec, bound, pointer)?.kind : undefined
  // `shownMeasure` keeps the change on the same measure as the figure above it. `isRelative` needs
  // both conditions: over `shopify.analytics` a compact card asks for percent, a full card
  // doesn't.
  const comparison = a2uiComparisonUnderControls(spec, bound, pointer, {
    ...{ source, data, measure: shownMeasure(props, node.measure) },
    isRelative: isCompact && RELATIVE_CHANGE_SOURCES.includes(source),
  })
  return <A2uiComparison comparison={comparison} compact={isCompact} benchmark={benchmark} />
}

/**
 * Tests that a comparison is named, not which one.
 */
function a2uiMetricCardCompares({ comparison }: MetricCardProps['node']): boolean {
  return comparison !== undefined
}
