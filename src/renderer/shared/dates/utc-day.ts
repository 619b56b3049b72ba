const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

/** "Mar 5" for a text that begins with "2025-03-05". The day is read as written, whatever the computer's zone. */
export function shortUtcDay(iso: string): string | null {
  const [, month, day] = /^\d{4}-(\d\d)-(\d\d)/.exec(iso) ?? []
  const monthName = MONTHS[Number(month) - 1]
  return monthName ? `${monthName} ${Number(day)}` : null
}

/** "Mar 5, 2025". */
export function mediumUtcDay(iso: string): string | null {
  const day = shortUtcDay(iso)
  return day && `${day}, ${iso.slice(0, 4)}`
}
