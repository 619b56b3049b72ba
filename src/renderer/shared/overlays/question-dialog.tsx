/*
 * Asks the user to confirm or cancel in a modal dialog. `QuestionDialog` supplies the modal and
 * one id, and `QuestionContent` puts the title and text under ids derived from it, so that the
 * dialog's label and description resolve. The caller owns `open`: neither button closes anything
 * by itself.
 */
import { type ReactNode, useId } from 'react'
import { Button } from '../controls/button'
import type { ButtonVariant } from '../controls/button-class'
import { DialogContent } from './dialog-content'
import { ModalDialog } from './modal-dialog'

type Question = {
  readonly copy: {
    readonly title: string
    readonly text: string
    readonly cancel: string
    readonly confirm: string
  }
  /** The variant of the confirming button. */
  readonly variant?: ButtonVariant
  /**
   * Also runs when the dialog itself asks to close, so dismissing it counts as a no.
   */
  readonly onCancel: () => void
  readonly onConfirm: () => void
  /** Under the text, such as a tick box. */
  readonly children?: ReactNode
}

type QuestionDialogProps = Question & {
  readonly open: boolean
  readonly returnFocus?: (opener: HTMLElement | null) => void
}

/** Confirms an action that can't be undone. Cancel has the initial focus. */
export function QuestionDialog({ open, returnFocus, ...question }: QuestionDialogProps) {
  const id = useId()
  return (
    <ModalDialog
      open={open}
      labelledBy={`${id}-title`}
      describedBy={`${id}-text`}
      onRequestClose={question.onCancel}
      returnFocus={returnFocus}
    >
      <QuestionContent id={id} {...question} />
    </ModalDialog>
  )
}

/**
 * Used by itself, it needs a surrounding dialog that refers to the same `-title` and `-text` ids.
 */
export function QuestionContent(props: Question & { readonly id: string }) {
  const { id, copy, variant, onCancel, onConfirm, children } = props
  return (
    <DialogContent
      titleId={`${id}-title`}
      title={copy.title}
      textId={`${id}-text`}
      text={copy.text}
      actions={
        <>
          <Button data-autofocus variant="secondary" size="bar" onClick={onCancel}>
            {copy.cancel}
          </Button>
          <Button variant={variant} size="bar" onClick={onConfirm}>
            {copy.confirm}
          </Button>
        </>
      }
    >
      {children}
    </DialogContent>
  )
}
