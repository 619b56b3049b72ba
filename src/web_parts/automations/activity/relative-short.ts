import { DAY_MS, HOUR_MS, MINUTE_MS, WEEK_MS } from '../../../bridge/time/time-units'

/** "5m ago". After a week, the UTC day. Empty for a time that can't be read. */
export function relativeShort(time: string, now = Date.now()): string {
  const at = Date.parse(time)
  if (Number.isNaN(at)) return ''
  const passed = now - at
  if (passed < MINUTE_MS) return 'just now'
  if (passed < HOUR_MS) return `${Math.floor(passed / MINUTE_MS)}m ago`
  if (passed < DAY_MS) return `${Math.floor(passed / HOUR_MS)}h ago`
  if (passed < WEEK_MS) return `${Math.floor(passed / DAY_MS)}d ago`
  return new Date(at).toISOString().slice(0, 10)
}
