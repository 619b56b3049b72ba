/*
 * Draws groups of upright bars over a value axis, with one hover target for each group rather than
 * for each bar. UprightGroups works out the scale, the measured width and the axis labels, and
 * hands them to a memoised plot, so that a hover doesn't draw the bars again. The plot and the
 * targets lie over each other in one wrapper, and must use the same left and right insets and the
 * same bar height to line up. BarShape is shared with the sideways chart.
 */
import { memo, type ReactNode, type RefObject, useMemo } from 'react'
import type { MeasureAxisSeries } from '../../series/categories/category-series'
import { groupAxisLabels } from '../lines/line-date-labels'
import { ChartAxisTargets, useChartAxisTargets } from '../plot/axis-targets'
import { ChartHoverChip } from '../plot/chart-hover-chip'
import { ChartMeasureLegend } from '../plot/measure-legend'
import type { MeasureScale } from '../plot/measure-scale'
import { Plot, PlotMarks, slotPlaceIn, ValueAxis, ValueGrid, valuePlaceIn, ZeroBaseline } from '../plot/plot'
import { type WholeAxisLayout, WholeSlotAxis, wholeAxisLayout } from '../plot/slot-axis'
import { useChartHover } from '../plot/use-chart-hover'
import { useMeasuredWidth } from '../plot/use-measured-width'
import { useMockProportionHeight } from '../plot/use-mock-proportion-height'
import {
  type BarGroup,
  GROUPED_BAR_UPRIGHT_RIGHT_MARGIN,
  GROUPED_BAR_UPRIGHT_TOP_MARGIN,
  type GroupedBars,
  groupedBarScale,
  groupedBarUprightHoverAnchor,
} from './grouped-bars'
import { BarShape } from './sideways-bars'

const GROUPED_BAR_UPRIGHT_HEIGHT = 200
const GROUPED_BAR_UPRIGHT_AXIS_HEIGHT = 20
const GROUPED_BAR_UPRIGHT_RADIUS = 2
const GROUPED_BAR_GAP = 2

/** Groups of upright bars over a number scale. */
export function UprightGroups({ view }: { readonly view: GroupedBars }) {
  const { result, groups } = view
  // The width of the scale is also the left margin of the plot, the left inset of the targets and
  // an input to the hover anchor.
  const scale = useMemo(() => groupedBarScale(result), [result])
  // One reading for a whole group, in the order of groups, which is also the rows of the targets.
  const readings = useMemo(() => groups.map(({ reading }) => reading), [groups])
  const { ref: wrapper, width } = useMeasuredWidth()
  // The axis row is taken off the height here, and the plot adds it back below the bars.
  const barsHeight =
    useMockProportionHeight(wrapper, true, GROUPED_BAR_UPRIGHT_HEIGHT) - GROUPED_BAR_UPRIGHT_AXIS_HEIGHT
  // What is left for the labels once the value axis and the right margin are taken off, the same
  // span that the slots share.
  const axisWidth = width - scale.width - GROUPED_BAR_UPRIGHT_RIGHT_MARGIN
  const axis = useMemo(
    () => wholeAxisLayout(groupAxisLabels(groups.map(({ label }) => label)), axisWidth),
    [groups, axisWidth],
  )
  const { hover, setHover, clearHover } = useChartHover(readings)
  const { targets, onKeyDown } = useChartAxisTargets()
  // start is the place of the covered groups among all groups, and the anchor needs the full count
  // to turn it into a position.
  const enter = (covered: readonly BarGroup[], start: number) =>
    setHover(groupedBarUprightHoverAnchor(covered, start, groups.length, scale.width))
  return (
    <GroupedBarUprightFrame result={result} wrapper={wrapper}>
      <GroupedBarUprightPlot {...{ view, scale, axis, barsHeight }} />
      <ChartAxisTargets
        rows={groups}
        readings={readings}
        height={barsHeight}
        leftInset={scale.width}
        rightInset={GROUPED_BAR_UPRIGHT_RIGHT_MARGIN}
        targets={targets}
        onEnter={enter}
        onLeave={clearHover}
        onKeyDown={onKeyDown}
      />
      {hover && <ChartHoverChip hover={hover} wrapper={wrapper} />}
    </GroupedBarUprightFrame>
  )
}

interface GroupedBarUprightFrameProps {
  readonly result: MeasureAxisSeries
  readonly wrapper: RefObject<HTMLDivElement | null>
  readonly children: ReactNode
}

/**
 * The legend stays outside the wrapper, so it doesn't shift the places of the targets and the
 * chip, which are counted from the wrapper.
 */
function GroupedBarUprightFrame({ result, wrapper, children }: GroupedBarUprightFrameProps) {
  const { series, colourSlots } = result
  return (
    <>
      <ChartMeasureLegend
        series={series}
        colourSlots={colourSlots}
        swatchShapes={series.map(() => 'square')}
        className="mb-3"
      />
      <div ref={wrapper} className="relative">
        {children}
      </div>
    </>
  )
}

interface GroupedBarUprightPlotProps {
  readonly view: GroupedBars
  readonly scale: MeasureScale
  readonly axis: WholeAxisLayout
  readonly barsHeight: number
}

const GroupedBarUprightPlot = memo(function GroupedBarUprightPlot(props: GroupedBarUprightPlotProps) {
  const { view, scale, axis, barsHeight } = props
  // Labels that need more room make the whole chart taller. The bars keep their height, and the
  // targets above them still fit.
  const axisHeight = GROUPED_BAR_UPRIGHT_AXIS_HEIGHT + axis.growth
  const { result, groups } = view
  const margins = {
    left: scale.width,
    right: GROUPED_BAR_UPRIGHT_RIGHT_MARGIN,
    top: GROUPED_BAR_UPRIGHT_TOP_MARGIN,
    bottom: axisHeight,
  }
  return (
    <Plot height={barsHeight + axisHeight} margins={margins}>
      {(area) => {
        const x = slotPlaceIn(area, groups.length)
        // A larger value lies nearer the top, so y(value) - y(0) is negative for a positive value.
        // BarShape draws a negative height upwards from y, so each bar starts at the zero line and
        // runs the right way.
        const y = valuePlaceIn(area, scale.domain)
        const slot = (area.right - area.left) / groups.length
        const width = slot - groupedBarUprightCategoryGap(slot)
        // One gap is added before dividing, because the last bar has none after it. A slot of 100
        // leaves 100 - 24 = 76, and two measures give a stride of 39 and bars of 37: 37 + 2 + 37 =
        // 76. With many measures a bar could shrink below nothing, so its width is held at 1 or
        // more. Null and zero draw no bar, but their place stays free, since x counts by measure.
        const stride = (width + GROUPED_BAR_GAP) / result.series.length
        return (
          <>
            <ValueGrid area={area} ticks={scale.ticks} y={y} />
            <ValueAxis area={area} {...scale} y={y} />
            <WholeSlotAxis area={area} layout={axis} />
            {scale.domain[0] < 0 && <ZeroBaseline area={area} y={y} />}
            <PlotMarks>
              {groups.flatMap(({ bars, inProgress }, group) =>
                bars.map(
                  ({ value }, measure) =>
                    !!value && (
                      <BarShape
                        // biome-ignore lint/suspicious/noArrayIndexKey: two groups can have one name.
                        key={`${group} ${measure}`}
                        box={{
                          x: x(group) - width / 2 + measure * stride,
                          width: Math.max(1, stride - GROUPED_BAR_GAP),
                          y: y(0),
                          height: y(value) - y(0),
                        }}
                        slot={result.colourSlots?.[measure] ?? measure}
                        radius={GROUPED_BAR_UPRIGHT_RADIUS}
                        inProgress={inProgress}
                      />
                    ),
                ),
              )}
            </PlotMarks>
          </>
        )
      }}
    </Plot>
  )
})

/** Between two groups. */
function groupedBarUprightCategoryGap(slotWidth: number): number {
  // Three tenths of the slot, until 24 is reached at a slot of 80. A slot of 50 gets 15.
  return Math.min(24, slotWidth * 0.3)
}
