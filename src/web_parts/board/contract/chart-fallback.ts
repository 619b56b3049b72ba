/** Why a chart can't show an entry, when nothing more exact is known. */

export type DataViewKind = 'metric' | 'table' | 'trend' | 'sparkline' | 'area' | 'bar' | 'pie' | 'donut'
export type ChartKind = Exclude<DataViewKind, 'metric' | 'table'>

const NO_TIME_AXIS = 'it has no figures over time'
const NO_CATEGORIES = 'it has no categories to compare'

const CAUSES: Readonly<Record<ChartKind, string>> = {
  trend: NO_TIME_AXIS,
  sparkline: NO_TIME_AXIS,
  area: NO_TIME_AXIS,
  bar: NO_CATEGORIES,
  pie: 'it has no parts of one total',
  donut: 'it has no parts of one total',
}

/** For a trend that is offered in place of another chart over time. */
export const TREND_SIBLING_WORDING = 'it has no figures over time to draw as bars'

export function chartFallbackCause(kind: ChartKind, wording: string = CAUSES[kind]): string {
  return `This data can't be drawn this way, because ${wording}.`
}

export function groupedChartFallbackCause(): string {
  return "This data can't be drawn this way, because it doesn't hold these figures for each group."
}

/** Under a table that stands in for a chart. */
export function chartFallbackNoteText(kind: ChartKind): string {
  return shownAsTableNote(`${CAUSES[kind]}.`)
}

export function shownAsTableNote(cause: string): string {
  return `Shown as a table: ${cause}`
}
