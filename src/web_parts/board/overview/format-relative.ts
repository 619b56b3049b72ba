/** "just now", "5m ago", "3h ago", "12d ago": rounded, and never a date. Empty for an unreadable time. */
export function formatRelative(time: string, now = Date.now()): string {
  const then = Date.parse(time)
  if (Number.isNaN(then)) return ''
  const minutes = Math.round((now - then) / 60_000)
  if (minutes < 1) return 'just now'
  if (minutes < 60) return `${minutes}m ago`
  const hours = Math.round(minutes / 60)
  return hours < 24 ? `${hours}h ago` : `${Math.round(hours / 24)}d ago`
}
