/*
 * Lays out Shopify's analytics as headers, rows of text cells and notes. Without a usable
 * comparison each measure takes one column. With one, each takes two, this year beside last year,
 * and last year's period gets a column of its own. A gap of last year is worded twice by
 * `priorGapClause`, once for its cell and once for the notes. Headers and cells are built apart
 * but both follow `measures`, so a change to the order of one has to be made to the other.
 */
import { formatFigure } from '../../contract/figure-format'
import { capitalise } from '../labels/field-label'
import {
  isShopifyAnalyticsRate,
  resolveShopifyAnalyticsMeasure,
  SHOPIFY_ANALYTICS_DEFAULT_MEASURE,
  SHOPIFY_ANALYTICS_MEASURE_LABELS,
  type ShopifyAnalyticsMeasure,
} from '../measures/shopify-analytics-measures'
import { priorRowFor, type ShopifyAnalyticsData, type ShopifyAnalyticsGrain } from './shopify-analytics'
import {
  NO_ANALYTICS_FIGURE,
  type PriorGap,
  priorFigure,
  priorGapClause,
  shopifyAnalyticsFigure,
} from './shopify-analytics-prior'
import { SHOPIFY_ANALYTICS_UNKNOWN_RATE_NOTE } from './shopify-analytics-reading'

export type ShopifyAnalyticsTable = {
  readonly headers: readonly { readonly label: string; readonly numeric: boolean }[]
  /**
   * The cells stand in the order of `headers`, and `period` has the same text as the first of
   * them.
   */
  readonly rows: readonly { readonly period: string; readonly cells: readonly AnalyticsCell[] }[]
  readonly notes: readonly string[]
}

/** Every dash says why it is one. */
export type AnalyticsCell = { readonly text: string; readonly reason: string | null }

const SHOPIFY_ANALYTICS_PRIOR_PERIOD_HEADER = 'Last year’s period'

export function shopifyAnalyticsPeriodHeader(grain: ShopifyAnalyticsGrain): string {
  return capitalise(grain)
}

function shopifyAnalyticsPriorHeader(measure: ShopifyAnalyticsMeasure): string {
  return `${SHOPIFY_ANALYTICS_MEASURE_LABELS[measure]}, last year`
}

export function shopifyAnalyticsTableLayout(data: ShopifyAnalyticsData): ShopifyAnalyticsTable {
  const { compare, grain, measures, rateUnit } = data
  // A set, because the same gap can recur in many rows and is to be noted once.
  const notes = new Set(shopifyAnalyticsRatesUnreadable(data) ? [SHOPIFY_ANALYTICS_UNKNOWN_RATE_NOTE] : [])
  const periodHeader = { label: shopifyAnalyticsPeriodHeader(grain), numeric: false }
  const header = (measure: ShopifyAnalyticsMeasure) => {
    return { label: SHOPIFY_ANALYTICS_MEASURE_LABELS[measure], numeric: true }
  }
  const thisYear = (row: ShopifyAnalyticsData['rows'][number], measure: ShopifyAnalyticsMeasure): AnalyticsCell => {
    return { text: formatFigure(shopifyAnalyticsFigure(measure, row.values[measure], rateUnit)), reason: null }
  }

  // Covers a comparison that wasn't asked for and one that failed. Both leave out last year's
  // columns, but only the failed one adds a note.
  if (!compare?.ok) {
    if (compare) notes.add(shopifyAnalyticsPriorFailedNote(compare.busy))
    return {
      headers: [periodHeader, ...measures.map(header)],
      rows: data.rows.map((row) => ({
        period: row.period,
        cells: [{ text: row.period, reason: null }, ...measures.map((measure) => thisYear(row, measure))],
      })),
      notes: [...notes],
    }
  }

  const dash = (gap: PriorGap): AnalyticsCell => {
    return { text: NO_ANALYTICS_FIGURE, reason: asSentence(priorGapClause(gap, grain, 'this')) }
  }
  const rows = data.rows.map((row) => {
    const prior = priorRowFor(compare, row.period)
    // A dash here doesn't settle the rest of the row. Each measure is still judged by itself,
    // since counts stand under `no_sessions`.
    const priorPeriod = prior.priorPeriod
      ? { text: prior.priorPeriod, reason: null }
      : dash({ kind: 'missing', missing: prior.missing ?? 'not_returned' })
    const figures = measures.flatMap((measure) => {
      const { figure, gap } = priorFigure(compare, prior, measure)
      // The note says "that week" because it can speak for several rows, while the cell says "this
      // week" of its own. As no date is in the clause, equal gaps give equal texts and the set
      // merges them. Blank values still get one note for each measure.
      if (gap) notes.add(`Last year shows a dash where ${priorGapClause(gap, grain, 'that')}.`)
      return [thisYear(row, measure), gap ? dash(gap) : { text: formatFigure(figure), reason: null }]
    })
    return { period: row.period, cells: [{ text: row.period, reason: null }, priorPeriod, ...figures] }
  })
  const priorPeriodHeader = { label: SHOPIFY_ANALYTICS_PRIOR_PERIOD_HEADER, numeric: false }
  // Keeps the two columns of a measure side by side, as `figures` does with its cells.
  const measureHeaders = measures.flatMap((measure) => [
    header(measure),
    { label: shopifyAnalyticsPriorHeader(measure), numeric: true },
  ])
  return { headers: [periodHeader, priorPeriodHeader, ...measureHeaders], rows, notes: [...notes] }
}

function shopifyAnalyticsRatesUnreadable({ measures, rateUnit, rows }: ShopifyAnalyticsData): boolean {
  const rates = measures.filter(isShopifyAnalyticsRate)
  if (rateUnit !== 'unknown' || rates.length === 0) return false
  // A 0 is shown whatever the unit, so it doesn't call for the note. A rate other than 0 does, and
  // so does one that is missing although the period had sessions. With no sessions, a missing rate
  // is expected.
  return rows.some(({ values }) =>
    rates.some((rate) => Boolean(values[rate]) || ((values.sessions ?? 0) > 0 && (values[rate] ?? null) === null)),
  )
}

export function shopifyAnalyticsUnreadMeasureNote(data: ShopifyAnalyticsData, metric?: string | null): string | null {
  // Only null and undefined fall back to the default measure. A name that doesn't resolve gives
  // null below, just like a measure that was read.
  const measure = resolveShopifyAnalyticsMeasure(metric ?? SHOPIFY_ANALYTICS_DEFAULT_MEASURE)
  if (!measure || data.measures.includes(measure)) return null
  const label = SHOPIFY_ANALYTICS_MEASURE_LABELS[measure].toLowerCase()
  return `This block didn’t read ${label} from Shopify — add it to the block’s measures.`
}

export function shopifyAnalyticsPriorFailedNote(busy: boolean): string {
  // The words for a failed comparison mention no period, so the grain and "this" have no effect on
  // the text.
  return asSentence(priorGapClause({ kind: 'failed', busy }, 'day', 'this'))
}

function asSentence(clause: string): string {
  return `${capitalise(clause)}.`
}
