/*
 * Offers a check for updates on a space's brief and shows its result under the button.
 * `useAgentRunResult` starts the run and follows it, `ActivityRunResult` picks the state to draw,
 * and the bodies from `brief-run-bodies` fill it. A start that fails takes a side path:
 * `startCheck` puts its sentence into `dispatchError`, which the error body prefers to anything
 * the run says. Showing the findings reloads the page, so unsaved text is asked about first.
 */
import { useState } from 'react'
import { webReload } from '../../../renderer/shared/web/web-signals'
import { FoundationButton } from '../../kit/controls/foundation-button'
import type { StartAcknowledgement } from '../../runs/run-requests'
import { type AgentRunOptions, useAgentRunResult } from '../../runs/use-agent-run-result'
import { ActivityRunResult } from '../../runs/views/activity-run-result'
import { describeWriteFailure } from '../../runtime/failures/describe-failure'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { webFetch } from '../../runtime/relay/web-fetch'
import { briefApiPath } from '../brief-requests'
import { useConfirmDiscard } from '../saving/brief-conflict-notice'
import { BriefErrorBody, BriefHandoffBody, BriefReadyBody, type BriefRecovery } from './brief-run-bodies'

const MANAGER_COPY = {
  label: 'Run Manager Agent',
  check: 'Check for updates',
  checking: 'Checking…',
  run: (agentName: string) => `Run ${agentName}`,
  noAgent: 'No agents available — hire one first',
  startFailed: "Couldn't start the check.",
  maybeStarted: 'No answer came. The check may have started.',
  leadsOnly: 'Only Space leads can run the manager agent.',
}
const SHOW_UPDATES_DISCARD_MESSAGE = 'Showing the updates reloads the brief, and your unsaved text will be lost.'

type Props = {
  readonly spaceId: string
  /** Null when the space has no agent to run. */
  readonly agentId: string | null
  /**
   * Used for the tooltip alone. Without it there is no tooltip.
   */
  readonly agentName?: string | null
  /**
   * Whether the editor holds unsaved text. It goes into the question before a reload.
   */
  readonly editorDirty?: boolean
  readonly recovery?: BriefRecovery
  /** The person kept their own version over one that held new findings. */
  readonly findingsOverwritten?: boolean
  readonly onDismissFindingsOverwrite?: () => void
  /**
   * Replaces the requests and the timing, as the tests do. A given `dispatcher` takes the place of
   * `startCheck`, and then `dispatchError` stays null.
   */
  readonly overrides?: Pick<AgentRunOptions, 'dispatcher' | 'fetcher' | 'intervalMs' | 'softenMs' | 'capMs' | 'now'>
}

/** "Check for updates": runs the agent that adds recent findings to a space's brief, and shows what came of it. */
export function RunManagerAgentButton(props: Props) {
  const { spaceId, agentId, agentName, overrides } = props
  // Left out, these mean a saved editor, no pause in saving and nothing overwritten.
  const { editorDirty = false, recovery = 'none', findingsOverwritten = false } = props
  // Kept apart from the run's state, which has no room for a sentence.
  const [dispatchError, setDispatchError] = useState<string | null>(null)
  const confirmDiscardUnsavedChanges = useConfirmDiscard()
  // The agent serves all of the workspace's spaces, so only this one's runs count.
  const run = useAgentRunResult({
    ...overrides,
    agentId: agentId ?? '',
    spaceId,
    dispatcher: overrides?.dispatcher ?? ((id) => startCheck(spaceId, id, setDispatchError)),
  })

  // The old sentence goes first. It would otherwise still win over the result of the new run if
  // that failed for another reason.
  function start() {
    setDispatchError(null)
    void run.runNow()
  }
  // For a check that begins afresh. The note about overwritten findings belongs to the last
  // result, and left standing it would describe the new findings as overwritten too. A retry after
  // an error calls `start` directly and leaves the note.
  function check() {
    props.onDismissFindingsOverwrite?.()
    start()
  }
  async function showUpdates() {
    // Nothing happens unless the answer is yes, so the result stays and can be opened again.
    if (await confirmDiscardUnsavedChanges(editorDirty, SHOW_UPDATES_DISCARD_MESSAGE)) webReload()
  }

  // The result floats under the button without moving the page, and its box is hidden while it has
  // no content. A run that names no number of findings counts as 0 and reads as none added.
  return (
    <div className="relative inline-flex">
      <FoundationButton
        aria-label={MANAGER_COPY.label}
        data-tip={agentName ? MANAGER_COPY.run(agentName) : undefined}
        busy={run.isPolling}
        disabledReason={agentId === null ? MANAGER_COPY.noAgent : null}
        onClick={check}
      >
        {run.isPolling ? MANAGER_COPY.checking : MANAGER_COPY.check}
      </FoundationButton>
      <div className="absolute top-full right-0 z-20 mt-1 w-80 rounded-card shadow-float empty:hidden">
        <ActivityRunResult
          state={run}
          hideCancel
          renderReady={(result) => (
            <BriefReadyBody
              findingsEmitted={result?.findingsEmitted ?? 0}
              recovery={recovery}
              findingsOverwritten={findingsOverwritten}
              onShowUpdates={showUpdates}
              onCheckAgain={check}
            />
          )}
          renderHandoff={() => <BriefHandoffBody onCheckAgain={run.checkAgain} isCheckingAgain={run.isCheckingAgain} />}
          renderError={(result) => <BriefErrorBody dispatchError={dispatchError} result={result} onRetry={start} />}
        />
      </div>
    </div>
  )
}

/** Passes on no refusal code, so a 409 is an ordinary failed start. */
async function startCheck(
  spaceId: string,
  agentId: string,
  onFailure: (sentence: string) => void,
): Promise<StartAcknowledgement> {
  // A failure is returned, not thrown: `onFailure` gets the sentence and the caller gets `ok:
  // false`.
  try {
    const response = await webFetch(`${briefApiPath('space', spaceId)}/run-manager-agent`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ agentId }),
      cache: 'no-store',
    })
    // A refusal is thrown to join the failures of the request itself, so one `catch` words them
    // both.
    if (!response.ok) throw await RequestFailure.fromResponse(response)
    return { ok: true, status: response.status }
  } catch (error) {
    const options = { context: 'spaces.brief.run_manager_agent', overrides: { permission: MANAGER_COPY.leadsOnly } }
    // The two sentences separate a start that failed from one whose answer got lost and which may
    // be running.
    onFailure(describeWriteFailure(MANAGER_COPY.startFailed, MANAGER_COPY.maybeStarted, error, options))
    // 0 stands for a failure without an HTTP status, such as a request that got no response.
    return { ok: false, status: error instanceof RequestFailure ? error.status : 0 }
  }
}
