import { estimateChartTextWidth } from '../../charts/plot/chart-text'
import type { WeeklyGridView } from './grid-view'

/** All in px. They are worked out of the texts, so that the table is laid out once. */

export const LABEL_COLUMN_WIDTH_PX = 184
export const CHANGE_COLUMN_WIDTH_PX = 112
const WEEK_COLUMN_MIN_WIDTH_PX = 92
const PAIR_COLUMN_MIN_WIDTH_PX = 96
const YEAR_CHANGE_COLUMN_MIN_WIDTH_PX = 88
const CELL_PADDING_PX = 24
const HEADER_CHAR_PX = 6.5
const HEADER_PADDING_PX = 26
const FIGURE_FONT_PX = 14
const TAG_FONT_PX = 12
/** The tag's own padding, and the gap before it. */
const TAG_EXTRA_PX = 18

export type WeekWidths = { readonly lastYear: number; readonly thisYear: number; readonly yearChange: number }

function figureWidthPx(text: string): number {
  return Math.ceil(estimateChartTextWidth(text, FIGURE_FONT_PX))
}

/** Of the place for a change beside each figure. It is the same in all cells, so that the figures align. */
export function weekTagWidthPx({ rows }: WeeklyGridView): number {
  return widestTagPx(
    rows.flatMap(({ weekChange = [], lastYearWeekChange = [] }) => [...weekChange, ...lastYearWeekChange]),
  )
}

function widestTagPx(tags: readonly ({ readonly text: string } | null)[]): number {
  const widths = tags.map((tag) => (tag ? estimateChartTextWidth(tag.text, TAG_FONT_PX) + TAG_EXTRA_PX : 0))
  return Math.ceil(Math.max(0, ...widths))
}

/** With the place for its change. */
function weeklyGridWidestFigurePx(view: WeeklyGridView): number {
  const texts = view.rows.flatMap(({ cells, lastYear }) => [...cells, ...(lastYear?.cells ?? [])])
  return Math.max(0, ...texts.map(figureWidthPx)) + weekTagWidthPx(view)
}

/** Of last year's column and this year's, which are alike. */
function weeklyGridPairColumnWidth(view: WeeklyGridView): number {
  const headers = (view.lastYear?.headers ?? []).flatMap(({ lastYear, thisYear }) => [lastYear, thisYear])
  return columnWidth(view, headers, PAIR_COLUMN_MIN_WIDTH_PX)
}

export function weeklyGridSingleColumnWidth(view: WeeklyGridView): number {
  return columnWidth(
    view,
    view.columns.map(({ label }) => label),
    WEEK_COLUMN_MIN_WIDTH_PX,
  )
}

function columnWidth(view: WeeklyGridView, headers: readonly string[], minimum: number): number {
  const longest = Math.max(0, ...headers.map((header) => header.length))
  const headerWidth = Math.ceil(longest * HEADER_CHAR_PX) + HEADER_PADDING_PX
  return Math.max(minimum, weeklyGridWidestFigurePx(view) + CELL_PADDING_PX, headerWidth)
}

export function weeklyGridWeekWidths(view: WeeklyGridView): WeekWidths {
  const pair = weeklyGridPairColumnWidth(view)
  const yearTag = widestTagPx(view.rows.flatMap(({ yearChange = [] }) => yearChange))
  return {
    lastYear: pair,
    thisYear: pair,
    yearChange: Math.max(YEAR_CHANGE_COLUMN_MIN_WIDTH_PX, yearTag + CELL_PADDING_PX),
  }
}

export function weeklyGridWeekColumnsWidth(view: WeeklyGridView): number {
  if (!view.lastYear) return view.columns.length * weeklyGridSingleColumnWidth(view)
  const { lastYear, thisYear, yearChange } = weeklyGridWeekWidths(view)
  return view.columns.length * (lastYear + thisYear + (view.showYearChange ? yearChange : 0))
}
