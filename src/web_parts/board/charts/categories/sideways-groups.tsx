/*
 * Draws groups of sideways bars, with hover targets over them and a legend below. placedBars gives
 * each bar its vertical place once, and the plot, the targets and the hover chip all read from
 * that list. The list, its readings and the targets share one index, so they must keep the same
 * order and length. Horizontal places are worked out from the width, in the plot for drawing and
 * again in showBar for the chip.
 */
import { memo, useMemo, useRef } from 'react'
import { useChatCardWide } from '../../contract/card-surroundings'
import { CHART_BORDER, CHART_ZERO_BASELINE_DASH } from '../plot/chart-constants'
import { ChartHoverChip } from '../plot/chart-hover-chip'
import { MarkTargets } from '../plot/mark-targets'
import { ChartMeasureLegend } from '../plot/measure-legend'
import { Plot, PlotMarks } from '../plot/plot'
import { useChartHover } from '../plot/use-chart-hover'
import { sidewaysBarArea } from './bar-labels'
import type { GroupedBar, GroupedBars } from './grouped-bars'
import { BarCategoryTick, BarShape, BarValueLabel, barAlong } from './sideways-bars'

const GROUPED_BAR_HEIGHT = 14
const GROUPED_BAR_GAP = 2
const GROUPED_BAR_CATEGORY_GAP = 16
/**
 * From the top of one bar to the top of the next in its group: 14 + 2 = 16.
 */
const BAR_STRIDE = GROUPED_BAR_HEIGHT + GROUPED_BAR_GAP

/** The height of a group with the gap to the next one. */
function groupedBandHeight(measures: number): number {
  // Two measures take 28 for the bars, 2 for the gap between them and 16 around the group, so 46.
  // The outer maximum keeps a group without measures from getting a negative gap.
  return measures * GROUPED_BAR_HEIGHT + Math.max(0, measures - 1) * GROUPED_BAR_GAP + GROUPED_BAR_CATEGORY_GAP
}

interface PlacedBar extends GroupedBar {
  readonly value: number
  readonly measure: number
  readonly group: number
  /** Of the bar. */
  readonly top: number
}

/** Groups of sideways bars, each with its value beside it. */
export function SidewaysGroups({ view }: { readonly view: GroupedBars }) {
  const { result, groups, domain, gutter } = view
  const isWide = useChatCardWide()
  const wrapper = useRef<HTMLDivElement>(null)
  // Hovering renders this component again. Keeping the same array lets the memoised SidewaysPlot
  // skip that render, as long as the view is the same object too.
  const bars = useMemo(() => placedBars(view), [view])
  const readings = bars.map(({ readout }) => readout)
  const { hover, setHover, clearHover } = useChartHover(readings)
  const height = groups.length * groupedBandHeight(result.series.length)

  function showBar(index: number) {
    const bar = bars[index]
    // The index comes from the targets, and the wrapper is null until it is mounted.
    if (!bar || !wrapper.current) return
    // Uses the same area function as the plot, with the wrapper's current width, so the chip lands
    // on the drawn bar. Change both calls together.
    const { x, width } = barAlong(
      bar.value,
      domain,
      sidewaysBarArea(wrapper.current.clientWidth, height, gutter, isWide),
    )
    // Half of the signed width is the middle of the bar on either side of zero. The two y values
    // are the bar's top and bottom edges, for a chip above or below it.
    setHover({ readout: bar.readout, x: x + width / 2, y: bar.top, yBelow: bar.top + GROUPED_BAR_HEIGHT })
  }

  return (
    <>
      <div ref={wrapper} className="relative">
        <SidewaysPlot view={view} bars={bars} height={height} isWide={isWide} />
        <MarkTargets
          className="inset-0"
          readings={readings}
          placeOf={(index) => {
            // Half the gap is added above and below, so the targets of neighbouring bars meet:
            // bars at 8 and 24 get targets from 7 to 23 and from 23 to 39. They span the full
            // width, so a short bar is as easy to hit as a long one.
            const top = (bars[index]?.top ?? 0) - GROUPED_BAR_GAP / 2
            return { top, height: BAR_STRIDE, left: 0, right: 0 }
          }}
          onShow={showBar}
          onHide={clearHover}
        />
        {hover && <ChartHoverChip hover={hover} wrapper={wrapper} />}
      </div>
      <ChartMeasureLegend series={result.series} colourSlots={result.colourSlots} />
    </>
  )
}

/** A measure without a value has no bar, and leaves its place free. */
function placedBars({ result, groups }: GroupedBars): PlacedBar[] {
  const band = groupedBandHeight(result.series.length)
  return groups.flatMap(({ bars }, group) =>
    bars.flatMap((bar, measure) => {
      const { value } = bar
      // Half of the category gap goes above the group and half below. With two measures, the
      // second bar of the second group starts at 46 + 8 + 16 = 70.
      const top = group * band + GROUPED_BAR_CATEGORY_GAP / 2 + measure * BAR_STRIDE
      // The measure index is taken before the bars without a value drop out, so those that remain
      // keep their row and their colour. A zero stays in the list.
      return value === null ? [] : [{ ...bar, value, measure, group, top }]
    }),
  )
}

interface SidewaysPlotProps {
  readonly view: GroupedBars
  readonly bars: readonly PlacedBar[]
  readonly height: number
  readonly isWide: boolean
}

const SidewaysPlot = memo(function SidewaysPlot({ view, bars, height, isWide }: SidewaysPlotProps) {
  const { result, groups, domain, gutter } = view
  const band = groupedBandHeight(result.series.length)
  return (
    <Plot height={height}>
      {({ right }) => {
        const area = sidewaysBarArea(right, height, gutter, isWide)
        // The line at zero is drawn only when the domain goes below zero.
        const zero = barAlong(0, domain, area).x
        return (
          <>
            {groups.map(({ label }, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two groups can have one name.
              <BarCategoryTick key={index} label={label} y={(index + 0.5) * band} axisWidth={area.left} />
            ))}
            {domain[0] < 0 && (
              <line
                x1={zero}
                x2={zero}
                y1={0}
                y2={height}
                stroke={CHART_BORDER}
                strokeDasharray={CHART_ZERO_BASELINE_DASH}
              />
            )}
            <PlotMarks>
              {bars
                .filter(({ value }) => value !== 0)
                .map((bar) => {
                  // Zeros are filtered out just above, because BarShape would draw them 1 pixel
                  // wide. They lose their label as well, but stay in bars, so the row still has a
                  // hover target.
                  const box = { ...barAlong(bar.value, domain, area), y: bar.top, height: GROUPED_BAR_HEIGHT }
                  // Without a colour slot of its own, a measure takes its position as its slot.
                  const slot = result.colourSlots?.[bar.measure] ?? bar.measure
                  const inProgress = groups[bar.group]?.inProgress
                  return (
                    <g key={`${bar.group} ${bar.measure}`}>
                      <BarShape box={box} slot={slot} inProgress={inProgress} />
                      <BarValueLabel bar={bar} box={box} plotLeft={area.left} slot={slot} inProgress={inProgress} />
                    </g>
                  )
                })}
            </PlotMarks>
          </>
        )
      }}
    </Plot>
  )
})
