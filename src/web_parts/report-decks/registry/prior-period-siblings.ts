/*
 * Derives entries from the eligible base metrics that stand for the same quantity over earlier
 * windows, and indexes them by key and by base. All of it is built once, as the module loads, so
 * the tables must be defined above the constants that read them. The entries compute nothing
 * themselves: `priorPeriodOf` tells the merge which base result to take from which window.
 */
import { BASE_METRIC_ENTRIES } from './base-metric-entries'
import type { ConsumerRow, MetricEntry, PriorPeriodDescriptor, PriorPeriodVariant } from './metric-entry'

interface VariantMeta {
  readonly suffix: string
  readonly labelSuffix: string
  /** Follows "Measured over ". */
  readonly window: string
  /** How labels name the window. */
  readonly synonyms: readonly string[]
  /**
   * The merge looks windows up by this number, so they must be stored under exactly 1 and 12.
   * Otherwise the siblings end as empty results.
   */
  readonly monthsBack: number
}

const VARIANT_META: Readonly<Record<PriorPeriodVariant, VariantMeta>> = {
  prior_period: {
    suffix: '_prior_period',
    labelSuffix: ' — previous period',
    window: 'the period just before',
    synonyms: [
      ...['previous period', 'prior period', 'last period', 'prev period'],
      ...['previous month', 'prior month', 'last month', 'prev month', 'lm'],
    ],
    monthsBack: 1,
  },
  prior_year: {
    suffix: '_prior_year',
    labelSuffix: ' — last year',
    window: 'the same period a year earlier',
    synonyms: [
      'last year',
      'prior year',
      'previous year',
      'prev year',
      'ly',
      'py',
      'a year ago',
      'a year earlier',
      'same period last year',
      'same month last year',
    ],
    monthsBack: 12,
  },
}

/** A change against last year has no value for last year. */
const PRIOR_PERIOD_EXCLUDED_BASE_KEYS: ReadonlySet<string> = new Set(['klaviyo_email_revenue_yoy'])

/** The figures that reports follow over a quarter. */
const PRIOR_MONTHS: readonly { readonly baseKey: string; readonly monthsBack: readonly number[] }[] = [
  { baseKey: 'gross_revenue', monthsBack: [2, 3] },
  { baseKey: 'orders', monthsBack: [2, 3] },
  { baseKey: 'sessions', monthsBack: [2, 3] },
]
/**
 * Matches "orders_3_months_back" but not "orders_prior_period". It has to follow the key format in
 * `priorMonthSibling`, or those siblings would slip into SIBLINGS_BY_BASE_KEY.
 */
const PRIOR_MONTH_KEY = /_\d+_months_back$/

/** The same quantities as their bases, over an earlier window. */
export const PRIOR_PERIOD_SIBLINGS: readonly MetricEntry[] = BASE_METRIC_ENTRIES.filter(
  isPriorPeriodEligibleBase,
).flatMap((base) => [
  priorPeriodSibling(base, 'prior_period'),
  priorPeriodSibling(base, 'prior_year'),
  ...PRIOR_MONTHS.filter(({ baseKey }) => baseKey === base.key).flatMap(({ monthsBack }) =>
    monthsBack.map((months) => priorMonthSibling(base, months)),
  ),
])

const DESCRIPTORS: ReadonlyMap<string, PriorPeriodDescriptor> = new Map(
  PRIOR_PERIOD_SIBLINGS.flatMap(({ key, priorPeriodOf }) => (priorPeriodOf ? [[key, priorPeriodOf]] : [])),
)

/** Each base's siblings of the previous period and of last year. */
export const SIBLINGS_BY_BASE_KEY: ReadonlyMap<string, readonly ConsumerRow[]> = siblingsByBaseKey()

/** Nothing for a base metric, and for a key that the registry doesn't hold. */
export function metricPriorPeriodOf(key: string): PriorPeriodDescriptor | undefined {
  return DESCRIPTORS.get(key)
}

export function isPriorMonthSiblingKey(key: string): boolean {
  return PRIOR_MONTH_KEY.test(key)
}

/**
 * One of the four flags is enough, but the first check wins over them. It also turns siblings
 * away, so none gets siblings of its own.
 */
export function isPriorPeriodEligibleBase(entry: MetricEntry): boolean {
  if (entry.priorPeriodOf || PRIOR_PERIOD_EXCLUDED_BASE_KEYS.has(entry.key)) return false
  return Boolean(entry.priorPeriodSiblings || entry.priorPeriodEligible || entry.cro || entry.retention)
}

/**
 * For "orders" and "prior_year" this gives the key "orders_prior_year", with a descriptor that
 * points 12 months back to "orders".
 */
export function priorPeriodSibling(base: MetricEntry, variant: PriorPeriodVariant): MetricEntry {
  const { suffix, labelSuffix, window, synonyms, monthsBack } = VARIANT_META[variant]
  const key = base.key + suffix
  return {
    ...inherited(base),
    key,
    label: base.label + labelSuffix,
    description: `${base.description} Measured over ${window}.`,
    synonyms: [...base.synonyms, ...synonyms],
    priorPeriodOf: { baseKey: base.key, variant, monthsBack },
    // Throws rather than returning a result, so that a sibling passed to the single-window run by
    // mistake stops it instead of showing an empty figure.
    compute: () => {
      throw new Error(
        `Prior-period sibling "${key}" has no single-window value — its value is resolved by mergePriorPeriodSiblings over the shifted window, never by the single-window executor. Exclude siblings from the executor (BASE_METRIC_ENTRIES only).`,
      )
    },
  }
}

/**
 * The variant is "prior_period" even for 2 or 3 months, so `monthsBack` is what identifies the
 * window. The synonyms are the base's alone, without a phrase for the period.
 */
function priorMonthSibling(base: MetricEntry, monthsBack: number): MetricEntry {
  const key = `${base.key}_${monthsBack}_months_back`
  return {
    ...inherited(base),
    key,
    label: `${base.label} — ${monthsBack} months back`,
    description: `${base.description} Measured over ${monthsBack} calendar months earlier.`,
    synonyms: base.synonyms,
    priorPeriodOf: { baseKey: base.key, variant: 'prior_period', monthsBack },
    compute: () => {
      throw new Error(
        `Prior-month sibling "${key}" has no single-window value — its value is resolved by the shifted-window merge, never by the single-window executor.`,
      )
    },
  }
}

/**
 * Flags such as `cro` and `retention` aren't carried over. `neverNegative` is left out when the
 * base doesn't set it, rather than copied as undefined.
 */
function inherited({ key, unit, neverNegative, source }: MetricEntry) {
  return { unit, source, deps: [key], ...(neverNegative === undefined ? {} : { neverNegative }) }
}

function siblingsByBaseKey(): ReadonlyMap<string, readonly ConsumerRow[]> {
  const byBase = new Map<string, readonly ConsumerRow[]>()
  for (const { key, label, priorPeriodOf } of PRIOR_PERIOD_SIBLINGS) {
    if (!priorPeriodOf || isPriorMonthSiblingKey(key)) continue
    const { baseKey } = priorPeriodOf
    // Keeps the order of PRIOR_PERIOD_SIBLINGS, so "orders" lists its previous period first, then
    // last year.
    byBase.set(baseKey, [...(byBase.get(baseKey) ?? []), { heading: label, metricKey: key }])
  }
  return byBase
}
