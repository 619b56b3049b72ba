/*
 * Works out a card's headline from a Stripe payload: the measure is matched to its source, the
 * amount read by the measure's id, and the label extended with what the figure alone doesn't say.
 * Pacing and the next payout take their own paths, since their labels depend on other fields. An
 * amount that isn't a number ends as `NO_FIGURE`.
 */
import { type Figure, formatMoneyMetric, moneyFigure, NO_FIGURE } from '../../contract/figure-format'
import { numberOrNull } from '../../contract/payload-readers'
import { ownEntry } from '../../contract/surface-spec'
import { payloadCurrencies } from '../measures/column-facts'
import { isStripeSource, type StripeSourceId, stripeMeasuresFor } from '../measures/stripe-measures'

/** The figure that a card shows out of a Stripe payload, and the words under it. Amounts are in whole units. */

type Amount = number | null | undefined

export type StripePayload = {
  readonly source: StripeSourceId
  readonly currency: string | null
  readonly note?: string | null | undefined
} & Readonly<Record<string, unknown>>

export type StripeHeadline = { readonly figure: Figure; readonly label: string }

export function stripeHeadlineFigure(
  payload: StripePayload,
  measure?: string | null,
  format?: string | null,
): StripeHeadline {
  const measures = stripeMeasuresFor(payload.source)
  // An unknown or absent measure falls back to the source's first one.
  const { id, label } = measures.find((known) => known.id === measure) ?? measures[0]
  if (payload.source === 'stripe.pacing') return stripePacingHeadline(payload, { id, label }, format)
  // Both ids read the `count` field.
  if (id === 'count' || id === 'subscriptions') return { figure: countFigure(amountIn(payload, 'count')), label }
  const currencies = payloadCurrencies(payload)
  // A sum across currencies means nothing, so the label lists them instead. The next payout is
  // exempt, since it can carry a currency of its own.
  if (id !== 'next_payout' && currencies.length > 0) {
    return { figure: NO_FIGURE, label: `${label} · in different currencies (${currencies.join(', ')}), not added up` }
  }
  if (id !== 'next_payout') return { figure: stripeMoney(amountIn(payload, id), payload.currency, format), label }
  const currency = nextPayoutOf(payload)?.currency ?? payload.currency
  const figure = stripeMoney(amountIn(payload, id), currency, format)
  return { figure, label: nextPayoutLabel(payload, label) }
}

function stripePacingHeadline(
  payload: StripePayload,
  picked: { readonly id: string; readonly label: string },
  format?: string | null,
): StripeHeadline {
  if (picked.id === 'variance_pct') {
    const value = amountIn(payload, 'variance_pct')
    return { figure: typeof value === 'number' ? { value, format: 'percent' } : NO_FIGURE, label: 'of forecast' }
  }
  const figure = stripeMoney(amountIn(payload, picked.id), payload.currency, format)
  return { figure, label: pacingLabel(payload, picked.id, picked.label) }
}

function pacingLabel(payload: StripePayload, id: string, label: string): string {
  const forecast = amountIn(payload, 'forecast')
  if (id === 'collected' && typeof forecast === 'number') {
    return `${label} · forecast ${formatMoneyMetric(forecast, payload.currency)}`
  }
  const ahead = amountIn(payload, 'ahead_of_pace')
  // Just a negative amount gets extra words: -500 adds "behind by" with 500, the sign turned so
  // that it isn't said twice.
  if (id !== 'ahead_of_pace' || typeof ahead !== 'number' || ahead >= 0) return label
  return `${label} · behind by ${formatMoneyMetric(-ahead, payload.currency)}`
}

function nextPayoutLabel(payload: StripePayload, label: string): string {
  const next = nextPayoutOf(payload)
  if (!next) return 'No payout on its way'
  // Without a list the count is 0, and the label reads as for a single payout.
  const count = Array.isArray(payload.next_payouts) ? payload.next_payouts.length : 0
  if (count <= 1) return `${label} · arrives ${next.arrivalDate}`
  // With several accounts, a number means that they were added up; a missing one is put down to
  // different currencies.
  return typeof amountIn(payload, 'next_payout') === 'number'
    ? `${label} · ${count} accounts added up, the first arrives ${next.arrivalDate}`
    : `${label} · ${count} accounts in more than one currency, not added up — the first arrives ${next.arrivalDate}`
}

/** The account stands before the columns that a table names. It shows only where the rows have one. */
export function stripeColumnsWithAccount(
  source: string,
  columns: readonly string[] | undefined,
): readonly string[] | undefined {
  // An empty list stays empty, rather than becoming a table of accounts alone.
  if (!isStripeSource(source) || !columns?.length) return columns
  // Taken out before it is put first, so it can't stand twice: `amount, account` gives `account,
  // amount`.
  return ['account', ...columns.filter((column) => column !== 'account')]
}

/**
 * Without an arrival date there is no next payout, even if the object has other fields.
 */
function nextPayoutOf({ next }: StripePayload) {
  if (typeof next !== 'object' || next === null) return null
  const { arrival_date: arrivalDate, currency } = next as Readonly<Record<string, unknown>>
  if (typeof arrivalDate !== 'string') return null
  return { arrivalDate, currency: typeof currency === 'string' ? currency : null }
}

/** A missing amount is no 0. */
function stripeMoney(amount: Amount, currency: string | null, format?: string | null): Figure {
  return typeof amount === 'number' ? moneyFigure(amount, currency, format ?? undefined) : NO_FIGURE
}

function countFigure(count: Amount): Figure {
  return typeof count === 'number' ? { value: count, format: 'number' } : NO_FIGURE
}

function amountIn(payload: StripePayload, field: string): Amount {
  return numberOrNull(ownEntry(payload, field))
}
