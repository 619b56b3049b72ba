/*
 * Renders what came of a brief's update check: a finished run, one that takes too long, or a
 * failed one. Each body picks a sentence and at most one main action, and leaves the work to
 * callbacks from its parent. For a finished run the number of findings decides first, then whether
 * they were overwritten, then whether saving is paused.
 */
import { FoundationButton } from '../../kit/controls/foundation-button'
import type { AgentRun } from '../../runs/agent-run'
import { CheckAgainButton, type CheckAgainProps } from '../../runs/views/result-cards'
import { AlertIcon, CheckIcon, ClockIcon, IntegrationsLink, ResultRow } from '../../runs/views/result-row'
import { COPY } from '../../runs/views/run-copy'

const findings = (count: number) => (count === 1 ? 'finding' : 'findings')
const them = (count: number) => (count === 1 ? 'it' : 'them')
/**
 * 1 gives "1 new finding is", 3 gives "3 new findings are".
 */
const newFindingsAre = (count: number) => `${count} new ${findings(count)} ${count === 1 ? 'is' : 'are'}`

/**
 * `outOfSync` and `conflict` are looked up by the value of `BriefRecovery`, so these keys and that
 * type must change together.
 */
const BRIEF_RUN_COPY = {
  added: (count: number) => `Added ${count} recent ${findings(count)} to your Brief.`,
  noneAdded: 'No new findings were added to your Brief.',
  overwritten: (count: number) =>
    `The ${count} recent ${findings(count)} added to your Brief ${count === 1 ? 'was' : 'were'} overwritten when you kept your version. Check for updates again to re-add ${them(count)}.`,
  outOfSync: (count: number) =>
    `${newFindingsAre(count)} ready, but your Brief is out of sync. Use the notice above to reload and bring ${them(count)} in — your unsaved changes will be lost.`,
  conflict: (count: number) =>
    `${newFindingsAre(count)} ready, but your Brief has a conflicting unsaved change. Use the notice above to reload and keep ${them(count)} — keeping your version overwrites ${them(count)}.`,
  showUpdates: 'Show updates',
  checkForUpdatesAgain: 'Check for updates again',
  handoff:
    'Still checking — this is taking longer than usual. It keeps running in the background; check again in a moment.',
}

/**
 * Keyed by a run's `errorCategory`. A category without an entry here would leave the row without a
 * label.
 */
const ERROR_SENTENCES = {
  connector_source:
    "We couldn't finish checking for updates — the manager agent couldn't reach one of its integrations. Reconnect it in Settings → Integrations, then try again.",
  model_gateway: "We couldn't finish checking for updates — the model service didn't respond. Please try again.",
  our_side: "We couldn't finish checking for updates — something went wrong on our side. Please try again.",
}

/** Why the brief's saving is paused, if it is. */
export type BriefRecovery = 'none' | 'outOfSync' | 'conflict'

type ReadyProps = {
  readonly findingsEmitted: number
  readonly recovery: BriefRecovery
  /**
   * Looked at before `recovery`, so it wins when both apply.
   */
  readonly findingsOverwritten: boolean
  readonly onShowUpdates: () => void
  readonly onCheckAgain: () => void
}

export function BriefReadyBody({ findingsEmitted: count, recovery, ...props }: ReadyProps) {
  // With nothing found there is nothing to lose or bring in, so this comes before the warnings. A
  // count of 0 ends here even while saving is paused.
  if (count <= 0) return <ResultRow icon={<CheckIcon />} label={BRIEF_RUN_COPY.noneAdded} />
  // These findings are no longer in the brief, so the button offers a new check instead of showing
  // them.
  if (props.findingsOverwritten) {
    return (
      <ResultRow icon={<AlertIcon />} label={BRIEF_RUN_COPY.overwritten(count)}>
        <FoundationButton size="sm" onClick={props.onCheckAgain}>
          {BRIEF_RUN_COPY.checkForUpdatesAgain}
        </FoundationButton>
      </ResultRow>
    )
  }
  // 'none' is ruled out here, so the value is a key of the copy. With 2 findings, 'outOfSync'
  // starts "2 new findings are ready". The row has no button, as its sentence points to the notice
  // above.
  if (recovery !== 'none') return <ResultRow icon={<AlertIcon />} label={BRIEF_RUN_COPY[recovery](count)} />
  return (
    <ResultRow icon={<CheckIcon />} label={BRIEF_RUN_COPY.added(count)}>
      <FoundationButton size="sm" onClick={props.onShowUpdates}>
        {BRIEF_RUN_COPY.showUpdates}
      </FoundationButton>
    </ResultRow>
  )
}

export function BriefHandoffBody(props: CheckAgainProps) {
  return (
    <ResultRow icon={<ClockIcon />} label={BRIEF_RUN_COPY.handoff}>
      <CheckAgainButton {...props} />
    </ResultRow>
  )
}

type ErrorProps = {
  /** Why the check didn't start. It wins over whatever the run says. */
  readonly dispatchError: string | null
  /**
   * Null when there is no run to show, as after a failed start.
   */
  readonly result: AgentRun | null
  readonly onRetry: () => void
}

export function BriefErrorBody({ dispatchError, result, onRetry }: ErrorProps) {
  // Without a run or a category the fault is described as being on our side, which blames no
  // integration.
  const category = result?.errorCategory ?? 'our_side'
  // The link to the integrations needs both conditions: a check that never started says nothing
  // about a connector, even if an older run's result is still at hand.
  return (
    <ResultRow icon={<AlertIcon />} label={dispatchError ?? ERROR_SENTENCES[category]}>
      <FoundationButton size="sm" onClick={onRetry}>
        {COPY.tryAgain}
      </FoundationButton>
      {dispatchError === null && category === 'connector_source' && <IntegrationsLink />}
    </ResultRow>
  )
}
