import type { ReactNode } from 'react'
import type { ShopifyPeriodComparison, ShopifyPeriodOrder } from '../../series/shopify/shopify-periods'

export type GroupedBarChartViewProps = {
  readonly title: string
  readonly source: string
  readonly data: unknown
  readonly measures: readonly string[]
  readonly groupBy?: string | undefined
  readonly compare?: ShopifyPeriodComparison | undefined
  readonly periodOrder?: ShopifyPeriodOrder | undefined
  /** The board compares with nothing. */
  readonly compareOff: boolean
  /** Shown when the data can't be drawn as groups. */
  readonly fallback: ReactNode
}

// Not built yet.
export function GroupedBarChartView({ fallback }: GroupedBarChartViewProps) {
  return fallback
}

// Not built yet.
export function UprightGroupedBarChartView({ fallback }: GroupedBarChartViewProps) {
  return fallback
}
