import { z } from 'zod'

/** The closed lists that a board's controls choose from, and what a person can pick. */

export const A2UI_DATE_RANGE_PRESETS = [
  'last_7_days',
  'last_28_days',
  'last_30_days',
  'last_90_days',
  'last_12_months',
  'month_to_date',
  'this_quarter',
  'last_month',
  'last_quarter',
  'sep_15_21',
  'sep_8_14',
  'sep_1_7',
] as const
export type A2uiDateRangePreset = (typeof A2UI_DATE_RANGE_PRESETS)[number]

export const A2UI_VIEWS = ['cro', 'retention', 'dual', 'all'] as const
export type A2uiViewName = (typeof A2UI_VIEWS)[number]
export const A2UI_DEFAULT_VIEW: A2uiViewName = 'cro'

/** The connected systems that a board can be switched between. */
export const A2UI_SOURCES = ['shopify', 'google_analytics', 'klaviyo', 'triple_whale'] as const
export type A2uiSourceName = (typeof A2UI_SOURCES)[number]
export const A2UI_DEFAULT_SOURCE: A2uiSourceName = 'shopify'

export const GA4_FILTER_DIMENSIONS = ['sessionDefaultChannelGroup', 'deviceCategory', 'country'] as const
export type Ga4FilterDimension = (typeof GA4_FILTER_DIMENSIONS)[number]

export const TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS = ['last_click', 'first_click', 'linear'] as const
export type TripleWhaleAttributionModelId = (typeof TRIPLE_WHALE_ATTRIBUTION_MODEL_IDS)[number]
export const TRIPLE_WHALE_DEFAULT_MODEL: TripleWhaleAttributionModelId = 'last_click'

/** The client id that stands for every client. */
export const A2UI_ALL_CLIENTS = 'all'

export const A2UI_NAMED_BENCHMARKS = ['previous_period', 'last_year', 'previous_month'] as const
export type A2uiNamedBenchmark = (typeof A2UI_NAMED_BENCHMARKS)[number]

/** In the order in which pickers offer them. */
export const A2UI_BENCHMARKS = [...A2UI_NAMED_BENCHMARKS, 'custom'] as const
export type A2uiBenchmarkKind = (typeof A2UI_BENCHMARKS)[number]

/** They follow "vs", "No data for" and "no rows for". */
export const A2UI_BENCHMARK_NOUN: Readonly<Record<A2uiBenchmarkKind, string>> = {
  previous_period: 'the previous period',
  last_year: 'last year',
  previous_month: 'the previous month',
  custom: 'the chosen dates',
}

export const benchmarkSchema = z.union([
  z.object({ kind: z.enum(A2UI_NAMED_BENCHMARKS) }),
  z.object({ kind: z.literal('custom'), start: z.string(), end: z.string() }),
])
/** What a compare control measures change against. */
export type A2uiBenchmark = z.infer<typeof benchmarkSchema>

export const A2UI_PREVIOUS_PERIOD: A2uiBenchmark = { kind: 'previous_period' }

/** What a person picked in one control. `null` is the control's default. */
export type A2uiControlValue =
  | boolean
  | null
  | { readonly preset: A2uiDateRangePreset }
  | { readonly start: string; readonly end: string }
  | { readonly benchmark: A2uiNamedBenchmark }
  | { readonly benchmark: 'custom'; readonly start: string; readonly end: string }
  | { readonly choice: string }
  | { readonly store: string }
  | { readonly client: string }
  | { readonly view: A2uiViewName }
  | { readonly source: A2uiSourceName }
  | { readonly account: string }
  | { readonly model: TripleWhaleAttributionModelId }

export type A2uiControlValues = Readonly<Record<string, A2uiControlValue>>
