import type { ReactNode } from 'react'
import { localTime } from '../../../bridge/time/local-time'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { currentStepLabel } from '../steps/run-timeline'
import { useRunEvents } from '../steps/use-run-events'
import { Spinner } from './result-row'
import { COPY } from './run-copy'
import { RunProgress } from './run-progress'

const RUN_WATCH_COPY = {
  queuedBehind: 'Waiting for the current run to finish',
  startedAt: (time: string) => `Started at ${time}`,
  stopWatching: 'Stop watching',
  stopWatchingTooltip: 'The run goes on in the background',
}
const LENT_ACCESS_PRIVATE_STEPS_NOTE = 'This run uses somebody else’s access, so only they can see its steps.'

type ChromeProps = {
  readonly elapsedMs: number
  readonly onCancel: () => void
  readonly hideCancel?: boolean
  readonly isQueued?: boolean
  readonly startedAt?: string | null
}

type RunningCardProps = ChromeProps & {
  readonly isLong: boolean
  readonly agentId?: string
  readonly inFlightRunId: string | null
  readonly contentPrivate?: boolean
}

export function RunningCard({ isLong, agentId, inFlightRunId, contentPrivate = false, ...chrome }: RunningCardProps) {
  const fallbackLabel = isLong ? COPY.stillWorkingLong : COPY.stillWorking
  if (agentId && inFlightRunId && !contentPrivate) {
    return <LiveRunningCard key={inFlightRunId} {...chrome} {...{ agentId, inFlightRunId, fallbackLabel }} />
  }
  return (
    <RunningChrome {...chrome} label={fallbackLabel}>
      {contentPrivate && <p className="text-muted type-caption">{LENT_ACCESS_PRIVATE_STEPS_NOTE}</p>}
      {!contentPrivate && agentId && <RunProgress events={[]} status="running" />}
    </RunningChrome>
  )
}

type LiveProps = ChromeProps & {
  readonly agentId: string
  readonly inFlightRunId: string
  readonly fallbackLabel: string
}

function LiveRunningCard({ agentId, inFlightRunId, fallbackLabel, ...chrome }: LiveProps) {
  const { events, isLoading, isLiveStopped } = useRunEvents(agentId, inFlightRunId)
  return (
    <RunningChrome {...chrome} label={currentStepLabel(events) ?? fallbackLabel}>
      <RunProgress status="running" {...{ events, isLoading, isLiveStopped }} />
    </RunningChrome>
  )
}

function RunningChrome(props: ChromeProps & { readonly label: string; readonly children: ReactNode }) {
  return (
    <div className="grid grid-cols-1 gap-3">
      <div className="flex items-start gap-3">
        <span className="flex h-[1lh] shrink-0 items-center">
          <Spinner />
        </span>
        <div className="min-w-0 flex-1">
          <p className="wrap-anywhere">{props.label}</p>
          <p className="text-muted tabular-nums type-caption">
            {props.isQueued ? RUN_WATCH_COPY.queuedBehind : <Elapsed {...props} />}
          </p>
        </div>
        {!props.hideCancel && (
          <FoundationButton size="sm" data-tip={RUN_WATCH_COPY.stopWatchingTooltip} onClick={props.onCancel}>
            {RUN_WATCH_COPY.stopWatching}
          </FoundationButton>
        )}
      </div>
      {props.children}
    </div>
  )
}

function Elapsed({ elapsedMs, startedAt }: ChromeProps) {
  if (!startedAt) return formatElapsed(elapsedMs)
  return (
    <time dateTime={startedAt} data-tip={RUN_WATCH_COPY.startedAt(localTime(startedAt))}>
      {formatElapsed(elapsedMs)}
    </time>
  )
}

/** "8s", "2m 05s". */
function formatElapsed(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / 1_000))
  return seconds < 60 ? `${seconds}s` : `${Math.floor(seconds / 60)}m ${String(seconds % 60).padStart(2, '0')}s`
}
