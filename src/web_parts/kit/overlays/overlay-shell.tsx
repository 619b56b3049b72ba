/*
 * Puts the kit's modals and drawers on the shared overlay components and manages what their
 * headers and contents need. `OverlayShell` chooses between a modal dialog and a non-modal drawer
 * and shares the title id, the close callback and the lock through a context. A header reads them
 * with `useOverlayTitle`: the id on its heading names the panel, the rest goes to the close
 * button. `OverlayContent` mounts the children in a second pass and then sees to the focus.
 */
import { createContext, type ReactNode, useContext, useId, useLayoutEffect, useRef, useState } from 'react'
import { CloseButton } from '../../../renderer/shared/controls/close-button'
import { tabStopsIn } from '../../../renderer/shared/focus/restore-focus'
import { Drawer as SharedDrawer } from '../../../renderer/shared/overlays/drawer'
import { ModalDialog } from '../../../renderer/shared/overlays/modal-dialog'
import { OverlayLayer } from '../../../renderer/shared/overlays/overlay-layer'
import type { PanelAttributes, PanelShape } from '../../../renderer/shared/overlays/overlay-look'
import { WebPortalFrame } from './web-portal-frame'

/** What `Modal` and `Drawer` both take. */
export interface OverlayProps {
  readonly open: boolean
  readonly onClose: () => void
  /** False disables the backdrop, the close button and Escape. */
  readonly dismissible?: boolean
  /** Without it, the header's title is the name. */
  readonly ariaLabel?: string
  readonly testId?: string
  /** The element with `autoFocus` gets the focus, or else the first control. */
  readonly children: ReactNode
}

interface OverlayShellProps extends OverlayProps {
  readonly shape: PanelShape
  readonly attributes: PanelAttributes
  readonly modal?: boolean
  readonly ariaDescribedBy?: string
  readonly lockedReason?: string
}

interface OverlayTitle {
  readonly titleId: string
  readonly onClose: () => void
  readonly dismissible: boolean
  readonly lockedReason?: string
}

const OverlayTitleContext = createContext<OverlayTitle | null>(null)

/** Puts a kit dialog or drawer on the shared overlays, outside whatever renders it: that may be editable text. */
export function OverlayShell(props: OverlayShellProps) {
  const { open, onClose, dismissible = true, modal = true, ariaLabel, lockedReason, shape } = props
  const titleId = useId()
  // While closed, the children aren't mounted, so their state starts afresh at the next opening.
  // `useId` has to stay above this return, as hooks must run in every render.
  if (!open) return null

  // Without an `ariaLabel`, some heading inside has to carry `titleId`, or the panel's name points
  // at nothing.
  const labelledBy = ariaLabel ? undefined : titleId
  const attributes = { ...props.attributes, 'aria-label': ariaLabel, 'data-testid': props.testId }
  const content = (
    <OverlayTitleContext value={{ titleId, onClose, dismissible, lockedReason }}>
      <WebPortalFrame>
        <OverlayContent>{props.children}</OverlayContent>
      </WebPortalFrame>
    </OverlayTitleContext>
  )
  // The lock takes two ways: here a close request is dropped unless `dismissible`, while the modal
  // dialog below is told by `busy`.
  if (!modal) {
    return (
      <SharedDrawer {...{ labelledBy, attributes }} width={shape} onRequestClose={() => dismissible && onClose()}>
        {content}
      </SharedDrawer>
    )
  }
  return (
    <OverlayLayer>
      <ModalDialog
        open
        closeOnBackdrop
        busy={!dismissible}
        placement={shape}
        describedBy={props.ariaDescribedBy}
        {...{ labelledBy, attributes }}
        onRequestClose={onClose}
      >
        {content}
      </ModalDialog>
    </OverlayLayer>
  )
}

/** Mounts the content once the overlay is shown, still before the paint, so that it can measure and focus itself. */
function OverlayContent({ children }: { readonly children: ReactNode }) {
  const ref = useRef<HTMLDivElement>(null)
  const [isShown, setIsShown] = useState(false)
  // Runs twice per opening. The first run sets the state, which React renders again before the
  // paint. In the second the children are in the DOM, and the first tab stop gets the focus,
  // unless an `autoFocus` element inside already has it.
  useLayoutEffect(() => {
    const content = ref.current
    if (!isShown) setIsShown(true)
    else if (content && !content.contains(document.activeElement)) tabStopsIn(content)[0]?.focus()
  }, [isShown])
  return (
    <div ref={ref} className="flex min-h-0 grow flex-col">
      {isShown && children}
    </div>
  )
}

export function useOverlayTitle(componentName: string): OverlayTitle {
  const title = useContext(OverlayTitleContext)
  if (!title) throw new Error(`<${componentName}> must be rendered inside its overlay parent`)
  return title
}

export function OverlayHeading({ id, children }: { readonly id: string; readonly children: ReactNode }) {
  return (
    <h2 id={id} dir="auto" data-tip-cut className="truncate text-left type-title">
      {children}
    </h2>
  )
}

interface OverlayCloseButtonProps {
  readonly onClose: () => void
  readonly disabled?: boolean
  readonly disabledReason?: string
}

/**
 * A reason counts only while the button is disabled: a dismissible drawer with a `lockedReason`
 * gets a plain, working button.
 */
export function OverlayCloseButton({ onClose, disabled = false, disabledReason }: OverlayCloseButtonProps) {
  if (disabled && disabledReason) return <CloseButton onClose={onClose} disabledReason={disabledReason} />
  return <CloseButton onClose={onClose} disabled={disabled} />
}
