import { mediumUtcDay, shortUtcDay } from '../../shared/dates/utc-day'

export type DueDay = { readonly shown: string; readonly full: string }

/** The year is left out where it is the call's own. Null when there is no due date, or it is no real day. */
export function dueDayOf({ dueDate }: { readonly dueDate: string | null }, callUtcYear: number | null): DueDay | null {
  if (dueDate === null || !isRenderableDueDate(dueDate)) return null
  const short = shortUtcDay(dueDate)
  const full = mediumUtcDay(dueDate)
  if (!short || !full) return null
  const isCallYear = callUtcYear === null || Number(dueDate.slice(0, 4)) === callUtcYear
  return { shown: isCallYear ? short : full, full }
}

/** `Date` turns 31 April into 1 May, so a real day is one that comes back as it was written. */
function isRenderableDueDate(dueDate: string): boolean {
  return /^\d{4}-\d\d-\d\d$/.test(dueDate) && new Date(dueDate).toJSON()?.startsWith(dueDate) === true
}
