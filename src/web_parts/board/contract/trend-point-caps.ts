/** The newest points that a trend draws in a narrow card and in a wide one: a month, and a quarter. */
export const TREND_CHART_MAX_POINTS = 30
export const TREND_CHART_MAX_POINTS_WIDE = 90
