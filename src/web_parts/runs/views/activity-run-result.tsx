/*
 * Picks the one card that fits the phase of a run and frames it. `bodyOf` goes through the phases
 * in order, and each branch returns either the caller's own body or the standard card. What no
 * branch takes ends as an error, so the order of the checks matters.
 */
import type { ReactNode } from 'react'
import type { AgentRun } from '../agent-run'
import type { AgentRunResult } from '../use-agent-run-result'
import { ErrorCard, HandoffCard, NotStartedCard, ReadyCard, RunInProgressCard } from './result-cards'
import { isRunNotStartedReason } from './run-copy'
import { RunningCard } from './running-card'

type Props = {
  readonly state: AgentRunResult
  /** With it, a running card lists the run's steps. */
  readonly agentId?: string
  readonly onViewDetails?: () => void
  readonly hideCancel?: boolean
  /** These replace the card's own bodies. The two refusals can't be replaced. */
  readonly renderRunning?: (elapsedMs: number, isLong: boolean) => ReactNode
  readonly renderHandoff?: () => ReactNode
  readonly renderReady?: (result: AgentRun | null) => ReactNode
  readonly renderError?: (result: AgentRun | null) => ReactNode
}

/** The card for what `useAgentRunResult` returns. */
export function ActivityRunResult(props: Props) {
  // Returns before the frame, so an idle state leaves no empty box on the page.
  if (props.state.phase === 'idle') return null
  return <div className="rounded-card border border-border bg-surface p-3">{bodyOf(props)}</div>
}

function bodyOf({ state, renderRunning, renderHandoff, renderReady, renderError, ...props }: Props): ReactNode {
  const { phase, elapsedMs, result } = state
  if (phase === 'running' || phase === 'runningLong') {
    const isLong = phase === 'runningLong'
    // A body of the caller's gets only the time and the long flag. Cancel and the list of steps
    // belong to the standard card.
    if (renderRunning) return renderRunning(elapsedMs, isLong)
    return (
      <RunningCard
        elapsedMs={elapsedMs}
        isLong={isLong}
        onCancel={state.cancel}
        hideCancel={props.hideCancel}
        agentId={props.agentId}
        inFlightRunId={state.inFlightRunId}
        isQueued={state.isQueued}
        startedAt={state.liveRunStartedAt}
        contentPrivate={state.liveRunContentPrivate}
      />
    )
  }
  if (phase === 'handoff') {
    if (renderHandoff) return renderHandoff()
    return <HandoffCard onCheckAgain={state.checkAgain} isCheckingAgain={state.isCheckingAgain} />
  }
  // Comes before the check of the reason, because this refusal is known by its flag and needs no
  // reason in the result.
  if (phase === 'notRun' && state.runInProgress) return <RunInProgressCard />
  const reason = result?.notStartedReason
  // A `notRun` with a reason that has no copy falls through to the error card below, and doesn't
  // show an empty one.
  if (phase === 'notRun' && isRunNotStartedReason(reason)) return <NotStartedCard reason={reason} />
  if (phase === 'ready') return renderReady ? renderReady(result) : <ReadyCard result={result} />
  // Reached by the `error` phase and by whatever the checks above let through, so `result` may be
  // null here.
  if (renderError) return renderError(result)
  return <ErrorCard result={result} onRetry={state.retry} onViewDetails={props.onViewDetails} />
}
