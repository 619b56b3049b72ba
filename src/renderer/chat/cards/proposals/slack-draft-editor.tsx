/*
 * Shows a Slack draft for reading and editing, and posts it on submit. The text lives in the
 * parent's form state, while the wording and the checks come from slack-draft-copy. Two things
 * hold back posting: a problem with the text, or a draft that changed since it was opened. In the
 * second case a warning and a load button appear, and the keyboard focus is led to that button and
 * then back to the text.
 */
import { useEffect, useId, useRef } from 'react'
import type { SlackDraft } from '../../../../bridge/chat/proposal-body'
import { cx } from '../../../shared/cx'
import { keyboardStillIn } from '../../../shared/focus/restore-focus'
import { BodyWarning } from '../bodies/body-pieces'
import type { SlackForm } from './create-proposal'
import { CardButton, CardField, CardForm, FORM_FIELD_CLASS, type ProposalEditing } from './proposal-editing'
import { EditProblemLine } from './proposal-frame'
import {
  SLACK_DRAFT_COPY,
  slackChangedMessage,
  slackCloseTitle,
  slackCountText,
  slackDestinationLine,
  slackLoadLatestFirst,
  slackPostBusyLabel,
  slackPostButtonLabel,
  slackPostLabel,
  slackTextProblem,
} from './slack-draft-copy'

type Props = ProposalEditing & { readonly form: SlackForm; readonly draft: SlackDraft }

/** A Slack proposal is approved only through this editor, which shows the words exactly as they would be posted. */
export function SlackDraftEditor({ proposal, state, form, draft }: Props) {
  const { text, isChanged } = form
  const fieldRef = useRef<HTMLTextAreaElement>(null)
  const loadRef = useRef<HTMLButtonElement>(null)
  // Ties the problem line to the textarea, so that a screen reader reads it along with the field's
  // own hint.
  const problemId = useId()
  const busy = state.running !== null
  // Compared with the text this form started from, not with the draft prop, which may have moved
  // on. Typing the old words back makes the form unedited again, and the length limit no longer
  // applies.
  const edited = text !== form.base.text
  const textProblem = slackTextProblem(text, edited, draft)
  // A problem with the text is named first, even when the draft has also changed. Once the text is
  // in order, the stale draft becomes the reason.
  const blocked = textProblem ?? (isChanged ? slackLoadLatestFirst(draft) : null)
  const destination = slackDestinationLine(draft)
  const fullLabel = slackPostLabel(draft)
  // May be shorter than the full label. When the two differ, the button carries the full one as
  // its tip, so the destination can still be read there.
  const label = slackPostButtonLabel(draft)

  // Runs after the commit in which the load button appears, so its ref is already set. It depends
  // on isChanged alone: typing doesn't run it again and pull the focus out of the textarea.
  useEffect(() => {
    if (isChanged && keyboardStillIn(fieldRef.current?.form)) loadRef.current?.focus()
  }, [isChanged])

  function loadLatest() {
    proposal.openSlackDraft()
    // The load button goes away once the form is no longer marked as changed, and focus left on it
    // would be lost. The textarea stays mounted throughout.
    fieldRef.current?.focus()
  }

  return (
    <CardForm label={fullLabel} onSubmit={() => blocked || proposal.postSlackDraft(form)} onClose={proposal.closeForm}>
      <p className="text-secondary">
        {destination.before}
        <strong className="text-primary type-strong">{destination.name}</strong>
        {destination.after}
      </p>
      <div role="status" className="empty:sr-only">
        {isChanged && <BodyWarning>{slackChangedMessage(draft)}</BodyWarning>}
      </div>
      {isChanged && (
        <CardButton ref={loadRef} state={state} onClick={loadLatest} className="self-start">
          {SLACK_DRAFT_COPY.loadLatest}
        </CardButton>
      )}
      <CardField label={SLACK_DRAFT_COPY.message} hint={slackCountText(text.length, edited, draft)}>
        {(control) => (
          <textarea
            {...control}
            ref={fieldRef}
            data-first-field
            dir="auto"
            rows={6}
            aria-invalid={textProblem !== null}
            aria-describedby={cx(control['aria-describedby'], textProblem && problemId)}
            readOnly={busy}
            value={text}
            onChange={({ target }) => proposal.setForm({ ...form, text: target.value })}
            className={cx(FORM_FIELD_CLASS, 'resize-y')}
          />
        )}
      </CardField>
      {textProblem && (
        <p id={problemId} className="text-destructive type-caption">
          {textProblem}
        </p>
      )}
      <EditProblemLine problem={state.notice} />
      <div className="flex flex-wrap gap-2">
        <CardButton
          state={state}
          type="submit"
          variant="primary"
          data-tip={label === fullLabel ? undefined : fullLabel}
          busy={busy}
          disabledReason={blocked}
        >
          {busy ? slackPostBusyLabel(draft) : label}
        </CardButton>
        <CardButton state={state} data-tip={slackCloseTitle(draft)} onClick={proposal.closeForm}>
          {SLACK_DRAFT_COPY.closeDraft}
        </CardButton>
      </div>
    </CardForm>
  )
}
