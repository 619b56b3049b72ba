// The buttons under a reply.
import { useId } from 'react'
import { Button } from '../../../shared/controls/button'
import { isFirstClick } from '../../../shared/controls/is-first-click'
import { OpenInVemra } from '../../../shared/controls/open-in-vemra'
import type { EmailWriteView } from '../data/email-outcomes'
import type { EmailSendGate } from '../data/email-send-gate'
import type { EmailEdit } from '../data/use-email-edit'
import { EMAIL_COPY, EMAIL_EDIT_COPY, EMAIL_SEND_COPY } from '../email-copy'
import { GmailButton } from '../list/mailbox-gate'

/** Tells the editor of a press, which comes before the box loses the focus to it. */
function reportPress(onPress: (pressing: boolean) => void, isWanted: boolean) {
  return {
    onPointerDown: () => onPress(isWanted),
    onPointerLeave: () => onPress(false),
    onPointerCancel: () => onPress(false),
  }
}

export function EmailEditButtons({ edit, write }: { readonly edit: EmailEdit; readonly write: EmailWriteView | null }) {
  const isBusy = write?.status === 'busy'
  // Used only while the box is open: with unsaved text the press throws that text away, without it
  // the press merely closes the box.
  const closeWord = edit.unsaved ? EMAIL_COPY.cancel : EMAIL_EDIT_COPY.done

  function toggle() {
    // The press ends here, since no pointer handler lowers the flag on a normal release. It comes
    // first so that it holds for all three branches below.
    edit.pressCancel(false)
    if (!edit.editing) edit.start()
    else if (edit.unsaved) edit.cancel()
    else edit.done()
  }

  return (
    <>
      {/* One button for all three words, so that it keeps the focus. */}
      <Button
        variant="secondary"
        size="bar"
        disabled={isBusy}
        disabledReason={edit.saving ? EMAIL_EDIT_COPY.waitForSave : null}
        onClick={toggle}
        {...reportPress(edit.pressCancel, edit.editing && edit.unsaved)}
      >
        {edit.editing ? closeWord : EMAIL_EDIT_COPY.edit}
      </Button>
      {(edit.status.status === 'held' || edit.savingHeld) && (
        <Button
          variant="secondary"
          size="bar"
          disabled={isBusy || edit.saving}
          disabledReason={edit.tooLong ? EMAIL_EDIT_COPY.tooLongTitle : null}
          onClick={edit.save}
        >
          {EMAIL_EDIT_COPY.save}
        </Button>
      )}
    </>
  )
}

type SendProps = {
  readonly gate: EmailSendGate
  readonly write: EmailWriteView | null
  readonly webLink: string | null
  readonly gmailLink: string | null
  readonly onSend: () => void
  readonly onPress: (pressing: boolean) => void
  readonly onGmailOpened: () => void
}

export function EmailSend({ gate, write, webLink, gmailLink, onSend, onPress, onGmailOpened }: SendProps) {
  // The paragraph with this id is rendered even when empty, so the live region already exists when
  // a line appears in it. The button points to it only when the gate gives a line.
  const lineId = useId()
  const disabled = gate.status === 'disabled' ? gate : null
  const isBusy = write?.status === 'busy'
  // The kind matters: a busy send keeps the button in its busy look, while a busy discard gives
  // isBusy true and isSending false, which disables it.
  const isSending = isBusy && write.kind === 'send'
  // The problem comes from the gate, or else from the last failed write. In the second case the
  // gate can still be 'ready', and then the Gmail button stands beside the send button as the
  // secondary one.
  const mailbox = gate.status === 'mailbox' ? gate.mailbox : mailboxProblemOf(write)
  return (
    <>
      {(gate.status === 'ready' || disabled) && (
        <Button
          size="bar"
          busy={isSending}
          disabled={isBusy && !isSending}
          disabledReason={disabled?.title}
          aria-describedby={disabled?.line ? lineId : undefined}
          onClick={(event) => isFirstClick(event) && onSend()}
          {...reportPress(onPress, !isBusy && !disabled)}
        >
          {isSending ? EMAIL_SEND_COPY.busy : EMAIL_SEND_COPY.action}
        </Button>
      )}
      {(gate.status === 'elsewhere' || disabled?.openInVemra) && <OpenInVemra href={webLink} size="bar" />}
      {mailbox && (
        <GmailButton
          mailbox={mailbox}
          link={gmailLink}
          onOpen={onGmailOpened}
          variant={gate.status === 'ready' ? 'secondary' : 'primary'}
        />
      )}
      <p id={lineId} aria-live="polite" className="basis-full text-end text-muted type-caption empty:sr-only">
        {gate.status === 'mailbox' ? gate.sentence : disabled?.line}
      </p>
    </>
  )
}

/**
 * Turns the next step of a failed write into the mailbox problem GmailButton takes:
 * 'connect-gmail' becomes 'not-connected'. A write that did not fail, or failed for another
 * reason, gives null and so no Gmail button.
 */
function mailboxProblemOf(write: EmailWriteView | null) {
  if (write?.status !== 'failed') return null
  if (write.next === 'connect-gmail') return 'not-connected'
  return write.next === 'reconnect-gmail' ? 'needs-reconnect' : null
}
