import type { A2uiComponentName } from '../catalogue/component-schema'

/** The kinds that can stand in for each other. */
export type A2uiVariantComponent = Extract<
  A2uiComponentName,
  'TrendChart' | 'Sparkline' | 'AreaChart' | 'BarChart' | 'GroupedBarChart' | 'PieChart' | 'DonutChart' | 'DataTable'
>

/** What a card was before somebody chose another drawing. */
export type A2uiVariantOrigin = {
  readonly component: A2uiVariantComponent
  readonly metric: string
  readonly groupBy: string
}

/** Another way to draw a card. */
export type A2uiVariantOption = {
  readonly component: A2uiVariantComponent
  readonly recommended: boolean
  readonly current: boolean
  /** Choosing it needs another read. */
  readonly rebinds: boolean
  readonly surfaceNote: string | null
  readonly oneWayNote: string | null
}

export type A2uiDrawDecision =
  | { readonly kind: 'draw' }
  | { readonly kind: 'ask'; readonly reason: string; readonly options: readonly A2uiVariantOption[] }
  | {
      readonly kind: 'draw-disclosed'
      readonly component: A2uiVariantComponent
      readonly reason: string
      readonly disclosure: string
    }

export type A2uiDrawPlan = {
  readonly decisions: Readonly<Record<string, A2uiDrawDecision>>
  /** The one card that asks how to show its data. */
  readonly asked: string | null
}

/** Every card is drawn as its specification says. */
export const A2UI_NO_PLAN: A2uiDrawPlan = { decisions: {}, asked: null }
