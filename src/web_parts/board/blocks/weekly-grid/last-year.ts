/*
 * Works out the figures of the same ISO weeks one year earlier, the reason for each gap, and the
 * change from then to now. The resolved rows are first narrowed to what concerns last year, and
 * one set of columns, dated by this year's weeks, serves both years. The lists of rows, reasons
 * and unread flags keep the order of the resolved rows, and the lists within them keep the order
 * of the columns. The later functions turn these into cells, headers, tags and tooltip sentences,
 * so they must be given rows and columns that line up.
 */
import type { WeeklyGridChangeTag } from '../../charts/changes/change-cells'
import { capitalise } from '../../data/labels/field-label'
import { shopifyAnalyticsPriorFailedNote } from '../../data/shopify/shopify-analytics-table'
import { a2uiTrendCompareServes } from '../../data/sources/trend-compare'
import type { Polarity } from '../../series/categories/category-series'
import { PRIOR_YEAR_GAP_COPY } from '../../series/trends/trend-copy'
import { lastYearSpan, sameIsoWeekLastYear, weekNumberLabel } from '../../series/weeks/last-year-weeks'
import { type ChangeFigure, weeklyGridChangeFigure, weeklyGridChangeTag, weeklyGridNoChangeTag } from './changes'
import {
  KLAVIYO_WEEKLY_LAST_YEAR_UNREAD,
  movementWords,
  NO_CHANGE_WORDS,
  TRIPLE_WHALE_PRIOR_YEAR_UNREAD,
  WEEKLY_GRID_LAST_YEAR_COPY,
  WEEKLY_GRID_TOOLTIP_COPY,
  WEEKLY_GRID_YEAR_CHANGE_COPY,
} from './grid-copy'
import type { GridDay, WeeklyGridDays } from './grid-days'
import type { WeeklyGridRow } from './read-plan'
import type { ResolvedRow } from './resolve-row'
import { type BuiltRow, buildWeeklyGrid, formatWeeklyGridCell, type GridRowSpec, type WeekColumn } from './week-figures'

/** The same weeks last year, row by row, and what changed since. */

export type LastYearGrid = {
  /**
   * In the order of the resolved rows, with cells under this year's columns.
   */
  readonly rows: readonly BuiltRow[]
  /** For each row and week: why it has no figure. */
  readonly reasons: readonly (readonly (string | null)[])[]
  /** For each row: last year was asked for, and couldn't be read. */
  readonly unread: readonly boolean[]
  /** Stand under the table, each once. */
  readonly notes: readonly string[]
}

export type LastYearRowView = {
  readonly cells: readonly string[]
  readonly tooltips: readonly string[]
  readonly unread?: true
}

type LastYearInput = {
  readonly row: WeeklyGridRow
  /**
   * Null is treated like a source that can't serve last year.
   */
  readonly source: string | null
  readonly days: WeeklyGridDays | null
  /** Why the whole row has no figures, unless that is about this year alone. */
  readonly note: string | null
}

const NO_DAYS: readonly GridDay[] = []

export function lastYearGrid(resolved: readonly ResolvedRow[], today: string, weeks: number): LastYearGrid {
  const inputs = resolved.map((each): LastYearInput => {
    const { row, source } = each
    // A row without a note has its days, and last year's are taken from them.
    if (each.note === null) return { row, source, days: each.days, note: null }
    // A note about this year needn't spoil last year. If days for last year were kept apart, they
    // are used and the note is dropped; if not, the note explains both years.
    return { row, source, days: each.lastYearDays ?? null, note: each.lastYearDays ? null : each.note }
  })
  const { columns, rows } = buildWeeklyGrid({ today, weeks, rows: inputs.map(weeklyGridLastYearSpec) })
  return {
    rows,
    reasons: inputs.map((input) => weeklyGridLastYearReasons(input, columns)),
    unread: inputs.map((input) => weeklyGridLastYearUnreadNote(input) !== null),
    notes: weeklyGridLastYearNotes(inputs),
  }
}

/**
 * Tells whether the source can be compared with the prior year at all. The figures, the unread
 * note and the reasons all depend on it.
 */
function readsLastYear(source: string | null): boolean {
  return source !== null && a2uiTrendCompareServes('prior_year', source)
}

/**
 * Describes last year's row for the same builder that makes this year's. Figures that weren't
 * served, weren't read or lack the measure become an empty list, so the row is still built and
 * keeps its index.
 */
function weeklyGridLastYearSpec({ row, source, days }: LastYearInput): GridRowSpec {
  const { id, label, kind, measure, per } = row
  const lastYear = readsLastYear(source) && days?.lastYear?.ok ? days.lastYear.measures : null
  const daysOf = (name: string) => lastYear?.get(name) ?? NO_DAYS
  const base = { id, label, polarity: null }
  // Only a rate with a "per" is divided here. A rate without one was reported by the source and
  // goes the way of the other kinds below.
  if (kind === 'rate' && per) return { ...base, kind, numerator: daysOf(measure), denominator: daysOf(per) }
  const currency = kind === 'money' ? days?.currency : null
  return { ...base, kind: 'reported', shownAs: kind, weeks: daysOf(measure), ...(currency && { currency }) }
}

/**
 * Null means one of three things: the source doesn't serve last year, last year isn't in the days,
 * or it was read. Only a read that was tried and failed gives a note, worded by source with the
 * Shopify text as the fallback.
 */
function weeklyGridLastYearUnreadNote({ source, days }: LastYearInput): string | null {
  const lastYear = readsLastYear(source) ? days?.lastYear : undefined
  if (!lastYear || lastYear.ok) return null
  if (source === 'triple_whale.summary') return TRIPLE_WHALE_PRIOR_YEAR_UNREAD
  if (source === 'klaviyo.revenue') return KLAVIYO_WEEKLY_LAST_YEAR_UNREAD
  return shopifyAnalyticsPriorFailedNote(lastYear.busy)
}

function weeklyGridLastYearReasons(input: LastYearInput, columns: readonly WeekColumn[]): (string | null)[] {
  const { row, source, days, note } = input
  // A reason that holds for the whole row wins over those of single weeks. For a source that can't
  // serve last year it is that fact, even if the row has a note of its own.
  const ofAllWeeks = readsLastYear(source)
    ? (note ?? weeklyGridLastYearUnreadNote(input))
    : WEEKLY_GRID_LAST_YEAR_COPY.onlyShopifyAnalytics
  return columns.map(({ weekStart }) => {
    if (ofAllWeeks !== null) return ofAllWeeks
    // Not every week has a counterpart: 2020 has an ISO week 53, while 2019 ends with week 52.
    if (sameIsoWeekLastYear(weekStart) === null) return PRIOR_YEAR_GAP_COPY.noSuchWeek
    const gapReason = days?.lastYear?.ok ? days.lastYear.gapReason : () => null
    // For a divided row either measure can cause the gap. The reason of the measure itself is
    // preferred, then that of "per". Null means that no reason is known.
    return gapReason(row.measure, weekStart) ?? (row.per ? gapReason(row.per, weekStart) : null)
  })
}

function weeklyGridLastYearNotes(inputs: readonly LastYearInput[]): string[] {
  const notes = inputs.flatMap((input) => {
    const unread = weeklyGridLastYearUnreadNote(input)
    return [...(unread === null ? [] : [unread]), ...(input.days?.sourceNotes ?? [])]
  })
  const hasUnable = inputs.some(({ source }) => !readsLastYear(source))
  // The Set drops repeats and keeps the first of each, so three rows with the same failed read
  // give one note. The note on sources that can't be compared comes last.
  return [...new Set([...notes, ...(hasUnable ? [WEEKLY_GRID_LAST_YEAR_COPY.onlyShopifyAnalytics] : [])])]
}

/**
 * An unread row shows the same words in all its cells, and the tooltips carry the reason.
 */
export function weeklyGridLastYearRow(
  { kind, currency, cells }: BuiltRow,
  columns: readonly WeekColumn[],
  reasons: readonly (string | null)[],
  unread = false,
): LastYearRowView {
  const { lastYearWords, notRead } = WEEKLY_GRID_LAST_YEAR_COPY
  return {
    cells: columns.map((_, index) => (unread ? notRead : formatWeeklyGridCell(cells[index] ?? null, kind, currency))),
    tooltips: columns.map(({ weekStart }, index) => {
      const value = cells[index] ?? null
      const missing = reasons[index] ?? WEEKLY_GRID_TOOLTIP_COPY.noData
      // Only null counts as missing, so a week with a figure of 0 shows that 0 and not a reason.
      const text = value === null ? missing : formatWeeklyGridCell(value, kind, currency)
      return `${weekNumberLabel(weekStart)} ${lastYearWords} (${lastYearSpan(weekStart)}): ${text}`
    }),
    ...(unread && { unread }),
  }
}

export type LastYearHeader = { readonly week: string; readonly lastYear: string; readonly thisYear: string }

export function weeklyGridLastYearHeaders(columns: readonly WeekColumn[]): LastYearHeader[] {
  const { lastYear, thisYear } = WEEKLY_GRID_LAST_YEAR_COPY
  return columns.map(({ weekStart, label }) => ({
    week: weekNumberLabel(weekStart),
    lastYear: `${lastYear}: ${lastYearSpan(weekStart)}`,
    thisYear: `${thisYear}: ${label}`,
  }))
}

/**
 * The cells of both rows and the reasons are read by column index, so all of them must come from
 * the same columns.
 */
export type YearChangeInput = {
  readonly thisYear: BuiltRow
  readonly lastYear: BuiltRow
  readonly columns: readonly WeekColumn[]
  readonly note: string | null
  readonly polarity: Polarity | null
  readonly reasons: readonly (string | null)[]
  readonly unread: boolean
}

/**
 * Either a change with both figures behind it, or the reason why there is none. The tags and the
 * tooltip sentences are both made from this, so they agree.
 */
type YearChangeResult = { readonly column: WeekColumn } & (
  | { readonly kind: 'none'; readonly reason: string }
  | { readonly kind: 'change'; readonly figure: ChangeFigure; readonly current: number; readonly prior: number }
)

/**
 * The order of the tests decides which reason is shown: the row's own note, then an unread last
 * year, then a gap this year, then a gap last year. When both years lack a figure, this year's gap
 * is named.
 */
function weeklyGridYearChangeResults(input: YearChangeInput): YearChangeResult[] {
  const { thisYear, lastYear, columns, note, polarity, reasons, unread } = input
  const { lastYearNoData, thisWeekNoData } = WEEKLY_GRID_YEAR_CHANGE_COPY
  return columns.map((column, index): YearChangeResult => {
    const without = (reason: string) => ({ column, kind: 'none', reason }) as const
    const [current, prior] = [thisYear.cells[index] ?? null, lastYear.cells[index] ?? null]
    const ofLastYear = reasons[index] ?? lastYearNoData
    if (note !== null) return without(note)
    if (unread) return without(ofLastYear)
    if (current === null) return without(thisWeekNoData)
    if (prior === null) return without(ofLastYear)
    const figure = weeklyGridChangeFigure(thisYear.kind, current, prior, polarity, 'percent')
    // A string instead of a figure names a case without a change to show, and is the key to its
    // words.
    return typeof figure === 'string'
      ? without(NO_CHANGE_WORDS[figure])
      : { column, kind: 'change', figure, current, prior }
  })
}

export function weeklyGridYearChangeTags(input: YearChangeInput): WeeklyGridChangeTag[] {
  const { vsLastYear, noChange, lastYearWords, thisYearWords } = WEEKLY_GRID_YEAR_CHANGE_COPY
  return weeklyGridYearChangeResults(input).map((result) => {
    const lead = `${weekNumberLabel(result.column.weekStart)} ${vsLastYear}:`
    if (result.kind === 'none') return weeklyGridNoChangeTag(`${lead} ${noChange} ${result.reason}`)
    const { figure, current, prior } = result
    // Last year's figure comes first, then this year's, the order in which the change is read.
    const figures = `${shownIn(input.thisYear, prior)} ${lastYearWords}, ${shownIn(input.thisYear, current)} ${thisYearWords}`
    return weeklyGridChangeTag(figure, `${lead} ${movementWords(figure)} (${figures}).`)
  })
}

/** What a tooltip of this year says of last year. Nothing where the week itself has no figure. */
export function weeklyGridYearChangeSentences(input: YearChangeInput): (string | null)[] {
  const { vsLastYear, thisWeekNoData } = WEEKLY_GRID_YEAR_CHANGE_COPY
  return weeklyGridYearChangeResults(input).map((result) => {
    // This case is recognised by its text, so the reason given above and the constant here must
    // stay the same one. Other reasons are passed on as the sentence.
    if (result.kind === 'none') return result.reason === thisWeekNoData ? null : result.reason
    return `${capitalise(movementWords(result.figure))} ${vsLastYear} (${shownIn(input.thisYear, result.prior)}).`
  })
}

/**
 * Both years' figures are written in the kind and currency of the row passed in, which is this
 * year's for each caller here.
 */
function shownIn({ kind, currency }: BuiltRow, value: number): string {
  return formatWeeklyGridCell(value, kind, currency)
}
