/*
 * Draws a board's timeline from a module that is imported on demand, with a loading card as its
 * fallback and a table of the same data passed along.
 */
import { lazyComponent } from '../../../../renderer/shared/layout/lazy-component'
import type { BoundViewProps } from '../../spec/board-view'
import { DataView } from '../../views/data-view'
import { ChartLoading } from '../card/chart-loading'
import { TIMELINE_ROW_HEIGHT, timelineAxisHeight } from '../timeline/timeline-size'

const TimelineChartView = lazyComponent(async () => (await import('../timeline/timeline-chart')).TimelineChartView)

const TIMELINE_LOADING_ROWS = 5

export function BoardTimeline({ node, title, source, params, data }: BoundViewProps<'Timeline'>) {
  const { id, label, start, end, lane } = node
  return (
    <TimelineChartView
      title={title}
      data={data}
      label={label}
      start={start}
      end={end}
      lane={lane}
      table={<DataView kind="table" title={title} source={source} params={params} data={data} tableId={id} />}
      fallback={<TimelineChartLoading />}
    />
  )
}

function TimelineChartLoading() {
  // Five rows plus the height of the axis. Both sizes come from a module apart from the chart's,
  // so they are at hand while the chart still loads.
  return <ChartLoading height={TIMELINE_LOADING_ROWS * TIMELINE_ROW_HEIGHT + timelineAxisHeight(true)} />
}
