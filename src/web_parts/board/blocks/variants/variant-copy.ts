import type { A2uiVariantComponent } from '../../spec/planning/draw-plan'

/** Each follows "Show as a". */
export const A2UI_VARIANT_LABELS: Readonly<Record<A2uiVariantComponent, string>> = {
  TrendChart: 'Trend chart',
  Sparkline: 'Sparkline',
  AreaChart: 'Filled line chart',
  BarChart: 'Bar chart',
  GroupedBarChart: 'Grouped bar chart',
  PieChart: 'Pie chart',
  DonutChart: 'Donut chart',
  DataTable: 'Table',
}

export const A2UI_VARIANT_COPY = {
  /** Names the button when the card is drawn as none of its options. */
  fallbackTrigger: 'Change chart',
  viewOnly: 'Only for now: the board keeps its own chart.',
  recommended: 'Recommended',
} as const
