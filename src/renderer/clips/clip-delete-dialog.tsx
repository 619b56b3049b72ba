import { useId, useState } from 'react'
import { Button } from '../shared/controls/button'
import { TickBox } from '../shared/controls/tick-box'
import { DialogContent } from '../shared/overlays/dialog-content'
import { ModalDialog } from '../shared/overlays/modal-dialog'
import { CLIPS_COPY } from './clips-copy'

type ClipDeleteDialogProps = {
  open: boolean
  isShared: boolean
  onClose: () => void
  onDelete: (fromVemra: boolean) => void
  returnFocus: () => void
}

export function ClipDeleteDialog({ open, isShared, onClose, onDelete, returnFocus }: ClipDeleteDialogProps) {
  const id = useId()
  const [isTicked, setTicked] = useState(true)

  function confirm() {
    onClose()
    onDelete(isShared && isTicked)
  }

  return (
    <ModalDialog
      open={open}
      labelledBy={`${id}-title`}
      describedBy={`${id}-text`}
      onRequestClose={onClose}
      returnFocus={returnFocus}
    >
      <DialogContent
        titleId={`${id}-title`}
        title={CLIPS_COPY.deleteTitle}
        textId={`${id}-text`}
        text={CLIPS_COPY.deleteText}
        actions={
          <>
            <Button data-autofocus variant="secondary" size="bar" onClick={onClose}>
              {CLIPS_COPY.cancel}
            </Button>
            <Button variant="confirm-delete" size="bar" onClick={confirm}>
              {CLIPS_COPY.deleteConfirm}
            </Button>
          </>
        }
      >
        {isShared && (
          <TickBox checked={isTicked} onChange={setTicked}>
            {CLIPS_COPY.deleteFromVemra}
          </TickBox>
        )}
      </DialogContent>
    </ModalDialog>
  )
}
