/*
 * Opens a share dialog on a press and turns a failure to open it into a note. The dialog is
 * mounted inside an error boundary; when it throws, or calls `onNeedsNewer`, it is unmounted and
 * the note is set. The note goes to `onNote` if the owner passes one, and otherwise appears next
 * to the button.
 */
import { type ComponentType, type ReactNode, useState } from 'react'
import { errorName } from '../../../bridge/error-name'
import { Button } from '../../shared/controls/button'
import { FormError } from '../../shared/fields/form-error'
import { CallIcon } from '../../shared/icons/call-icon'
import { ErrorBoundary } from '../../shared/layout/error-boundary'
import { CORTEX_COPY } from '../cortex-copy'
import type { WebShareDialogProps } from '../cortex-web-parts'

type ShareButtonProps = Pick<WebShareDialogProps, 'target' | 'name' | 'workspaceId'> & {
  WebShareDialog: ComponentType<WebShareDialogProps>
  /** Takes over showing why sharing didn't open. Null clears the note. */
  onNote?: (note: string | null) => void
}

export function ShareButton({ WebShareDialog, onNote, ...subject }: ShareButtonProps) {
  const [open, setOpen] = useState(false)
  const [ownNote, setOwnNote] = useState<string | null>(null)
  // With `onNote` given, `ownNote` stays null and the note isn't shown here as well.
  const setNote = onNote ?? setOwnNote

  function openDialog() {
    setNote(null)
    setOpen(true)
  }
  // Closing also unmounts the boundary with the error it caught, so the next press starts with a
  // fresh one.
  function closeWith(note: string) {
    setOpen(false)
    setNote(note)
  }

  return (
    <>
      <Button variant="secondary" size="bar" aria-haspopup="dialog" onClick={openDialog}>
        <CallIcon name="share" className="size-4" />
        {CORTEX_COPY.share}
      </Button>
      {open && (
        <ShareLoadFailed onFailed={() => closeWith(CORTEX_COPY.shareFailed)}>
          <WebShareDialog
            {...subject}
            onClose={() => setOpen(false)}
            onNeedsNewer={() => closeWith(CORTEX_COPY.shareNeedsNewer)}
          />
        </ShareLoadFailed>
      )}
      {ownNote && (
        <div className="order-last w-full">
          <FormError>{ownNote}</FormError>
        </div>
      )}
    </>
  )
}

/**
 * Catches what the dialog throws while it loads or renders. Errors in its event handlers don't
 * reach a React boundary. The fallback is empty because `onFailed` makes the parent remove the
 * dialog and show the note.
 */
function ShareLoadFailed({ onFailed, children }: { onFailed: () => void; children: ReactNode }) {
  function report(error: unknown) {
    console.error('cortex.share_failed', { error: errorName(error) })
    onFailed()
  }
  return (
    <ErrorBoundary onError={report} fallback={() => null}>
      {children}
    </ErrorBoundary>
  )
}
