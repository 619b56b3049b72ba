const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

/** "2025-02-03T…" as "3 Feb 2025", the day as written. Empty for anything else. */
export function dayLabel(updatedAt: string): string {
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})/.exec(updatedAt) ?? []
  const name = MONTHS[Number(month) - 1]
  return name ? `${Number(day)} ${name} ${year}` : ''
}
