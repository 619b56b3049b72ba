import {
  type MouseEvent,
  type ReactNode,
  type RefObject,
  type SyntheticEvent,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { cx } from '../cx'
import { SurroundingDialog, stopPropagationProps } from './overlay-layer'
import { EDGE_LOOK } from './overlay-look'
import { stackOverlay } from './overlay-stack'
import { keyboardStillIn } from './restore-focus'
import { useOverlayMotion } from './use-overlay-motion'

interface ModalDialogProps {
  readonly open: boolean
  /** While something is on its way, nobody can dismiss the dialog. */
  readonly busy?: boolean
  readonly labelledBy: string
  readonly describedBy?: string
  /** Set `open` to false here: the dialog doesn't close by itself. */
  readonly onRequestClose: () => void
  /** Escape while busy. */
  readonly onBusyCancel?: () => void
  /** Places the focus after closing, in place of giving it back to the opener. */
  readonly returnFocus?: (opener: HTMLElement | null, dialog: HTMLDialogElement) => void
  readonly dialogRef?: RefObject<HTMLDialogElement | null>
  readonly closeOnBackdrop?: boolean
  readonly placement?: DialogPlacement
  /** Drawn only while open. What carries `data-autofocus` takes the focus. */
  readonly children: ReactNode
}

export type DialogPlacement = keyof typeof PLACEMENTS

const CARD = 'max-h-full rounded-dialog border'
const PLACEMENTS = {
  /** For forms. Content that carries `data-question` makes it narrow; `DialogContent` does. A dialog inside it doesn't. */
  center: {
    ground: 'items-center justify-center p-4',
    box: cx(CARD, 'w-140 has-[>[data-question],>form>[data-question]]:w-96'),
  },
  picker: { ground: 'items-center justify-center p-4', box: cx(CARD, 'w-96') },
  top: { ground: 'items-start justify-center px-4 pt-[min(7rem,20vh)] pb-4', box: cx(CARD, 'w-140') },
  right: { ground: 'justify-end', box: cx(EDGE_LOOK, 'h-full w-105') },
  /** Clear of the window's own buttons, whichever corner they are in. */
  lightbox: { ground: 'p-6 in-data-[frame=mac]:pt-12 in-data-[frame=windows]:pt-12', box: cx(CARD, 'size-full') },
}

/** The one modal dialog. All else on the page is inert while it is open. */
export function ModalDialog(props: ModalDialogProps) {
  const { open, busy = false, onRequestClose, onBusyCancel, returnFocus, placement = 'center', children } = props
  const [dialog, setDialog] = useState<HTMLDialogElement | null>(null)
  const openerRef = useRef<HTMLElement | null>(null)
  const pressedBackdrop = useRef(false)
  useImperativeHandle<HTMLDialogElement | null, HTMLDialogElement | null>(props.dialogRef, () => dialog, [dialog])

  const dismiss = () => (busy ? onBusyCancel?.() : onRequestClose())
  const onEscape = useEffectEvent((event: Event) => {
    event.preventDefault()
    dismiss()
  })
  const giveFocusBack = useEffectEvent((from: HTMLDialogElement) => {
    const opener = openerRef.current
    openerRef.current = null
    if (!opener) return
    if (returnFocus) returnFocus(opener, from)
    else if (opener.isConnected) opener.focus()
  })

  useLayoutEffect(() => {
    if (!dialog) return
    if (!open) {
      if (dialog.open) dialog.close()
      giveFocusBack(dialog)
      return
    }
    if (!dialog.open) {
      openerRef.current = keyboardStillIn() ? null : (document.activeElement as HTMLElement)
      dialog.showModal()
      dialog.querySelector<HTMLElement>('[data-autofocus]')?.focus()
    }
    return stackOverlay({ panel: dialog, onEscape })
  }, [dialog, open])

  // Taken off the page while open. Until it is gone, the opener is inert and can't take the focus.
  useLayoutEffect(() => {
    if (!dialog) return
    return () => queueMicrotask(() => !dialog.isConnected && keyboardStillIn() && giveFocusBack(dialog))
  }, [dialog])

  // React hands on `cancel` and `close` of dialogs and file fields inside this one: they aren't ours.
  const onCancel = (event: SyntheticEvent) => {
    if (event.target !== dialog || !(event.cancelable || busy)) return
    event.preventDefault()
    dismiss()
  }
  const onClose = (event: SyntheticEvent) => {
    if (event.target !== dialog || !open || dialog.open) return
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
  // Released over the content, the browser still reports a click on the dialog around it.
  const onMouseUp = (event: MouseEvent) => {
    if (event.target !== dialog) pressedBackdrop.current = false
  }

  return (
    <dialog
      ref={setDialog}
      aria-labelledby={props.labelledBy}
      aria-describedby={props.describedBy}
      className={cx(
        'fixed inset-0 size-full max-h-none max-w-none select-text overflow-hidden overscroll-contain whitespace-normal bg-transparent text-start text-primary type-body backdrop:bg-transparent open:flex',
        PLACEMENTS[placement].ground,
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

/** The box alone, without what makes it modal. */
export function DialogBox({ placement, children }: { placement: DialogPlacement; children: ReactNode }) {
  const ref = useRef<HTMLDivElement>(null)
  useOverlayMotion(ref, placement === 'right' ? 'drawer' : 'dialog')
  return (
    <div
      ref={ref}
      className={cx(
        'relative overflow-y-auto overscroll-contain border-border bg-elevated shadow-dialog',
        PLACEMENTS[placement].box,
      )}
    >
      {children}
    </div>
  )
}
