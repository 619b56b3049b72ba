/*
 * Draws a category series as sideways bars in a card, or a note when there are no rows.
 * `barListView` turns the series into rows, scales and captions, and `BarList` lays hover targets
 * over the plot. The plot and the hover chip work out their places with the same `barBox` and
 * `sidewaysBarArea`, so a change to the geometry reaches both. Hover state stays in `BarList`,
 * outside the memoized plot.
 */
import { memo, useMemo, useRef } from 'react'
import { useChatCardWide } from '../../contract/card-surroundings'
import type { CategorySeries } from '../../series/categories/category-series'
import { ChartNote } from '../card/card-notes'
import { ChartCard } from '../card/chart-card'
import { CHART_BORDER, CHART_PRIMARY_TEXT } from '../plot/chart-constants'
import { ChartHoverChip } from '../plot/chart-hover-chip'
import { MarkTargets } from '../plot/mark-targets'
import { Plot, type PlotArea, PlotMarks } from '../plot/plot'
import { useChartHover } from '../plot/use-chart-hover'
import { sidewaysBarArea } from './bar-labels'
import { type BarListView, type BarRow, barListView } from './bar-list'
import { ChartSummary } from './category-cards'
import { categoryEmptyStateMessage } from './category-values'
import { type BarBox, BarCategoryTick, BarShape, BarValueLabel, barAlong } from './sideways-bars'

/**
 * In px, like the thicknesses below. A bar of 14 leaves 7 above and below it in its row, and one
 * of 8 on a track leaves 10.
 */
const BAR_ROW_HEIGHT = 28
const BAR_THICKNESS = 14
const BAR_TRACK_THICKNESS = 8
const BAR_TRACK_OPACITY = 0.12

export interface BarChartProps {
  readonly title: string
  readonly series: CategorySeries
  /** One colour for all bars, each on a pale track. */
  readonly look?: 'track' | undefined
}

/** One measure by category, as a list of sideways bars. */
export function BarChart({ title, series, look }: BarChartProps) {
  // Keeps the same view object until the series or the look changes, which the memoized
  // `BarListPlot` relies on.
  const view = useMemo(() => barListView(series, look), [series, look])
  if (view.rows.length === 0) return <ChartNote title={title} message={categoryEmptyStateMessage(series)} />
  return (
    <ChartCard title={title} captions={view.notes}>
      <BarList view={view} hasTracks={look === 'track'} />
      <ChartSummary series={series} total={view.total} />
    </ChartCard>
  )
}

interface BarListProps {
  readonly view: BarListView
  readonly hasTracks: boolean
}

/**
 * Holds the hover. The targets divide the height into full rows of 28, so a short bar, or a zero
 * without one, is as easy to reach as a long bar.
 */
function BarList({ view, hasTracks }: BarListProps) {
  const { rows, gutter } = view
  const isWide = useChatCardWide()
  const wrapper = useRef<HTMLDivElement>(null)
  const readings = rows.map(({ readout }) => readout)
  const { hover, setHover, clearHover } = useChartHover(readings)
  const height = rows.length * BAR_ROW_HEIGHT
  const thickness = hasTracks ? BAR_TRACK_THICKNESS : BAR_THICKNESS

  // Measures the wrapper when a row is shown, so the chip follows the present width of the card. A
  // row that no longer exists, or a wrapper that isn't mounted, shows nothing.
  function showRow(index: number) {
    const row = rows[index]
    if (!row || !wrapper.current) return
    const { x, y, width } = barBox(
      row,
      index,
      thickness,
      sidewaysBarArea(wrapper.current.clientWidth, height, gutter, isWide),
    )
    // Centres the chip on the bar. Half of a negative width still leads to the middle, as such a
    // bar runs to the left of its `x`.
    setHover({ readout: row.readout, x: x + width / 2, y, yBelow: y + thickness })
  }

  return (
    <div ref={wrapper} className="relative">
      <BarListPlot view={view} isWide={isWide} thickness={thickness} hasTracks={hasTracks} />
      <MarkTargets
        className="inset-0"
        readings={readings}
        placeOf={(index) => ({ top: index * BAR_ROW_HEIGHT, height: BAR_ROW_HEIGHT, left: 0, right: 0 })}
        onShow={showRow}
        onHide={clearHover}
      />
      {hover && <ChartHoverChip hover={hover} wrapper={wrapper} />}
    </div>
  )
}

function barBox({ value, domain }: BarRow, index: number, thickness: number, area: PlotArea): BarBox {
  // Centres the bar in its row: row 2 begins at 56, so a bar of 14 stands at 63 and one of 8 at
  // 66.
  const y = index * BAR_ROW_HEIGHT + (BAR_ROW_HEIGHT - thickness) / 2
  return { ...barAlong(value, domain, area), y, height: thickness }
}

interface BarListPlotProps extends BarListProps {
  readonly isWide: boolean
  readonly thickness: number
}

/**
 * Memoized so that moving over the rows, which changes only the hover in `BarList`, doesn't draw
 * the bars again.
 */
const BarListPlot = memo(function BarListPlot({ view, isWide, thickness, hasTracks }: BarListPlotProps) {
  const { rows, gutter, isFirstApart } = view
  return (
    <Plot height={rows.length * BAR_ROW_HEIGHT}>
      {({ right, bottom }) => {
        const area = sidewaysBarArea(right, bottom, gutter, isWide)
        // Worked out once for two passes. Labels and tracks are drawn first and the bars after
        // them, since later SVG shapes cover earlier ones.
        const boxes = rows.map((row, index) => ({ row, box: barBox(row, index, thickness, area) }))
        return (
          <>
            {boxes.map(({ row, box }, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two categories can have one name.
              <g key={index}>
                <BarCategoryTick label={row.label} y={box.y + thickness / 2} axisWidth={area.left} />
                {hasTracks && <BarTrack area={area} box={box} />}
              </g>
            ))}
            {isFirstApart && <line x1={0} x2={right} y1={BAR_ROW_HEIGHT} y2={BAR_ROW_HEIGHT} stroke={CHART_BORDER} />}
            <PlotMarks>
              {boxes.map(({ row, box }, index) => (
                <BarWithValue
                  // biome-ignore lint/suspicious/noArrayIndexKey: see above.
                  key={index}
                  row={row}
                  box={box}
                  track={hasTracks ? area : null}
                  isBroken={isFirstApart && index === 0}
                  plotLeft={area.left}
                />
              ))}
            </PlotMarks>
          </>
        )
      }}
    </Plot>
  )
})

/**
 * Spans the whole plot area whatever the value, so all tracks are equally long.
 */
function BarTrack({ area: { left, right }, box }: { readonly area: PlotArea; readonly box: BarBox }) {
  return (
    <rect
      x={left}
      y={box.y}
      width={right - left}
      height={box.height}
      rx={1}
      fill={CHART_PRIMARY_TEXT}
      opacity={BAR_TRACK_OPACITY}
    />
  )
}

interface BarWithValueProps {
  readonly row: BarRow
  readonly box: BarBox
  /** Values stand after the tracks, not on them. */
  readonly track: PlotArea | null
  /** The bar has another scale than the others. */
  readonly isBroken: boolean
  readonly plotLeft: number
}

/**
 * A zero has no bar but keeps its label. The break is a slanted stroke in the surface's colour at
 * 80% of the bar, reaching 2 px beyond both edges: a bar at x 100 and y 7, 200 wide and 14 high,
 * gets it from (260, 23) to (266, 5).
 */
function BarWithValue({ row, box, track, isBroken, plotLeft }: BarWithValueProps) {
  // With a track, the label is placed by the track's box and a value of 0, so neither the length
  // nor the sign of the bar moves it. The drawn text still comes from the row.
  const labelled = track ? { ...box, x: track.left, width: track.right - track.left } : box
  return (
    <>
      {row.value !== 0 && <BarShape box={box} slot={row.seriesIndex} />}
      {isBroken && (
        <path
          d={`M${box.x + box.width * 0.8},${box.y + box.height + 2}l6,${-box.height - 4}`}
          stroke="var(--surface)"
          strokeWidth={4}
        />
      )}
      <BarValueLabel
        bar={track ? { ...row, value: 0 } : row}
        box={labelled}
        plotLeft={plotLeft}
        slot={row.seriesIndex}
      />
    </>
  )
}
