import { useMemo } from 'react'
import { chartSeriesFill } from '../../charts/chart-series-fill'
import { useTrendPlot } from '../../charts/trends/use-trend-plot'
import type { TrendSeries } from '../../series/trends/trend-series'
import { a2uiTileTrendSummary } from './tile-trend-summary'

/** In the line's own units: it is stretched to the width of its card. */
const STORE_CARD_SPARKLINE_VIEWBOX = { width: 100, height: 32, padX: 1, padY: 2 } as const
const STORE_CARD_SPARKLINE_STROKE_WIDTH = 1.5

type A2uiStoreCardTrendProps = {
  readonly series: TrendSeries
  /** The place of its colour. */
  readonly seriesIndex?: number
  /** Draws a flat line for a single point, and for nothing but zeros. */
  readonly showZero?: boolean
}

/** The small line on the card of a store or client. */
export function A2uiStoreCardTrend({ series, seriesIndex = 0, showZero = false }: A2uiStoreCardTrendProps) {
  const { shown } = useTrendPlot(series)
  const path = useMemo(() => storeCardSparklinePath(shown.map(({ value }) => value)), [shown])
  const [first] = shown
  const last = shown.at(-1)
  if (!first || !last) return null
  if (!showZero && (shown.length < 2 || shown.every(({ value }) => value === 0))) return null
  const { width, height } = STORE_CARD_SPARKLINE_VIEWBOX
  const { fill, fillOpacity } = chartSeriesFill(seriesIndex)
  return (
    <div className="mt-1">
      <p className="sr-only">{a2uiTileTrendSummary(shown.length, 'day', first.label, last.label)}</p>
      <svg
        aria-hidden="true"
        viewBox={`0 0 ${width} ${height}`}
        preserveAspectRatio="none"
        className="block h-8 w-full"
      >
        <path
          d={path}
          fill="none"
          stroke={fill}
          strokeOpacity={fillOpacity}
          strokeWidth={STORE_CARD_SPARKLINE_STROKE_WIDTH}
          strokeLinejoin="round"
          strokeLinecap="round"
          vectorEffect="non-scaling-stroke"
        />
      </svg>
    </div>
  )
}

/** The line through some values, from the lowest at the bottom to the highest at the top. */
export function storeCardSparklinePath(given: readonly number[]): string {
  const values = given.length === 1 ? [...given, ...given] : given
  const { width, height, padX, padY } = STORE_CARD_SPARKLINE_VIEWBOX
  const low = Math.min(...values)
  const range = Math.max(...values) - low || 1
  const steps = Math.max(1, values.length - 1)
  return values
    .map((value, index) => {
      const x = padX + ((width - 2 * padX) * index) / steps
      const y = padY + (height - 2 * padY) * (1 - (value - low) / range)
      return `${index === 0 ? 'M' : 'L'}${x.toFixed(1)},${y.toFixed(1)}`
    })
    .join(' ')
}
