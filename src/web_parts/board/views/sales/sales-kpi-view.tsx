/*
 * Shows one sales measure as a figure card. The payload is narrowed to a metric, a value and a
 * currency, and the metric then decides both the line under the figure and how the value is scaled
 * and formatted. Without a readable value there is no reading, and the generic view for unread
 * payloads takes over.
 */
import { useMemo } from 'react'
import { isRecord } from '../../contract/bound-answer'
import type { Figure } from '../../contract/figure-format'
import { numberOrNull, textOrNull, wordOf } from '../../contract/payload-readers'
import { FigureCard } from '../figure-card'
import { UnreadPayloadView } from '../rows/generic-data-view'
import type { SourceViewProps } from '../source-view-props'

const METRICS = ['win_rate', 'avg_deal_size', 'sales_cycle_days'] as const

const SALES_KPI_LABEL: Readonly<Record<(typeof METRICS)[number], string>> = {
  win_rate: 'Win rate',
  avg_deal_size: 'Average deal size',
  sales_cycle_days: 'Sales cycle',
}

export type SalesKpiReading = {
  readonly metric: (typeof METRICS)[number]
  /** A win rate is a ratio from 0 to 1. */
  readonly value: number
  readonly currency: string | null
}

/** "hubspot.sales_kpis" */
export function SalesKpiSource(props: SourceViewProps) {
  const reading = useMemo(() => extractSalesKpi(props.data), [props.data])
  return reading ? <SalesKpiMetricView title={props.title} data={reading} /> : <UnreadPayloadView {...props} />
}

function extractSalesKpi(data: unknown): SalesKpiReading | null {
  // Compared with null and not by truthiness further down, so a win rate of 0 is still a reading.
  const value = isRecord(data) && data.source === 'hubspot.sales_kpis' ? numberOrNull(data.value) : null
  if (!isRecord(data) || value === null) return null
  return { metric: wordOf(data.metric, METRICS), value, currency: textOrNull(data.currency) }
}

function SalesKpiMetricView({ title, data }: { readonly title: string; readonly data: SalesKpiReading }) {
  return <FigureCard title={title} figure={salesKpiFigure(data)} subLabel={SALES_KPI_LABEL[data.metric]} />
}

function salesKpiFigure({ metric, value, currency }: SalesKpiReading): Figure {
  // Turns the ratio into a percentage with one decimal: 0.3456 becomes 345.6, rounds to 346 and
  // gives 34.6.
  if (metric === 'win_rate') return { value: Math.round(value * 1000) / 10, format: 'percent' }
  if (metric === 'sales_cycle_days') return { value, format: 'days' }
  // The currency key is left out altogether when the text is null or empty.
  return { value, format: 'currency', ...(currency && { currency }) }
}
