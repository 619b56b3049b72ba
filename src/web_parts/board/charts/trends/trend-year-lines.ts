/*
 * Turns a series with a comparison into what a two-line chart needs: rows, names, a value scale,
 * the ends of both lines and label positions. The names are settled first, because each row writes
 * them into its chip text and its screen reader text. Points are paired with last year's by index,
 * and a missing counterpart stays null from the row through to the scale. The hover anchor works
 * later, from the finished rows, and places the chip in fractions of the plot's width.
 */
import { monthShortLabel } from '../../contract/board-days'
import { CHART_READOUT_SEPARATOR } from '../../series/chart-texts'
import { TREND_COMPARISON_MODE_COPY } from '../../series/trends/trend-copy'
import type { TrendGrain, TrendPoint, TrendSeries } from '../../series/trends/trend-series'
import { formatTrendValue } from '../../series/trends/trend-text'
import { shortUtcMonthDay } from '../../series/weeks/calendar-days'
import { shortWeekLabels } from '../../series/weeks/iso-weeks'
import { WEEK_IN_PROGRESS } from '../../series/weeks/whole-weeks'
import { CHART_AXIS_ALL_TICKS_MAX } from '../plot/chart-constants'
import type { ChartHover } from '../plot/chip-position'
import { type TrendScale, trendScale } from './trend-scale'

/** This year and last year as two lines. */

/** Keeps half of the last label inside the card. */
export const TREND_YEAR_PLOT_RIGHT_MARGIN = 20
/**
 * Also fills the legend of the loading frame, where it holds the space until the real names are
 * known.
 */
export const TREND_YEAR_DEFAULT_NAMES: TrendYearNames = { current: 'This year', prior: 'Last year' }
const TREND_YEAR_LINES_COPY = { selectedPeriod: 'Selected period', noMatch: 'no figure' }

export interface TrendYearNames {
  readonly current: string
  readonly prior: string
}

export interface TrendYearRow {
  readonly label: string
  readonly axisLabel: string
  readonly thisYear: number
  readonly lastYear: number | null
  readonly lastYearLabel: string | null
  readonly inProgress: boolean
  /** For the hover chip. */
  readonly readout: string
  /** For screen readers. */
  readonly reading: string
}

export interface TrendYearLinesView extends TrendScale {
  readonly rows: readonly TrendYearRow[]
  readonly names: TrendYearNames
  readonly thisYearEnd: number
  /** -1 when last year has no values. */
  readonly lastYearEnd: number
  readonly axisTickIndices: readonly number[]
}

/** `today` is a day, "2026-03-02". */
export function trendYearLinesView(series: TrendSeries, today: string): TrendYearLinesView | null {
  if (!series.comparison) return null
  const names = trendYearNames(series, today)
  const labels = series.points.map(({ label }) => label)
  // Falls back to the full labels when the grain isn't a week, or when no short week labels come
  // back.
  const axisLabels = (series.grain === 'week' && shortWeekLabels(labels)) || labels
  const rows = series.points.map((point, index) =>
    trendYearRow(series, point, index, names, axisLabels[index] ?? point.label),
  )
  const lastYear = rows.map((row) => row.lastYear)
  // Both lines go into one scale, so their heights can be compared directly. The last year's end
  // is its last value that isn't null, which may lie before or beyond a gap.
  return {
    rows,
    names,
    ...trendScale(series, [...rows.map((row) => row.thisYear), ...lastYear]),
    thisYearEnd: rows.length - 1,
    lastYearEnd: lastYear.findLastIndex((value) => value !== null),
    axisTickIndices: trendYearAxisTickIndices(rows.length),
  }
}

function trendYearRow(
  series: TrendSeries,
  { label, value, inProgress }: TrendPoint,
  index: number,
  names: TrendYearNames,
  axisLabel: string,
): TrendYearRow {
  // Pairing is by position alone: the comparison's points have to be in the same order and start
  // at the same place as the series' points.
  const prior = series.comparison?.points[index]
  // A prior value of 0 is a real figure and is kept; only a missing or null one becomes a gap.
  const lastYear = prior?.value ?? null
  const lastYearLabel = lastYear === null ? null : (prior?.label ?? null)
  const current = formatTrendValue(value, series) + (inProgress ? ` · ${WEEK_IN_PROGRESS}` : '')
  const last = lastYear === null ? TREND_YEAR_LINES_COPY.noMatch : formatTrendValue(lastYear, series)
  const priorName = (priorLabel: string | null) => (priorLabel ? `${names.prior} (${priorLabel})` : names.prior)
  // The chip gets the short form, such as "Last year (Mar 3)", while the reading below keeps the
  // full label.
  const short = lastYearLabel && trendYearPriorPeriodShort(lastYearLabel, series.grain)
  // Adds the full label only where the axis shows a shorter one: "W12 (2026-03-16)", but never the
  // same text twice.
  const head = axisLabel === label ? label : `${axisLabel} (${label})`
  return {
    label,
    axisLabel,
    thisYear: value,
    lastYear,
    lastYearLabel,
    inProgress: inProgress === true,
    readout: [axisLabel, `${names.current} · ${current}`, `${priorName(short)} · ${last}`].join(
      CHART_READOUT_SEPARATOR,
    ),
    reading: `${head} · ${names.current} ${current} · ${priorName(lastYearLabel)} ${last}`,
  }
}

function trendYearPriorPeriodShort(label: string, grain: TrendGrain | undefined): string {
  return grain === 'month' ? monthShortLabel(label) : shortUtcMonthDay(label)
}

export function trendYearNames(series: TrendSeries, today: string): TrendYearNames {
  // The comparison's own window wins over the labels, which may hold no year. Each end falls back
  // separately.
  const window = series.comparison?.currentWindow
  const first = yearOf(window?.startDate ?? series.points[0]?.label)
  const last = yearOf(window?.endDate ?? series.points.at(-1)?.label)
  // A span from 2025-12-01 to 2026-01-25 has two years, so no single year can name the line. An
  // end without a readable year is treated the same way.
  if (first === null || first !== last) {
    return { current: TREND_YEAR_LINES_COPY.selectedPeriod, prior: TREND_COMPARISON_MODE_COPY.prior_year.label }
  }
  // Seen from a day in 2026, a span within 2024 is named "2024" and "2023".
  return first === yearOf(today) ? TREND_YEAR_DEFAULT_NAMES : { current: String(first), prior: String(first - 1) }
}

/** The year that a period's label names: "2026-03-02", "2026 wk 9", "Mar 2026". */
function yearOf(label: string | undefined): number | null {
  const year = label && /\b\d{4}\b/.exec(label)?.[0]
  return year ? Number(year) : null
}

/** The rows whose labels stand under a chart: the first, the last, and some between them at even steps. */
export function trendYearAxisTickIndices(count: number, max: number = CHART_AXIS_ALL_TICKS_MAX): readonly number[] {
  if (count <= max) return Array.from({ length: Math.max(0, count) }, (_, index) => index)
  const last = count - 1
  // With a max of 7, 30 periods give a last index of 29, a step of 5 and 6 gaps. The max has to be
  // at least 2, since one less than it is the divisor.
  const step = Math.ceil(last / (max - 1))
  const gaps = Math.ceil(last / step)
  // Spreads the gaps over the whole range instead of repeating the step, so the last index is
  // always hit: 4.83, 9.67, 14.5 and so on round to 5, 10, 15, up to 29.
  return Array.from({ length: gaps + 1 }, (_, gap) => Math.round((gap * last) / gaps))
}

/** The chip stands over the middle of the points that it reads. */
export function trendYearHoverAnchor(
  covered: readonly Pick<TrendYearRow, 'readout'>[],
  start: number,
  count: number,
  axisWidth: number,
): ChartHover {
  // Points sit on both edges of the plot, hence the division by one less than the count. Three
  // rows from index 2 out of 6 give (2 + 1) / 5 = 0.6. A single point would divide by zero and is
  // put in the middle.
  return {
    readout: covered.map(({ readout }) => readout).join(CHART_READOUT_SEPARATOR),
    x: 0,
    xFraction: count === 1 ? 0.5 : (start + (covered.length - 1) / 2) / (count - 1),
    xInset: axisWidth,
    xEndInset: TREND_YEAR_PLOT_RIGHT_MARGIN,
    y: 0,
  }
}
