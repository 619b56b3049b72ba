import { PRIOR_YEAR_GAP_COPY, TREND_COMPARISON_MODE_COPY } from './trend-copy'
import type { TrendComparisonPoint, TrendSeries, TrendWindow } from './trend-series'

/** What last year has for one period. `missing` is the server's word for why it has nothing. */
export type Counterpart = {
  readonly label: string | null
  readonly missing: string | null
  readonly value: number | null
}

/** Nothing was there to ask for: last year has no such week, or can't be read that far back at once. */
const NOTHING_TO_READ: ReadonlySet<string> = new Set(['no_such_week', 'outside_range'])

/** Lays last year beside a series. `counterparts` has one entry for each of its points. */
export function withPriorYear(
  series: TrendSeries,
  counterparts: readonly (Counterpart | null)[],
  windows: { readonly current: TrendWindow | null; readonly prior: TrendWindow | null },
): TrendSeries {
  const gapReasons = new Set<string>()
  const points = counterparts.map((counterpart): TrendComparisonPoint => {
    if (counterpart && counterpart.label !== null && counterpart.value !== null) {
      return { label: counterpart.label, value: counterpart.value }
    }
    gapReasons.add(counterpart ? (counterpart.missing ?? 'blank') : 'not_returned')
    return { label: null, value: null }
  })
  const copy = TREND_COMPARISON_MODE_COPY.prior_year
  const labels = points.flatMap(({ label }) => label ?? [])
  const [startDate, endDate] = [labels[0], labels.at(-1)]
  if (startDate === undefined || endDate === undefined) {
    return { ...series, comparisonUnavailable: priorYearGapNote(gapReasons, copy.empty) }
  }
  const comparison = {
    mode: 'prior_year',
    label: copy.label,
    window: windows.prior ?? { startDate, endDate },
    points,
  } as const
  const { current, prior } = windows
  return { ...series, comparison: current && prior ? { ...comparison, currentWindow: current } : comparison }
}

export function priorYearGapNote(reasons: ReadonlySet<string>, fallback: string): string {
  if (reasons.size === 0 || [...reasons].some((reason) => !NOTHING_TO_READ.has(reason))) return fallback
  return reasons.has('outside_range') ? PRIOR_YEAR_GAP_COPY.outsideRange : PRIOR_YEAR_GAP_COPY.noSuchWeek
}

export function windowBetween(since: unknown, until: unknown): TrendWindow | null {
  const hasBoth = typeof since === 'string' && typeof until === 'string' && since !== '' && until !== ''
  return hasBoth ? { startDate: since, endDate: until } : null
}
