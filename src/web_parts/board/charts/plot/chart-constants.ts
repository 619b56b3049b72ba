/** What all charts of a board share. Sizes are in px. */

export const CHART_AXIS_FONT_SIZE = 11
/** The width of an average character, as a part of the font size. */
export const CHART_AXIS_GLYPH_ASPECT = 0.6
export const VALUE_AXIS_PAD = 4
export const VALUE_AXIS_TICK_SIZE = 4
export const VALUE_AXIS_TICK_MARGIN = 4
export const VALUE_AXIS_WIDTH_MIN = 24
export const VALUE_AXIS_WIDTH_MAX = 96
/** How many labels a category axis shows at most, unless it says otherwise. */
export const CHART_AXIS_ALL_TICKS_MAX = 7
/** Until a plot has been measured. */
export const CHART_FALLBACK_WIDTH = 560

export const CHART_AREA_STROKE_WIDTH = 1.5
export const CHART_AREA_POINT_RADIUS = 2
export const CHART_AREA_BAND_OPACITY = 0.14
/** An earlier period has the same colour, and less of it. */
export const CHART_PRIOR_PERIOD_OPACITY = 0.55
export const CHART_ZERO_BASELINE_DASH = '3 3'
export const CHART_TOTAL_SERIES_DASH = '5 3'

/** The colours follow the theme and the board's palette. */
export const CHART_ACCENT = 'rgb(var(--chart-series-0))'
export const CHART_BORDER = 'var(--border)'
export const CHART_PRIMARY_TEXT = 'var(--primary)'
export const CHART_SECONDARY_TEXT = 'var(--secondary)'
/** Words on a bar. */
export const CHART_SERIES_INK = 'var(--surface)'
export const CHART_TOTAL_SERIES_STROKE = 'var(--primary)'
