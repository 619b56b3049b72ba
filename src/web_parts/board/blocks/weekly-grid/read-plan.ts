/*
 * Merges the weekly grids of a board into one read for each source entry, and works out the params
 * that such a read sends. Rows that point at the same entry share a plan, which gathers the
 * measures they name and the longest span they need. A plan then goes through a date window and
 * the source's list of owned params to become a request. Where a board is only checked, a fixed
 * day takes the place of today, so the result doesn't move with the calendar.
 */
import type { A2uiNode, A2uiSurfaceSpec } from '../../contract/surface-spec'
import {
  a2uiPointerKey,
  childIdsOf,
  dataPointerOf,
  isA2uiDerivedDescriptor,
  ownEntry,
} from '../../contract/surface-spec'
import { a2uiTrendCompareReadParams } from '../../data/sources/trend-compare'
import {
  A2UI_WEEKLY_GRID_SOURCE_TABLE,
  type A2uiWeeklyGridSource,
  isA2uiWeeklyGridSource,
  weeklyGridMeasureUnit,
} from '../../data/sources/weekly-grid-sources'
import { lastCompleteWeeksSpan } from '../../series/weeks/iso-weeks'
import type { A2uiComponentOf } from '../../spec/catalogue/component-schema'

/** The grids of a board are read together: once for each entry, over the grids' own weeks. */

type Params = Readonly<Record<string, unknown>>
export type WeeklyGrid = A2uiComponentOf<'WeeklyGrid'>
export type WeeklyGridRow = A2uiComponentOf<'WeeklyGridRow'>

export type PlannedGridRead = {
  readonly key: string
  readonly source: A2uiWeeklyGridSource
  /** The entry's own. */
  readonly params?: Params
  readonly measures: readonly string[]
  readonly weeks: number
  readonly lastYear?: true
}

export type WeeklyGridWindow = { readonly start_date: string; readonly end_date: string; readonly days: number }

/** Any day, so that a board is checked the same way every time. */
const REFERENCE_TODAY = '2026-03-11'

export function isWeeklyGrid(node: A2uiNode): node is WeeklyGrid {
  return node.component === 'WeeklyGrid'
}

export function isWeeklyGridRow(node: A2uiNode | undefined): node is WeeklyGridRow {
  return node?.component === 'WeeklyGridRow'
}

/**
 * The map is keyed by the entry, not by the grid: grids of 3 and 5 weeks over one entry leave a
 * single read of 5 weeks. Rows whose entry is missing, derived or not a weekly grid source are
 * passed over without an error.
 */
export function planA2uiWeeklyGridReads(spec: A2uiSurfaceSpec): ReadonlyMap<string, PlannedGridRead> {
  const byId = new Map(spec.components.map((node) => [node.id, node]))
  const reads = new Map<string, PlannedGridRead>()
  for (const grid of spec.components.filter(isWeeklyGrid)) {
    for (const row of childIdsOf(grid).map((id) => byId.get(id))) {
      if (!isWeeklyGridRow(row)) continue
      const key = a2uiPointerKey(dataPointerOf(row) ?? '')
      const entry = ownEntry(spec.dataModel.sources, key)
      if (!entry || isA2uiDerivedDescriptor(entry) || !isA2uiWeeklyGridSource(entry.source)) continue
      const read = reads.get(key)
      const named = [row.measure, ...(row.per ? [row.per] : [])]
      // Builds the plan anew from what earlier rows left in it. Measures keep the order in which
      // they were first named, without repeats, weeks can only grow, and lastYear stays set once
      // one grid asks for it.
      reads.set(key, {
        ...{ key, source: entry.source, ...(entry.params && { params: entry.params }) },
        measures: [...new Set([...(read?.measures ?? []), ...named])],
        weeks: Math.max(read?.weeks ?? 0, grid.weeks),
        ...((read?.lastYear || grid.compare === 'last_year') && { lastYear: true }),
      })
    }
  }
  return reads
}

/** The weeks of a grid that counts them up to this day. */
export function weeklyGridWindow(today: string, weeks: number): WeeklyGridWindow {
  const { start, end } = lastCompleteWeeksSpan(today, weeks)
  return { start_date: start, end_date: end, days: weeks * 7 }
}

/** The entry's own params, and those that the grid sets in their place. */
export function weeklyGridReadParams(
  source: A2uiWeeklyGridSource,
  params: Params | undefined,
  { start_date, end_date, days }: WeeklyGridWindow,
  measures: readonly string[],
  { lastYear = false }: { readonly lastYear?: boolean | undefined } = {},
): Params {
  // Values that the entry gives for params the grid owns are dropped first, so they can't linger
  // beside the grid's own.
  const owned = A2UI_WEEKLY_GRID_SOURCE_TABLE[source].ownedParams
  const kept = Object.fromEntries(Object.entries(params ?? {}).filter(([param]) => !owned.includes(param)))
  const range = { date_range: { start_date, end_date } }
  // The limit is the number of days in the window, so 5 weeks ask for up to 35.
  if (source === 'shopify.orders') return { ...kept, ...range, limit: days }
  if (source === 'ga4.report') return { ...kept, metrics: measures, dimensions: ['date'], ...range, limit: days }
  // With no measures to name, the param is left out instead of being sent as an empty list.
  const weekly = { ...kept, ...range, grain: 'week', ...(measures.length > 0 && { measures }) }
  // If the comparison gives no params, the plain weekly read is sent.
  return (lastYear && a2uiTrendCompareReadParams('prior_year', source, weekly)) || weekly
}

/** What a planned read sends, for a day that never changes. */
export function referenceReadParams({ source, params, measures, weeks, lastYear }: PlannedGridRead): Params {
  // Planning takes measure names from the rows unchecked, so those without a unit for this source
  // are removed here.
  const known = measures.filter((measure) => weeklyGridMeasureUnit(source, measure) !== null)
  return weeklyGridReadParams(source, params, weeklyGridWindow(REFERENCE_TODAY, weeks), known, { lastYear })
}
