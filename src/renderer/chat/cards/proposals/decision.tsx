/*
 * Draws the buttons with which a waiting proposal is approved, rejected or opened for editing, and
 * the form that asks why it is rejected. Decision takes its labels and a possible block from
 * decisionWords, then either calls the proposal at once or opens a form through setForm or
 * openSlackDraft. The typed reason lives in the proposal's state: RejectForm gets it as a prop and
 * writes changes back with setForm. What looks busy follows state.running.
 */
import { type ProposalAction, REJECT_REASON_MAX_LENGTH } from '../../../../bridge/chat/proposal-action'
import { cx } from '../../../shared/cx'
import { EDIT_COPY, PROPOSAL_COPY } from './proposal-copy'
import { CardButton, CardField, CardForm, FORM_FIELD_CLASS, type ProposalEditing } from './proposal-editing'
import { useCardLook } from './proposal-frame'
import { slackApproveTitle } from './slack-draft-copy'

/** The buttons of a waiting proposal. Somebody who may not approve may still reject. */
export function Decision({ proposal, state, action }: ProposalEditing) {
  const { body } = action
  const inPanel = useCardLook() === 'panel'
  const words = decisionWords(action)
  // The action's own block comes first. Without one, approving is held while the unconfirmed
  // revision is the one shown, and once a different revision is shown the two no longer match and
  // the block falls away.
  const block = words.blocked ?? (state.unconfirmedRevision === action.revision ? EDIT_COPY.reloadReason : null)
  const shared = { state, size: inPanel ? 'form' : 'small' } as const

  // For a Slack body the press opens the draft and approves nothing yet. useCardFocus looks for
  // data-opens="draft" when that form closes, to put the focus back here.
  const approve = (
    <CardButton
      {...shared}
      variant="primary"
      data-opens="draft"
      data-tip={body?.kind === 'slack' ? slackApproveTitle(body.draft) : undefined}
      busy={state.running === 'approve'}
      disabledReason={block}
      onClick={() => (body?.kind === 'slack' ? proposal.openSlackDraft() : proposal.approve())}
    >
      {words.approve}
    </CardButton>
  )
  // A self-confirmed action is dropped at once with a null reason; otherwise the form opens with
  // an empty one.
  const reject = (
    <CardButton
      {...shared}
      data-opens="reject"
      busy={state.running === 'reject'}
      onClick={() => (action.selfConfirm ? proposal.reject(null) : proposal.setForm({ kind: 'reject', reason: '' }))}
    >
      {words.reject}
    </CardButton>
  )
  const edit = body?.kind === 'recap' && (
    <CardButton
      {...shared}
      data-opens="recap"
      className="col-span-2"
      onClick={() =>
        proposal.setForm({
          kind: 'recap',
          subject: body.draft.subject,
          body: body.draft.markdown,
          recipient: body.draft.recipient,
        })
      }
    >
      {EDIT_COPY.edit}
    </CardButton>
  )
  // The order in the markup is also the tab order. In the panel's grid Edit fills the first row,
  // with Reject and Approve below it.
  return (
    <div className="flex flex-col gap-2">
      {inPanel ? (
        <div className="grid grid-cols-2 gap-2">
          {edit}
          {reject}
          {approve}
        </div>
      ) : (
        <div className="flex flex-wrap gap-2">
          {approve}
          {reject}
          {edit}
        </div>
      )}
      {block && <p className="text-muted type-caption">{block}</p>}
    </div>
  )
}

/**
 * Scorecards are settled first, so selfConfirm and approveWaitsOn have no say in their words.
 */
export function decisionWords({ actionType, selfConfirm, approveBlocked, approveWaitsOn, body }: ProposalAction) {
  if (body?.kind === 'scorecard') {
    const reasons = body.boardCreate ? PROPOSAL_COPY.buildBlockedReason : PROPOSAL_COPY.saveBlockedReason
    return {
      approve: body.boardCreate ? PROPOSAL_COPY.buildBoard : PROPOSAL_COPY.save,
      reject: PROPOSAL_COPY.discard,
      blocked: approveBlocked && reasons[approveBlocked],
    }
  }
  const approve = selfConfirm ? PROPOSAL_COPY.confirmApply : PROPOSAL_COPY.approve
  // Used only when approveBlocked is empty: a guest facing a recap without a recipient reads
  // "Guests can't approve this."
  const waiting = approveWaitsOn && PROPOSAL_COPY.recapRecipientMissing
  return {
    approve: actionType === 'create_slide_deck' ? PROPOSAL_COPY.generateDeck : approve,
    reject: selfConfirm ? PROPOSAL_COPY.cancel : PROPOSAL_COPY.reject,
    blocked: approveBlocked ? PROPOSAL_COPY.blockedReason[approveBlocked] : waiting,
  }
}

export function RejectForm({ proposal, state, action, reason }: ProposalEditing & { readonly reason: string }) {
  const { reasonRequired, running } = state
  // Spaces count as no reason. CardForm sets noValidate, so `required` alone won't stop a submit
  // and onSubmit has to test this itself. An optional reason of "  " is sent as null.
  const isMissing = reasonRequired && !reason.trim()
  const confirmLabel = action.body?.kind === 'scorecard' ? PROPOSAL_COPY.discard : PROPOSAL_COPY.rejectConfirm
  return (
    <CardForm
      label={confirmLabel}
      onSubmit={() => isMissing || proposal.reject(reason.trim() || null)}
      onClose={proposal.closeForm}
    >
      <CardField label={reasonRequired ? PROPOSAL_COPY.reasonRequired : PROPOSAL_COPY.reasonLabel}>
        {(control) => (
          <textarea
            {...control}
            data-first-field
            dir="auto"
            rows={2}
            maxLength={REJECT_REASON_MAX_LENGTH}
            required={reasonRequired}
            readOnly={running !== null}
            value={reason}
            onChange={({ target }) => proposal.setForm({ kind: 'reject', reason: target.value })}
            className={cx(FORM_FIELD_CLASS, 'resize-y')}
          />
        )}
      </CardField>
      <div className="flex flex-wrap gap-2">
        <CardButton
          state={state}
          type="submit"
          variant="primary"
          busy={running === 'reject'}
          disabledReason={isMissing ? PROPOSAL_COPY.reasonRequired : null}
        >
          {confirmLabel}
        </CardButton>
        <CardButton state={state} onClick={proposal.closeForm}>
          {PROPOSAL_COPY.cancelReject}
        </CardButton>
      </div>
    </CardForm>
  )
}
