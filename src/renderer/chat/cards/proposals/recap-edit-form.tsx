/*
 * Edits a recap proposal's subject, body and, where it has one, its recipient address before
 * saving. The form state belongs to the parent: each keystroke goes out through proposal.setForm
 * and comes back as the form prop. On each render recapSaveBlocked compares that form with the
 * stored draft, and its answer both holds back the submit and gives the save button its disabled
 * reason. While state.running is set, the fields turn read-only but stay on screen.
 */
import { EMAIL_SHAPE } from '../../../../bridge/chat/email-shape'
import type { RecapDraft } from '../../../../bridge/chat/proposal-body'
import { cx } from '../../../shared/cx'
import type { RecapForm } from './create-proposal'
import { EDIT_COPY } from './proposal-copy'
import { CardButton, CardField, CardForm, FORM_FIELD_CLASS, type ProposalEditing } from './proposal-editing'
import { EditProblemLine } from './proposal-frame'

/**
 * Matches the entity as typed text, in either case. The real non-breaking space character needs no
 * handling, since trim() already removes it.
 */
const NBSP = /&nbsp;/gi

type Props = ProposalEditing & { readonly form: RecapForm; readonly draft: RecapDraft }

export function RecapEditForm({ proposal, state, form, draft }: Props) {
  const busy = state.running !== null
  // Null means the form may be saved. Otherwise it is the sentence shown to the person, so one
  // value serves as both test and message.
  const blocked = recapSaveBlocked(draft, form)
  // Shared props for the three controls. The change handler spreads the current form, so editing
  // one field keeps the other two.
  const field = (name: 'subject' | 'body' | 'recipient') => ({
    value: form[name] ?? '',
    readOnly: busy,
    onChange: ({ target }: { target: { value: string } }) => proposal.setForm({ ...form, [name]: target.value }),
  })
  return (
    <CardForm label={EDIT_COPY.edit} onSubmit={() => blocked || proposal.saveRecap(form)} onClose={proposal.closeForm}>
      <CardField label={EDIT_COPY.subject}>
        {(control) => (
          <input
            type="text"
            {...control}
            {...field('subject')}
            data-first-field
            dir="auto"
            aria-invalid={!form.subject.trim()}
            className={FORM_FIELD_CLASS}
          />
        )}
      </CardField>
      {form.recipient !== null && (
        <CardField
          label={EDIT_COPY.clientEmail}
          hint={EDIT_COPY.recipientNote}
          error={isBadAddress(form.recipient) ? EDIT_COPY.recipientInvalid : null}
        >
          {(control) => (
            <input
              type="text"
              inputMode="email"
              spellCheck={false}
              {...control}
              {...field('recipient')}
              placeholder={EDIT_COPY.recipientPlaceholder}
              className={FORM_FIELD_CLASS}
            />
          )}
        </CardField>
      )}
      <CardField label={EDIT_COPY.body} hint={EDIT_COPY.bodyHint}>
        {(control) => (
          <textarea
            {...control}
            {...field('body')}
            dir="auto"
            rows={8}
            className={cx(FORM_FIELD_CLASS, 'resize-y font-mono')}
          />
        )}
      </CardField>
      <EditProblemLine problem={state.notice} />
      {blocked && blocked !== EDIT_COPY.recipientInvalid && <p className="text-muted type-caption">{blocked}</p>}
      <div className="flex flex-wrap gap-2">
        <CardButton state={state} type="submit" variant="primary" busy={busy} disabledReason={blocked}>
          {busy ? EDIT_COPY.saving : EDIT_COPY.save}
        </CardButton>
        <CardButton state={state} onClick={proposal.closeForm}>
          {EDIT_COPY.cancel}
        </CardButton>
      </div>
    </CardForm>
  )
}

/** Why the form can't be saved. An empty address can. */
export function recapSaveBlocked(draft: RecapDraft, { subject, body, recipient }: RecapForm): string | null {
  if (!subject.trim()) return EDIT_COPY.subjectEmpty
  // A body of "&nbsp; &nbsp;" turns into three spaces, trims to nothing and counts as empty. The
  // replacement is only for this test; the body itself keeps its entities.
  if (!body.replace(NBSP, ' ').trim()) return EDIT_COPY.bodyEmpty
  if (recipient !== null && isBadAddress(recipient)) return EDIT_COPY.recipientInvalid
  // Only the recipient is trimmed here, so a space added after the address is no change, while one
  // added to the subject is. A null recipient stays null and so differs from an empty string.
  const isSame = subject === draft.subject && body === draft.markdown && (recipient?.trim() ?? null) === draft.recipient
  return isSame ? EDIT_COPY.nothingChanged : null
}

const isBadAddress = (typed: string) => typed.trim() !== '' && !EMAIL_SHAPE.test(typed.trim())
