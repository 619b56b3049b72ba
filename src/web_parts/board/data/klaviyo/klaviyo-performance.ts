/*
 * Turns an unknown payload into a typed table of campaigns or flows, or null when the source, the
 * result list or the view doesn't fit. Past those three checks nothing rejects the payload: an
 * unusable field becomes null or takes a default. The constant lists serve both the runtime checks
 * and the union types, so a new view or figure starts there. The partialReason that comes out is
 * the key that klaviyoPerformancePartialNote takes.
 */
import { isRecord } from '../../contract/bound-answer'
import { isCurrencyCode } from '../ga4/ga4-report'

/** Klaviyo's campaigns or flows, one row each. */
export type KlaviyoPerformance = {
  readonly view: KlaviyoPerformanceView
  readonly channel: 'email' | 'sms'
  readonly currency: string | null
  readonly results: readonly KlaviyoPerformanceRow[]
  /** False when Klaviyo had more pages than were read. */
  readonly complete: boolean
  /**
   * Read apart from `complete`, so it can be null for a partial table whose payload names no known
   * reason.
   */
  readonly partialReason: KlaviyoPartialReason | null
  /**
   * True unless the payload says false outright; a missing flag counts as available.
   */
  readonly revenueAvailable: boolean
  /** What the rows were ranked by before they were cut. */
  readonly rankedBy: KlaviyoPerformanceFigure | null
}

const KLAVIYO_PERFORMANCE_VIEWS = ['campaigns', 'flows'] as const
export type KlaviyoPerformanceView = (typeof KLAVIYO_PERFORMANCE_VIEWS)[number]

/**
 * These are payload keys and row fields at once. Adding one makes the row type demand it, so
 * extractKlaviyoPerformance won't compile until it reads the new figure.
 */
export const KLAVIYO_PERFORMANCE_FIGURES = [
  'recipients',
  'delivered',
  'opens_unique',
  'clicks_unique',
  'conversion_value',
] as const
export type KlaviyoPerformanceFigure = (typeof KLAVIYO_PERFORMANCE_FIGURES)[number]

/**
 * Null means that there is no usable figure, while 0 is a real one. The two must not be merged.
 */
export type KlaviyoPerformanceRow = { readonly name: string | null } & Readonly<
  Record<KlaviyoPerformanceFigure, number | null>
>

const PARTIAL_TAIL = 'so the totals and the ranking can be incomplete.'
/**
 * The keys are the values that a payload sends as partial_reason. Renaming one makes
 * isPartialReason turn that reason into null.
 */
const PARTIAL_NOTES = {
  more_pages: `Showing part of the results: Klaviyo has more results for these dates than one table reads, ${PARTIAL_TAIL}`,
  budget: `Showing part of the results: other Klaviyo tables on this board used up this minute's Klaviyo reads, ${PARTIAL_TAIL} Try again in a minute for the rest.`,
  page_failed: `Showing part of the results: Klaviyo didn't send the rest of the results, ${PARTIAL_TAIL}`,
} as const
export type KlaviyoPartialReason = keyof typeof PARTIAL_NOTES

export function extractKlaviyoPerformance(data: unknown): KlaviyoPerformance | null {
  if (!isRecord(data) || data.source !== 'klaviyo.performance' || !Array.isArray(data.results)) return null
  const view = KLAVIYO_PERFORMANCE_VIEWS.find((known) => known === data.view)
  if (!view) return null
  const { currency, partial_reason: reason } = data
  // Anything but exactly "sms" reads as email, also a missing channel.
  const channel = data.channel === 'sms' ? 'sms' : 'email'
  return {
    view,
    channel,
    currency: typeof currency === 'string' && isCurrencyCode(currency) ? currency : null,
    results: data.results.filter(isRecord).map((row) => ({
      name: typeof row.name === 'string' && row.name.trim() ? row.name : null,
      recipients: countOrNull(row.recipients),
      delivered: countOrNull(row.delivered),
      // A text message can't be opened: 0 would read as a bad rate.
      opens_unique: channel === 'sms' ? null : countOrNull(row.opens_unique),
      clicks_unique: countOrNull(row.clicks_unique),
      conversion_value: countOrNull(row.conversion_value),
    })),
    complete: data.complete !== false,
    partialReason: isPartialReason(reason) ? reason : null,
    revenueAvailable: data.revenue_available !== false,
    rankedBy: KLAVIYO_PERFORMANCE_FIGURES.find((figure) => figure === data.ranked_by) ?? null,
  }
}

export function klaviyoPerformancePartialNote(reason: KlaviyoPartialReason): string {
  return PARTIAL_NOTES[reason]
}

/**
 * Object.hasOwn looks at own keys alone. With `in`, "toString" would pass and the note would be a
 * function instead of a sentence.
 */
function isPartialReason(value: unknown): value is KlaviyoPartialReason {
  return typeof value === 'string' && Object.hasOwn(PARTIAL_NOTES, value)
}

/**
 * Numeric strings, negative numbers, NaN and Infinity become null: "12" and -1 do, 0 stays 0.
 */
function countOrNull(value: unknown): number | null {
  return typeof value === 'number' && Number.isFinite(value) && value >= 0 ? value : null
}
