import { readWholeWeeks } from '../weeks/whole-weeks'
import type { TrendSeries } from './trend-series'

/** Marks the week that isn't over yet, and adds what the payload says of its weeks. */
export function withWholeWeeks(series: TrendSeries | null, payload: unknown): TrendSeries | null {
  const weeks = series && readWholeWeeks(payload)
  if (!weeks) return series
  const { notes, inProgressWeek } = weeks
  const points = series.points.map((point) =>
    point.label === inProgressWeek ? { ...point, inProgress: true as const } : point,
  )
  return notes.length > 0 ? { ...series, points, notes } : { ...series, points }
}
