import { useId } from 'react'
import { Button } from '../controls/button'
import type { ButtonVariant } from '../controls/button-class'
import { DialogContent } from './dialog-content'
import { ModalDialog } from './modal-dialog'

type QuestionDialogProps = {
  readonly open: boolean
  readonly words: {
    readonly title: string
    readonly text: string
    readonly cancel: string
    readonly confirm: string
  }
  /** Of the button that goes ahead. */
  readonly variant?: ButtonVariant
  readonly onCancel: () => void
  readonly onConfirm: () => void
  readonly returnFocus?: (opener: HTMLElement | null) => void
}

/** Asks before something that can't be undone. The way back has the focus. */
export function QuestionDialog(props: QuestionDialogProps) {
  const { open, words, variant = 'primary', onCancel, onConfirm, returnFocus } = props
  const id = useId()
  return (
    <ModalDialog
      open={open}
      labelledBy={`${id}-title`}
      describedBy={`${id}-text`}
      onRequestClose={onCancel}
      returnFocus={returnFocus}
    >
      <DialogContent
        titleId={`${id}-title`}
        title={words.title}
        textId={`${id}-text`}
        text={words.text}
        actions={
          <>
            <Button data-autofocus variant="secondary" size="form" onClick={onCancel}>
              {words.cancel}
            </Button>
            <Button variant={variant} size="form" onClick={onConfirm}>
              {words.confirm}
            </Button>
          </>
        }
      />
    </ModalDialog>
  )
}
