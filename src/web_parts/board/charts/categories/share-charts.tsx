/*
 * Draws the shares of a series as a pie or a ring, with a legend below. ShareChart gets the
 * slices, total and notes from sharesView and stops with a note if there is nothing to draw or a
 * pie is refused. The plot and the legend then take the same slices in the same order, and since
 * both pick colors by index, that order ties a sector to its row. Hovering is kept in SharePlot,
 * so the legend and the total aren't rendered again as the pointer moves.
 */
import { arc, pie } from 'd3-shape'
import { memo, useMemo, useRef } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { useChatCardWide } from '../../contract/card-surroundings'
import { pieRefusalReason } from '../../series/categories/category-cuts'
import type { CategorySeries } from '../../series/categories/category-series'
import { formatCategoryMeasureValue } from '../../series/categories/category-value-text'
import { ChartNote } from '../card/card-notes'
import { ChartCard } from '../card/chart-card'
import { chartSeriesFill } from '../chart-series-fill'
import { ChartHoverChip } from '../plot/chart-hover-chip'
import { estimateChartTextWidth } from '../plot/chart-text'
import type { ChartHover } from '../plot/chip-position'
import { Plot, PlotMarks } from '../plot/plot'
import { useChartHover } from '../plot/use-chart-hover'
import { ChartSummary } from './category-cards'
import { categoryEmptyStateMessage, totalLabel } from './category-values'
import { type ShareSlice, sectorHoverAnchor, sharesView } from './share-slices'

const PIE_HEIGHT = 160
const PIE_HEIGHT_WIDE = 200
const OUTER_RADIUS = 0.9
/**
 * Below this size the total leaves the ring and stands under the legend.
 */
const DONUT_FIGURE_MIN_PX = 10
const DONUT_FIGURE_MAX_PX = 18
/** Parts of the plot's radius. The chip stands in the middle of a ring, and further in on a full pie. */
const LOOKS = {
  pie: { margin: 0, innerRadius: 0, chipRadius: 0.6 },
  donut: { margin: 5, innerRadius: 0.6, chipRadius: (0.6 / OUTER_RADIUS + 1) / 2 },
} as const

type Look = keyof typeof LOOKS

export interface ShareChartProps {
  readonly title: string
  readonly series: CategorySeries
}

export function PieChart(props: ShareChartProps) {
  return <ShareChart {...props} look="pie" />
}

export function DonutChart(props: ShareChartProps) {
  return <ShareChart {...props} look="donut" />
}

function ShareChart({ title, series, look }: ShareChartProps & { readonly look: Look }) {
  const isWide = useChatCardWide()
  // Kept while the series is the same object, so the slices keep their identity too, which the
  // memo on Sectors relies on. As a hook, it has to come before the returns.
  const { slices, total, notes } = useMemo(() => sharesView(series), [series])
  // Asked before the refusal, so a series of zeros gets the message about empty data.
  if (slices.length === 0) return <ChartNote title={title} message={categoryEmptyStateMessage(series)} />
  const refusal = pieRefusalReason(series)
  if (refusal !== null) return <ChartNote title={title} message={refusal} />
  const height = isWide ? PIE_HEIGHT_WIDE : PIE_HEIGHT
  const totalText = total === null ? null : formatCategoryMeasureValue(series, total)
  // Decides where the total goes: with a size it stands in the hole, and with null the summary
  // shows it below. A pie has no hole and so gets null. Without a total, neither place shows one.
  const figurePx = look === 'donut' && totalText !== null ? donutFigurePx(totalText, height) : null
  return (
    <ChartCard title={title} captions={notes}>
      <div className="relative">
        <SharePlot slices={slices} height={height} look={look} />
        {figurePx !== null && totalText !== null && (
          <DonutTotal series={series} text={totalText} fontSize={figurePx} width={donutHoleWidth(height)} />
        )}
      </div>
      <div className={cx(isWide && 'mx-auto max-w-90')}>
        <ShareLegend slices={slices} />
        {figurePx === null && <ChartSummary series={series} total={total} />}
      </div>
    </ChartCard>
  )
}

interface SharePlotProps {
  readonly slices: readonly ShareSlice[]
  readonly height: number
  readonly look: Look
}

/** The pointer reads the slices. The legend says the same to everybody else. */
function SharePlot({ slices, height, look }: SharePlotProps) {
  const wrapper = useRef<HTMLDivElement>(null)
  // The hook gets the current readouts, so a chip whose text is no longer among them can be
  // dropped when the data changes.
  const { hover, setHover, clearHover } = useChartHover(slices.map(({ readout }) => readout))
  return (
    <div ref={wrapper} className="relative">
      <Sectors slices={slices} height={height} look={look} onHover={setHover} onLeave={clearHover} />
      {hover && <ChartHoverChip hover={hover} wrapper={wrapper} />}
    </div>
  )
}

interface SectorsProps extends SharePlotProps {
  readonly onHover: (hover: ChartHover) => void
  readonly onLeave: () => void
}

/**
 * Opening or moving the chip renders SharePlot again. The memo spares the sectors from that as
 * long as the slices and handlers stay the same objects.
 */
const Sectors = memo(function Sectors({ slices, height, look, onHover, onLeave }: SectorsProps) {
  // The chip's radius is measured against the outer radius. For the ring that is (0.6 / 0.9 + 1) /
  // 2, about 0.833, and 0.833 × 0.9 is 0.75, midway between the edges at 0.6 and 0.9.
  const { margin, innerRadius, chipRadius } = LOOKS[look]
  // By default d3 sorts slices by value. Null keeps the given order, without which the colors
  // could differ from the legend. The copy is there because d3's types ask for a mutable array.
  const sectors = pie<ShareSlice>()
    .sort(null)
    .value(({ value }) => value)([...slices])
  return (
    <Plot height={height}>
      {({ right }) => {
        // The shorter side decides, so the circle fits a narrow card as well.
        const radius = Math.min(right, height) / 2 - margin
        const outerRadius = radius * OUTER_RADIUS
        const [cx, cy] = [right / 2, height / 2]
        return (
          <PlotMarks>
            <g transform={`translate(${cx} ${cy})`} onPointerLeave={onLeave}>
              {sectors.map(({ data, index, startAngle, endAngle }) => {
                const { fill, fillOpacity } = chartSeriesFill(index)
                const shape = { innerRadius: radius * innerRadius, outerRadius, ...wholeTurn(startAngle, endAngle) }
                // Taken from the angles before they are widened to a whole turn.
                const midAngle = (startAngle + endAngle) / 2
                const sector = { cx, cy, midAngle, outerRadius, readout: data.readout }
                return (
                  <path
                    key={index}
                    d={arc()(shape) ?? undefined}
                    fill={fill}
                    fillOpacity={fillOpacity}
                    onPointerEnter={() => onHover(sectorHoverAnchor(sector, chipRadius))}
                  />
                )
              })}
            </g>
          </PlotMarks>
        )
      }}
    </Plot>
  )
})

/** The ends of a sector that is nearly everything would be one point, and it would vanish. It becomes a whole circle. */
function wholeTurn(startAngle: number, endAngle: number) {
  // The tolerance of 0.001 radians is about 0.016% of the circle. A slice of 9,000,000 beside one
  // of 3 lies within it, and so does a single slice.
  const isWhole = endAngle - startAngle > 2 * Math.PI - 0.001
  return { startAngle, endAngle: isWhole ? startAngle + 2 * Math.PI : endAngle }
}

/** The inner width of the ring. */
function donutHoleWidth(plotHeight: number): number {
  // At a height of 160 this is (160 - 10) × 0.6, or 90. It assumes a plot at least as wide as it
  // is high, where the height sets the radius.
  return (plotHeight - 2 * LOOKS.donut.margin) * LOOKS.donut.innerRadius
}

/** The font size at which the total fits into the ring, if one can be read. */
function donutFigurePx(text: string, plotHeight: number): number | null {
  // Above and below the middle, the hole is narrower.
  const size = Math.floor((donutHoleWidth(plotHeight) * 0.86) / estimateChartTextWidth(text, 1))
  // In a hole of 90, the text may take 77.4. If it is 5 wide at size 1, it gets 15. At 8 it would
  // get 9, which is too small, so null. At 3.5 it would get 22 and is held to 18.
  return size < DONUT_FIGURE_MIN_PX ? null : Math.min(size, DONUT_FIGURE_MAX_PX)
}

interface DonutTotalProps {
  readonly series: CategorySeries
  readonly text: string
  readonly fontSize: number
  readonly width: number
}

/**
 * The layer covers the whole plot to center the text, so it has to let the pointer through to the
 * sectors.
 */
function DonutTotal({ series, text, fontSize, width }: DonutTotalProps) {
  return (
    <div className="pointer-events-none absolute inset-0 grid place-content-center text-center">
      <div style={{ width }}>
        <p className="whitespace-nowrap font-medium text-primary tabular-nums leading-tight" style={{ fontSize }}>
          {text}
        </p>
        <p className="mx-auto line-clamp-2 w-4/5 text-muted type-caption">{totalLabel(series)}</p>
      </div>
    </div>
  )
}

interface ShareLegendProps {
  readonly slices: readonly ShareSlice[]
}

function ShareLegend({ slices }: ShareLegendProps) {
  return (
    <ul className="mt-3 grid grid-cols-[minmax(0,1fr)] gap-1">
      {slices.map(({ label, display, share }, index) => {
        // The same index and function as for the sectors. The dot is hidden from screen readers,
        // which get the name, value and share as text.
        const { fill, fillOpacity } = chartSeriesFill(index)
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: two categories can have one name.
          <li key={index} className="flex items-center gap-2">
            <span
              aria-hidden
              className="size-2 shrink-0 rounded-full"
              style={{ backgroundColor: fill, opacity: fillOpacity }}
            />
            <span className="min-w-0 grow truncate" data-tip-cut>
              {label}
            </span>
            <span className="shrink-0 tabular-nums">{display}</span>
            {share !== null && <span className="w-12 shrink-0 text-right text-muted tabular-nums">{share}</span>}
          </li>
        )
      })}
    </ul>
  )
}
