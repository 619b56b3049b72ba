/*
 * Draws Shopify analytics with one group of bars per measure, the newest period set beside the
 * week before or last year's figures. The checks run first and return a refusal instead of
 * throwing; then the newest finished period is picked, its counterpart looked up, and each period
 * turned into a series whose categories are the measures. That swap is why alignment runs twice:
 * once on the measures to test that they can share an axis, once on the periods to build the
 * chart. Missing values travel as absent slices together with a note, so they can't be mistaken
 * for 0.
 */
import { addDays } from '../../../../renderer/shared/dates/day-text'
import { isRecord } from '../../contract/bound-answer'
import type { ShopifyAnalyticsMeasure } from '../../data/measures/shopify-analytics-measures'
import { extractShopifyAnalytics, type ShopifyAnalyticsData } from '../../data/shopify/shopify-analytics'
import { shopifyAnalyticsPriorYearValue } from '../../data/shopify/shopify-analytics-prior'
import { alignMeasuresOnSharedAxis, MULTI_MEASURE_REFUSAL, type ResolvedMeasure } from '../categories/align-measures'
import type { CategorySlice, MeasureAxisSeries, SeriesRefusal } from '../categories/category-series'
import { TREND_COMPARISON_COPY } from '../trends/trend-copy'
import { isCalendarDate } from '../weeks/calendar-days'
import { weekEndOf } from '../weeks/iso-weeks'
import { inProgressWeekOf, wholeWeekComparisonNotes } from '../weeks/whole-weeks'
import { AXIS_WORDS, periodValue, type ResolvedShopifyMeasure, resolveShopifyMeasures } from './shopify-measure-series'
import { periodPhrase, SHOPIFY_PERIOD_COMPARISON_NAMES, SHOPIFY_PERIOD_COMPARISON_REFUSAL } from './shopify-period-copy'
import type { ShopifyPeriodComparison, ShopifyPeriodOrder } from './shopify-periods'

export type ShopifyPeriodOptions = {
  /** The board compares with nothing. */
  readonly off?: boolean
  readonly order?: ShopifyPeriodOrder | undefined
}

/** Stands for a bar whose period has no value. */
export const SHOPIFY_PERIOD_GAP = { mark: '—', note: 'no value' } as const

/** A period keeps its colour, whichever is drawn first. The earlier one is gray. */
const SHOPIFY_PERIOD_COLOUR_SLOTS = { current: 0, other: 6 }
/**
 * Accepted beside the words for the payload's own grain. The name is only checked: the groups are
 * the measures whichever word was given.
 */
const MEASURE_AXIS_WORDS: readonly string[] = ['measure', 'measures', 'metric', 'metrics']

type Row = ShopifyAnalyticsData['rows'][number]

/** The bars of the earlier period, and why some are missing. */
type ComparedPeriod = {
  /**
   * Null when no earlier period was found, which also drops "set beside" from the first note.
   */
  readonly period: string | null
  readonly slices: readonly CategorySlice[]
  readonly notes: readonly string[]
}

/** A group for each measure, with the newest period and an earlier one as its bars. A missing bar has a note, and is no 0. */
export function shopifyAnalyticsPeriodComparison(
  source: string,
  data: unknown,
  measures: readonly string[],
  groupBy: string | undefined,
  mode: ShopifyPeriodComparison,
  { off = false, order }: ShopifyPeriodOptions,
): MeasureAxisSeries | SeriesRefusal {
  const analytics = source === 'shopify.analytics' ? extractShopifyAnalytics(data) : null
  // Another source and a payload that can't be read end in the same refusal.
  if (!analytics) return SHOPIFY_PERIOD_COMPARISON_REFUSAL.source
  const { grain, rows } = analytics
  const names = measures.map((name) => name.trim()).filter(Boolean)
  if (names.length === 0) return MULTI_MEASURE_REFUSAL.noneNamed
  const axis = groupBy?.trim().toLowerCase()
  if (axis && ![...AXIS_WORDS[grain], ...MEASURE_AXIS_WORDS].includes(axis)) {
    return MULTI_MEASURE_REFUSAL.unknownAxis(groupBy ?? '', [grain, 'measure'])
  }
  // The week before is found by going back seven days, which needs weekly rows. Last year has no
  // such limit.
  if (mode === 'last_week' && grain !== 'week') return SHOPIFY_PERIOD_COMPARISON_REFUSAL.notWeekly(grain)
  const resolved = resolveShopifyMeasures(analytics, names)
  if (!Array.isArray(resolved)) return resolved
  // This has to look at the measures themselves. The later alignment sees only periods, which all
  // borrow the first measure's format, so a rate beside a count would pass there unnoticed.
  const check = alignMeasuresOnSharedAxis(resolved, [], (label) => label, 0)
  if (check.kind === 'refusal') return check

  const last = rows.at(-1)
  if (!last) return SHOPIFY_PERIOD_COMPARISON_REFUSAL.noPeriods
  // Only weeks are tested for being over; a running day or month is drawn as it is.
  const unfinished = grain === 'week' && weekUnfinished(data, last.period) ? last.period : null
  // Relies on rows running from oldest to newest. With weeks of Mar 2 and Mar 9 read until Mar 11,
  // the newest is Mar 2.
  const newest = unfinished ? rows.at(-2) : last
  if (!newest) return SHOPIFY_PERIOD_COMPARISON_REFUSAL.noFullWeek

  const periodNames = SHOPIFY_PERIOD_COMPARISON_NAMES[mode]
  const phrase = (period: string) => periodPhrase(grain, period, mode === 'last_year')
  // Null means that no comparison was wanted, which leaves one series. A comparison that found
  // nothing still gives a second, empty series.
  const compared = off ? null : comparedPeriod(analytics, newest, resolved, mode, phrase)
  const current = resolved.flatMap(({ id, name }) => sliceOf(name, periodValue(analytics, newest, id)))
  const missing = resolved.filter(({ name }) => current.every(({ label }) => label !== name))
  // A set, because the year comparison can return the same sentence once for each measure.
  const barNotes = new Set([
    ...(compared ? compared.notes : [TREND_COMPARISON_COPY.compareOff]),
    ...missing.map(({ name }) => noBarNote(name, periodNames.current.toLowerCase())),
  ])

  const periodSeries = (name: string, slices: readonly CategorySlice[]): ResolvedMeasure => {
    // One format serves the whole axis, so the first measure can speak for the others once the
    // check above has passed.
    const { format = 'number', decimals } = resolved[0]?.series ?? {}
    const series = { slices, format, decimals, currency: null, unit: null }
    return { name, field: `period.${name}`, series, ratioScaled: false }
  }
  const periods = [
    { slot: SHOPIFY_PERIOD_COLOUR_SLOTS.current, series: periodSeries(periodNames.current, current) },
    ...(compared
      ? [{ slot: SHOPIFY_PERIOD_COLOUR_SLOTS.other, series: periodSeries(periodNames.other, compared.slices) }]
      : []),
  ]
  // Turned round before aligning, so that the bars and the colour slots read from this array keep
  // the same order: [6, 0] instead of [0, 6].
  if (order === 'earlier_first') periods.reverse()
  const aligned = alignMeasuresOnSharedAxis(
    periods.map(({ series }) => series),
    resolved.map(({ name }) => name),
    (label) => label,
    resolved.length,
    // A measure without any bar keeps its group, whose note says why.
    { preserveSourceOrder: true, keepEmptyCategories: true },
  )
  if (aligned.kind === 'refusal') return aligned

  const beside = compared?.period ? `, set beside ${phrase(compared.period)}` : ''
  // A week that the payload itself names as in progress gets no second sentence here. Only one
  // found unfinished by its dates does.
  const isNamedAlready = unfinished === null || inProgressWeekOf(data) === unfinished
  const notes = [
    `${periodNames.current} is ${phrase(newest.period)}${beside}.`,
    ...wholeWeekComparisonNotes(data),
    ...(isNamedAlready
      ? []
      : [`${opening(phrase(unfinished))} is not over yet, so this chart compares the last full week.`]),
    ...barNotes,
  ]
  // The bar notes go out twice: within the notes, and alone for a caller that needs just those.
  return { ...aligned, notes, barNotes: [...barNotes], colourSlots: periods.map(({ slot }) => slot) }
}

function comparedPeriod(
  analytics: ShopifyAnalyticsData,
  newest: Row,
  resolved: readonly ResolvedShopifyMeasure[],
  mode: ShopifyPeriodComparison,
  phrase: (period: string) => string,
): ComparedPeriod {
  return mode === 'last_week'
    ? weekBefore(analytics, newest, resolved, phrase)
    : yearBefore(analytics, newest, resolved)
}

function weekBefore(
  analytics: ShopifyAnalyticsData,
  newest: Row,
  resolved: readonly ResolvedShopifyMeasure[],
  phrase: (period: string) => string,
): ComparedPeriod {
  // Looked up by date, not as the row before: with Feb 23 and Mar 9 read, Mar 2 is missing and Feb
  // 23 must not take its place. The guard below keeps a period that didn't move from being
  // compared with itself.
  const previous = addDays(newest.period, -7)
  const row = previous === newest.period ? undefined : analytics.rows.find(({ period }) => period === previous)
  if (!row) {
    const note = `Last week (${phrase(previous)}) is not in this chart’s date range, so its bars are left out.`
    return { period: null, slices: [], notes: [note] }
  }
  const bars = resolved.map(({ id, name }) => ({ name, value: periodValue(analytics, row, id) }))
  return {
    period: previous,
    slices: bars.flatMap(({ name, value }) => sliceOf(name, value)),
    notes: bars.flatMap(({ name, value }) => (value === null ? [noBarNote(name, 'last week')] : [])),
  }
}

function yearBefore(
  analytics: ShopifyAnalyticsData,
  newest: Row,
  resolved: readonly ResolvedShopifyMeasure[],
): ComparedPeriod {
  const priorOf = (measure: ShopifyAnalyticsMeasure) =>
    shopifyAnalyticsPriorYearValue(analytics, newest.period, measure)
  const bars = resolved.map(({ id, name }) => ({ name, prior: priorOf(id) }))
  // Each measure is looked up for the same newest period, so the first one's answer names the
  // period for all.
  return {
    period: bars[0]?.prior?.priorPeriod ?? null,
    slices: bars.flatMap(({ name, prior }) => sliceOf(name, prior?.value ?? null)),
    notes: bars.flatMap(({ name, prior }) => {
      // No answer at all means that last year wasn't read; an answer with a gap brings its own
      // reason for that one measure.
      if (!prior) return ['Last year’s figures were not read for this chart, so its bars are left out.']
      return prior.gap === null ? [] : [`Last year’s ${name.toLowerCase()} bar is left out: ${prior.gap}.`]
    }),
  }
}

/** By the last day that was read, or as the payload itself says of its weeks. */
function weekUnfinished(data: unknown, monday: string): boolean {
  // An end that is no calendar date counts as unknown, and then only the payload's own word
  // decides.
  const until = isRecord(data) && typeof data.until === 'string' && isCalendarDate(data.until) ? data.until : null
  // ISO dates compare correctly as text. The week of 2026-03-09 ends on 2026-03-15: it is
  // unfinished if read until 2026-03-11, and over if read until 2026-03-15.
  return inProgressWeekOf(data) === monday || (until !== null && isCalendarDate(monday) && weekEndOf(monday) > until)
}

/**
 * An empty list lets flatMap drop the bar, while a true 0 stays a bar.
 */
function sliceOf(label: string, value: number | null): CategorySlice[] {
  return value === null ? [] : [{ label, value }]
}

function noBarNote(measure: string, period: string): string {
  return `Shopify reported no ${measure.toLowerCase()} for ${period}, so its bar is left out.`
}

function opening(phrase: string): string {
  return phrase.replace(/^the /, 'The ')
}
