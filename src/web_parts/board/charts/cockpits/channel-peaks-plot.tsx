/*
 * Draws monthly lines per channel over shaded peak months, with a dashed level for where a sale
 * would end at its present pace. The value scale comes from the whole sample, while the lines
 * drawn are filtered by the visible keys. Once the plot knows its area, one month placer and one
 * value placer are made from it and shared by the bands, axis and lines, so these stay aligned. A
 * hidden table repeats the visible lines and names the peaks, since the picture itself is exposed
 * only as a captioned image.
 */
import { curveMonotoneX } from 'd3-shape'
import {
  type ChannelLine,
  type ChannelPeaksSample,
  KIND_LABEL,
  lineKey,
  PEAK_MONTHS,
  PEAKS_NATURAL_LABEL,
  PEAKS_PLANNED_LABEL,
  type SalePace,
} from '../../cockpits/channel-peaks'
import { MEASURE_GAP_SPOKEN } from '../../series/chart-texts'
import { chartSeriesFill } from '../chart-series-fill'
import {
  CHART_ACCENT,
  CHART_AXIS_FONT_SIZE,
  CHART_SECONDARY_TEXT,
  CHART_TOTAL_SERIES_DASH,
} from '../plot/chart-constants'
import { ellipsizeChartText } from '../plot/chart-text'
import { measureScale } from '../plot/measure-scale'
import {
  CategoryAxis,
  type IndexPlace,
  Plot,
  type PlotArea,
  ValueAxis,
  ValueGrid,
  ValueLine,
  type ValuePlace,
  valuePlaceIn,
} from '../plot/plot'
import { isLone } from '../trends/lone-points'

const PEAKS_PLOT_HEIGHT = 240
const AXIS_HEIGHT = 20
/**
 * Room for the names of the peaks, which are written 6 px above the plot area.
 */
const TOP_MARGIN = 20
/** What the name of a month needs, in px. */
const MONTH_LABEL_WIDTH = 30
/**
 * A band reaches this far to both sides of its month, so it is 0.76 of a month wide and leaves
 * 0.24 between the bands of neighbouring months.
 */
const PEAK_BAND_HALF_MONTHS = 0.38
const PEAK_BAND_OPACITY = 0.12
/** Of the bands, and of the legend. */
export const PEAK_FILL = { natural: CHART_ACCENT, planned: chartSeriesFill(5).fill }
const LINE_WIDTH = 2
const POINT_RADIUS = 3
const AXIS_TICK = { fontSize: CHART_AXIS_FONT_SIZE, fill: CHART_SECONDARY_TEXT }
/**
 * All lines share one axis, so it shows plain numbers without a currency.
 */
const COUNT = { format: 'number', currency: null } as const

interface ChannelPeaksProps {
  readonly sample: ChannelPeaksSample
  readonly clientLabel: string
  /** The keys of the lines to draw. */
  readonly visible: ReadonlySet<string>
}

interface ChannelPeaksPlotProps extends ChannelPeaksProps {
  /** Without one, the plot is as wide as its place. */
  readonly size?: { readonly width: number; readonly height: number }
}

/** A client's channels by month, with its peaks and the pace of its sale. */
export function ChannelPeaksPlot({ sample, clientLabel, visible, size }: ChannelPeaksPlotProps) {
  const { channels, lines, peaks, salePace } = sample
  // Null without a sale. The checks below compare with null, so a projection of 0 still gets its
  // line.
  const projected = salePace && projectedSaleTotal(salePace)
  // Measured over hidden lines too, so the axis keeps its range when lines are switched on or off.
  // The projection is included to give the pace line a place within that range, and missing values
  // are dropped.
  const scale = measureScale(COUNT, [
    ...(projected === null ? [] : [projected]),
    ...lines.flatMap(({ values }) => values.flatMap((value) => value ?? [])),
  ])
  const margins = { left: scale.width, top: TOP_MARGIN, bottom: AXIS_HEIGHT }
  // Looked up for each point of each line. Two peaks in one month count once here, though each has
  // its own band.
  const peakMonths = new Set(peaks.map(({ monthIndex }) => monthIndex))
  return (
    <>
      <div role="img" className="min-w-0" aria-label={captionOf(clientLabel)} style={{ width: size?.width }}>
        <Plot height={size?.height ?? PEAKS_PLOT_HEIGHT} margins={margins}>
          {(area) => {
            const x = monthPlaceIn(area)
            // The distance between two months tells how many names fit. At 20 px a month, 30 / 20
            // rounds up to 2 and every second month is named; at 40 px each one is. Counting
            // starts at the first month.
            const labelEvery = Math.ceil(MONTH_LABEL_WIDTH / (x(1) - x(0)))
            const y = valuePlaceIn(area, scale.domain)
            return (
              <>
                <ValueGrid area={area} ticks={scale.ticks} y={y} />
                <ValueAxis area={area} {...scale} y={y} />
                <CategoryAxis
                  area={area}
                  labels={PEAK_MONTHS}
                  x={x}
                  shown={new Set([...PEAK_MONTHS.keys()].filter((month) => month % labelEvery === 0))}
                  slotCount={0}
                />
                <PeakBands peaks={peaks} area={area} x={x} />
                {projected !== null && <PaceLine area={area} y={y(projected)} />}
                {lines
                  .filter(({ channel, kind }) => visible.has(lineKey(channel, kind)))
                  .map((line) => (
                    <MonthlyLine
                      key={lineKey(line.channel, line.kind)}
                      line={line}
                      slot={Math.max(
                        0,
                        channels.findIndex(({ id }) => id === line.channel),
                      )}
                      peakMonths={peakMonths}
                      x={x}
                      y={y}
                    />
                  ))}
              </>
            )
          }}
        </Plot>
      </div>
      {salePace && (
        <p className="flex items-center gap-1.5 text-secondary type-caption">
          <span aria-hidden className="w-4 shrink-0 border-t border-dashed" style={{ borderColor: CHART_ACCENT }} />
          {salePaceLabel(salePace)}
        </p>
      )}
      <ChannelPeaksDataTable sample={sample} clientLabel={clientLabel} visible={visible} />
    </>
  )
}

/** The bands of the first and the last month stand inside the plot. */
function monthPlaceIn({ left, right }: PlotArea): IndexPlace {
  // The width is shared among the steps between months plus half a band at both ends. With 12
  // months over 588 px that is 588 / 11.76 = 50 px a month. The first month then stands at 19 px
  // and the last at 569, whose band ends exactly at 588.
  const month = (right - left) / (PEAK_MONTHS.length - 1 + 2 * PEAK_BAND_HALF_MONTHS)
  return (index) => left + (index + PEAK_BAND_HALF_MONTHS) * month
}

function captionOf(clientLabel: string): string {
  return `${clientLabel} channel peaks, by month`
}

/** The sale goes on as it went so far. */
export function projectedSaleTotal({ done, daysIn, daysLeft }: SalePace): number {
  // With 6000 done in 10 days and 5 days left, this gives 6000 + 600 * 5 = 9000. Before the first
  // day has passed there is no pace to divide by, so what is done stands as the total.
  return daysIn > 0 ? done + (done / daysIn) * daysLeft : done
}

export function salePaceLabel(salePace: SalePace): string {
  // Comes from the same function as the pace line, so text and line cannot disagree.
  const projected = thousands(projectedSaleTotal(salePace))
  return `${salePace.label} · projected ${projected} of ${thousands(salePace.goal)} goal`
}

/** "$12.3K". */
function thousands(amount: number): string {
  // Stays in thousands at any size: 400 gives $0.4K and 2500000 gives $2500.0K.
  return `$${(amount / 1000).toFixed(1)}K`
}

interface PeakBandsProps {
  readonly peaks: ChannelPeaksSample['peaks']
  readonly area: PlotArea
  readonly x: IndexPlace
}

function PeakBands({ peaks, area, x }: PeakBandsProps) {
  // The width of one month in px, read from the placer so that the bands follow its spacing.
  const month = x(1) - x(0)
  return peaks.map(({ monthIndex, kind }, index) => {
    // Distances in months to the other peaks. A distance of 0 is falsy and becomes an empty list,
    // which drops the peak itself and any other in its month. For peaks at 2, 5 and 9, the one at
    // 5 keeps 3 and 4, so its name may take 3 months less 4 px. A peak without others falls back
    // to the length of the year shown, as Math.min of nothing would be Infinity.
    const distances = peaks.flatMap((peak) => Math.abs(peak.monthIndex - monthIndex) || [])
    const label = peakLabel(kind)
    return (
      // biome-ignore lint/suspicious/noArrayIndexKey: a month can have two peaks.
      <g key={index}>
        <rect
          x={x(monthIndex) - PEAK_BAND_HALF_MONTHS * month}
          y={area.top}
          width={2 * PEAK_BAND_HALF_MONTHS * month}
          height={area.bottom - area.top}
          fill={PEAK_FILL[kind]}
          fillOpacity={PEAK_BAND_OPACITY}
        />
        <text x={x(monthIndex)} y={area.top - 6} textAnchor="middle" {...AXIS_TICK}>
          {ellipsizeChartText(label, Math.min(...distances, PEAK_MONTHS.length) * month - 4)}
        </text>
      </g>
    )
  })
}

/**
 * Any kind but planned reads as natural.
 */
function peakLabel(kind: ChannelPeaksSample['peaks'][number]['kind']): string {
  return kind === 'planned' ? PEAKS_PLANNED_LABEL : PEAKS_NATURAL_LABEL
}

interface PaceLineProps {
  readonly area: PlotArea
  /**
   * Already in px, not an amount.
   */
  readonly y: number
}

/** Where the sale ends at its present pace. */
function PaceLine({ area: { left, right }, y }: PaceLineProps) {
  return <line x1={left} x2={right} y1={y} y2={y} stroke={CHART_ACCENT} strokeDasharray={CHART_TOTAL_SERIES_DASH} />
}

interface MonthlyLineProps {
  readonly line: ChannelLine
  /**
   * The position of the channel, not of the line, so all lines of a channel share a colour and a
   * dash tells spend apart.
   */
  readonly slot: number
  readonly peakMonths: ReadonlySet<number>
  readonly x: IndexPlace
  readonly y: ValuePlace
}

/** Peaks have a point, and so have values that no line reaches. */
function MonthlyLine({ line, slot, peakMonths, x, y }: MonthlyLineProps) {
  const { fill } = chartSeriesFill(slot)
  // Brought to exactly one entry per month, with null where the line has none. The points and the
  // test for lone values rely on the index being the month.
  const values = PEAK_MONTHS.map((_, month) => line.values[month] ?? null)
  return (
    <>
      <ValueLine
        values={values}
        placeX={x}
        placeY={y}
        curve={curveMonotoneX}
        stroke={fill}
        strokeWidth={LINE_WIDTH}
        strokeDasharray={line.kind === 'spend' ? CHART_TOTAL_SERIES_DASH : undefined}
      />
      {values.map(
        (value, month) =>
          value !== null &&
          (peakMonths.has(month) || isLone(values, month)) && (
            <circle key={PEAK_MONTHS[month]} cx={x(month)} cy={y(value)} r={POINT_RADIUS} fill={fill} />
          ),
      )}
    </>
  )
}

/** What screen readers read in place of the picture. */
function ChannelPeaksDataTable({ sample, clientLabel, visible }: ChannelPeaksProps) {
  // Only the visible lines get a row, as in the picture, but the peaks are listed whatever is
  // visible. A line whose channel is not in the list is named by its raw channel value.
  const { channels, lines, peaks } = sample
  const peakTexts = peaks.map(({ monthIndex, kind }) => `${PEAK_MONTHS[monthIndex] ?? ''} (${peakLabel(kind)})`)
  return (
    <div className="sr-only">
      <table>
        <caption>{captionOf(clientLabel)}</caption>
        <thead>
          <tr>
            <th scope="col">Line</th>
            {PEAK_MONTHS.map((month) => (
              <th key={month} scope="col">
                {month}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {lines
            .filter(({ channel, kind }) => visible.has(lineKey(channel, kind)))
            .map(({ channel, kind, values }) => (
              <tr key={lineKey(channel, kind)}>
                <th scope="row">{`${channels.find(({ id }) => id === channel)?.label ?? channel} ${KIND_LABEL[kind]}`}</th>
                {PEAK_MONTHS.map((month, index) => (
                  <td key={month}>{values[index] ?? MEASURE_GAP_SPOKEN}</td>
                ))}
              </tr>
            ))}
        </tbody>
      </table>
      <p>{`Peak months: ${peakTexts.join(', ')}`}</p>
    </div>
  )
}
