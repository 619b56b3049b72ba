/*
 * Turns a Shopify analytics payload into the steps of a purchase funnel, with totals, shares of
 * the first step and losses between neighbours. The normalizer checks the asked steps first and
 * answers with a refusal that carries a reason, or with null where the payload is no funnel source
 * at all. Its series then goes to the drawable check, and one that fails it goes to the message
 * for an empty funnel. Throughout, null means that nothing was measured and is kept apart from a
 * measured 0.
 */
import { isRecord } from '../../contract/bound-answer'
import { formatFigure } from '../../contract/figure-format'
import { quotedList } from '../../data/datasets/dataset-cells'
import { SHOPIFY_ANALYTICS_MEASURE_LABELS } from '../../data/measures/shopify-analytics-measures'
import { extractShopifyAnalytics, type ShopifyAnalyticsData } from '../../data/shopify/shopify-analytics'
import { SHOPIFY_ANALYTICS_NO_PERIODS } from '../../data/shopify/shopify-analytics-reading'
import { joinNamesForReader } from '../categories/category-labels'
import { refusal, type SeriesRefusal } from '../categories/category-series'
import { isCalendarDate } from '../weeks/calendar-days'
import {
  FUNNEL_DEFAULT_STEPS,
  FUNNEL_MAX_STEPS,
  FUNNEL_MIN_STEPS,
  FUNNEL_OUT_OF_ORDER_REASON,
  FUNNEL_STEP_MEASURES,
  type FunnelStepMeasure,
  funnelStepsInOrder,
} from './funnel-steps'

/** How many visits of a store reach each step of a purchase. */
export type FunnelSeries = {
  readonly kind: 'series'
  readonly steps: readonly FunnelStep[]
  /** One for each step but the first: the fraction that was lost. Below 0 when a step is larger than the one above. */
  readonly dropOffs: readonly { readonly fraction: number | null }[]
  readonly periods: number
  readonly since: string | null
  readonly until: string | null
}

export type FunnelStep = {
  readonly measure: FunnelStepMeasure
  readonly label: string
  readonly value: number | null
  readonly shareOfFirst: number | null
  /** The entry didn't ask for the step, or Shopify sent no figure. */
  readonly missing: 'not-read' | 'no-figure' | null
}

const FUNNEL_SOURCES: readonly string[] = ['shopify.analytics']

export function normalizeFunnelSeries(
  source: string,
  data: unknown,
  steps?: readonly string[],
): FunnelSeries | SeriesRefusal | null {
  const analytics = FUNNEL_SOURCES.includes(source) ? extractShopifyAnalytics(data) : null
  if (!analytics || !isRecord(data)) return null
  // Names are trimmed before any check, so "sessions" and " sessions " count as a duplicate.
  const names = (steps ?? FUNNEL_DEFAULT_STEPS).map((step) => step.trim())
  const known = names.filter(isStepMeasure)
  // Unknown names are refused first, because the later checks see only the names that were
  // recognised.
  if (known.length < names.length) {
    return refusal('not-a-step', funnelNotAStepReason(names.filter((name) => !isStepMeasure(name))))
  }
  if (new Set(known).size < known.length) return refusal('duplicate-step', 'A funnel step can appear only once.')
  if (known.length < FUNNEL_MIN_STEPS || known.length > FUNNEL_MAX_STEPS) {
    const reason = `A funnel needs ${FUNNEL_MIN_STEPS} to ${FUNNEL_MAX_STEPS} steps; this one names ${known.length}.`
    return refusal('step-count', reason)
  }
  if (!funnelStepsInOrder(known)) return refusal('out-of-order', FUNNEL_OUT_OF_ORDER_REASON)

  const values = known.map((step) => totalOf(analytics, step))
  /** Two sums over different periods have no share. */
  const shareOf = (part: number, whole: number) => {
    // Both steps must have a figure in the same periods. With sessions of 200 and 200 but carts of
    // 50 and nothing, 50 / 400 would understate the share, so the result is null.
    const areAlike = analytics.rows.every((row) => hasStep(row, known[part]) === hasStep(row, known[whole]))
    return areAlike ? quotient(values[part] ?? null, values[whole]) : null
  }
  return {
    kind: 'series',
    steps: known.map((measure, place) => {
      const value = values[place] ?? null
      // A null total has two causes: the payload doesn't list the measure ("not-read"), or lists
      // it without a figure ("no-figure").
      return {
        measure,
        label: SHOPIFY_ANALYTICS_MEASURE_LABELS[measure],
        value,
        shareOfFirst: shareOf(place, 0),
        missing: value !== null ? null : analytics.measures.includes(measure) ? 'no-figure' : 'not-read',
      }
    }),
    dropOffs: values.slice(1).map((_, place) => {
      // `place` counts from the second step, so this compares step `place + 1` with the one above
      // it. Going from 40 to 20 keeps 0.5 and loses 0.5.
      const kept = shareOf(place + 1, place)
      return { fraction: kept === null ? null : 1 - kept }
    }),
    periods: analytics.rows.length,
    since: windowDay(data.since),
    until: windowDay(data.until),
  }
}

export function funnelSeriesIsDrawable({ steps }: FunnelSeries): boolean {
  // One unread step rules the funnel out. Otherwise a single total other than 0 or null is enough
  // to draw it.
  return steps.every(({ missing }) => missing !== 'not-read') && steps.some(({ value }) => value)
}

/** Stands in place of a funnel that can't be drawn. */
export function funnelEmptyStateMessage({ steps, periods }: FunnelSeries): string {
  // The order of the checks matters: without periods every total is null too, so that case must be
  // answered before the one about missing figures.
  const notRead = steps.filter(({ missing }) => missing === 'not-read')
  if (notRead.length > 0) return funnelNotReadNote(notRead.map(({ label }) => label))
  if (periods === 0) return SHOPIFY_ANALYTICS_NO_PERIODS
  return steps.every(({ value }) => value === null)
    ? 'Shopify reported no figures for any step of this funnel in this date range.'
    : 'Every step of this funnel is zero for this date range, so there is no drop-off to show.'
}

/** "25.0%". Only nothing reads as 0.0%, and only all as 100.0%. */
export function percentText(fraction: number): string {
  const percent = fraction * 100
  const text = (value: number) => formatFigure({ value, format: 'percent', fractionDigits: 1 })
  // Compares the rounded texts, not the numbers. A fraction of 0.0004 would round to "0.0%" and
  // becomes "<0.1%"; 0.9996 would round to "100.0%" and becomes ">99.9%".
  if (percent > 0 && text(percent) === text(0)) return `<${text(0.1)}`
  return percent < 100 && text(percent) === text(100) ? `>${text(99.9)}` : text(percent)
}

function totalOf({ measures, rows }: ShopifyAnalyticsData, step: FunnelStepMeasure): number | null {
  const figures = measures.includes(step) ? rows.flatMap(({ values }) => values[step] ?? []) : []
  // Without any figure the total is null, since a sum that starts at 0 would pass for a measured
  // zero.
  return figures.length > 0 ? figures.reduce((sum, figure) => sum + figure, 0) : null
}

function hasStep({ values }: ShopifyAnalyticsData['rows'][number], step: FunnelStepMeasure | undefined): boolean {
  return step !== undefined && typeof values[step] === 'number'
}

function quotient(part: number | null, whole: number | null | undefined): number | null {
  // A whole of 0 gives null rather than Infinity or NaN, so a first step of 0 has no share even of
  // itself.
  return part === null || !whole ? null : part / whole
}

function isStepMeasure(name: string): name is FunnelStepMeasure {
  return FUNNEL_STEP_MEASURES.some((step) => step === name)
}

function funnelNotAStepReason(names: readonly string[]): string {
  const verb = names.length === 1 ? 'is no step' : 'are no steps'
  return `${quotedList(names)} ${verb} of a shopper's way through the store. The steps are ${FUNNEL_STEP_MEASURES.join(', ')}.`
}

function funnelNotReadNote(labels: readonly string[]): string {
  return `This chart was read without ${joinNamesForReader(labels.map((label) => `“${label}”`))}, so it has no whole funnel to show.`
}

function windowDay(value: unknown): string | null {
  // A bound that is no calendar date is dropped, and the funnel itself stays valid.
  return typeof value === 'string' && isCalendarDate(value) ? value : null
}
