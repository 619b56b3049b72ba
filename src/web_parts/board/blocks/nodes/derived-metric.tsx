/*
 * Turns a metric's raw value and format into one string and shows it under a title in a card.
 * KpiFigure gets that same string twice, as its `text` prop and as its content.
 */
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { KpiFigure } from '../../charts/kpi-figure'
import { formatMetricValue } from '../../contract/figure-format'
import type { DerivedMetric } from '../../data/derived/derived-payload'

type A2uiDerivedMetricProps = { readonly title: string; readonly metric: DerivedMetric }

/** A figure that the server calculated from others. */
export function A2uiDerivedMetric({ title, metric }: A2uiDerivedMetricProps) {
  const text = formatMetricValue(metric.value, metric.format)
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        <KpiFigure text={text}>{text}</KpiFigure>
      </div>
    </ChatCard>
  )
}
