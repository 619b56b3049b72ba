import { formatClock } from '../../../bridge/time/format-clock'
import { useElapsedSeconds } from './use-elapsed-seconds'

const ELAPSED_COPY = { label: 'Time recorded' }

/** A component of its own, so that nothing else renders every second. */
export function Elapsed({ startedAt }: { startedAt: string }) {
  return (
    <span role="timer" aria-label={ELAPSED_COPY.label} className="text-secondary tabular-nums">
      {formatClock(useElapsedSeconds(startedAt))}
    </span>
  )
}
