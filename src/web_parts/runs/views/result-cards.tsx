/*
 * Draws the cards for how a run ended or why it didn't start. Each is a `ResultRow` with an icon,
 * a sentence from `run-copy` and the actions that help in that case. Staged changes decide much of
 * it: when there are some, the ready and error cards lead to the Inbox.
 */
import { FoundationButton } from '../../kit/controls/foundation-button'
import { OUT_OF_CREDITS_BILLING_PATH, useViewerCanOpenBilling } from '../../runtime/failures/out-of-credits'
import type { AgentRun } from '../agent-run'
import { AlertIcon, CardLink, CheckIcon, ClockIcon, IntegrationsLink, PauseIcon, ResultRow } from './result-row'
import { COPY, NOT_STARTED_COPY, type RunNotStartedReason, runErrorSentence } from './run-copy'

export type CheckAgainProps = { readonly onCheckAgain: () => void; readonly isCheckingAgain: boolean }

export function HandoffCard(props: CheckAgainProps) {
  return (
    <ResultRow icon={<ClockIcon />} label={COPY.handoffBody}>
      <InboxLink />
      <CheckAgainButton {...props} />
    </ResultRow>
  )
}

/**
 * Exported apart from the handoff card, so the same button and busy state can be used elsewhere.
 */
export function CheckAgainButton({ onCheckAgain, isCheckingAgain }: CheckAgainProps) {
  return (
    <FoundationButton size="sm" busy={isCheckingAgain} onClick={onCheckAgain}>
      {COPY.checkAgain}
    </FoundationButton>
  )
}

export function ReadyCard({ result }: { result: AgentRun | null }) {
  const staged = result?.actionsStaged ?? 0
  // A message that is missing, empty or only white space becomes "No output". With staged changes,
  // the card shows their count and leaves the final message out.
  if (staged === 0) return <ResultRow icon={<CheckIcon />} label={result?.finalMessage?.trim() || COPY.noOutput} />
  return (
    <ResultRow icon={<CheckIcon />} label={COPY.staged(staged)}>
      <InboxLink />
    </ResultRow>
  )
}

export function NotStartedCard({ reason }: { reason: RunNotStartedReason }) {
  // The hook is called for every reason, though its answer matters only for `out_of_credits`:
  // hooks have to run in the same order at each render. A viewer who can't open billing is told
  // whom to ask.
  const remedy = useViewerCanOpenBilling() ? (
    <CardLink href={OUT_OF_CREDITS_BILLING_PATH} testId="run-open-billing" label={COPY.openBilling} />
  ) : (
    <p className="text-secondary">{COPY.askForCredits}</p>
  )
  return (
    <ResultRow icon={<PauseIcon />} label={NOT_STARTED_COPY[reason]}>
      {reason === 'out_of_credits' && remedy}
    </ResultRow>
  )
}

export function RunInProgressCard() {
  return <ResultRow icon={<ClockIcon />} label={COPY.runInProgress} />
}

type ErrorCardProps = {
  readonly result: AgentRun | null
  readonly onRetry: () => void
  readonly onViewDetails?: () => void
}

export function ErrorCard({ result, onRetry, onViewDetails }: ErrorCardProps) {
  // A failed run can still have staged changes. Then their count and the Inbox link appear beside
  // the retry, and `runErrorSentence` leaves out that nothing was staged.
  const staged = result?.actionsStaged ?? 0
  // The link to the integrations appears only for `connector_source`, the category whose sentence
  // sends the reader there.
  return (
    <ResultRow icon={<AlertIcon />} label={runErrorSentence(result)}>
      {staged > 0 && <p className="w-full text-secondary">{COPY.staged(staged)}</p>}
      <FoundationButton size="sm" onClick={onRetry}>
        {COPY.tryAgain}
      </FoundationButton>
      {result?.errorCategory === 'connector_source' && <IntegrationsLink />}
      {staged > 0 && <InboxLink />}
      {onViewDetails && (
        <FoundationButton size="sm" onClick={onViewDetails}>
          {COPY.viewDetails}
        </FoundationButton>
      )}
    </ResultRow>
  )
}

function InboxLink() {
  return <CardLink href="/inbox" testId="run-open-inbox" label={COPY.openInbox} />
}
