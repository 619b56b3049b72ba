import { MONTH_ABBREVIATIONS } from '../shared/dates/day-text'

/** "2025-02-03T…" as "3 Feb 2025", the day as written. Empty for anything else. */
export function dayLabel(updatedAt: string): string {
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})/.exec(updatedAt) ?? []
  const name = MONTH_ABBREVIATIONS[Number(month) - 1]
  return name ? `${Number(day)} ${name} ${year}` : ''
}
