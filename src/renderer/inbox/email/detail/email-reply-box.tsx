/*
 * Shows a drafted reply as plain text, or as a text box while it is being edited, below a line
 * with a short status word. The text and its save state live in the edit object: typing, leaving
 * the box and retrying call into it, and failureOf and statusWord turn its state back into words.
 * A send in progress overrides the status word, since by then the save is no longer the news.
 */
import { type Ref, useEffect, useId, useRef } from 'react'
import type { EmailDraft } from '../../../../bridge/inbox/email-drafts'
import { Button } from '../../../shared/controls/button'
import { Pill } from '../../../shared/controls/pill'
import { cx } from '../../../shared/cx'
import { UNPADDED_FIELD_CLASS } from '../../../shared/fields/field-class'
import type { EmailWriteView } from '../data/email-outcomes'
import type { EmailEdit } from '../data/use-email-edit'
import { EMAIL_COPY, EMAIL_EDIT_COPY, EMAIL_SEND_COPY } from '../email-copy'
import { EmailReplyLines, PlainText } from './email-texts'

type Props = {
  readonly draft: EmailDraft
  readonly edit: EmailEdit
  /**
   * Set by the parent for a write that is busy, done or closed. A failed one leaves the text open
   * to changes.
   */
  readonly locked: boolean
  readonly write: EmailWriteView | null
}

export function EmailReplyBox({ draft, edit, locked, write }: Props) {
  const failureId = useId()
  const failure = failureOf(edit)
  const isSending = write?.status === 'busy' && write.kind === 'send'
  // During a send the line reads as sending, so an earlier save failure must not colour it as an
  // error.
  const isWrong = !isSending && (edit.status.status === 'failed' || failure !== null)
  const boxRef = useRef<HTMLTextAreaElement>(null)
  // Tied to edit.editing alone, so typing does not move the focus again. The box is mounted by the
  // time the effect runs, so the ref is filled.
  useEffect(() => {
    if (edit.editing) boxRef.current?.focus()
  }, [edit.editing])

  /** Its button goes with the failure, so the box takes the focus. */
  function retry() {
    boxRef.current?.focus()
    edit.save()
  }

  return (
    <>
      <div className="flex min-h-5.5 items-center gap-2">
        <span className="text-muted type-label">{EMAIL_COPY.draftReply}</span>
        {draft.edited && <Pill tone="gray">{EMAIL_COPY.edited}</Pill>}
        <span aria-live="polite" className={cx('ms-auto type-caption', isWrong ? 'text-destructive' : 'text-muted')}>
          {isSending ? EMAIL_SEND_COPY.busy : statusWord(edit)}
        </span>
      </div>
      {edit.editing ? (
        <EmailBox ref={boxRef} edit={edit} locked={locked} describedBy={failure === null ? undefined : failureId} />
      ) : (
        <PlainText text={edit.current ? edit.text : draft.draftBody} />
      )}
      <div aria-live="polite" className="flex items-center justify-between gap-3 empty:sr-only">
        {failure !== null && (
          <p id={failureId} className="text-destructive">
            {failure}
          </p>
        )}
        {failure !== null && !edit.tooLong && (
          <Button variant="secondary" size="small" disabled={edit.saving || locked} onClick={retry}>
            {EMAIL_EDIT_COPY.tryAgain}
          </Button>
        )}
      </div>
      {!edit.unsaved && <EmailReplyLines draft={draft} />}
    </>
  )
}

function failureOf({ editing, tooLong, status }: EmailEdit): string | null {
  if (!editing) return null
  // Length comes before the save status because a retry can't help an overlong text; the retry
  // button is hidden in that case.
  if (tooLong) return EMAIL_EDIT_COPY.tooLong
  return status.status === 'failed' ? status.message : null
}

function statusWord({ editing, saving, tooLong, unsaved, status: { status } }: EmailEdit): string | null {
  // 'saved' counts only while nothing newer was typed: status 'saved' with unsaved true gives
  // null, not "Saved".
  const savedWord = status === 'saved' && !unsaved ? EMAIL_EDIT_COPY.saved : null
  if (!editing) return saving ? EMAIL_EDIT_COPY.saving : savedWord
  // In an open box the order is by urgency: an overlong text reads "Not saved" even while a save
  // of it is held or running.
  if (tooLong || status === 'failed') return EMAIL_EDIT_COPY.notSaved
  if (status === 'saving') return EMAIL_EDIT_COPY.saving
  return status === 'held' ? EMAIL_EDIT_COPY.notSavedYet : savedWord
}

type BoxProps = Pick<Props, 'edit' | 'locked'> & {
  readonly describedBy?: string
  readonly ref: Ref<HTMLTextAreaElement>
}

/**
 * A locked box is read-only, not disabled, so it keeps the focus and its text can still be
 * selected. Leaving it calls edit.leaveBox; a pointer press on Cancel or send has been reported by
 * then, as pointer down comes before the blur.
 */
function EmailBox({ edit, locked, describedBy, ref }: BoxProps) {
  return (
    <textarea
      ref={ref}
      dir="auto"
      aria-label={EMAIL_COPY.draftReply}
      aria-describedby={describedBy}
      aria-invalid={edit.tooLong}
      data-saved={edit.kept || undefined}
      readOnly={locked || edit.status.status === 'closed'}
      value={edit.text}
      onChange={(event) => edit.change(event.target.value)}
      onBlurCapture={edit.leaveBox}
      // The margins take back its padding, so that the text stays where it was read.
      className={cx(UNPADDED_FIELD_CLASS, '-mx-2.25 -my-1.25 field-sizing-content min-h-24 resize-none px-2 py-1')}
    />
  )
}
