/*
 * Asks before a clip is deleted, and leaves the deleting to `onDelete`. For a shared clip it also
 * offers a tick box, whose answer goes along.
 */
import { useState } from 'react'
import { TickBox } from '../shared/fields/tick-box'
import { QuestionDialog } from '../shared/overlays/question-dialog'
import { CLIPS_COPY } from './clips-copy'

const QUESTION_COPY = {
  title: CLIPS_COPY.deleteTitle,
  text: CLIPS_COPY.deleteText,
  cancel: CLIPS_COPY.cancel,
  confirm: CLIPS_COPY.deleteConfirm,
}

type ClipDeleteDialogProps = {
  open: boolean
  isShared: boolean
  onClose: () => void
  onDelete: (fromVemra: boolean) => void
  returnFocus: () => void
}

export function ClipDeleteDialog({ open, isShared, onClose, onDelete, returnFocus }: ClipDeleteDialogProps) {
  const [isTicked, setTicked] = useState(true)

  function confirm() {
    onClose()
    // The box starts ticked even when it isn't shown. Without the check of `isShared`, a clip that
    // isn't shared would pass true.
    onDelete(isShared && isTicked)
  }

  return (
    <QuestionDialog
      open={open}
      copy={QUESTION_COPY}
      variant="confirm-delete"
      onCancel={onClose}
      onConfirm={confirm}
      returnFocus={returnFocus}
    >
      {isShared && (
        <TickBox checked={isTicked} onChange={setTicked}>
          {CLIPS_COPY.deleteFromVemra}
        </TickBox>
      )}
    </QuestionDialog>
  )
}
