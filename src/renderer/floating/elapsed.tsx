import { formatClock } from '../../bridge/format-clock'
import { useElapsedSeconds } from '../shared/recorder/use-elapsed-seconds'

/** A component of its own, so that nothing else renders every second. */
export function Elapsed({ startedAt }: { startedAt: string }) {
  return (
    <span role="timer" className="text-secondary tabular-nums">
      {formatClock(useElapsedSeconds(startedAt))}
    </span>
  )
}
