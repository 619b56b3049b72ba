import { useEffect, useState } from 'react'
import type { CallListPage } from '../../../../bridge/calls/call-list'
import { MINUTE_MS } from '../../../../bridge/time/time-units'

/** The notetaker is let in some time after the start. */
const MAY_JOIN_MS = 10 * MINUTE_MS
/** Longer timers may be late after sleep. */
const LONGEST_TIMER_MS = MINUTE_MS

/** Whether the notetaker should be joining one of these meetings now, so that its call may appear in the list. */
export function useMeetingBegins(comingUp: CallListPage['comingUp'] | undefined): boolean {
  const [now, setNow] = useState(Date.now)
  const starts = (comingUp ?? []).map(({ scheduledStartISO }) => Date.parse(scheduledStartISO))
  const next = Math.min(...starts.flatMap((start) => [start, start + MAY_JOIN_MS]).filter((moment) => moment > now))
  // biome-ignore lint/correctness/useExhaustiveDependencies: a timer that ended early is followed by the next.
  useEffect(() => {
    if (!Number.isFinite(next)) return
    const timer = setTimeout(() => setNow(Date.now()), Math.min(Math.max(0, next - Date.now()), LONGEST_TIMER_MS))
    return () => clearTimeout(timer)
  }, [next, now])
  return starts.some((start) => start <= now && now < start + MAY_JOIN_MS)
}
