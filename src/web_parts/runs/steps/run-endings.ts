// The server's safety net ends a run that it takes for lost. Such a run may still write an ending of its own, so it is
// watched for a while longer: the reconciliation window.
import { isFailure, parsePayload, type RunEvent } from './run-event'

export const SAFETY_NET_RECONCILIATION_WINDOW_MS = 120_000

export const isEnding = ({ type }: RunEvent) => type === 'run_end'
const isSafetyNetEnding = (event: RunEvent) => isEnding(event) && parsePayload(event.payload)?.safetyNet === true
export const isFinalRunEnd = (event: RunEvent) => isEnding(event) && !isSafetyNetEnding(event)

/** When the window closes. Null unless the safety net wrote all the endings, one of them with a readable time. */
export function safetyNetReconciliationEnd(events: readonly RunEvent[]): number | null {
  const endings = events.filter(isEnding)
  if (!endings.every(isSafetyNetEnding)) return null
  const times = endings.map(({ ts }) => Date.parse(ts)).filter(Number.isFinite)
  return times.length === 0 ? null : Math.max(...times) + SAFETY_NET_RECONCILIATION_WINDOW_MS
}

/** Settled steps are never read again. */
export function isRunStepsSettled(events: readonly RunEvent[], now: number): boolean {
  return events.some(isEnding) && (safetyNetReconciliationEnd(events) ?? now) <= now
}

/** Null while the run goes on. Errors before the last ending but one belong to an earlier attempt. */
export function deriveTerminalStatus(events: readonly RunEvent[]): 'succeeded' | 'failed' | null {
  const endingIndexes = events.flatMap((event, index) => (isEnding(event) ? [index] : []))
  if (events.slice((endingIndexes.at(-2) ?? -1) + 1).some(isFailure)) return 'failed'
  return endingIndexes.length > 0 ? 'succeeded' : null
}
