import { ga4ReportOf } from '../ga4/ga4-report'
import { ga4ShownMetric } from '../ga4/ga4-table'
import { shopifyAnalyticsRequestedMeasure } from '../shopify/shopify-analytics-reading'
import { metricCardComparisonMeasure } from './metric-measures'
import { resolveShopifyAnalyticsMeasure } from './shopify-analytics-measures'

type ShownCard = {
  readonly title: string
  readonly source: string
  readonly data: unknown
  readonly params?: Readonly<Record<string, unknown>> | undefined
}

/** The figure that a card shows, also where it names none. The card's change and a badge beside it are of the same. */
export function shownMeasure({ title, source, data, params }: ShownCard, measure?: string): string | undefined {
  if (source === 'shopify.analytics') {
    return resolveShopifyAnalyticsMeasure(shopifyAnalyticsRequestedMeasure(measure, params)) ?? measure
  }
  const report = source === 'ga4.report' ? ga4ReportOf(data) : null
  return report ? (ga4ShownMetric(title, report, measure) ?? measure) : metricCardComparisonMeasure(source, measure)
}
