/*
 * Shows one aggregated figure in a card, with its coverage below and a comparison where there is
 * one. All the working out is left to datasetTile, which gives back an outcome and a comparison. A
 * failed outcome replaces the whole card with a message.
 */
import { useMemo } from 'react'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { A2uiComparison } from '../../charts/changes/comparison'
import type { DatasetAggregation } from '../../data/datasets/dataset-aggregations'
import { datasetTile } from '../../data/datasets/dataset-tile'
import type { Dataset } from '../../data/datasets/tabular-dataset'
import { StatSubLabel, StatValue } from '../../tables/stat-value'
import { DataNote } from '../data-note'

export type DatasetMetricViewProps = {
  readonly title: string
  readonly source: string
  /**
   * Handed to datasetTile as it came. This view doesn't look inside it.
   */
  readonly data: unknown
  /** With the rows that the card shows. */
  readonly dataset: Dataset
  readonly column: string
  readonly aggregation: DatasetAggregation
  readonly format?: string | undefined
  readonly compareColumn?: string | undefined
  readonly compareSwitch?: 'on' | 'off' | undefined
}

/** One figure out of one column, with how many rows went in. */
export function DatasetMetricView(props: DatasetMetricViewProps) {
  const { title, source, data, dataset, column, aggregation, format, compareColumn, compareSwitch } = props
  // Recomputed when any of the eight inputs changes by identity, so callers should pass a stable
  // dataset.
  const { outcome, comparison } = useMemo(
    () =>
      datasetTile({
        request: { source, data, dataset, column, aggregation, format },
        compareColumn,
        compareSwitch,
      }),
    [source, data, dataset, column, aggregation, format, compareColumn, compareSwitch],
  )
  // The message names the column that was asked for before the reason. Checking ok first is also
  // what makes outcome.figure available below.
  if (!outcome.ok) return <DataNote title={title} message={`${outcome.columnAsked}: ${outcome.reason}`} />
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <StatValue figure={outcome.figure.display} />
        <StatSubLabel>{outcome.figure.coverage}</StatSubLabel>
        {comparison && (
          <div className="mt-2">
            <A2uiComparison comparison={comparison} />
          </div>
        )}
      </div>
    </ChatCard>
  )
}
