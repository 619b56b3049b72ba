/*
 * Shows one staged proposal from its first read to its outcome, with the form for the current
 * step. ProposalLive gets the proposal's store and refreshes it; ProposalView subscribes to the
 * store and derives what it draws from the read and the open form. Only a ready read with status
 * 'pending' gives `editing`, on which the forms, the decision and the polling depend. Beside the
 * drawing, usePanelReport tells the draft panel what was read, and useCardFocus keeps the
 * keyboard's place when the step changes.
 */
import { useEffect, useLayoutEffect, useRef, useSyncExternalStore } from 'react'
import { actionTypeLabel } from '../../../../bridge/chat/action-type-labels'
import type { StagedCard } from '../../../../bridge/chat/chat-tool-card'
import type { ProposalAction, ProposalStatus } from '../../../../bridge/chat/proposal-action'
import { RetryButton } from '../../../shared/controls/retry-button'
import type { Tone } from '../../../shared/controls/tone-class'
import { FormError } from '../../../shared/fields/form-error'
import { keyboardStillIn } from '../../../shared/focus/restore-focus'
import { startVisibleInterval } from '../../../shared/reads/start-visible-interval'
import { useDraftPanel } from '../../draft/use-draft'
import { ProposalBodyView } from '../bodies/proposal-body-view'
import { useChatCards } from '../chat-cards'
import { useFocusHandover, useKeptForCard } from '../use-kept-for-card'
import { createProposal, type Proposal, type ProposalRead } from './create-proposal'
import { Decision, RejectForm } from './decision'
import { PROPOSAL_COPY, PROPOSAL_STATUS_WORDS } from './proposal-copy'
import type { ProposalEditing } from './proposal-editing'
import { EditProblemLine, OpenChatInVemra, ProposalFrame, useCardLook } from './proposal-frame'
import { RecapEditForm } from './recap-edit-form'
import { SlackDraftEditor } from './slack-draft-editor'

/**
 * A full Record, so a new status doesn't compile until it has a tone.
 */
const TONES: Record<ProposalStatus, Tone> = {
  pending: 'amber',
  approved: 'amber',
  applying: 'amber',
  needs_account_choice: 'amber',
  applied: 'green',
  failed: 'red',
  rejected: 'gray',
  superseded: 'gray',
  unknown: 'gray',
}
const FINISHED_IN_VEMRA: readonly ProposalStatus[] = ['unknown', 'failed', 'needs_account_choice']

/**
 * Four looks a minute at most, while an import's plan is still null.
 */
const PREVIEW_REFRESH_MS = 15_000

/** A staged proposal, read from the server whenever it is mounted. It polls only for the preview that it promises. */
export function ProposalLive({ card }: { readonly card: StagedCard }) {
  const { actionId } = card
  const { threadId } = useChatCards()
  // The key names both thread and action, so the same action in another thread gets a store of its
  // own.
  const proposal = useKeptForCard(`proposal ${threadId} ${actionId}`, () =>
    createProposal(vemra.chat, threadId, actionId, card.title),
  )
  // The store can already be busy when the card mounts, and then no refresh is started.
  useEffect(() => {
    if (!proposal.get().running) void proposal.refresh()
  }, [proposal])
  return <ProposalView card={card} proposal={proposal} />
}

export function ProposalView({ card, proposal }: { readonly card: StagedCard; readonly proposal: Proposal }) {
  const state = useSyncExternalStore(proposal.subscribe, proposal.get)
  const { read, form } = state
  const action = read.status === 'ready' ? read.action : null
  // Turns null as soon as the status leaves 'pending', which takes away the form and the buttons
  // whatever form.kind still says.
  const editing = action?.status === 'pending' ? { proposal, state, action } : null
  const inPanel = useCardLook() === 'panel'
  // The step is the form's kind while the proposal can be edited, and the read's status otherwise.
  // Loading a pending proposal goes from 'loading' to 'decision'; rejecting it through the form
  // goes from 'reject' to 'ready'.
  const focusProps = useCardFocus(card.actionId, editing ? form.kind : read.status)
  const isPreparing = editing !== null && action?.body?.kind === 'import' && action.body.plan === null
  // What startVisibleInterval returns serves as the cleanup, so the polling ends when the plan
  // arrives, the proposal is decided or the card unmounts.
  useEffect(
    () => (isPreparing ? startVisibleInterval(proposal.lookAgain, PREVIEW_REFRESH_MS) : undefined),
    [proposal, isPreparing],
  )
  usePanelReport(card.actionId, action?.status, editing !== null && form.kind !== 'decision')

  const Title = inPanel ? 'h2' : 'p'
  return (
    <ProposalFrame
      label={action ? actionTypeLabel(action.actionType) : card.label}
      pill={action && pillOf(action)}
      tone={action ? TONES[action.status] : undefined}
      inactive={action ? !editing : read.status === 'not-found'}
      {...focusProps}
    >
      <Title dir="auto" className={inPanel ? 'type-title' : 'type-strong'}>
        {card.title}
      </Title>
      {read.status !== 'ready' && <Unread status={read.status} onRetry={proposal.reload} />}
      {action?.body && <ProposalBodyView body={action.body} editing={editing} fallbackTitle={card.title} />}
      {editing && <OpenForm {...editing} />}
      {!(editing && showsOwnNotice(editing)) && <EditProblemLine problem={state.notice} />}
      {state.problem && <FormError>{state.problem}</FormError>}
      {action && FINISHED_IN_VEMRA.includes(action.status) && <OpenChatInVemra />}
    </ProposalFrame>
  )
}

/**
 * The order of the tests matters: a self-confirmed scorecard that was rejected reads "Cancelled",
 * not "Discarded". The general words come last, after 'unknown' is out of the way.
 */
function pillOf({ status, selfConfirm, body }: ProposalAction): string | null {
  if (status === 'unknown') return null
  if (status === 'rejected' && selfConfirm) return PROPOSAL_COPY.cancelled
  if (body?.kind === 'scorecard' && status === 'applied')
    return body.boardCreate ? PROPOSAL_COPY.built : PROPOSAL_COPY.saved
  if (body?.kind === 'scorecard' && status === 'rejected') return PROPOSAL_COPY.discarded
  return PROPOSAL_STATUS_WORDS[status]
}

function Unread({ status, onRetry }: { status: Exclude<ProposalRead['status'], 'ready'>; onRetry: () => void }) {
  if (status === 'loading') {
    return (
      <p role="status" className="text-muted">
        {PROPOSAL_COPY.loading}
      </p>
    )
  }
  if (status === 'not-found') return <p>{PROPOSAL_COPY.notFound}</p>
  // Failed reads get a retry. The status left over gets none, just the advice to decide in Vemra.
  return (
    <>
      {status === 'failed' ? <FormError>{PROPOSAL_COPY.loadFailed}</FormError> : <p>{PROPOSAL_COPY.decideInVemra}</p>}
      <div className="flex flex-wrap gap-2">
        {status === 'failed' && <RetryButton size="small" onClick={onRetry} />}
        <OpenChatInVemra />
      </div>
    </>
  )
}

/**
 * The form and the body must agree in kind. If a 'draft' form is open but the body isn't a Slack
 * one, the decision buttons show instead of an editor without its draft.
 */
function OpenForm(editing: ProposalEditing) {
  const { form } = editing.state
  const { body } = editing.action
  if (form.kind === 'reject') return <RejectForm {...editing} reason={form.reason} />
  if (form.kind === 'draft' && body?.kind === 'slack')
    return <SlackDraftEditor {...editing} form={form} draft={body.draft} />
  if (form.kind === 'recap' && body?.kind === 'recap')
    return <RecapEditForm {...editing} form={form} draft={body.draft} />
  return <Decision {...editing} />
}

/** An edit's problem stands in the form or under the picker that made it. Once that is gone, the card shows it. */
function showsOwnNotice({ state: { form }, action: { body } }: ProposalEditing): boolean {
  if (body?.kind === 'task') return body.ownerNotice !== null && body.ownerChoice !== null
  // Without a plan, a status field or candidates there is no picker to carry the notice, so the
  // card shows it.
  if (body?.kind === 'import') return Boolean(body.plan?.statusField?.candidates.length)
  return form.kind === 'draft' || form.kind === 'recap'
}

/** The log's lines show what the panel has read. An open form picks its proposal, so that a newer one can't replace it. */
function usePanelReport(actionId: string, status: ProposalStatus | undefined, isFormOpen: boolean) {
  const panel = useDraftPanel()
  // Outside the panel both are undefined and the effects below do nothing, so a card in the log
  // can't change what the panel shows.
  const { report, show } = (useCardLook() === 'panel' && panel) || {}
  useEffect(() => {
    if (status) report?.(actionId, status)
  }, [report, actionId, status])
  useEffect(() => {
    if (isFormOpen) show?.(actionId)
  }, [show, actionId, isFormOpen])
}

/**
 * Props for the card's root. When the control in use goes away with a new `step`, the focus moves to the form's first
 * field, back to the button that opened the form, or else to the card.
 */
function useCardFocus(actionId: string, step: string) {
  // The card's root while the focus is inside it. React's focus and blur events bubble, so a move
  // between two fields clears this and sets it again.
  const inUse = useRef<HTMLElement | null>(null)
  const lastStep = useRef(step)
  // Runs once the new step is in the DOM and before it is painted. lastStep is updated ahead of
  // the early return, or the next change would be compared with an outdated step.
  useLayoutEffect(() => {
    const root = inUse.current
    const left = lastStep.current
    lastStep.current = step
    if (left === step || !root || !keyboardStillIn(root)) return
    // Going from 'reject' back to 'decision' finds the button with data-opens="reject". Going from
    // 'reject' to 'ready' finds neither a field nor a button, and the root takes the focus, which
    // its tabIndex of -1 allows.
    const next = root.querySelector<HTMLElement>(`[data-first-field], [data-opens="${left}"]`) ?? root
    next.focus()
    next.closest('form')?.scrollIntoView?.({ block: 'nearest' }) // With its buttons. Unit tests have no layout.
  }, [step])
  return {
    ref: useFocusHandover(actionId),
    tabIndex: -1,
    onFocus({ currentTarget }: { readonly currentTarget: HTMLElement }) {
      inUse.current = currentTarget
    },
    onBlur() {
      inUse.current = null
    },
  }
}
