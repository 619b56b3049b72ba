import { MINUTE_MS, SECOND_MS } from '../../../bridge/time/time-units'

/** "45s", "41m", "2h" or "1h 30m". */
export function formatCallDuration(ms: number): string {
  const minutes = Math.floor(ms / MINUTE_MS)
  if (minutes < 1) return `${Math.round(ms / SECOND_MS)}s`
  const hours = Math.floor(minutes / 60)
  const rest = minutes % 60
  if (hours === 0) return `${rest}m`
  return rest === 0 ? `${hours}h` : `${hours}h ${rest}m`
}
