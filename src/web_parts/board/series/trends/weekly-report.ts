/*
 * Checks two differently built weekly payloads and brings both to `WeeklyReport`, or gives null
 * when the main part doesn't fit its schema. One extractor picks its figures from columns of the
 * rows, the other computes them from weekly counts. A figure that can't be had is null and not 0,
 * so that later steps can tell a gap from a quiet week. Last year's weeks are put in a map under
 * the current week they belong to, and a failed comparison leaves the current weeks usable.
 */
import { z } from 'zod'
import { cmpYmd } from '../../../../renderer/shared/dates/day-text'
import { numberOrNull } from '../../contract/payload-readers'
import {
  KLAVIYO_WEEKLY_MEASURE_UNITS,
  TRIPLE_WHALE_SUMMARY_METRIC_UNITS,
} from '../../data/measures/weekly-measure-units'

/** The weekly payloads of Triple Whale and Klaviyo, in the one shape that their trends are read from. */

export type TripleWhaleSummaryMetric = keyof typeof TRIPLE_WHALE_SUMMARY_METRIC_UNITS
export type KlaviyoWeeklyMeasure = keyof typeof KLAVIYO_WEEKLY_MEASURE_UNITS

/**
 * These texts become the unit of a series. The `Record` type demands a label for each key of the
 * units table, so a new measure without one doesn't compile.
 */
export const TRIPLE_WHALE_SUMMARY_METRIC_LABELS: Readonly<Record<TripleWhaleSummaryMetric, string>> = {
  total_sales: 'total sales',
  ad_spend: 'ad spend',
  blended_roas: 'blended ROAS',
  new_customer_roas: 'new customer ROAS',
  mer: 'MER',
}
export const KLAVIYO_WEEKLY_MEASURE_LABELS: Readonly<Record<KlaviyoWeeklyMeasure, string>> = {
  email_revenue: 'email revenue',
  open_rate: 'open rate',
  click_rate: 'click rate',
  placed_order_rate: 'placed order rate',
}
/**
 * `Object.keys` is typed as plain strings, and the guard narrows them to the known metrics. It can
 * be used above its definition because function declarations are hoisted.
 */
export const TRIPLE_WHALE_SUMMARY_METRICS = Object.keys(TRIPLE_WHALE_SUMMARY_METRIC_UNITS).filter(
  isTripleWhaleSummaryMetric,
)
const KLAVIYO_WEEKLY_MEASURES = Object.keys(KLAVIYO_WEEKLY_MEASURE_UNITS).filter(isKlaviyoWeeklyMeasure)

type Figures = Readonly<Record<string, number | null>>

export type WeeklyReport = {
  readonly grain: 'week'
  readonly since: string | null
  readonly until: string | null
  readonly measures: readonly string[]
  readonly rows: readonly { readonly period: string; readonly values: Figures }[]
  readonly currency: string | null
  /** Last year, when it was asked for. `byPeriod` goes from a week to its counterpart. */
  readonly compare?: WeeklyCompare
  readonly notes?: readonly string[]
}

/**
 * Three states have to be told apart: no `compare` at all, one that failed, and one that holds
 * weeks. The first means that no comparison came with the payload.
 */
type WeeklyCompare =
  | { readonly ok: false }
  | {
      readonly ok: true
      readonly since: string | null
      readonly until: string | null
      readonly byPeriod: ReadonlyMap<string, WeeklyCounterpart>
    }

type WeeklyCounterpart = {
  readonly priorPeriod: string | null
  /**
   * The payload's reason for having no counterpart, as opposed to a week that isn't in the map.
   */
  readonly missing: string | null
  readonly values: Figures
}

const optionalText = z.string().nullish()
const figures = z.record(z.string(), z.unknown())
const counterpart = { period: z.string(), prior_period: optionalText, missing: optionalText }
/**
 * Catches whatever object the full shape refuses. `{ ok: true }` with unreadable rows turns into
 * `{ ok: false }` here, where it would otherwise fail the whole payload. It has to come second in
 * the unions, or it would swallow good comparisons too.
 */
const failedCompare = z.object({ ok: z.literal(false).catch(false) })

/**
 * The rows are loose because the figures lie beside `period` under the names of their measures. A
 * strict or plain object would refuse or strip them.
 */
const tripleWhaleSummary = z.object({
  measures: z.array(z.string()),
  rows: z.array(z.looseObject({ period: z.string() })),
  since: optionalText,
  until: optionalText,
  currency: optionalText,
  compare: z
    .union([
      z.object({
        ok: z.literal(true),
        since: optionalText,
        until: optionalText,
        rows: z.array(z.object({ ...counterpart, values: figures })),
      }),
      failedCompare,
    ])
    .nullish(),
})

/** What Klaviyo counted in a week. Rates are worked out from these, since they can't be added up. */
const klaviyoSums = z.object({
  revenue: z.number().nullish(),
  delivered: z.number().nullish(),
  opened: z.number().nullish(),
  clicked: z.number().nullish(),
  ordered: z.number().nullish(),
})
export type KlaviyoWeekSums = z.infer<typeof klaviyoSums>

const klaviyoWeekly = z.object({
  since: optionalText,
  until: optionalText,
  currency: optionalText,
  weeks: z.array(z.object({ period: z.string(), sums: klaviyoSums })),
  notes: z.array(z.string()).nullish(),
  compare: z
    .union([
      z.object({
        ok: z.literal(true),
        since: optionalText,
        until: optionalText,
        weeks: z.array(z.object({ ...counterpart, sums: klaviyoSums.nullable() })),
      }),
      failedCompare,
    ])
    .nullish(),
})

/**
 * Stands for a counterpart without sums. Looking up a measure in it gives undefined, which the
 * reader of the report turns into null.
 */
const NO_FIGURES: Figures = {}

export function isTripleWhaleSummaryMetric(metric: string): metric is TripleWhaleSummaryMetric {
  // `Object.hasOwn` keeps inherited names such as "toString" from passing as a metric.
  return Object.hasOwn(TRIPLE_WHALE_SUMMARY_METRIC_UNITS, metric)
}

export function isKlaviyoWeeklyMeasure(measure: string): measure is KlaviyoWeeklyMeasure {
  return Object.hasOwn(KLAVIYO_WEEKLY_MEASURE_UNITS, measure)
}

export function extractTripleWhaleSummary(data: unknown): WeeklyReport | null {
  const parsed = tripleWhaleSummary.safeParse(data)
  if (!parsed.success) return null
  const { rows, compare, since, until, currency, measures: named } = parsed.data
  // Filtering the known list, and not the payload's, drops unknown names and repeats and fixes the
  // order.
  const measures = TRIPLE_WHALE_SUMMARY_METRICS.filter((metric) => named.includes(metric))
  // Serves this year's rows and last year's values alike, so both sides hold the same measures. A
  // column that `measures` doesn't name is left out even if the row has it.
  const valuesOf = (row: Readonly<Record<string, unknown>>): Figures =>
    Object.fromEntries(measures.map((metric) => [metric, numberOrNull(row[metric])]))
  // The weeks are sorted into a new array, since the last one counts as the latest. An absent or
  // null `compare` adds no key, while a failed one is kept as `{ ok: false }`.
  return {
    grain: 'week',
    ...windowOf({ since, until }),
    measures,
    rows: rows
      .map((row) => ({ period: row.period, values: valuesOf(row) }))
      .toSorted((a, b) => cmpYmd(a.period, b.period)),
    currency: currency ?? null,
    ...(compare && {
      compare: compare.ok
        ? { ok: true, ...windowOf(compare), byPeriod: byPeriod(compare.rows, ({ values }) => valuesOf(values)) }
        : { ok: false },
    }),
  }
}

/**
 * The full list of measures is given whatever was counted, because the figures are computed here.
 * A measure without its counts shows up as null in the weeks.
 */
export function extractKlaviyoWeekly(data: unknown): WeeklyReport | null {
  const parsed = klaviyoWeekly.safeParse(data)
  if (!parsed.success) return null
  const { weeks, compare, since, until, currency, notes } = parsed.data
  return {
    grain: 'week',
    ...windowOf({ since, until }),
    measures: KLAVIYO_WEEKLY_MEASURES,
    rows: weeks.map(({ period, sums }) => ({ period, values: klaviyoWeekFigures(sums) })),
    currency: currency ?? null,
    ...(compare && {
      compare: compare.ok
        ? {
            ok: true,
            ...windowOf(compare),
            byPeriod: byPeriod(compare.weeks, ({ sums }) => (sums ? klaviyoWeekFigures(sums) : NO_FIGURES)),
          }
        : { ok: false },
    }),
    ...(notes && { notes }),
  }
}

/** Rates are percentages of the delivered emails. */
function klaviyoWeekFigures(sums: KlaviyoWeekSums): Readonly<Record<KlaviyoWeeklyMeasure, number | null>> {
  // Without delivered emails, or with 0 of them, there is no rate, which also avoids a division by
  // 0. A count of 0 is a real rate of 0: 0 of 200 gives 0, and 50 of 200 gives 25.
  const rateOf = (count: number | null | undefined) =>
    typeof count === 'number' && sums.delivered ? (count / sums.delivered) * 100 : null
  return {
    email_revenue: sums.revenue ?? null,
    open_rate: rateOf(sums.opened),
    click_rate: rateOf(sums.clicked),
    placed_order_rate: rateOf(sums.ordered),
  }
}

type CounterpartRow = {
  readonly period: string
  readonly prior_period?: string | null | undefined
  readonly missing?: string | null | undefined
}

function byPeriod<Row extends CounterpartRow>(
  rows: readonly Row[],
  valuesOf: (row: Row) => Figures,
): ReadonlyMap<string, WeeklyCounterpart> {
  // If a week comes twice, the later row replaces the earlier one.
  return new Map(
    rows.map((row) => [
      row.period,
      { priorPeriod: row.prior_period ?? null, missing: row.missing ?? null, values: valuesOf(row) },
    ]),
  )
}

function windowOf({ since, until }: { since?: string | null | undefined; until?: string | null | undefined }) {
  return { since: since ?? null, until: until ?? null }
}
