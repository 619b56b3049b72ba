/*
 * Turns a WeeklyGrid component and its bound data into the finished texts of a table. The grid is
 * resolved once, and then each row is formatted on its own. This year's rows and last year's rows,
 * reasons and unread flags are parallel lists matched by row index, and the cells within a row are
 * matched to the columns by week index. Optional parts are left out of the result altogether when
 * the grid doesn't ask for them or has no last year.
 */
import type { WeeklyGridChange, WeeklyGridChangeTag } from '../../charts/changes/change-cells'
import type { A2uiBound } from '../../contract/bound-answer'
import type { A2uiNode, A2uiSurfaceSpec } from '../../contract/surface-spec'
import { weeklyGridCellTooltips, weeklyGridChangeCell, weeklyGridWeekChangeTags } from './changes'
import {
  type LastYearHeader,
  type LastYearRowView,
  weeklyGridLastYearHeaders,
  weeklyGridLastYearRow,
  weeklyGridYearChangeSentences,
  weeklyGridYearChangeTags,
} from './last-year'
import type { WeeklyGrid } from './read-plan'
import { type ResolvedGrid, resolveGrid } from './resolve-grid'
import { formatWeeklyGridCell, type WeekColumn } from './week-figures'

/**
 * One entry per week column, in column order; null where a week has no tag.
 */
type Tags = readonly (WeeklyGridChangeTag | null)[]

export type WeeklyGridViewRow = {
  readonly id: string
  readonly label: string
  readonly note: string | null
  readonly cells: readonly string[]
  readonly tooltips: readonly string[]
  readonly change?: WeeklyGridChange
  readonly lastYear?: LastYearRowView
  readonly yearChange?: Tags
  readonly weekChange?: Tags
  readonly lastYearWeekChange?: Tags
}

/** All texts of a weekly grid. */
export type WeeklyGridView = {
  readonly title: string
  readonly columns: readonly WeekColumn[]
  readonly rows: readonly WeeklyGridViewRow[]
  readonly showChange?: true
  readonly lastYear?: { readonly headers: readonly LastYearHeader[]; readonly notes: readonly string[] }
  readonly showYearChange?: true
  readonly showWeekChange?: true
}

/**
 * The default for today is the UTC date, which can differ from the local one: 23:30 on 6 May at
 * UTC-5 is already 7 May here. Pass a function to fix the date.
 */
export function buildA2uiWeeklyGridWebView(
  grid: WeeklyGrid,
  byId: ReadonlyMap<string, A2uiNode>,
  spec: A2uiSurfaceSpec,
  bound: A2uiBound,
  today: () => string = () => new Date().toISOString().slice(0, 10),
): WeeklyGridView {
  const resolved = resolveGrid(grid, byId, spec, bound, today)
  const { title, columns, rows, lastYear } = resolved
  // The flag alone isn't enough: without a resolved last year there is nothing to compare with,
  // and the column is left out.
  const showYearChange = lastYear !== undefined && grid.showYearChange === true
  return {
    title,
    columns,
    rows: rows.map((_, index) => viewRow(grid, resolved, index, showYearChange)).filter((row) => row !== null),
    ...(grid.showChange && { showChange: true }),
    ...(lastYear && { lastYear: { headers: weeklyGridLastYearHeaders(columns), notes: lastYear.notes } }),
    ...(showYearChange && { showYearChange }),
    ...(grid.showWeekChange && { showWeekChange: true }),
  }
}

/**
 * Null only for an index without a row, which the caller filters out.
 */
function viewRow(
  { showChange, showWeekChange }: WeeklyGrid,
  { columns, rows, lastYear }: ResolvedGrid,
  index: number,
  showYearChange: boolean,
): WeeklyGridViewRow | null {
  const resolved = rows[index]
  if (!resolved) return null
  const { row, note, polarity } = resolved
  // Undefined when the grid has no last year. The reasons then fall back to an empty list and
  // unread to false.
  const before = lastYear?.rows[index]
  const reasons = lastYear?.reasons[index] ?? []
  const unread = lastYear?.unread[index] === true
  // Everything the year comparison needs, or undefined without last year's row. The tooltips use
  // it even when the year change column is off; only the tags also wait for that flag.
  const years = before && { thisYear: row, lastYear: before, columns, note, polarity, reasons, unread }
  return {
    id: row.id,
    label: row.label,
    note,
    cells: columns.map((_, week) => formatWeeklyGridCell(row.cells[week] ?? null, row.kind, row.currency)),
    tooltips: weeklyGridCellTooltips(row, columns, note, years ? weeklyGridYearChangeSentences(years) : null),
    ...(showChange && { change: weeklyGridChangeCell(row, columns, note) }),
    ...(before && { lastYear: weeklyGridLastYearRow(before, columns, reasons, unread) }),
    ...(years && showYearChange && { yearChange: weeklyGridYearChangeTags(years) }),
    ...(showWeekChange && { weekChange: weeklyGridWeekChangeTags(row, columns, polarity) }),
    ...(showWeekChange &&
      before && {
        // Nothing is worked out beside a year that wasn't read.
        lastYearWeekChange: unread
          ? columns.map(() => null)
          : weeklyGridWeekChangeTags(before, columns, polarity, 'last-year'),
      }),
  }
}
