const STEP_MS = 15 * 60_000

export const CADENCES = ['minutes', 'hourly', 'daily', 'weekly', 'monthly'] as const
export type Cadence = (typeof CADENCES)[number]

/** The next run after `now`: on the quarter, on the hour, at `hour`, on Mondays or on the first, by the zone's clock. */
export function nextRun(cadence: Cadence, hour: number, timeZone: string, now: number): string {
  const clock = new Intl.DateTimeFormat('en-GB', {
    timeZone,
    weekday: 'short',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  })
  for (let at = (Math.floor(now / STEP_MS) + 1) * STEP_MS; ; at += STEP_MS) {
    const parts = Object.fromEntries(clock.formatToParts(at).map(({ type, value }) => [type, value]))
    const isOnTheHour = parts.minute === '00'
    const isAtHour = isOnTheHour && Number(parts.hour) === hour
    const runs = {
      minutes: true,
      hourly: isOnTheHour,
      daily: isAtHour,
      weekly: isAtHour && parts.weekday === 'Mon',
      monthly: isAtHour && parts.day === '1',
    }
    if (runs[cadence]) return new Date(at).toISOString()
  }
}
