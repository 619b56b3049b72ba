/*
 * Draws a bound tabular dataset as one figure or as a table, and never as a chart. A payload that
 * doesn't bind ends in a message. A metric with both a column and an aggregation becomes a figure,
 * and everything else becomes a table. For most chart kinds fallbackNoteOf adds a caption that
 * says why the table is there.
 */
import { ChartCaption } from '../charts/card/card-notes'
import { DatasetNoticesMark } from '../charts/card/dataset-marks'
import { chartFallbackNoteText, shownAsTableNote } from '../contract/chart-fallback'
import { boundTabularDataset } from '../data/datasets/bound-tabular-dataset'
import { DatasetMetricView } from '../data/datasets/dataset-metric-view'
import { DatasetTableView } from '../data/datasets/dataset-table-view'
import { isOpenableLongEntriesNotice } from '../data/datasets/tabular-dataset'
import { isDatasetSourceId } from '../data/datasets/tabular-sources'
import { categoryAxisRefusalReason, chartMarkFor } from '../series/categories/category-outcome'
import { tableRowShapeRequest } from '../tables/use-shaped-table-rows'
import { DataNote } from './data-note'
import type { DataViewProps } from './data-view-props'

/** A figure out of a table, the table itself, or the table in place of a chart that it can't fill. */
export function DatasetView(props: DataViewProps) {
  const { kind, source, data, title = '', column, aggregate } = props
  const bound = boundTabularDataset(data)
  // Everything below relies on a bound dataset, so a null result has to return here.
  if (!bound) {
    return (
      <DataNote
        title={title}
        message={
          isDatasetSourceId(source)
            ? 'This dataset could not be read. Try attaching the file again, or pick a different one.'
            : 'This List could not be read. Reload the page to try again.'
        }
      />
    )
  }
  const { dataset, listTasks } = bound
  const notices = dataset.notices ?? []
  // Both parts are needed to work out a figure. A metric that lacks either one is shown as a
  // table.
  if (kind === 'metric' && column !== undefined && aggregate !== undefined) {
    const { format, compareColumn } = props
    // Narrows the value to the two words that the view takes. Anything else, null included, counts
    // as not set.
    const compareSwitch =
      props.compareSwitch === 'on' || props.compareSwitch === 'off' ? props.compareSwitch : undefined
    return (
      <div className="flex h-full min-w-0 flex-col">
        <div className="grid min-w-0 grow grid-cols-[minmax(0,1fr)]">
          <DatasetMetricView
            {...{ title, source, data, dataset, column, format, compareColumn, compareSwitch }}
            aggregation={aggregate}
          />
        </div>
        <DatasetNoticesMark notices={notices} />
      </div>
    )
  }
  const { columns, totals, colorScale, changeColumns, rowGroups, limit, sortBy, order, rates } = props
  const fallbackNote = fallbackNoteOf(props)
  // The totals request carries the source and data along with its columns. Long-entry notices are
  // left out under the table but kept under a figure.
  return (
    <div className="flex min-w-0 flex-col">
      <DatasetTableView
        {...{ title, kind, dataset, columns, colorScale, changeColumns, rowGroups }}
        totals={totals && { columns: totals, source, data }}
        shape={tableRowShapeRequest(limit, sortBy, order, rates)}
        listTasks={kind === 'table' ? listTasks : undefined}
      />
      {fallbackNote && <ChartCaption>{fallbackNote}</ChartCaption>}
      <DatasetNoticesMark notices={notices.filter((notice) => !isOpenableLongEntriesNotice(notice))} />
    </div>
  )
}

/** Why a table stands in place of a chart. Bars over time say it by themselves. */
function fallbackNoteOf({ kind, source, data, groupBy, metric }: DataViewProps): string | null {
  // Metric and table cards didn't ask for a chart, so they have nothing to explain.
  if (kind === 'metric' || kind === 'table' || kind === 'trend') return null
  const isByCategory = kind === 'bar' || kind === 'pie' || kind === 'donut'
  // A specific cause is looked up for category charts alone. An area or a sparkline has null here
  // and gets the general text for its kind.
  const cause = isByCategory ? categoryAxisRefusalReason(source, data, groupBy, metric, chartMarkFor(kind)) : null
  return cause ? shownAsTableNote(cause) : chartFallbackNoteText(kind)
}
