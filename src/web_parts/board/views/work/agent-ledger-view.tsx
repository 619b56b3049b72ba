/*
 * Shows an agent ledger payload as one figure on a card, or passes all props on to the generic
 * data view when no count can be read. The payload is first reduced to a small reading, and the
 * card is drawn from that reading alone.
 */
import { useMemo } from 'react'
import { isRecord } from '../../contract/bound-answer'
import { formatMetricValue } from '../../contract/figure-format'
import { numberOrNull, textOrNull } from '../../contract/payload-readers'
import { countUnit } from '../../series/categories/source-nouns'
import { countFigure, FigureCard } from '../figure-card'
import { GenericDataView } from '../rows/generic-data-view'
import type { SourceViewProps } from '../source-view-props'

export type AgentLedgerCountReading = { readonly count: number; readonly total: number; readonly status: string }

/** "agent.findings" and "agent.actions": how many there are, or the entries themselves. */
export function AgentLedgerSource(props: SourceViewProps) {
  const { title, data, source } = props
  const reading = useMemo(() => extractAgentLedgerMetric(data), [data])
  if (!reading) return <GenericDataView {...props} />
  return <AgentLedgerMetricView title={title} data={reading} noun={countUnit(source)} />
}

function extractAgentLedgerMetric(data: unknown): AgentLedgerCountReading | null {
  // A payload with a rows array holds the entries themselves, so its count is ignored and the
  // generic view lists them.
  const count = isRecord(data) && !Array.isArray(data.rows) ? numberOrNull(data.count) : null
  if (!isRecord(data) || count === null) return null
  // Only the count is required: { count: 4 } reads as total 4 with status 'all'.
  return { count, total: numberOrNull(data.total) ?? count, status: textOrNull(data.status) ?? 'all' }
}

type AgentLedgerMetricViewProps = {
  readonly title: string
  readonly data: AgentLedgerCountReading
  /** What is counted: "findings". */
  readonly noun: string
}

function AgentLedgerMetricView({ title, data, noun }: AgentLedgerMetricViewProps) {
  const { count, total, status } = data
  const all = `${formatMetricValue(total)} ${noun}`
  // With status 'open', total 12 and noun "findings" this gives "open · of 12 findings".
  const subLabel = status === 'all' ? `All statuses · ${all}` : `${status} · of ${all}`
  return <FigureCard title={title} figure={countFigure(count)} subLabel={subLabel} />
}
