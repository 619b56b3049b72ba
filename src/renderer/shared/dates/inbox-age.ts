import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../bridge/time/time-units'

/** "just now", "5m ago", "3h ago", "2d ago", and after a week the UTC day. Null for a time that can't be read. */
export function inboxAge(createdAt: string, now: number): string | null {
  const created = new Date(createdAt)
  const ageMs = now - created.getTime()
  if (Number.isNaN(ageMs)) return null
  if (ageMs < MINUTE_MS) return 'just now'
  if (ageMs < HOUR_MS) return `${Math.floor(ageMs / MINUTE_MS)}m ago`
  if (ageMs < DAY_MS) return `${Math.floor(ageMs / HOUR_MS)}h ago`
  if (ageMs < 7 * DAY_MS) return `${Math.floor(ageMs / DAY_MS)}d ago`
  return created.toISOString().slice(0, 10)
}
