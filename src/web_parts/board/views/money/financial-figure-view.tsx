/*
 * Shows one figure worked out of the books, or a sentence on why there is none. The payload is
 * read into a `FinancialFigureReading`, and a payload that cannot be read goes to the unread card
 * instead. The reading's `value` then decides between the note and the figure card, with the unit
 * choosing the format.
 */
import { useMemo } from 'react'
import { TitledNoteCard } from '../../charts/card/card-notes'
import { isRecord } from '../../contract/bound-answer'
import type { Figure } from '../../contract/figure-format'
import { numberOrNull, textOrNull } from '../../contract/payload-readers'
import { FigureCard } from '../figure-card'
import { UnreadPayloadView } from '../rows/generic-data-view'
import type { SourceViewProps } from '../source-view-props'

/**
 * Either `value` is a number and `reason` is null, or `value` is null and so is `unit`. `reason`
 * may be null in the second case too.
 */
export type FinancialFigureReading = {
  readonly value: number | null
  readonly unit: string | null
  readonly reason: string | null
}

const UNAVAILABLE_NOTES: ReadonlyMap<string, string> = new Map([
  ['burn_unavailable', 'Runway isn’t available — QuickBooks shows no positive monthly burn to project against.'],
  ['cash_unavailable', 'Runway isn’t available — QuickBooks reports no cash balance to project against.'],
  ['margin_unavailable', 'Margin isn’t available — QuickBooks doesn’t report income for this period.'],
])

/** "financial.intelligence" */
export function FinancialFigureSource(props: SourceViewProps) {
  const reading = useMemo(() => extractFinancialIntelligence(props.data), [props.data])
  if (!reading) return <UnreadPayloadView {...props} />
  return <FinancialIntelligenceMetricView title={props.title} data={reading} />
}

/**
 * An explicit null value is a valid answer, "not available", and keeps its reason. A value that
 * `numberOrNull` cannot read makes the whole payload unreadable.
 */
function extractFinancialIntelligence(data: unknown): FinancialFigureReading | null {
  if (!isRecord(data) || typeof data.metric !== 'string') return null
  if (data.value === null) return { value: null, unit: null, reason: textOrNull(data.reason) }
  const value = numberOrNull(data.value)
  return value === null ? null : { value, unit: textOrNull(data.unit), reason: null }
}

/**
 * A null reason, or one that is not in the map, gets the general sentence.
 */
function financialUnavailableNote(reason: string | null): string {
  return UNAVAILABLE_NOTES.get(reason ?? '') ?? 'This figure isn’t available right now.'
}

type FinancialIntelligenceMetricViewProps = { readonly title: string; readonly data: FinancialFigureReading }

/** A runway, a margin or another figure that is worked out of the books. */
function FinancialIntelligenceMetricView({ title, data }: FinancialIntelligenceMetricViewProps) {
  const { value, unit, reason } = data
  if (value === null) return <TitledNoteCard title={title}>{financialUnavailableNote(reason)}</TitledNoteCard>
  return <FigureCard title={title} figure={financialIntelligenceFigure(value, unit)} />
}

/** Any other unit is the currency of the books. */
function financialIntelligenceFigure(value: number, unit: string | null): Figure {
  // These three unit names serve as the format unchanged.
  if (unit === 'months' || unit === 'days' || unit === 'percent') return { value, format: unit }
  // Three capital letters are taken as a currency code: "EUR" gives a currency figure with
  // `currency: 'EUR'`. The word "currency" gives the same format without a code, and anything
  // else, such as "eur" or null, is a plain number.
  const isCurrency = unit !== null && /^[A-Z]{3}$/.test(unit)
  if (unit === 'currency' || isCurrency) return { value, format: 'currency', ...(isCurrency && { currency: unit }) }
  return { value, format: 'number' }
}
