/*
 * Holds the sentences that a card over a file shows about the board's dates, and writes day ranges
 * as short text for them. Entries that take a range put it through datasetWindowText, which names
 * a year or month only once if both ends share it. Ends are cut up by character position, so they
 * must be written as "2026-03-14" or "2026-03".
 */
import { mediumUtcDay, shortUtcDay } from '../../../../renderer/shared/dates/utc-day'
import { monthLabel } from '../../contract/board-days'
import { A2UI_BENCHMARK_NOUN, type A2uiBenchmarkKind } from '../../contract/control-values'
import { joinNamesForReader } from '../../series/categories/category-labels'
import type { DayRange } from './tabular-dataset'

/** What a card over a file says of the dates that were picked for the board. */
export const DATASET_WINDOW_COPY = {
  noDateColumn: "These dates don't apply here — this file has no date column, so the dates you pick don't change it.",
  noRows: (range: DayRange) => `This file has no rows for ${datasetWindowText(range)}.`,
  // "that" refers to the range shown, not to the one picked. 'outside' is for a file that lacks
  // days at both ends.
  showingPart: (range: DayRange, side: 'outside' | 'before' | 'after') =>
    `Showing ${datasetWindowText(range)}; the file has no rows ${side === 'outside' ? 'outside those dates' : `${side} that`}.`,
  // Verb and pronoun follow the number of months. The caller leaves this sentence out for an empty
  // list, which would give it no month to name.
  partialMonths: (months: readonly string[]) => {
    const isOne = months.length === 1
    const names = joinNamesForReader(months.map(monthLabel))
    return `This file has monthly rows; ${names} ${isOne ? 'is' : 'are'} only partly inside the dates you picked, so ${isOne ? 'it is' : 'they are'} left out.`
  },
  wholeFile: (covers: DayRange) =>
    `Showing the file's own dates, ${datasetWindowText(covers)} — pick dates to narrow it.`,
  noPreviousRows: (previous: ComparedWindow) =>
    `No comparison — the file has no rows for ${comparedWindowNoun(previous.benchmark)}, ${datasetWindowText(previous)}.`,
  partPrevious: (covered: DayRange, previous: ComparedWindow) =>
    `No comparison — the file only covers ${datasetWindowText(covered)} of ${comparedWindowNoun(previous.benchmark)}, ${datasetWindowText(previous)}.`,
  partCurrent: (covered: DayRange, range: DayRange) =>
    `No comparison — the file only covers ${datasetWindowText(covered)} of this period, ${datasetWindowText(range)}.`,
  monthCut: 'No comparison — this file has monthly rows, and the dates picked cut a month in two.',
  pickDatesToCompare: 'No comparison — pick dates on this board to compare them with the period before.',
  noDateColumnCompare: 'No comparison — this file has no date column.',
  notFollowing: "These dates don't apply here — this card shows the whole file.",
  fixedDates: (range: DayRange) => `These dates don't apply here — this card always shows ${datasetWindowText(range)}.`,
} as const

type ComparedWindow = DayRange & { readonly benchmark: A2uiBenchmarkKind }

/** "Mar 1–14, 2026", "Mar 20 – Apr 2, 2026", "Dec 20, 2025 – Jan 3, 2026". A month "2026-03" reads as its name. */
export function datasetWindowText({ start, end }: DayRange): string {
  // A single day or month reads as one date, not as a range from itself to itself.
  if (start === end) return dayText(start)
  const [from, to] = [shortUtcDay(start), shortUtcDay(end)]
  // Both ends are written in full if shortUtcDay can't read one of them, or if the years differ,
  // as one year at the end would then be wrong for the start.
  if (!from || !to || start.slice(0, 4) !== end.slice(0, 4)) return `${dayText(start)} – ${dayText(end)}`
  // The first seven characters are year and month. Number drops the leading zero: "2026-03-01" to
  // "2026-03-04" gives "Mar 1–4, 2026".
  if (start.slice(0, 7) === end.slice(0, 7)) return `${from}–${Number(end.slice(8, 10))}, ${end.slice(0, 4)}`
  return `${from} – ${to}, ${end.slice(0, 4)}`
}

function dayText(day: string): string {
  return mediumUtcDay(day) ?? monthLabel(day)
}

function comparedWindowNoun(benchmark: A2uiBenchmarkKind): string {
  return A2UI_BENCHMARK_NOUN[benchmark]
}
