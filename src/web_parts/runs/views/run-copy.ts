/*
 * Holds the sentences of the run cards and chooses the one that explains a failure.
 * `runErrorSentence` looks at the category first, then at the run's own message, and falls back on
 * a general sentence. Every path takes into account whether changes were staged, because the user
 * would act on a wrong claim about it.
 */
import { counted } from '../../../bridge/counted'
import type { AgentRun } from '../agent-run'

export const COPY = {
  stillWorking: 'Still working…',
  stillWorkingLong: 'Still working. Long calls take several minutes.',
  handoffBody:
    'Still working. Long calls take several minutes. Check again in a moment, or open your Inbox if the results are ready.',
  noOutput: 'No output',
  staged: (count: number) => `${counted(count, 'change is', 'changes are')} waiting for approval in your Inbox.`,
  runInProgress: 'This agent is already running. Try again when that run has finished.',
  askForCredits: 'Ask a workspace owner or admin to add credits.',

  errorOurSide:
    "We couldn't finish this run — something went wrong on our side. No changes were staged. Try again in a moment.",
  errorConnectorSource:
    "The run couldn't reach one of this agent's integrations. No changes were staged. Reconnect it in Settings → Integrations, then try again.",
  errorModelGateway:
    "The model service didn't respond, so this run couldn't finish. No changes were staged. Try again in a moment.",
  // The same three, for a run that did stage changes.
  errorOurSideReason: "We couldn't finish this run — something went wrong on our side. Try again in a moment.",
  errorConnectorSourceReason:
    "The run couldn't reach one of this agent's integrations. Reconnect it in Settings → Integrations, then try again.",
  errorModelGatewayReason: "The model service didn't respond, so this run couldn't finish. Try again in a moment.",
  noChangesStaged: 'No changes were staged.',

  openBilling: 'Open Billing',
  openInbox: 'Open Inbox',
  openIntegrations: 'Open Integrations',
  checkAgain: 'Check again',
  tryAgain: 'Try again',
  viewDetails: 'View details',
}

/**
 * The keys are the reasons themselves: the type and the check below both come from this object, so
 * a new entry extends all three.
 */
export const NOT_STARTED_COPY = {
  out_of_credits: 'This run didn’t start, because your workspace is out of credits.',
  agent_missing: 'This run didn’t start, because the agent no longer exists.',
  agent_budget_exhausted: 'This run didn’t start, because the agent has used up its budget for this month.',
}

export type RunNotStartedReason = keyof typeof NOT_STARTED_COPY

export function isRunNotStartedReason(reason: unknown): reason is RunNotStartedReason {
  // `Object.hasOwn` and not `in`, so that an inherited name such as `toString` doesn't pass as a
  // reason.
  return typeof reason === 'string' && Object.hasOwn(NOT_STARTED_COPY, reason)
}

/** Why a run failed. It never says that nothing was staged when something was. */
export function runErrorSentence(run: AgentRun | null): string {
  // No run, or a run without a count, is treated as having staged nothing.
  const staged = (run?.actionsStaged ?? 0) > 0
  if (run?.errorCategory === 'connector_source') return connectorBody(run.connector, staged)
  if (run?.errorCategory === 'model_gateway') return staged ? COPY.errorModelGatewayReason : COPY.errorModelGateway
  // A run that the server didn't put in a category has stopped by itself, and says why.
  const ownSentence = run?.errorCategory ? null : run?.finalMessage?.trim()
  // The message "Budget reached." becomes "Budget reached. No changes were staged." when nothing
  // was staged, and stays as it is otherwise. An empty or blank message goes on to the general
  // sentence.
  if (ownSentence) return staged ? ownSentence : `${ownSentence} ${COPY.noChangesStaged}`
  return staged ? COPY.errorOurSideReason : COPY.errorOurSide
}

function connectorBody(connector: AgentRun['connector'], staged: boolean): string {
  // Without details of the connector, the sentence speaks of "one of this agent's integrations"
  // and names none.
  if (!connector) return staged ? COPY.errorConnectorSourceReason : COPY.errorConnectorSource
  const { displayName, reason } = connector
  return connectorErrorCopy({ displayName, unreachable: isConnectorUnreachableReason(reason), staged })
}

/**
 * For these two reasons the advice is to reconnect. For another reason the connector is taken as
 * reachable, and the advice is to check it.
 */
const isConnectorUnreachableReason = (reason: string) =>
  reason === 'connection_broken' || reason === 'connection_missing'

function connectorErrorCopy(failure: { displayName: string; unreachable: boolean; staged: boolean }): string {
  const { displayName, unreachable, staged } = failure
  const what = unreachable ? `The run couldn't reach ${displayName}.` : `The run couldn't use ${displayName} for this.`
  const remedy = unreachable
    ? 'Reconnect it in Settings → Integrations, then try again.'
    : 'Check it in Settings → Integrations, then try again.'
  // The note on staging goes between cause and remedy. For an unreachable "Mail" with nothing
  // staged: "The run couldn't reach Mail. No changes were staged. Reconnect it in Settings →
  // Integrations, then try again."
  return (staged ? [what, remedy] : [what, COPY.noChangesStaged, remedy]).join(' ')
}
