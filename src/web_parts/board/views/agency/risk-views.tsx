/*
 * Draws three kinds of prediction, each as one figure card, or as a note when the prediction is
 * unavailable. Each source component reads its payload into a typed reading, and falls back to the
 * unread view when the reader returns null. An unreadable payload and an unavailable prediction
 * are thus two different outcomes: the first is settled in the readers, the second in the views,
 * mostly by `confidence`. "full" and "partial" are drawn alike.
 */
import { useMemo } from 'react'
import { TitledNoteCard } from '../../charts/card/card-notes'
import { isRecord } from '../../contract/bound-answer'
import { formatMetricValue, NO_FIGURE } from '../../contract/figure-format'
import { numberOrNull, textOrNull, textsOf } from '../../contract/payload-readers'
import { capacityPercent } from '../../data/totals/capacity-progress'
import { ROLLUP_STATUS_LABEL } from '../../series/categories/fixed-sources'
import { countFigure, FigureCard } from '../figure-card'
import { UnreadPayloadView } from '../rows/generic-data-view'
import type { SourceViewProps } from '../source-view-props'

/** What the workspace's figures warn of. */

const CONFIDENCES = ['full', 'partial', 'unavailable'] as const
type Confidence = (typeof CONFIDENCES)[number]

/** One word for one state, on every card. */
const REVENUE_RISK_SIGNAL_LABEL = {
  at_risk: ROLLUP_STATUS_LABEL.red,
  watch: ROLLUP_STATUS_LABEL.yellow,
  healthy: ROLLUP_STATUS_LABEL.green,
} as const
/**
 * The keys of the label record are the known signals, so a new signal needs only a new entry
 * there.
 */
type Signal = keyof typeof REVENUE_RISK_SIGNAL_LABEL

/**
 * Both numbers are 0 when the payload left them out, which can happen only with "unavailable".
 * Check `confidence` before using them.
 */
export type ChurnRiskReading = { readonly atRisk: number; readonly total: number; readonly confidence: Confidence }
export type CapacityRiskReading = {
  /** 1 is full capacity. */
  readonly utilizationRatio: number | null
  /**
   * Taken from the payload's own flag, not worked out from the ratio.
   */
  readonly isBottleneck: boolean
  readonly confidence: Confidence
  readonly unavailableMessage: string | null
}
export type RevenueRiskReading = {
  /**
   * Null for a signal that isn't known, which the view treats like an unavailable prediction.
   */
  readonly signal: Signal | null
  /** The sources that it is based on. */
  readonly basis: readonly string[]
  readonly confidence: Confidence
  readonly unavailableMessage: string | null
}

/** "predictive.churn_risk" */
export function ChurnRiskSource(props: SourceViewProps) {
  const reading = useMemo(() => extractPredictiveChurnRisk(props.data), [props.data])
  return reading ? <PredictiveChurnRiskView title={props.title} data={reading} /> : <UnreadPayloadView {...props} />
}

/** "predictive.capacity_risk" */
export function CapacityRiskSource(props: SourceViewProps) {
  const reading = useMemo(() => extractPredictiveCapacityRisk(props.data), [props.data])
  return reading ? <PredictiveCapacityRiskView title={props.title} data={reading} /> : <UnreadPayloadView {...props} />
}

/** "predictive.revenue_risk" */
export function RevenueRiskSource(props: SourceViewProps) {
  const reading = useMemo(() => extractPredictiveRevenueRisk(props.data), [props.data])
  return reading ? <PredictiveRevenueRiskView title={props.title} data={reading} /> : <UnreadPayloadView {...props} />
}

/** Without a word that is known, nobody can say how far to trust the figure. */
function toConfidence(value: unknown): Confidence {
  // Comparing with each known word also narrows the type, so no cast is needed.
  return CONFIDENCES.find((known) => known === value) ?? 'unavailable'
}

function extractPredictiveChurnRisk(data: unknown): ChurnRiskReading | null {
  if (!isRecord(data)) return null
  const confidence = toConfidence(data.confidence)
  const atRisk = numberOrNull(data.atRisk)
  const total = numberOrNull(data.total)
  // An available prediction must bring both numbers, or the payload counts as unread. With `{
  // atRisk: 1, total: 8 }` and no confidence, the word becomes "unavailable" and the reading
  // stands, but the view shows the note instead of the 1.
  if (confidence !== 'unavailable' && (atRisk === null || total === null)) return null
  return { atRisk: atRisk ?? 0, total: total ?? 0, confidence }
}

/**
 * Only a literal `true` marks a bottleneck; the text "true" or a 1 doesn't. An empty message
 * becomes null so that the general sentence can replace it.
 */
function extractPredictiveCapacityRisk(data: unknown): CapacityRiskReading | null {
  // The presence of the key tells whether the payload can be read at all. An unknown word under it
  // is still readable, and becomes "unavailable".
  if (!isRecord(data) || !Object.hasOwn(data, 'confidence')) return null
  return {
    utilizationRatio: numberOrNull(data.utilizationRatio),
    isBottleneck: data.isBottleneck === true,
    confidence: toConfidence(data.confidence),
    unavailableMessage: textOrNull(data.unavailableMessage) || null,
  }
}

function extractPredictiveRevenueRisk(data: unknown): RevenueRiskReading | null {
  if (!isRecord(data) || !Object.hasOwn(data, 'confidence')) return null
  const { signal } = data
  // The own-key check is what makes the cast below it hold, and it refuses inherited names such as
  // "constructor".
  const isKnown = typeof signal === 'string' && Object.hasOwn(REVENUE_RISK_SIGNAL_LABEL, signal)
  return {
    signal: isKnown ? (signal as Signal) : null, // Just checked.
    basis: textsOf(data.basis),
    confidence: toConfidence(data.confidence),
    unavailableMessage: textOrNull(data.unavailableMessage) || null,
  }
}

type RiskViewProps<Reading> = { readonly title: string; readonly data: Reading }

function PredictiveChurnRiskView({ title, data }: RiskViewProps<ChurnRiskReading>) {
  const { atRisk, total, confidence } = data
  // This reading carries no message of its own, so the general sentence is shown.
  if (confidence === 'unavailable') return <PredictiveUnavailable title={title} message={null} />
  const subLabel = `at risk of ${formatMetricValue(total)} clients`
  return <FigureCard title={title} figure={countFigure(atRisk)} subLabel={subLabel} />
}

function PredictiveCapacityRiskView({ title, data }: RiskViewProps<CapacityRiskReading>) {
  const { utilizationRatio, isBottleneck, confidence, unavailableMessage } = data
  if (confidence === 'unavailable') return <PredictiveUnavailable title={title} message={unavailableMessage} />
  // Only a missing ratio ends here. A ratio of 0 is a figure and goes on to the card.
  if (utilizationRatio === null) {
    return <FigureCard title={title} figure={NO_FIGURE} subLabel="No utilization data for this window" />
  }
  return (
    <FigureCard
      title={title}
      figure={{ value: capacityPercent(utilizationRatio), format: 'percent' }}
      subLabel={isBottleneck ? 'Utilization — capacity bottleneck' : 'Utilization — within capacity'}
    />
  )
}

function PredictiveRevenueRiskView({ title, data }: RiskViewProps<RevenueRiskReading>) {
  const { signal, basis, confidence, unavailableMessage } = data
  // Past this point `signal` is a key of the label record, as the lookup below needs.
  if (confidence === 'unavailable' || signal === null) {
    return <PredictiveUnavailable title={title} message={unavailableMessage} />
  }
  // With the basis "CRM" and "Invoices" this reads "Month-over-month · CRM, Invoices". With an
  // empty basis the list has one item, and no dot is left hanging.
  const subLabel = ['Month-over-month', ...(basis.length > 0 ? [basis.join(', ')] : [])].join(' · ')
  return <FigureCard title={title} figure={{ text: REVENUE_RISK_SIGNAL_LABEL[signal] ?? signal }} subLabel={subLabel} />
}

type PredictiveUnavailableProps = { readonly title: string; readonly message: string | null }

function PredictiveUnavailable({ title, message }: PredictiveUnavailableProps) {
  const generic = 'This prediction isn’t available yet. Connect the tool that its figures come from.'
  // `??` would let an empty text through as a blank note, so the readers turn empty messages into
  // null beforehand.
  return <TitledNoteCard title={title}>{message ?? generic}</TitledNoteCard>
}
