/*
 * Asks for confirmation before a document is deleted or taken out of one place, and offers the
 * general dialog that both are built on. The caller owns the write and hands in its state; the
 * dialog turns that into a busy button or a failure message. Nothing here closes the dialog after
 * a success, so the caller has to do that or unmount it.
 */
import { type ReactNode, useId } from 'react'
import { Button } from '../../../shared/controls/button'
import type { ButtonVariant } from '../../../shared/controls/button-class'
import { FormError } from '../../../shared/fields/form-error'
import { DialogContent } from '../../../shared/overlays/dialog-content'
import { ModalDialog } from '../../../shared/overlays/modal-dialog'
import { CORTEX_COPY } from '../../cortex-copy'
import { type CortexChangeState, failureOf } from '../../use-cortex-change'
import { DOCUMENT_COPY as COPY } from '../document-copy'
import type { useDeleteDocument } from '../use-document-writes'

/**
 * The part of a write that the dialog needs: what to show, and how to clear it. Starting the write
 * goes through `confirm.run` instead.
 */
type Change = { readonly state: CortexChangeState; readonly reset: () => void }

type DeleteProps = {
  open: boolean
  title: string
  deletion: ReturnType<typeof useDeleteDocument>
  onCancel: () => void
}

export function DeleteDocumentDialog({ open, title, deletion, onCancel }: DeleteProps) {
  return (
    <ChangeDialog
      open={open}
      title={COPY.deleteTitle}
      text={COPY.deleteText(title)}
      change={deletion}
      confirm={{
        label: CORTEX_COPY.delete,
        busyLabel: CORTEX_COPY.deleting,
        variant: 'confirm-delete',
        run: () => void deletion.remove(),
      }}
      onCancel={onCancel}
    />
  )
}

/**
 * There is no `open` here: this dialog is open for as long as it is mounted, through the default
 * in `ChangeDialog`.
 */
type RemoveProps = { title: string; removing: Change; onConfirm: () => void; onCancel: () => void }

export function RemoveFromPlaceDialog({ title, removing, onConfirm, onCancel }: RemoveProps) {
  return (
    <ChangeDialog
      title={COPY.removeTitle}
      text={COPY.removeText(title)}
      change={removing}
      confirm={{ label: COPY.removeConfirm, busyLabel: COPY.removing, run: onConfirm }}
      onCancel={onCancel}
    />
  )
}

type ChangeDialogProps = {
  /**
   * Leave it out when mounting and unmounting do the opening and closing.
   */
  open?: boolean
  title: string
  text?: string | null
  change: Change
  /** Null when there is nothing to confirm. */
  confirm: { label: string; busyLabel?: string; variant?: ButtonVariant; run: () => void } | null
  onCancel: () => void
  children?: ReactNode
}

/** Asks before a write. It can't be dismissed while the write runs, and stays open when it fails. */
export function ChangeDialog({ open = true, title, text, change, confirm, onCancel, children }: ChangeDialogProps) {
  // Prefixes the ids of the title and the text, so that two mounted dialogs don't share them. The
  // text's id is named as the description only if there is a text, as it would otherwise point at
  // nothing.
  const id = useId()
  const busy = change.state.status === 'busy'
  const failure = failureOf(change.state)
  // Shared by the Cancel button and the modal's own close request. The reset comes along so that a
  // dialog which stays mounted doesn't open next time with an old failure. While busy, the button
  // is disabled and the modal is told so.
  function cancel() {
    change.reset()
    onCancel()
  }
  return (
    <ModalDialog
      open={open}
      busy={busy}
      labelledBy={`${id}-title`}
      describedBy={text ? `${id}-text` : undefined}
      onRequestClose={cancel}
    >
      <DialogContent
        titleId={`${id}-title`}
        title={title}
        textId={`${id}-text`}
        text={text}
        isForm={Boolean(children)}
        actions={
          <>
            <Button data-autofocus variant="secondary" size="bar" disabled={busy} onClick={cancel}>
              {CORTEX_COPY.cancel}
            </Button>
            {confirm && (
              <Button variant={confirm.variant} size="bar" busy={busy} onClick={confirm.run}>
                {(busy && confirm.busyLabel) || confirm.label}
              </Button>
            )}
          </>
        }
      >
        {children}
        {failure && <FormError>{failure}</FormError>}
      </DialogContent>
    </ModalDialog>
  )
}
