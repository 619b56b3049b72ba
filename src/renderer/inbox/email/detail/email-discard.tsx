/*
 * Renders the foot of a draft, with a live status line, a discard button and the controls its
 * parent passes in. Pressing discard only opens a question; a confirmed answer closes it and then
 * calls onDiscard. What comes of that returns through the write prop, which decides both the words
 * shown and whether the button is idle, busy, disabled or gone.
 */
import { type ReactNode, useRef, useState } from 'react'
import type { EmailDraft } from '../../../../bridge/inbox/email-drafts'
import { Button } from '../../../shared/controls/button'
import { cx } from '../../../shared/cx'
import { QuestionDialog } from '../../../shared/overlays/question-dialog'
import type { EmailWriteView } from '../data/email-outcomes'
import { EMAIL_COPY, EMAIL_DISCARD_COPY, emailBusyWord, emailDoneWords } from '../email-copy'
import { EmailDone } from '../list/email-row'
import { emailName } from '../list/email-row-text'

type WordsProps = {
  readonly draft: EmailDraft
  readonly write: EmailWriteView | null
  /** No buttons: all that is known of the draft is its write. */
  readonly outcomeOnly: boolean
  /**
   * True while the reply's own controls already show a send in progress, so the foot need not
   * repeat it.
   */
  readonly busyShownByReply: boolean
}
type Props = WordsProps & {
  readonly onDiscard: () => void
  /** The dialog has closed after a discard, and the focus needs a place. */
  readonly onConfirmed: () => void
  /** The draft's other controls. */
  readonly children: ReactNode
}

/** The foot of a draft: what became of its send or discard, and its buttons. */
export function EmailDiscard({ onDiscard, onConfirmed, children, ...words }: Props) {
  const { draft, write, outcomeOnly } = words
  const [isAsking, setAsking] = useState(false)
  // A ref, since returnFocus reads it after the dialog closes and its change needs no render of
  // its own.
  const wasConfirmed = useRef(false)
  const copy = EMAIL_DISCARD_COPY[draft.outcome]
  // A failed write is not among these, so the discard button stays for another try.
  const isGone = outcomeOnly || write?.status === 'done' || write?.status === 'closed'
  const isBusy = write?.status === 'busy'
  const isDiscarding = isBusy && write.kind === 'discard'

  function close(confirmed: boolean) {
    // Set before the dialog closes, because returnFocus uses it to choose between the opener and
    // onConfirmed. A cancel writes false, which also clears an earlier confirmation.
    wasConfirmed.current = confirmed
    setAsking(false)
    if (confirmed) onDiscard()
  }

  return (
    <div className="sticky bottom-0 flex flex-wrap items-center justify-end gap-2 rounded-b-card border-divider bg-surface px-5 py-3 not-first:border-t">
      <div role="status" className="contents">
        <WriteWords {...words} />
      </div>
      {!isGone && (
        <Button
          variant="quiet"
          size="bar"
          className="-ms-3 me-auto"
          busy={isDiscarding}
          disabled={isBusy && !isDiscarding}
          onClick={() => setAsking(true)}
        >
          {isDiscarding ? copy.busy : copy.action}
        </Button>
      )}
      {children}
      <QuestionDialog
        open={isAsking}
        copy={{
          title: copy.confirmTitle,
          text: copy.confirmBody(emailName(draft)),
          cancel: EMAIL_COPY.cancel,
          confirm: copy.action,
        }}
        variant={copy.danger ? 'confirm-delete' : 'primary'}
        onCancel={() => close(false)}
        onConfirm={() => close(true)}
        returnFocus={(opener) => (wasConfirmed.current || !opener?.isConnected ? onConfirmed() : opener.focus())}
      />
    </div>
  )
}

function WriteWords({ draft, write, outcomeOnly, busyShownByReply }: WordsProps) {
  if (!write) return null
  if (write.status === 'failed' || write.status === 'closed') {
    const tone = write.status === 'failed' ? 'text-destructive' : 'text-secondary'
    return <p className={cx('basis-full wrap-anywhere', tone)}>{write.message}</p>
  }
  if (write.status === 'done') {
    return (
      <p className="me-auto flex">
        <EmailDone words={emailDoneWords(write.kind, draft)} />
      </p>
    )
  }
  // Only a send is silenced; a discard still gets its word.
  if (write.kind === 'send' && busyShownByReply && !outcomeOnly) return null
  // With other controls on screen the discard button shows the busy word, so this copy is for
  // screen readers only. With outcomeOnly there is no such button, and the word has to be visible.
  return <p className={outcomeOnly ? 'me-auto text-muted' : 'sr-only'}>{emailBusyWord(write.kind, draft)}</p>
}
