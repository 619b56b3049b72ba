/*
 * Lays out the bars of a timeline without knowing its size in px: across as fractions of the
 * width, down as whole rows. Lanes are stacked first, since the row of a bar is the first row of
 * its lane plus its own sub-row. Sorting by row and start then puts the next bar of a row right
 * after its neighbour, which the room for labels relies on. The texts for the chip and for screen
 * readers are made in the same pass.
 */
import type { TimelineBars } from '../../series/timeline/timeline-series'
import { shortUtcMonthDay } from '../../series/weeks/calendar-days'
import { chartSeriesFill, type SeriesFill } from '../chart-series-fill'
import { type TimelineTick, timelineAxisTicks, timelineSpan } from './timeline-axis'

const DATE_RANGE_SEPARATOR = '–'

export interface DrawnBar {
  readonly label: string
  /** From the top, over all lanes. */
  readonly row: number
  /** Parts of the plot's width, from 0 to 1. */
  readonly left: number
  readonly width: number
  /** Up to the next bar of the row. */
  readonly labelRoom: number
  readonly color: SeriesFill
  /** What the chip says, and what a screen reader says. */
  readonly chip: string
  readonly reading: string
}

export interface DrawnLane {
  readonly name: string
  readonly color: SeriesFill
  readonly firstRow: number
  readonly subRows: number
}

export interface TimelineDrawing {
  /** Row by row, and from left to right. */
  readonly bars: readonly DrawnBar[]
  /** None when the bars have no lanes. */
  readonly lanes: readonly DrawnLane[]
  readonly rowCount: number
  readonly ticks: readonly TimelineTick[]
  /**
   * Tells the plot to leave room for a second line of text under the axis.
   */
  readonly hasYears: boolean
}

export function timelineDrawing({ bars, lanes, domain }: TimelineBars): TimelineDrawing {
  const span = timelineSpan(domain)
  const fractionOf = (day: number) => (day - domain.startDay) / span
  // The lanes must come in this ascending order, one for each index that still has bars. With
  // indexes 0 and 2, the second lane belongs to index 2 and keeps that colour, although lane 1 is
  // gone. The compare function matters, as a plain sort would put 10 before 2.
  const laneOrder = [...new Set(bars.map(({ laneIndex }) => laneIndex))].sort((a, b) => a - b)
  let rowCount = 0
  const drawnLanes = lanes.map(({ name, subRows }, place): DrawnLane => {
    const firstRow = rowCount
    rowCount += subRows
    return { name, subRows, firstRow, color: timelineBarFill(laneOrder[place] ?? 0) }
  })
  const placed = bars
    .flatMap((bar) => {
      // A bar is left out when its lane isn't there or has no rows.
      const lane = drawnLanes[laneOrder.indexOf(bar.laneIndex)]
      return lane && lane.subRows > 0 ? [{ bar, lane, row: lane.firstRow + bar.subRow }] : []
    })
    .sort((a, b) => a.row - b.row || a.bar.startDay - b.bar.startDay)
  const ticks = timelineAxisTicks(domain)
  return {
    bars: placed.map(({ bar, lane, row }, index): DrawnBar => {
      // May already be in the row below. Then the label has room up to the right edge, which is 1.
      const next = placed[index + 1]
      const left = fractionOf(bar.startDay)
      const days = timelineDaysText(bar.start, bar.end)
      const inLane = bar.lane === null ? '' : ` · ${bar.lane}`
      return {
        label: bar.label,
        row,
        left,
        width: (bar.endDay - bar.startDay + 1) / span,
        labelRoom: (next?.row === row ? fractionOf(next.bar.startDay) : 1) - left,
        color: lane.color,
        chip: `${bar.label} · ${days}${inLane}`,
        reading: `${bar.label}, ${days}${bar.lane === null ? '' : `, ${bar.lane}`}`,
      }
    }),
    lanes: bars.some(({ lane }) => lane !== null) ? drawnLanes : [],
    rowCount,
    ticks,
    hasYears: ticks.some(({ year }) => year !== null),
  }
}

/** "Mar 2, 2026", "Mar 2 – Apr 5, 2026", or each day with its year. */
export function timelineDaysText(start: string, end: string): string {
  // Takes dates that begin with a year of four digits, such as 2026-03-02.
  const [startYear, endYear] = [start.slice(0, 4), end.slice(0, 4)]
  const last = `${shortUtcMonthDay(end)}, ${endYear}`
  if (start === end) return last
  const first = shortUtcMonthDay(start)
  return `${startYear === endYear ? first : `${first}, ${startYear}`} ${DATE_RANGE_SEPARATOR} ${last}`
}

function timelineBarFill(laneIndex: number): SeriesFill {
  return chartSeriesFill(laneIndex)
}
