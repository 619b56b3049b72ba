/*
 * Decides what a weekly grid row can show, from the answer bound to its source entry. A row ends
 * up either with days or with a note that says why it has none, and the note field tells the two
 * apart. Later steps build on that result: one turns it into a spec for the figures, and one picks
 * the day up to which the whole grid counts.
 */
import { A2UI_ACCESS_DENIED, type A2uiBound, resolveA2uiBoundSource } from '../../contract/bound-answer'
import { type A2uiSurfaceSpec, a2uiSourceEntryOf, isA2uiDerivedDescriptor, ownEntry } from '../../contract/surface-spec'
import { sourceLabelOrId } from '../../data/sources/source-labels'
import {
  A2UI_WEEKLY_GRID_SOURCE_TABLE,
  a2uiWeeklyGridMeasurePolarity,
  a2uiWeeklyGridRatePolarity,
  isA2uiWeeklyGridSource,
  weeklyGridSourceToday,
} from '../../data/sources/weekly-grid-sources'
import type { Polarity } from '../../series/categories/category-series'
import { type GridDay, readA2uiWeeklyGridDays, type WeeklyGridDays } from './grid-days'
import type { WeeklyGridRow } from './read-plan'
import type { GridRowSpec } from './week-figures'

/** What came back for a row, or the note that stands in its place. */
export type ResolvedRow = { readonly row: WeeklyGridRow; readonly source: string | null } & (
  | { readonly note: null; readonly days: WeeklyGridDays; readonly polarity: Polarity | null }
  /** `lastYearDays` for a row that can only be shown for last year. */
  | { readonly note: string; readonly lastYearDays?: WeeklyGridDays }
)

const NO_DAYS: readonly GridDay[] = []

export function resolveRow(row: WeeklyGridRow, spec: A2uiSurfaceSpec, bound: A2uiBound): ResolvedRow {
  const entry = a2uiSourceEntryOf(spec, row.data.path)
  const source = entry && !isA2uiDerivedDescriptor(entry) ? entry.source : null
  // A derived or missing entry has no source to name, so the notes fall back on the row's own
  // label.
  const name = source === null ? row.label : sourceLabelOrId(source)
  const without = (note: string): ResolvedRow => ({ row, source, note })

  const answer = resolveA2uiBoundSource(bound, row.data.path)
  if (!answer) return without(`${name}: no data came back.`)
  if (!answer.ok) return without(refusalNote(answer.error, name, source))
  const days = source !== null && isA2uiWeeklyGridSource(source) ? readA2uiWeeklyGridDays(source, answer.data) : null
  if (!days) return without(`${name}: this data could not be read week by week.`)
  // A payload can be readable and still carry a note on this one measure. Its days then go on as
  // lastYearDays only, so rowSpec finds none for this year.
  const note = days.notes?.get(row.measure)
  if (note !== undefined) return { row, source, note: `${name}: ${note}`, lastYearDays: days }
  return { row, source, note: null, days, polarity: polarityOf(row, source) }
}

function refusalNote(error: string, name: string, source: string | null): string {
  if (error === A2UI_ACCESS_DENIED) return `${name} is not available with your access.`
  const table = source !== null && isA2uiWeeklyGridSource(source) ? A2UI_WEEKLY_GRID_SOURCE_TABLE[source] : null
  // The source's table may have its own wording for an error; otherwise the error is shown as it
  // came.
  const worded = ownEntry(table?.gridRefusals, error) ?? error
  // Wording that already names the source gets no prefix, which would say the name twice. Others
  // do, as in "Shopify orders: bind failed".
  return table?.refusalsNameSource && worded.includes(name) ? worded : `${name}: ${worded}`
}

function polarityOf({ measure, per }: WeeklyGridRow, source: string | null): Polarity | null {
  if (source === null || !isA2uiWeeklyGridSource(source)) return null
  return per ? a2uiWeeklyGridRatePolarity(source, measure, per) : a2uiWeeklyGridMeasurePolarity(source, measure)
}

export function rowSpec(resolved: ResolvedRow): GridRowSpec {
  const { row } = resolved
  const { id, label, kind, measure, per } = row
  const days = resolved.note === null ? resolved.days : null
  const polarity = resolved.note === null ? resolved.polarity : null
  const base = { id, label, polarity }
  // A row with a note, an absent measure and a rate without a divisor all come out as no days,
  // which gives empty cells and not zeros.
  const daysOf = (name: string | undefined) => (name !== undefined && days?.measures.get(name)) || NO_DAYS
  // Ratios are taken as the source reports them, and so are weekly figures. The exception is a
  // rate with a divisor: it is divided here from two measures, even if these come by the week.
  const isReported = kind === 'ratio' || (days?.grain === 'week' && !(kind === 'rate' && per))
  if (isReported) {
    const currency = kind === 'money' ? days?.currency : null
    return { ...base, kind: 'reported', shownAs: kind, weeks: daysOf(measure), ...(currency && { currency }) }
  }
  if (kind === 'rate') return { ...base, kind, numerator: daysOf(measure), denominator: daysOf(per) }
  if (kind === 'count') return { ...base, kind, days: daysOf(measure) }
  // An amount without a currency says nothing.
  if (!days?.currency) return { id, label, polarity: null, kind: 'count', days: NO_DAYS }
  return { ...base, kind, days: daysOf(measure), currency: days.currency }
}

/** The day up to which a grid counts its weeks: the earliest of its sources, so that no row lacks the newest week. */
export function gridToday(resolved: readonly ResolvedRow[], today: () => string): string {
  const sourceDay = ({ source }: ResolvedRow) =>
    source !== null && isA2uiWeeklyGridSource(source) ? weeklyGridSourceToday(source, today()) : today()
  // Rows that have a note don't hold the day back as long as another row was read. If none was,
  // the days of their sources decide.
  const read = resolved.flatMap((row) => (row.note === null ? (row.days.today ?? sourceDay(row)) : []))
  // Dates written year first sort as text in calendar order, so the first is the earliest. The
  // default covers a grid without rows.
  const [earliest = today()] = (read.length > 0 ? read : resolved.map(sourceDay)).toSorted()
  return earliest
}
