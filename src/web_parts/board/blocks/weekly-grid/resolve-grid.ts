/*
 * Joins the steps that turn a grid node and the bound answers into titled columns and rows. Child
 * nodes are first resolved to days or a note, then one common day is chosen from them, and the
 * columns, the figures and last year's part are worked out from that same day, so that they cover
 * the same weeks.
 */
import type { A2uiBound } from '../../contract/bound-answer'
import { type A2uiNode, type A2uiSurfaceSpec, childIdsOf } from '../../contract/surface-spec'
import type { Polarity } from '../../series/categories/category-series'
import { type LastYearGrid, lastYearGrid } from './last-year'
import { isWeeklyGridRow, type WeeklyGrid } from './read-plan'
import { gridToday, resolveRow, rowSpec } from './resolve-row'
import { type BuiltRow, buildWeeklyGrid, type WeekColumn } from './week-figures'

export type ResolvedGrid = {
  readonly title: string
  readonly columns: readonly WeekColumn[]
  readonly rows: readonly {
    readonly row: BuiltRow
    /** Why it has no figures. */
    readonly note: string | null
    readonly polarity: Polarity | null
  }[]
  readonly lastYear?: LastYearGrid
}

/** Works a weekly grid out of what was bound. No payload makes it throw: a row that can't be read says why. */
export function resolveGrid(
  grid: WeeklyGrid,
  byId: ReadonlyMap<string, A2uiNode>,
  spec: A2uiSurfaceSpec,
  bound: A2uiBound,
  today: () => string,
): ResolvedGrid {
  const nodes = childIdsOf(grid)
    .map((id) => byId.get(id))
    .filter(isWeeklyGridRow)
  const resolved = nodes.map((row) => resolveRow(row, spec, bound))
  const day = gridToday(resolved, today)
  const { columns, rows } = buildWeeklyGrid({ today: day, weeks: grid.weeks, rows: resolved.map(rowSpec) })
  return {
    title: grid.title,
    columns,
    rows: rows.flatMap((row, index) => {
      // buildWeeklyGrid gives one row for each spec in the same order, so the index finds the
      // row's note. Filtering or sorting in between would put notes under the wrong rows.
      const from = resolved[index]
      return from ? [{ row, note: from.note, polarity: from.note === null ? from.polarity : null }] : []
    }),
    ...(grid.compare === 'last_year' && { lastYear: lastYearGrid(resolved, day, grid.weeks) }),
  }
}
