import type { ReactNode } from 'react'

/** What is picked on a switch: a measure, its name, and the data that has it. */
export type ChartPick = {
  readonly measures: readonly string[]
  readonly title?: string
  readonly entry?: { readonly source: string; readonly data: unknown }
}

type A2uiChartSwitchProps = {
  readonly nodeId: string
  readonly source: string
  readonly data: unknown
  /** Klaviyo's revenue, as one more tab. */
  readonly extra: { readonly source: string; readonly data: unknown } | null
  readonly focusedStore: string | null
  readonly measures: readonly string[]
  readonly draw: (pick: ChartPick) => ReactNode
}

/** Tabs that switch a chart between measures. */
// Not built yet.
export function A2uiChartSwitch({ measures, draw }: A2uiChartSwitchProps) {
  return draw({ measures })
}
