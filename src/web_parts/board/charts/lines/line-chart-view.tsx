import type { ReactNode } from 'react'
import type { A2uiLineMeasureFormat } from '../../series/lines/line-words'

export type LineChartViewProps = {
  readonly title: string
  readonly source: string
  readonly data: unknown
  readonly measures: readonly string[]
  readonly groupBy: string
  readonly formats?: Readonly<Record<string, A2uiLineMeasureFormat>> | undefined
  /** Shown when the data can't be drawn as lines. */
  readonly fallback: ReactNode
}

// Not built yet.
export function LineChartView({ fallback }: LineChartViewProps) {
  return fallback
}
