import type { BoundTileTrend } from '../../contract/bound-answer'
import { epochDay } from '../weeks/calendar-days'

/** How many days, weeks or months a line covers, from its first label to its last. */
export function a2uiTileTrendSpan(first: string, last: string, grain: BoundTileTrend['grain']): number | null {
  if (grain === 'month') {
    const [from, to] = [monthNumber(first), monthNumber(last)]
    return from === null || to === null ? null : to - from + 1
  }
  const [from, to] = [epochDay(first), epochDay(last)]
  if (from === null || to === null) return null
  return Math.floor((to - from) / (grain === 'week' ? 7 : 1)) + 1
}

function monthNumber(label: string): number | null {
  const parts = /^(\d{4})-(0[1-9]|1[0-2])/.exec(label)
  return parts ? Number(parts[1]) * 12 + Number(parts[2]) : null
}
