/** "stacked" draws the total, "percent" each part's share of it. */
export const A2UI_STACK_MODES = ['stacked', 'percent'] as const
export type A2uiStackMode = (typeof A2UI_STACK_MODES)[number]
