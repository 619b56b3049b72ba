import type { TiptapEditorHTMLElement } from '@tiptap/core'
import {
  type MouseEvent,
  type ReactNode,
  type RefObject,
  type SyntheticEvent,
  useContext,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { cx } from '../cx'
import { keyboardStillIn } from '../focus/restore-focus'
import { OutOfSight } from './out-of-sight'
import { SurroundingDialog, stopPropagationProps } from './overlay-layer'
import { EDGE_LOOK, type PanelAttributes, type PanelShape } from './overlay-look'
import { stackOverlay } from './overlay-stack'
import { useOverlayMotion } from './use-overlay-motion'

interface ModalDialogProps {
  readonly open: boolean
  /** While busy, the dialog can't be dismissed. */
  readonly busy?: boolean
  /** The id of its title. Without one, give it an `aria-label` in `attributes`. */
  readonly labelledBy: string | undefined
  readonly describedBy?: string
  /** Set `open` to false here: the dialog doesn't close by itself. */
  readonly onRequestClose: () => void
  /** Escape while busy. */
  readonly onBusyCancel?: () => void
  /** Sets the focus after closing, instead of returning it to the opener. */
  readonly returnFocus?: (opener: HTMLElement | null, dialog: HTMLDialogElement) => void
  readonly dialogRef?: RefObject<HTMLDialogElement | null>
  readonly closeOnBackdrop?: boolean
  readonly placement?: DialogPlacement | PanelShape
  readonly attributes?: PanelAttributes
  /** Rendered only while open. The element with `data-autofocus` gets the focus. */
  readonly children: ReactNode
}

export type DialogPlacement = keyof typeof PLACEMENTS

const CARD = 'max-h-full rounded-dialog border'
const PLACEMENTS = {
  /** For forms. Direct content with `data-question`, as `DialogContent` sets it, makes it narrow. */
  center: {
    layout: 'items-center justify-center p-4',
    box: cx(CARD, 'w-140 has-[>[data-question],>form>[data-question]]:w-96'),
  },
  picker: { layout: 'items-center justify-center p-4', box: cx(CARD, 'w-96') },
  top: { layout: 'items-start justify-center px-4 pt-[min(7rem,20vh)] pb-4', box: cx(CARD, 'w-140') },
  right: { layout: 'justify-end', box: cx(EDGE_LOOK, 'h-full w-105'), motion: 'drawer' },
  /** Stays clear of the system's window buttons. */
  lightbox: { layout: 'p-6 in-data-[frame=mac]:pt-12 in-data-[frame=windows]:pt-12', box: cx(CARD, 'size-full') },
} satisfies Record<string, PanelShape>

const shapeOf = (placement: DialogPlacement | PanelShape): PanelShape =>
  typeof placement === 'string' ? PLACEMENTS[placement] : placement

/** The app's modal dialog. The rest of the page is inert while it is open. */
export function ModalDialog(props: ModalDialogProps) {
  const { open, busy = false, onRequestClose, onBusyCancel, returnFocus, placement = 'center', children } = props
  const [dialog, setDialog] = useState<HTMLDialogElement | null>(null)
  const openerRef = useRef<HTMLElement | null>(null)
  const pressedBackdrop = useRef(false)
  const isAside = useContext(OutOfSight)
  useImperativeHandle<HTMLDialogElement | null, HTMLDialogElement | null>(props.dialogRef, () => dialog, [dialog])

  const dismiss = () => (busy ? onBusyCancel?.() : onRequestClose())
  const onEscape = useEffectEvent((event: Event) => {
    event.preventDefault()
    dismiss()
  })
  // The browser would give the focus back without the caret, and `focus()` does nothing for what has the focus already.
  const closeDialog = useEffectEvent((from: HTMLDialogElement) => {
    const opener = openerRef.current
    const isHeldBack = !open && !returnFocus && opener?.inert === false
    if (isHeldBack) opener.inert = true
    from.close()
    if (isHeldBack) opener.inert = false
  })
  const restoreOpenerFocus = useEffectEvent((from: HTMLDialogElement) => {
    const opener: TiptapEditorHTMLElement | null = openerRef.current
    openerRef.current = null
    if (!opener) return
    if (returnFocus) returnFocus(opener, from)
    else if (opener.isConnected) {
      opener.focus({ preventScroll: true })
      opener.editor?.view.focus() // Its caret would be at the start.
    }
  })

  useLayoutEffect(() => {
    if (!dialog) return
    if (!open || isAside) {
      if (dialog.open) closeDialog(dialog)
      if (!open) restoreOpenerFocus(dialog)
      return
    }
    if (!dialog.open) {
      openerRef.current ??= keyboardStillIn() ? null : (document.activeElement as HTMLElement)
      dialog.showModal()
      dialog.querySelector<HTMLElement>('[data-autofocus]')?.focus()
    }
    return stackOverlay({ panel: dialog, onEscape })
  }, [dialog, open, isAside])

  // When unmounted while open: the opener is inert, and can't be focused, until the dialog has been removed.
  useLayoutEffect(() => {
    if (!dialog) return
    return () => queueMicrotask(() => !dialog.isConnected && keyboardStillIn() && restoreOpenerFocus(dialog))
  }, [dialog])

  // React bubbles `cancel` and `close` from nested dialogs and file inputs; those are ignored.
  const onCancel = (event: SyntheticEvent) => {
    if (event.target !== dialog || !(event.cancelable || busy)) return
    event.preventDefault()
    dismiss()
  }
  const onClose = (event: SyntheticEvent) => {
    if (event.target !== dialog || !open || isAside || dialog.open) return
    if (busy) dialog.showModal()
    else onRequestClose()
  }
  const onMouseDown = (event: MouseEvent) => {
    event.stopPropagation()
    pressedBackdrop.current = event.target === dialog
  }
  const onClick = (event: MouseEvent) => {
    event.stopPropagation()
    if (props.closeOnBackdrop && !busy && pressedBackdrop.current && event.target === dialog) onRequestClose()
  }
  // The browser reports a click on the dialog even when the button is released over the content.
  const onMouseUp = (event: MouseEvent) => {
    if (event.target !== dialog) pressedBackdrop.current = false
  }

  return (
    <dialog
      ref={setDialog}
      {...props.attributes}
      aria-labelledby={props.labelledBy}
      aria-describedby={props.describedBy}
      className={cx(
        'fixed inset-0 size-full max-h-none max-w-none select-text overflow-hidden overscroll-contain whitespace-normal bg-transparent text-start text-primary type-body backdrop:bg-transparent open:flex',
        shapeOf(placement).layout,
      )}
      {...stopPropagationProps}
      {...{ onCancel, onClose, onMouseDown, onMouseUp, onClick }}
    >
      {open && dialog && (
        <SurroundingDialog value={dialog}>
          <Backdrop />
          <DialogBox placement={placement}>{children}</DialogBox>
        </SurroundingDialog>
      )}
    </dialog>
  )
}

function Backdrop() {
  const ref = useRef<HTMLDivElement>(null)
  useOverlayMotion(ref, 'dim')
  return <div ref={ref} className="pointer-events-none fixed inset-0 bg-overlay" />
}

/** The visible box, without the modal behaviour. */
export function DialogBox({ placement, children }: { placement: DialogPlacement | PanelShape; children: ReactNode }) {
  const ref = useRef<HTMLDivElement>(null)
  const { box, motion = 'dialog' } = shapeOf(placement)
  useOverlayMotion(ref, motion)
  return (
    <div
      ref={ref}
      className={cx('relative overflow-y-auto overscroll-contain border-border bg-elevated shadow-dialog', box)}
    >
      {children}
    </div>
  )
}
