import { counted } from '../../../bridge/counted'
import { MINUTE_MS } from '../../../bridge/time/time-units'
import { parseYmd } from './day-text'
import { daysBetween } from './local-day'
import { shortDay } from './local-labels'

/** "just now", "5 minutes ago", "Yesterday", "Mar 5", by the local calendar. Null for a time to come. */
export function relativeInstantLabel(iso: string, now = new Date()): string | null {
  const at = new Date(iso)
  if (!parseYmd(iso) || Number.isNaN(at.getTime()) || at > now) return null

  const days = daysBetween(at, now)
  if (days === 1) return 'Yesterday'
  if (days > 1) return shortDay(at)

  const minutes = Math.floor((now.getTime() - at.getTime()) / MINUTE_MS)
  if (minutes === 0) return 'just now'
  return `${minutes < 60 ? counted(minutes, 'minute') : counted(Math.floor(minutes / 60), 'hour')} ago`
}
