/*
 * Asks for confirmation before signing out, and says so if a recording would stop. The first press
 * saves what it can and looks for text that would be lost; if anything remains, the dialog stays
 * open with a warning, and the next press goes ahead. A failed sign-out also keeps it open, with
 * its message. Closing forgets both the error and the warning.
 */
import { useId, useRef, useState } from 'react'
import { runAuthAction } from '../../account/use-auth-actions'
import { Button } from '../../shared/controls/button'
import { FormError } from '../../shared/fields/form-error'
import { useLeaveGuard } from '../../shared/navigation/leave-guard'
import { DialogContent } from '../../shared/overlays/dialog-content'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { useKeptPages } from '../../shared/reads/kept-pages'
import { createHeldTexts } from '../../shared/unsent/held-texts'
import { saveBeforeSignOut } from '../save-page'
import { holdsTypedText } from '../window-report/window-report'

const SIGN_OUT_DIALOG_COPY = {
  title: 'Sign out of Vemra?',
  recording: 'The call that is being recorded stops recording.',
  unsaved: "Something isn't saved yet. Sign out again to leave it behind.",
  cancel: 'Cancel',
  signOut: 'Sign out',
  signingOut: 'Signing out…',
}

type SignOutDialogProps = {
  open: boolean
  /** A call is being recorded, or about to be. */
  recording: boolean
  onClose: () => void
}

export function SignOutDialog({ open, recording, onClose }: SignOutDialogProps) {
  const id = useId()
  const guard = useLeaveGuard()
  // Undefined without kept pages; the check for held texts is then passed over.
  const heldTexts = useKeptPages()?.of(createHeldTexts)
  const signOutRef = useRef<HTMLButtonElement>(null)
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState<string | null>(null)
  // Kept apart from error, which each press clears: the second press still has to know that the
  // warning was given.
  const [warned, setWarned] = useState(false)

  // Used for cancelling and after success. Resetting warned means that the next opening checks for
  // unsaved work again.
  function close() {
    setError(null)
    setWarned(false)
    onClose()
  }

  /** Resolves to the message that keeps the dialog open, or null. */
  async function signOut(): Promise<string | null> {
    // Warn once about unsaved work, such as a message that is half written; a second press signs out anyway.
    if (!warned && (!(await saveBeforeSignOut(guard)) || heldTexts?.any() || holdsTypedText(document.body))) {
      // The next press finds this set and skips all the checks, the attempt to save included.
      setWarned(true)
      return SIGN_OUT_DIALOG_COPY.unsaved
    }
    const answer = await runAuthAction(() => vemra.auth.signOut(true))
    // Any status other than failed counts as done, and the dialog closes.
    return answer.status === 'failed' ? answer.message : null
  }

  // signOut returns its problem as text, so the warning and a failure take the same path: show it,
  // and put the focus on the button that tries again.
  async function onSignOut() {
    setError(null)
    setBusy(true)
    const problem = await signOut()
    setBusy(false)
    if (problem === null) return close()
    setError(problem)
    signOutRef.current?.focus()
  }

  return (
    <ModalDialog
      open={open}
      busy={busy}
      labelledBy={`${id}-title`}
      describedBy={recording ? `${id}-text` : undefined}
      onRequestClose={close}
    >
      <DialogContent
        titleId={`${id}-title`}
        title={SIGN_OUT_DIALOG_COPY.title}
        textId={`${id}-text`}
        text={recording && SIGN_OUT_DIALOG_COPY.recording}
        actions={
          <>
            <Button data-autofocus variant="secondary" size="bar" disabled={busy} onClick={close}>
              {SIGN_OUT_DIALOG_COPY.cancel}
            </Button>
            <Button ref={signOutRef} size="bar" busy={busy} onClick={() => void onSignOut()}>
              {busy ? SIGN_OUT_DIALOG_COPY.signingOut : SIGN_OUT_DIALOG_COPY.signOut}
            </Button>
          </>
        }
      >
        {error && <FormError>{error}</FormError>}
      </DialogContent>
    </ModalDialog>
  )
}
