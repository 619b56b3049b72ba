import { MONTH_ABBREVIATIONS, parseYmd } from './day-text'

const UTC_INSTANT_SHAPE = /^\d{4}-\d\d-\d\dT(\d\d:\d\d)/

/** "Mar 5" for a text that begins with "2025-03-05". The day is read as written, whatever the computer's zone. */
export function shortUtcDay(iso: string): string | null {
  const parts = parseYmd(iso)
  const monthName = parts && MONTH_ABBREVIATIONS[parts.month - 1]
  return monthName ? `${monthName} ${parts.day}` : null
}

/** "Mar 5, 2025". */
export function mediumUtcDay(iso: string): string | null {
  const day = shortUtcDay(iso)
  return day && `${day}, ${iso.slice(0, 4)}`
}

/** "Mar 5, 09:07 UTC". */
export function utcInstantLabel(iso: string): string | null {
  const day = shortUtcDay(iso)
  const time = UTC_INSTANT_SHAPE.exec(iso)?.[1]
  return day && time ? `${day}, ${time} UTC` : null
}
