/*
 * Draws a trend as a filled band with an edge and points, either in full size with an earlier
 * period behind it or as a small sparkline. Both variants turn the series into rows and hand these
 * to one shared plot, which works out the domain and the places of the points. They differ in how
 * the readouts are reached: the full chart lays axis targets over the plot, while the sparkline
 * has tips on its points and a list for screen readers.
 */
import { memo, useMemo } from 'react'
import type { TrendSeries } from '../../series/trends/trend-series'
import { withoutComparison } from '../../series/trends/trend-text'
import { ChartAxisTargets, useChartAxisTargets } from '../plot/axis-targets'
import {
  CHART_ACCENT,
  CHART_AREA_BAND_OPACITY,
  CHART_AREA_POINT_RADIUS,
  CHART_AREA_STROKE_WIDTH,
  CHART_PRIOR_PERIOD_OPACITY,
} from '../plot/chart-constants'
import {
  type IndexPlace,
  Plot,
  PlotMarks,
  pointPlaceIn,
  ValueBand,
  ValueLine,
  type ValuePlace,
  valuePlaceIn,
  ZeroBaseline,
} from '../plot/plot'
import { isLone } from './lone-points'
import {
  SPARKLINE_VIEWBOX_HEIGHT,
  TREND_CHART_VIEWBOX_HEIGHT,
  type TrendRow,
  trendDomain,
  trendRows,
} from './trend-rows'

const SPARKLINE_LINE_HEIGHT = 32
const SPARKLINE_LINE_STROKE_WIDTH = 1.75

/** How near the pointer must come to a point. */
const TIP_RADIUS = 8

interface SparklineLine {
  readonly stroke: string
  readonly strokeOpacity?: number
}

/** One band, with an earlier period as a lighter one behind it. */
export function TrendAreaChart({ series }: { readonly series: TrendSeries }) {
  // Memoized because the plot is memoized too: new rows on every render would make it draw again.
  const rows = useMemo(() => trendRows(series), [series])
  const readings = useMemo(() => rows.map(({ readout }) => readout), [rows])
  const { targets, onKeyDown } = useChartAxisTargets()
  return (
    <div className="relative">
      <TrendAreaPlot rows={rows} height={TREND_CHART_VIEWBOX_HEIGHT} hasPrior={series.comparison !== undefined} />
      <ChartAxisTargets
        rows={rows}
        readings={readings}
        height={TREND_CHART_VIEWBOX_HEIGHT}
        edgeAligned
        readsInTips
        targets={targets}
        onKeyDown={onKeyDown}
      />
    </div>
  )
}

interface SparklineProps {
  readonly series: TrendSeries
  /** Draws a bare line in place of a band. */
  readonly line?: SparklineLine | null
}

/** This period alone, small. */
export function Sparkline({ series, line = null }: SparklineProps) {
  // The comparison is taken out before the rows are built, so the plot needs no flag to hide it.
  const rows = useMemo(() => trendRows(withoutComparison(series)), [series])
  return (
    <div className="relative">
      <TrendAreaPlot rows={rows} height={line ? SPARKLINE_LINE_HEIGHT : SPARKLINE_VIEWBOX_HEIGHT} line={line} hasTips />
      <ul className="sr-only">
        {rows.map(({ index, readout }) => (
          <li key={index}>{readout}</li>
        ))}
      </ul>
    </div>
  )
}

interface TrendAreaPlotProps {
  readonly rows: readonly TrendRow[]
  readonly height: number
  readonly line?: SparklineLine | null
  /**
   * When left out, no earlier period is drawn, even if the rows have one.
   */
  readonly hasPrior?: boolean
  /** The points say their readout, where nothing else does. */
  readonly hasTips?: boolean
}

/**
 * With a line, neither a band nor points are drawn, and so no tips either. The earlier period
 * comes first in the SVG because later shapes are painted over it.
 */
const TrendAreaPlot = memo(function TrendAreaPlot({ rows, height, line, hasPrior, hasTips }: TrendAreaPlotProps) {
  const domain = trendDomain(rows)
  const values = rows.map(({ value }) => value)
  const priors = rows.map(({ prior }) => prior)
  return (
    <Plot height={height}>
      {(area) => {
        // Both periods share these places, so equal values stand at equal heights and the same
        // index at the same x.
        const place = { placeX: pointPlaceIn(area, rows.length), placeY: valuePlaceIn(area, domain) }
        const edge = { stroke: CHART_ACCENT, strokeWidth: CHART_AREA_STROKE_WIDTH }
        return (
          <>
            {domain[0] < 0 && <ZeroBaseline area={area} y={place.placeY} />}
            <PlotMarks>
              {hasPrior && (
                <g opacity={CHART_PRIOR_PERIOD_OPACITY}>
                  <ValueBand values={priors} {...place} fill={CHART_ACCENT} fillOpacity={CHART_AREA_BAND_OPACITY} />
                  <ValueLine values={priors} {...place} {...edge} />
                  {rows.map((row) => (
                    <AreaPriorPoint key={row.index} row={row} isLone={isLone(priors, row.index)} {...place} />
                  ))}
                </g>
              )}
              {line ? (
                <ValueLine values={values} {...place} {...line} strokeWidth={SPARKLINE_LINE_STROKE_WIDTH} />
              ) : (
                <>
                  <ValueBand values={values} {...place} fill={CHART_ACCENT} fillOpacity={CHART_AREA_BAND_OPACITY} />
                  <ValueLine values={values} {...place} {...edge} />
                  {rows.map((row) => (
                    <AreaPoint key={row.index} row={row} tip={hasTips ? row.readout : undefined} {...place} />
                  ))}
                </>
              )}
            </PlotMarks>
          </>
        )
      }}
    </Plot>
  )
})

interface AreaPointProps {
  readonly row: TrendRow
  readonly placeX: IndexPlace
  readonly placeY: ValuePlace
}

/** A period that isn't over is a ring. */
function AreaPoint({ row, tip, placeX, placeY }: AreaPointProps & { readonly tip: string | undefined }) {
  const place = { cx: placeX(row.index), cy: placeY(row.value) }
  const look = row.inProgress
    ? {
        r: CHART_AREA_POINT_RADIUS * 2,
        fill: 'var(--surface)',
        stroke: CHART_ACCENT,
        strokeWidth: CHART_AREA_STROKE_WIDTH,
      }
    : { r: CHART_AREA_POINT_RADIUS, fill: CHART_ACCENT }
  // The larger circle is there to be found by the pointer. A transparent fill still takes pointer
  // events in SVG, which a fill of none wouldn't. It is left out when there is no tip.
  return (
    <g data-tip={tip}>
      {tip && <circle {...place} r={TIP_RADIUS} fill="transparent" />}
      <circle {...place} {...look} />
    </g>
  )
}

/** The edge of the band shows all others. */
function AreaPriorPoint({ row, isLone, placeX, placeY }: AreaPointProps & { readonly isLone: boolean }) {
  // Compares with null, so that an earlier value of 0 still gets its point.
  if (!isLone || row.prior === null) return null
  return <circle cx={placeX(row.index)} cy={placeY(row.prior)} r={CHART_AREA_POINT_RADIUS} fill={CHART_ACCENT} />
}
