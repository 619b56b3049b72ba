/** What one measure can be drawn by: one line for each store, or for each Klaviyo client. */
export const A2UI_LINE_SERIES = ['store', 'client'] as const

/** Says which measures of a line chart are money. */
export const A2UI_LINE_MEASURE_FORMATS = ['currency', 'number'] as const
export type A2uiLineMeasureFormat = (typeof A2UI_LINE_MEASURE_FORMATS)[number]
