import { ownEntry } from '../../contract/surface-spec'
import type { TrendComparisonMode, TrendGrain } from '../../series/trends/trend-series'
import { quotedList } from '../datasets/dataset-cells'
import { sourceLabelOrId } from './source-labels'

/** Which sources can draw a chart beside an earlier period, and by which buckets. Sentences keep this order. */

export const A2UI_TREND_COMPARE_SOURCES = {
  previous_period: ['ga4.report', 'shopify.orders'],
  prior_year: ['shopify.analytics', 'triple_whale.summary', 'klaviyo.revenue'],
} as const satisfies Readonly<Record<TrendComparisonMode, readonly string[]>>

const A2UI_TREND_COMPARE_GROUP_BY: Readonly<
  Record<TrendComparisonMode, Readonly<Record<string, readonly TrendGrain[]>>>
> = {
  previous_period: { 'ga4.report': ['day'], 'shopify.orders': ['day'] },
  prior_year: {
    'shopify.analytics': ['day', 'week', 'month'],
    'triple_whale.summary': ['week'],
    'klaviyo.revenue': ['week'],
  },
}

/** How last year can be drawn: as a second line, where it is otherwise a lighter one behind bars. */
export const TREND_COMPARE_LAYOUTS = ['lines'] as const
export type TrendCompareLayout = (typeof TREND_COMPARE_LAYOUTS)[number]

const MODE_WORDS: Readonly<Record<TrendComparisonMode, string>> = {
  previous_period: 'the period before',
  prior_year: 'the same period last year',
}

type TrendNode = {
  readonly component: string
  readonly compare?: TrendComparisonMode | undefined
  readonly compareLayout?: TrendCompareLayout | undefined
}
type Params = Readonly<Record<string, unknown>>

export function a2uiTrendCompareOf(node: TrendNode): TrendComparisonMode | null {
  const isCompared = node.component === 'TrendChart' || node.component === 'AreaChart'
  return (isCompared && node.compare) || null
}

export function a2uiTrendCompareLayoutOf(node: TrendNode): TrendCompareLayout | null {
  return (node.component === 'TrendChart' && node.compareLayout) || null
}

export function a2uiTrendCompareServes(mode: TrendComparisonMode, source: string): boolean {
  return A2UI_TREND_COMPARE_SOURCES[mode].some((id) => id === source)
}

function a2uiTrendCompareBuckets(mode: TrendComparisonMode, source: string): readonly TrendGrain[] {
  return ownEntry(A2UI_TREND_COMPARE_GROUP_BY[mode], source) ?? []
}

/** For whoever wrote the chart. */
function a2uiTrendCompareSourceIssue(component: string, mode: TrendComparisonMode, source: string): string {
  const sources = quotedList(A2UI_TREND_COMPARE_SOURCES[mode], ' / ')
  return `${component} "compare": "${mode}" is drawn only over ${sources}, got "${source}" — drop "compare", or point the card at an entry of one of those sources`
}

/** For whoever reads the board. */
function a2uiTrendCompareSourceReason(mode: TrendComparisonMode, source: string): string {
  const labels = A2UI_TREND_COMPARE_SOURCES[mode].map(sourceLabelOrId).join(' or ')
  return `Only ${labels} can draw a chart beside ${MODE_WORDS[mode]}, and this chart reads ${sourceLabelOrId(source)}.`
}

/** The read params of a chart beside last year. Most sources need to be asked for it. */
export function a2uiTrendCompareReadParams(
  _mode: TrendComparisonMode,
  source: string,
  params?: Params,
): Params | undefined {
  if (!a2uiTrendCompareServes('prior_year', source)) return params
  if (source === 'klaviyo.revenue' && params?.grain !== 'week') return params
  return params?.compare === 'prior_year' ? params : { ...params, compare: 'prior_year' }
}

type TrendRefusal = {
  /** For whoever wrote the chart. */
  readonly issue: string
  /** For whoever reads the board. */
  readonly reason: string
}

/** Why a chart can't be drawn beside the earlier period that it names. `grain` is the entry's own. */
export function a2uiTrendCompareRefusal(
  node: TrendNode & { readonly groupBy?: string | undefined },
  source: string,
  grain: unknown,
): TrendRefusal | null {
  const mode = a2uiTrendCompareOf(node)
  if (!mode) return null
  const { component, groupBy } = node
  if (mode === 'prior_year' && source === 'klaviyo.revenue' && grain !== 'week') {
    return {
      issue: `${component} "compare": "prior_year" over "klaviyo.revenue" needs the entry's "params.grain": "week" — set it, or drop "compare"`,
      reason: 'Klaviyo draws last year beside a chart only week by week, and this chart reads Klaviyo another way.',
    }
  }
  if (!a2uiTrendCompareServes(mode, source)) {
    return {
      issue: a2uiTrendCompareSourceIssue(component, mode, source),
      reason: a2uiTrendCompareSourceReason(mode, source),
    }
  }
  const buckets = a2uiTrendCompareBuckets(mode, source)
  if (buckets.some((bucket) => bucket === groupBy)) return null
  const how = buckets.join() === 'day' ? 'day by day' : `by ${buckets.join(' or ')}`
  const allowed = quotedList(buckets, ' / ')
  return {
    issue: `${component} "compare": "${mode}" over "${source}" is drawn ${how} only — set "groupBy": ${allowed} (got "${groupBy}"), or drop "compare"`,
    reason: `A chart beside ${MODE_WORDS[mode]} is drawn ${how}, and this chart groups its figures by ${groupBy}.`,
  }
}
