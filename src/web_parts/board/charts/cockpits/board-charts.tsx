/*
 * Draws weekly series as grouped bars or as lines inside one shared frame. The frame works out the
 * value scale and its tick labels first, since their width sets the plot's left margin. It then
 * passes the plot area and the value-to-pixel function to a render function, which draws the marks
 * on the same scale as the grid and axis. Bars and lines take their colour from a series'
 * position. The values are also written as a list for screen readers.
 */
import type { ReactNode } from 'react'
import {
  type BoardChartData,
  boardChartScale,
  boardTickLabel,
  chartPointTitle,
  chartValueText,
} from '../../cockpits/creative/board-chart-data'
import { chartSeriesFill } from '../chart-series-fill'
import { CHART_AXIS_FONT_SIZE } from '../plot/chart-constants'
import { valueAxisWidth } from '../plot/chart-text'
import { ChartMeasureLegend } from '../plot/measure-legend'
import {
  type IndexPlace,
  Plot,
  type PlotArea,
  PlotMarks,
  pointPlaceIn,
  slotPlaceIn,
  ValueAxis,
  ValueGrid,
  type ValuePlace,
  valuePlaceIn,
} from '../plot/plot'

const VIEW_H = 200
/**
 * There is no left side here: ChartFrame adds it from the width of the tick labels.
 */
const PAD = { right: 8, top: 8, bottom: 24 }
/** From the bottom of the drawing to the week labels. */
const WEEK_LABEL_OFFSET = 6
/** The part of a week's room that its bars take. */
const GROUP_WIDTH = 0.7
/**
 * Taken off each bar's width, so the last bar of a group also ends 2 px short of its share.
 */
const BAR_GAP = 2
const BAR_RADIUS = 2
const POINT_RADIUS = 3

interface BoardChartProps {
  readonly data: BoardChartData
  /** What the chart is called. */
  readonly label: string
}

/** A group of bars for each week. */
export function BoardBarChart(props: BoardChartProps) {
  return <ChartFrame {...props}>{(area, y) => <Bars data={props.data} area={area} y={y} />}</ChartFrame>
}

/** A line for each series, over the weeks. */
export function BoardLineChart(props: BoardChartProps) {
  return <ChartFrame {...props}>{(area, y) => <Lines data={props.data} area={area} y={y} />}</ChartFrame>
}

interface ChartFrameProps extends BoardChartProps {
  /**
   * Called inside Plot, because the area is known only there.
   */
  readonly children: (area: PlotArea, y: ValuePlace) => ReactNode
}

function ChartFrame({ data, label, children }: ChartFrameProps) {
  const { labels, series, format } = data
  const scale = boardChartScale(data)
  // Made before the plot is drawn, as the same texts are both measured for the margin and shown on
  // the axis.
  const tickLabels = scale.ticks.map((tick) => boardTickLabel(tick, scale, format))
  const width = valueAxisWidth(tickLabels)
  return (
    <div className="min-w-0">
      <ChartMeasureLegend
        series={series.map(({ name }) => ({ measure: name }))}
        swatchShapes={series.map(() => 'square')}
        className="mb-2"
      />
      <Plot height={VIEW_H} margins={{ ...PAD, left: width }}>
        {(area) => {
          // Uses the domain that belongs to the ticks, so bars and points line up with the grid
          // lines.
          const y = valuePlaceIn(area, scale.domain)
          return (
            <>
              <ValueGrid area={area} ticks={scale.ticks} y={y} />
              <ValueAxis area={area} ticks={scale.ticks} tickLabels={tickLabels} y={y} width={width} />
              <PlotMarks>{children(area, y)}</PlotMarks>
            </>
          )
        }}
      </Plot>
      <ul aria-label={label} className="sr-only">
        {labels.map((week, index) => {
          // A series shorter than the weeks counts as missing at its end, as it does in the bars.
          const values = series.map(({ name, values: all }) => `${name} ${chartValueText(all[index] ?? null, format)}`)
          // biome-ignore lint/suspicious/noArrayIndexKey: a week is its place.
          return <li key={index}>{`${week}: ${values.join(', ')}`}</li>
        })}
      </ul>
    </div>
  )
}

interface MarksProps {
  readonly data: BoardChartData
  readonly area: PlotArea
  readonly y: ValuePlace
}

/**
 * With 5 weeks over 350 px, a week has 70 px and its group 49. Two series then get 24.5 px each,
 * and each bar is 22.5 px wide after the gap. The group starts 24.5 px left of the week's place,
 * which centres it there.
 */
function Bars({ data, area, y }: MarksProps) {
  const { labels, series } = data
  const x = slotPlaceIn(area, labels.length)
  // The floor of 1 keeps the division valid when there are no weeks. The one for stride does the
  // same for no series.
  const group = ((area.right - area.left) / Math.max(1, labels.length)) * GROUP_WIDTH
  const stride = group / Math.max(1, series.length)
  return labels.map((label, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a week is its place.
    <g key={index}>
      <WeekLabel x={x(index)} label={label} />
      {series.map(({ values }, place) => {
        // Compared with null and not by truthiness, so a value of 0 still gets its rect, with no
        // height.
        const value = values[index] ?? null
        return (
          value !== null && (
            <rect
              // biome-ignore lint/suspicious/noArrayIndexKey: two series can have one name.
              key={place}
              x={x(index) - group / 2 + place * stride}
              y={y(value)}
              width={Math.max(0, stride - BAR_GAP)}
              height={Math.max(0, y(0) - y(value))}
              rx={BAR_RADIUS}
              fill={chartSeriesFill(place).fill}
              data-tip={chartPointTitle(data, place, index)}
            />
          )
        )
      })}
    </g>
  ))
}

function Lines({ data, area, y }: MarksProps) {
  const { labels, series } = data
  const x = pointPlaceIn(area, labels.length)
  // Labels are thinned by counting back from the last week, which therefore has one at any length.
  // Six weeks label the indexes 1, 3 and 5.
  const last = labels.length - 1
  return (
    <>
      {labels.map(
        (label, index) =>
          // biome-ignore lint/suspicious/noArrayIndexKey: a week is its place.
          (last - index) % 2 === 0 && <WeekLabel key={index} x={x(index)} label={label} />,
      )}
      {series.map(({ values }, place) => {
        const { fill } = chartSeriesFill(place)
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: two series can have one name.
          <g key={place}>
            <path d={linePath(values, x, y)} fill="none" stroke={fill} strokeWidth={2} strokeLinejoin="round" />
            {values.map(
              (value, index) =>
                value !== null && (
                  <circle
                    // biome-ignore lint/suspicious/noArrayIndexKey: a week is its place.
                    key={index}
                    cx={x(index)}
                    cy={y(value)}
                    r={POINT_RADIUS}
                    fill={fill}
                    data-tip={chartPointTitle(data, place, index)}
                  />
                ),
            )}
          </g>
        )
      })}
    </>
  )
}

/** A missing value lifts the pen. */
export function linePath(values: readonly (number | null)[], x: IndexPlace, y: ValuePlace): string {
  // Whether the previous value was drawn. The values 4, null, 6, 7 give M, nothing, M, L: the line
  // breaks at the gap and starts anew. A value between two gaps gives a lone M, which draws no
  // line, so only its circle shows it.
  let isDown = false
  return values
    .map((value, index) => {
      // Read before isDown is updated, because the command depends on the value before this one.
      // In the other order a path would begin with L, which is not a valid start.
      const command = isDown ? 'L' : 'M'
      isDown = value !== null && Number.isFinite(value)
      // The fallback to 0 only satisfies the type: isDown is true for finite numbers alone.
      return isDown ? `${command}${x(index).toFixed(1)},${y(value ?? 0).toFixed(1)}` : ''
    })
    .join('')
}

/**
 * Stands at y 194 of 200, in the 24 px that the bottom margin keeps free of marks.
 */
function WeekLabel({ x, label }: { readonly x: number; readonly label: string }) {
  return (
    <text x={x} y={VIEW_H - WEEK_LABEL_OFFSET} textAnchor="middle" fontSize={CHART_AXIS_FONT_SIZE} fill="var(--muted)">
      {label}
    </text>
  )
}
