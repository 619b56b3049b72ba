/*
 * Keeps the figures on offer for each Stripe source and looks them up by source. A plain string
 * goes through isStripeSource first, which narrows it to a known id, and stripeMeasuresFor then
 * reads that source's list out of one table. The types tie the ids to the table, so an id added
 * without a list doesn't compile.
 */
import type { Measure } from './measure'

/** The first figure of each list is the one that a card shows when it names none. */

export const STRIPE_SUBSCRIPTIONS_MEASURES = [
  { id: 'mrr', label: 'Monthly recurring revenue' },
  { id: 'subscriptions', label: 'Subscriptions' },
] as const satisfies readonly Measure[]

export const STRIPE_CHARGES_MEASURES = [
  { id: 'collected', label: 'Collected (net of refunds)' },
  { id: 'amount', label: 'Payment amount' },
  { id: 'refunded', label: 'Refunded' },
  { id: 'count', label: 'Payments' },
] as const satisfies readonly Measure[]

export const STRIPE_BALANCE_MEASURES = [
  { id: 'available', label: 'Available balance' },
  { id: 'pending', label: 'Pending balance' },
] as const satisfies readonly Measure[]

/**
 * An id is unique only within its own list: "count" means payouts here, but payments for charges
 * and invoices for "stripe.invoices". Keep the source beside the id.
 */
export const STRIPE_PAYOUTS_MEASURES = [
  { id: 'next_payout', label: 'Next payout' },
  { id: 'paid', label: 'Paid out' },
  { id: 'count', label: 'Payouts' },
] as const satisfies readonly Measure[]

export const STRIPE_INVOICES_MEASURES = [
  { id: 'total', label: 'Invoice total' },
  { id: 'count', label: 'Invoices' },
] as const satisfies readonly Measure[]

export const STRIPE_PACING_MEASURES = [
  { id: 'collected', label: 'Collected so far' },
  { id: 'forecast', label: 'Forecast' },
  { id: 'variance', label: 'Variance' },
  { id: 'variance_pct', label: 'Variance %' },
  { id: 'pace_to_date', label: 'Pace to date' },
  { id: 'ahead_of_pace', label: 'Ahead of pace' },
  { id: 'end_of_month_forecast', label: 'End of month forecast' },
  { id: 'gap_to_forecast', label: 'Gap to forecast' },
] as const satisfies readonly Measure[]

export const STRIPE_SOURCE_IDS = [
  'stripe.subscriptions',
  'stripe.charges',
  'stripe.balance',
  'stripe.payouts',
  'stripe.invoices',
  'stripe.pacing',
] as const

export type StripeSourceId = (typeof STRIPE_SOURCE_IDS)[number]

/**
 * The tuple type asks for at least one figure per source. An emptied list fails to compile, so
 * callers can read the first entry without a check for undefined.
 */
const MEASURES = {
  'stripe.subscriptions': STRIPE_SUBSCRIPTIONS_MEASURES,
  'stripe.charges': STRIPE_CHARGES_MEASURES,
  'stripe.balance': STRIPE_BALANCE_MEASURES,
  'stripe.payouts': STRIPE_PAYOUTS_MEASURES,
  'stripe.invoices': STRIPE_INVOICES_MEASURES,
  'stripe.pacing': STRIPE_PACING_MEASURES,
} as const satisfies Readonly<Record<StripeSourceId, readonly [Measure, ...Measure[]]>>

/**
 * Takes exact ids only: "stripe.payouts" passes, "stripe" and "Stripe.payouts" don't.
 */
export function isStripeSource(source: string): source is StripeSourceId {
  return STRIPE_SOURCE_IDS.some((id) => id === source)
}

export function stripeMeasuresFor(source: StripeSourceId): readonly [Measure, ...Measure[]] {
  return MEASURES[source]
}
