/** "5m ago", "3w ago". Null for a time that can't be read. */
export function relativeAge(iso: string | null, now: number): string | null {
  const minutes = Math.floor((now - Date.parse(iso ?? '')) / 60_000)
  if (Number.isNaN(minutes)) return null
  if (minutes < 1) return 'just now'
  if (minutes < 60) return `${minutes}m ago`
  const hours = Math.floor(minutes / 60)
  if (hours < 24) return `${hours}h ago`
  const days = Math.floor(hours / 24)
  if (days < 7) return `${days}d ago`
  if (days < 30) return `${Math.floor(days / 7)}w ago`
  if (days < 365) return `${Math.floor(days / 30)}mo ago`
  return `${Math.floor(days / 365)}y ago`
}
