import { isRecord } from '../../contract/bound-answer'
import { dayOfEpoch, epochDay, MOST_PERIODS } from '../weeks/calendar-days'
import {
  TREND_COMPARISON_MODES,
  type TrendComparison,
  type TrendComparisonMode,
  type TrendWindow,
} from './trend-series'

/** Where the server puts its second read, of the earlier period, beside a daily report. */
export const TREND_PRIOR_PERIOD_KEY = 'trendPriorPeriod'

export type TrendPriorPeriod = {
  readonly mode: TrendComparisonMode
  readonly currentWindow: TrendWindow | null
  readonly priorWindow: TrendWindow | null
  /** The most days that either read holds. 0 when the payload doesn't say. */
  readonly rowLimit: number
  /** The second read's own payload. */
  readonly report: unknown
}

export type DayPoint = { readonly label: string; readonly value: number }

export function readTrendPriorPeriod(payload: unknown): TrendPriorPeriod | null {
  const record = isRecord(payload) ? payload[TREND_PRIOR_PERIOD_KEY] : null
  if (!isRecord(record)) return null
  const mode = TREND_COMPARISON_MODES.find((known) => known === record.mode)
  if (!mode) return null
  const { rowLimit } = record
  return {
    mode,
    currentWindow: readWindow(record.currentWindow),
    priorWindow: readWindow(record.priorWindow),
    rowLimit: typeof rowLimit === 'number' && Number.isInteger(rowLimit) && rowLimit > 0 ? rowLimit : 0,
    report: record.report ?? null,
  }
}

/**
 * Every day of a window's last `mostDays` days, with 0 where no point stands. Two grids of one length pair their days by
 * the distance from the end. Nothing when a point or the window is no day, or for too long a time.
 */
export function fillDayGrid(
  points: readonly DayPoint[],
  { startDate, endDate }: TrendWindow,
  mostDays: number,
): DayPoint[] | null {
  const [first, last] = [epochDay(startDate), epochDay(endDate)]
  const isGrid = first !== null && last !== null && first <= last && mostDays >= 1
  const length = isGrid ? Math.min(last - first + 1, Math.floor(mostDays)) : 0
  if (!isGrid || length > MOST_PERIODS || points.some(({ label }) => epochDay(label) === null)) return null
  const values = new Map(points.map(({ label, value }) => [label, value]))
  return Array.from({ length }, (_, index) => {
    const label = dayOfEpoch(last - length + 1 + index)
    return { label, value: values.get(label) ?? 0 }
  })
}

/**
 * "2026-03-01 – 2026-03-07 vs 2026-02-22 – 2026-02-28".
 *
 * @public
 */
export function trendComparisonWindowsText(
  points: readonly { readonly label: string | null }[],
  priorPoints: readonly { readonly label: string | null }[],
  comparison?: TrendComparison,
): string {
  if (comparison?.currentWindow && priorPoints.length > 0) {
    const { currentWindow, window } = comparison
    return `${rangeText(currentWindow.startDate, currentWindow.endDate)} vs ${rangeText(window.startDate, window.endDate)}`
  }
  const [current, prior] = [points, priorPoints].map((side) => {
    const labels = side.flatMap(({ label }) => label || [])
    return rangeText(labels[0] ?? '', labels.at(-1) ?? '')
  })
  return current && prior ? `${current} vs ${prior}` : (current ?? '')
}

function readWindow(value: unknown): TrendWindow | null {
  if (!isRecord(value)) return null
  const { startDate, endDate } = value
  return typeof startDate === 'string' && typeof endDate === 'string' ? { startDate, endDate } : null
}

function rangeText(first: string, last: string): string {
  return !last || last === first ? first : `${first} – ${last}`
}
