/*
 * Shows a Stripe payload as a table of its rows or as a headline figure with its label and note.
 * The payload is checked first, and the table is then drawn from the raw data by the generic view,
 * while the figure comes from the checked payload.
 */
import { useMemo } from 'react'
import { ChartCaption } from '../../charts/card/card-notes'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { extractStripePayload } from '../../data/stripe/stripe-payload'
import { type StripePayload, stripeHeadlineFigure } from '../../data/stripe/stripe-source'
import { findRows } from '../../data/tables/generic-rows'
import { StatValue } from '../../tables/stat-value'
import { GenericDataView, UnreadPayloadView } from '../rows/generic-data-view'
import type { SourceViewProps } from '../source-view-props'

/** The six sources of Stripe. The balance and the pacing have no rows, and always show a figure. */
export function StripeSource(props: SourceViewProps) {
  const { kind, title, data, measure, format } = props
  const payload = useMemo(() => extractStripePayload(data), [data])
  if (!payload) return <UnreadPayloadView {...props} />
  // Rows count whether the checked payload has them or they are only found in the raw data.
  // Without either, a card that asked for a table or a chart still gets the figure instead of an
  // empty table.
  const hasRows = 'rows' in payload || findRows(data) !== null
  if (kind !== 'metric' && hasRows) return <GenericDataView {...props} />
  return <StripeMetricView {...{ title, payload, measure, format }} />
}

type StripeMetricViewProps = {
  readonly title: string
  readonly payload: StripePayload
  readonly measure?: string | undefined
  readonly format?: string | undefined
}

function StripeMetricView({ title, payload, measure, format }: StripeMetricViewProps) {
  const { figure, label } = stripeHeadlineFigure(payload, measure, format)
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <StatValue figure={figure} />
        <p className="wrap-anywhere mt-1 text-secondary type-caption">{label}</p>
        {payload.note && <ChartCaption>{payload.note}</ChartCaption>}
      </div>
    </ChatCard>
  )
}
