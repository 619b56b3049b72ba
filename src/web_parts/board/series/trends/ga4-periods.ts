import { isCalendarDate } from '../weeks/calendar-days'

/** Google Analytics names a period by a code of digits, year first: "20260301", "202603", "202610". */

const DAY_CODE = /^(\d{4})(\d\d)(\d\d)$/
const MONTH_OR_WEEK_CODE = /^(\d{4})(\d\d)$/

/** "2026-03-01", "2026-03" or "2026 wk 9". A code of any other dimension comes back as it is. */
export function formatGa4PeriodLabel(code: string, dimension: string | null): string {
  if (dimension === 'date' || dimension === null) return ga4DayLabel(code) ?? code
  const [, year, part] = MONTH_OR_WEEK_CODE.exec(code) ?? []
  if (!year || !part) return code
  if (dimension === 'yearMonth') return `${year}-${part}`
  return dimension === 'isoYearIsoWeek' || dimension === 'yearWeek' ? `${year} wk ${Number(part)}` : code
}

/** The day that a code names, or nothing when there is no such day. */
export function ga4DayLabel(code: string): string | null {
  const day = DAY_CODE.exec(code)?.slice(1).join('-')
  return day && isCalendarDate(day) ? day : null
}

/** The digits of one dimension all have the same width, so their order is the order in time. */
export function compareGa4PeriodCodes(a: string, b: string): number {
  if (a === b) return 0
  return a < b ? -1 : 1
}
