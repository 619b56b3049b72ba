const CHART_SERIES_RAMP_LENGTH = 10
const CHART_SERIES_WRAP_OPACITY = 0.5

export interface SeriesFill {
  readonly fill: string
  readonly fillOpacity: number
}

/** The colour of a series by its position, never by its label. The variables follow the theme and a board's palette. */
export function chartSeriesFill(index: number): SeriesFill {
  const position = Number.isFinite(index) && index > 0 ? Math.floor(index) : 0
  return {
    fill: `rgb(var(--chart-series-${position % CHART_SERIES_RAMP_LENGTH}))`,
    fillOpacity: position < CHART_SERIES_RAMP_LENGTH ? 1 : CHART_SERIES_WRAP_OPACITY,
  }
}
