import type { WeeklyGridChange, WeeklyGridChangeTag } from '../../charts/changes/change-cells'
import { CHANGE_ARROW, CHANGE_WORD } from '../../contract/change-words'
import type { Polarity } from '../../series/categories/category-series'
import { COMPARISON_COPY } from '../../series/comparison/comparison-copy'
import { type Direction, deltaValence, type Valence } from '../../series/comparison/measure-polarity'
import { a2uiChangePercentText } from '../../series/comparison/movement'
import { lastYearWeeksTouch, weekNumberLabel } from '../../series/weeks/last-year-weeks'
import type { A2uiWeeklyGridRowKind } from '../../spec/catalogue/weekly-grid-nodes'
import {
  movementWords,
  type NO_CHANGE_WORDS,
  WEEKLY_GRID_GAP,
  WEEKLY_GRID_TOOLTIP_COPY,
  WEEKLY_GRID_WEEK_CHANGE_COPY,
} from './grid-copy'
import {
  type BuiltRow,
  EXACT_RATE_FRACTION_DIGITS,
  exactWeeklyGridValue,
  formatWeeklyGridCell,
  rateChangeFigure,
  rateChangeInPoints,
  shownRateSteps,
  type WeekColumn,
} from './week-figures'

/** The marks of a grid's changes. None is worked out beside a missing figure, and each missing one has its reason. */

export type ChangeFigure = { readonly direction: Direction; readonly valence: Valence; readonly magnitude: string }
export type NoChange = keyof typeof NO_CHANGE_WORDS

/** A rate changes by points, and beside another year by percent. */
export function weeklyGridChangeFigure(
  kind: A2uiWeeklyGridRowKind,
  current: number | null,
  prior: number | null,
  polarity: Polarity | null,
  rateChange: 'points' | 'percent' = 'points',
): ChangeFigure | NoChange {
  if (kind === 'rate' && rateChange === 'points') return rateChangeInPoints(current, prior, polarity) ?? 'gap'
  if (current === null || prior === null) return 'gap'
  const [now, before] = kind === 'rate' ? [shownRateSteps(current), shownRateSteps(prior)] : [current, prior]
  if (before === 0) return 'prior-zero'
  if (before < 0) return 'prior-negative'
  const direction = now > before ? 'up' : now < before ? 'down' : 'flat'
  return { direction, valence: deltaValence(direction, polarity), magnitude: weeklyGridPercentFigure(now, before) }
}

function weeklyGridPercentFigure(current: number, prior: number): string {
  return a2uiChangePercentText(current - prior, prior)
}

export function weeklyGridChangeTag(figure: ChangeFigure, tooltip: string): WeeklyGridChangeTag {
  const { direction, valence, magnitude } = figure
  const arrow = CHANGE_ARROW[direction]
  const word = CHANGE_WORD[direction]
  return { kind: 'change', direction, valence, word, arrow, magnitude, text: `${arrow}${magnitude}`, tooltip }
}

export function weeklyGridNoChangeTag(tooltip: string): WeeklyGridChangeTag {
  return { kind: 'none', text: WEEKLY_GRID_GAP, tooltip }
}

/** Each week against the one before. A tag that can't be worked out is left out. */
export function weeklyGridWeekChangeTags(
  { kind, cells, currency }: BuiltRow,
  columns: readonly WeekColumn[],
  polarity: Polarity | null,
  year: 'this-year' | 'last-year' = 'this-year',
): (WeeklyGridChangeTag | null)[] {
  const { vs, lastYear } = WEEKLY_GRID_WEEK_CHANGE_COPY
  return columns.map(({ weekStart }, index) => {
    const before = columns[index - 1]
    if (!before) return null
    if (year === 'last-year' && !lastYearWeeksTouch(before.weekStart, weekStart)) return null
    const [prior, current] = [cells[index - 1] ?? null, cells[index] ?? null]
    const figure = weeklyGridChangeFigure(kind, current, prior, polarity)
    if (typeof figure === 'string') return null
    const weeks = `${weekNumberLabel(weekStart)} ${vs} ${weekNumberLabel(before.weekStart)}`
    const lead = year === 'last-year' ? `${weeks} ${lastYear}` : weeks
    const figures = [prior, current].map((value) => formatWeeklyGridCell(value, kind, currency)).join(' → ')
    return weeklyGridChangeTag(figure, `${lead}: ${movementWords(figure)} (${figures}).`)
  })
}

/** What happened between the newest week and the one before. */
function changeSentence({ change, cells }: BuiltRow, column: number): string {
  const { noPriorColumn, priorWeekNoData, vsWeekBefore } = WEEKLY_GRID_TOOLTIP_COPY
  if (!change) return column === 0 ? noPriorColumn : priorWeekNoData
  if (change.kind === 'points') {
    const [prior = null, current = null] = cells.slice(column - 1, column + 1)
    return prior === null || current === null ? priorWeekNoData : `${rateChangeText(current, prior)} ${vsWeekBefore}.`
  }
  const { comparison } = change
  if (comparison.kind === 'refused') return comparison.reason
  const { movementText, percentText, percentNote, direction } = comparison
  const percent = percentText ? ` (${percentText})` : ''
  const note = percentNote && direction !== 'flat' ? ` (${percentNote})` : ''
  return `${movementText}${percent} ${vsWeekBefore}${note}.`
}

function rateChangeText(current: number, prior: number): string {
  const { direction, magnitude } = rateChangeFigure(current, prior, EXACT_RATE_FRACTION_DIGITS)
  return direction === 'flat' ? COMPARISON_COPY.flat : `${COMPARISON_COPY[direction]} ${magnitude}`
}

/** `yearSentences` has one entry for each week of a grid that compares with last year. */
export function weeklyGridCellTooltips(
  row: BuiltRow,
  columns: readonly WeekColumn[],
  note: string | null,
  yearSentences: readonly (string | null)[] | null,
): string[] {
  const { kind, currency, cells } = row
  return columns.map(({ label }, index) => {
    const value = cells[index] ?? null
    if (value === null) return `${label}: ${WEEKLY_GRID_TOOLTIP_COPY.noData}${note ? `. ${note}` : ''}`
    if (yearSentences) {
      const sentence = yearSentences[index]
      return `${label}: ${formatWeeklyGridCell(value, kind, currency)}${sentence ? `. ${sentence}` : ''}`
    }
    const isNewest = index === columns.length - 1
    const exact = exactWeeklyGridValue(value, kind, currency)
    return `${label}: ${exact}${isNewest ? `. ${changeSentence(row, index)}` : ''}`
  })
}

/** The newest week against the one before, in a column of its own. */
export function weeklyGridChangeCell(
  row: BuiltRow,
  columns: readonly WeekColumn[],
  note: string | null,
): WeeklyGridChange {
  const { change, cells } = row
  const newest = columns.length - 1
  const [current, prior] = [cells[newest] ?? null, cells[newest - 1] ?? null]
  const { newestWeekNoData, vsWeekBefore } = WEEKLY_GRID_TOOLTIP_COPY
  if (note !== null) return noChange(note)
  if (current === null) return noChange(newestWeekNoData)
  if (change?.kind === 'points') return figureCell(change, `${change.text} ${vsWeekBefore}.`)
  const sentence = changeSentence(row, newest)
  if (!change || prior === null || change.comparison.kind === 'refused') return noChange(sentence)
  const { direction, valence, movementText, percentNote } = change.comparison
  if (percentNote) return noChange(`${movementText} ${vsWeekBefore} (${percentNote}).`)
  return figureCell({ direction, valence, magnitude: weeklyGridPercentFigure(current, prior) }, sentence)
}

function noChange(tooltip: string): WeeklyGridChange {
  return { kind: 'none', text: WEEKLY_GRID_GAP, tooltip }
}

function figureCell({ direction, valence, magnitude }: ChangeFigure, tooltip: string): WeeklyGridChange {
  return {
    kind: 'change',
    valence,
    word: CHANGE_WORD[direction],
    glyph: CHANGE_ARROW[direction],
    text: magnitude,
    tooltip,
  }
}
