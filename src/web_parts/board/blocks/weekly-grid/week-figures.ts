import { roundCents } from '../../../kit/rounding'
import { formatMetricValue } from '../../contract/figure-format'
import { evaluateDerivation } from '../../data/derived/derivation'
import type { Polarity } from '../../series/categories/category-series'
import { COMPARISON_COPY, RATE_CHANGE_UNIT } from '../../series/comparison/comparison-copy'
import { type Direction, deltaValence, type Valence } from '../../series/comparison/measure-polarity'
import type { PeriodComparison } from '../../series/comparison/movement'
import { resolveA2uiPeriodComparison } from '../../series/comparison/period-comparison'
import { isCalendarDate } from '../../series/weeks/calendar-days'
import {
  isIsoMonday,
  lastCompleteWeekStarts,
  weekEndOf,
  weekSpanLabel,
  weekStartOf,
} from '../../series/weeks/iso-weeks'
import type { A2uiWeeklyGridRowKind } from '../../spec/catalogue/weekly-grid-nodes'
import { WEEKLY_GRID_GAP } from './grid-copy'
import type { GridDay } from './grid-days'

/** The figures of a grid: one for each row and week. `null` is no figure, which is not zero. */

export type WeekColumn = {
  /** A Monday. */
  readonly weekStart: string
  readonly weekEnd: string
  /** "Mar 2–8". */
  readonly label: string
}

type RowSpecBase = { readonly id: string; readonly label: string; readonly polarity: Polarity | null }
type Days = readonly GridDay[]

/** A row, and what its figures are worked out of. */
export type GridRowSpec = RowSpecBase &
  (
    | { readonly kind: 'count'; readonly days: Days }
    | { readonly kind: 'money'; readonly days: Days; readonly currency: string }
    | { readonly kind: 'rate'; readonly numerator: Days; readonly denominator: Days }
    /** The source reports each week by itself. */
    | {
        readonly kind: 'reported'
        readonly shownAs: A2uiWeeklyGridRowKind
        readonly weeks: Days
        readonly currency?: string
      }
  )

export type PointsChange = {
  readonly kind: 'points'
  readonly points: number
  readonly unit: typeof RATE_CHANGE_UNIT
  readonly direction: Direction
  readonly valence: Valence
  readonly magnitude: string
  readonly text: string
}
export type PeriodChange = { readonly kind: 'period'; readonly comparison: PeriodComparison }

export type BuiltRow = {
  readonly id: string
  readonly label: string
  readonly kind: A2uiWeeklyGridRowKind
  readonly currency?: string
  readonly cells: readonly (number | null)[]
  /** How many figures of the payload belong to no week. */
  readonly skipped: number
  /** Of the newest week against the one before. */
  readonly change: PointsChange | PeriodChange | null
}

type Tally = Pick<BuiltRow, 'cells' | 'skipped'>

const RATE_FRACTION_DIGITS = 1
export const EXACT_RATE_FRACTION_DIGITS = 2
const RATIO_FRACTION_DIGITS = 2
const WEEKLY_GRID_RATIO_SUFFIX = '×'

/** The last whole weeks before `today`, oldest first, with one built row for each spec. */
export function buildWeeklyGrid({
  today,
  weeks,
  rows,
}: {
  readonly today: string
  readonly weeks: number
  readonly rows: readonly GridRowSpec[]
}): { readonly columns: readonly WeekColumn[]; readonly rows: readonly BuiltRow[] } {
  const columns = lastCompleteWeekStarts(today, weeks).map((weekStart) => ({
    weekStart,
    weekEnd: weekEndOf(weekStart),
    label: weekSpanLabel(weekStart),
  }))
  return { columns, rows: rows.map((row) => buildRow(row, columns)) }
}

function buildRow(spec: GridRowSpec, columns: readonly WeekColumn[]): BuiltRow {
  const { id, label, polarity } = spec
  const { cells, skipped } = tallyOf(spec, columns)
  const kind = spec.kind === 'reported' ? spec.shownAs : spec.kind
  const currency = 'currency' in spec ? spec.currency : undefined
  const row = {
    ...{ id, label, kind, skipped, ...(currency !== undefined && { currency }) },
    cells: kind === 'money' ? cells.map((cell) => (cell === null ? null : roundCents(cell))) : cells,
  }
  if (kind !== 'rate') return { ...row, change: periodChange(row, polarity, columns) }
  const [prior = null, current = null] = columns.length < 2 ? [] : cells.slice(-2)
  return { ...row, change: rateChangeInPoints(current, prior, polarity) }
}

function tallyOf(spec: GridRowSpec, columns: readonly WeekColumn[]): Tally {
  if (spec.kind === 'reported') return reportedWeeks(spec.weeks, columns)
  if (spec.kind === 'rate') return tallyRates(spec.numerator, spec.denominator, columns)
  return tallyWeeks(spec.days, columns)
}

/** Adds days up into weeks. Days outside the grid's weeks are left out. */
function tallyWeeks(days: Days, columns: readonly WeekColumn[]): Tally {
  const sums = new Map<string, number | null>(columns.map(({ weekStart }) => [weekStart, null]))
  let skipped = 0
  for (const row of days) {
    const measured = measuredDay(row)
    if (!measured) {
      skipped += 1
      continue
    }
    const week = weekStartOf(measured.day)
    const sum = sums.get(week)
    if (sum !== undefined) sums.set(week, (sum ?? 0) + measured.value)
  }
  return { cells: [...sums.values()], skipped }
}

/** Places figures that the source reports for whole weeks. Two for one week contradict each other, and none is shown. */
function reportedWeeks(weeks: Days, columns: readonly WeekColumn[]): Tally {
  const values = new Map<string, number[]>(columns.map(({ weekStart }) => [weekStart, []]))
  let skipped = 0
  for (const row of weeks) {
    const measured = measuredDay(row)
    if (measured && isIsoMonday(measured.day)) values.get(measured.day)?.push(measured.value)
    else skipped += 1
  }
  const cells = [...values.values()].map((found) => {
    if (found.length > 1) skipped += found.length
    return found.length === 1 ? (found[0] ?? null) : null
  })
  return { cells, skipped }
}

/** The rate of a week is that of its sums. */
function tallyRates(numerator: Days, denominator: Days, columns: readonly WeekColumn[]): Tally {
  const [top, bottom] = [tallyWeeks(numerator, columns), tallyWeeks(denominator, columns)]
  const cells = top.cells.map((value, index) => {
    const per = bottom.cells[index] ?? null
    if (value === null || per === null) return null
    const rate = evaluateDerivation('divide', [
      { value, unit: 'count' },
      { value: per, unit: 'count' },
    ])
    return rate.ok ? rate.result.value : null
  })
  return { cells, skipped: top.skipped + bottom.skipped }
}

/** A number that is too large to be exact is no measure of anything. */
function measuredDay({ day, value }: GridDay): { readonly day: string; readonly value: number } | null {
  const isMeasured = value !== null && Math.abs(value) <= Number.MAX_SAFE_INTEGER
  return isMeasured && isCalendarDate(day) ? { day, value } : null
}

/** The difference of the two rates as they are shown, so that it never contradicts them. */
export function rateChangeInPoints(
  current: number | null,
  prior: number | null,
  polarity: Polarity | null = null,
): PointsChange | null {
  if (current === null || prior === null) return null
  const { direction, magnitude, points } = rateChangeFigure(current, prior, RATE_FRACTION_DIGITS)
  const text = direction === 'flat' ? COMPARISON_COPY.flat : `${COMPARISON_COPY[direction]} ${magnitude}`
  const valence = deltaValence(direction, polarity)
  return { kind: 'points', points, unit: RATE_CHANGE_UNIT, direction, valence, magnitude, text }
}

export function rateChangeFigure(current: number, prior: number, digits: number) {
  const steps = shownRateSteps(current, digits) - shownRateSteps(prior, digits)
  const points = steps / 10 ** digits
  const direction: Direction = steps === 0 ? 'flat' : steps > 0 ? 'up' : 'down'
  const magnitude = `${formatMetricValue(Math.abs(points), 'number', null, digits)} ${RATE_CHANGE_UNIT}`
  return { direction, magnitude, points }
}

/**
 * A rate as its text shows it, in units of its last digit. It is read back from the text, since nothing else rounds like
 * the formatter.
 */
export function shownRateSteps(rate: number, digits = RATE_FRACTION_DIGITS): number {
  const shown = formatMetricValue(rate * 100, 'percent', null, digits).replace(/[,%]/g, '')
  return Math.round(Number(shown) * 10 ** digits)
}

function periodChange(
  { kind, cells, currency }: Pick<BuiltRow, 'kind' | 'cells' | 'currency'>,
  polarity: Polarity | null,
  columns: readonly WeekColumn[],
): PeriodChange | null {
  const [before, newest] = columns.slice(-2)
  const [prior = null, current = null] = cells.slice(-2)
  if (!before || !newest || prior === null || current === null) return null
  // Without a currency, money compares as a plain number.
  const isMoney = kind === 'money' && currency !== undefined
  const periodOf = ({ weekStart, weekEnd }: WeekColumn, gross: number) => {
    return { startDate: weekStart, endDate: weekEnd, gross, currency: (isMoney && currency) || null }
  }
  const comparison = resolveA2uiPeriodComparison(
    {
      currentPeriod: periodOf(newest, current),
      priorPeriod: periodOf(before, prior),
      comparable: true,
      measureUnit: isMoney ? 'money' : 'count',
    },
    '',
  )
  if (comparison.kind === 'refused') return { kind: 'period', comparison }
  return { kind: 'period', comparison: { ...comparison, valence: deltaValence(comparison.direction, polarity) } }
}

export function formatWeeklyGridCell(value: number | null, kind: A2uiWeeklyGridRowKind, currency?: string): string {
  if (value === null) return WEEKLY_GRID_GAP
  switch (kind) {
    case 'count':
      return formatMetricValue(value, 'number')
    case 'money':
      return currency === undefined
        ? formatMetricValue(value, 'number', null, RATIO_FRACTION_DIGITS)
        : formatMetricValue(value, 'currency', currency)
    case 'rate':
      return formatMetricValue(value * 100, 'percent', null, RATE_FRACTION_DIGITS)
    case 'ratio':
      return formatMetricValue(value, 'number', null, RATIO_FRACTION_DIGITS) + WEEKLY_GRID_RATIO_SUFFIX
  }
}

/** For a tooltip. */
export function exactWeeklyGridValue(value: number | null, kind: A2uiWeeklyGridRowKind, currency?: string): string {
  if (value === null || kind !== 'rate') return formatWeeklyGridCell(value, kind, currency)
  return formatMetricValue(value * 100, 'percent', null, EXACT_RATE_FRACTION_DIGITS)
}
