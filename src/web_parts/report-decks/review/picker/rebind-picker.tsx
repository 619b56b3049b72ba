/*
 * Puts the picker's list into an overlay, either a popover of its own or a panel inside one that
 * is already open. Both put the focus on the search field, so that typing can start at once. The
 * first takes the list's props and passes them through, while the second wraps whatever list its
 * caller renders.
 */
import { type ReactNode, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { stackOverlay } from '../../../../renderer/shared/overlays/overlay-stack'
import { Popover, type PopoverCloseReason } from '../../../kit/overlays/anchored-popover'
import type { ElementRef } from '../../../kit/overlays/place-anchored-panel'
import { useFocusOnOpen } from '../../use-focus-on-open'
import { DRAWER_COPY } from './drawer-copy'
import { RebindPickerContent, type RebindPickerContentProps } from './rebind-picker-content'

type RebindPickerProps = RebindPickerContentProps & {
  readonly open: boolean
  readonly onClose: (reason: PopoverCloseReason) => void
  /** The control that opened it. */
  readonly anchorRef: ElementRef
  readonly avoidRef?: ElementRef
  readonly avoidRefs?: readonly ElementRef[]
  readonly safeBoundsRef?: ElementRef
}

/** The picker in a popover of its own. */
export function RebindPicker(props: RebindPickerProps) {
  // The popover's props are named here, and everything else goes on to the list.
  const { open, onClose, anchorRef, avoidRef, avoidRefs, safeBoundsRef, ...content } = props
  return (
    <Popover
      {...{ open, onClose, anchorRef, avoidRef, avoidRefs, safeBoundsRef }}
      ariaLabel={DRAWER_COPY.rebindTitle}
      maxHeight={448}
      className="w-80"
    >
      <FocusedPicker {...content} />
    </Popover>
  )
}

/**
 * The list hands out no ref, so the search field is looked up through a wrapper.
 */
function FocusedPicker(content: RebindPickerContentProps) {
  const ref = useRef<HTMLDivElement>(null)
  useFocusOnOpen(() => ref.current?.querySelector('input'))
  return (
    <div ref={ref}>
      <RebindPickerContent {...content} />
    </div>
  )
}

type InlineRebindPickerProps = { readonly onDismiss: () => void; readonly children: ReactNode }

/** The picker within another popover. It is an overlay of its own, so Escape closes it and leaves the popover. */
export function InlineRebindPicker({ onDismiss, children }: InlineRebindPickerProps) {
  const panelRef = useRef<HTMLDivElement>(null)
  // The effect below runs once per mount, yet this calls the latest `onDismiss`.
  const dismiss = useEffectEvent(onDismiss)
  useLayoutEffect(() => {
    const panel = panelRef.current
    if (!panel) return
    // Without an input the panel itself takes the focus, which its tabIndex of -1 allows.
    const field = panel.querySelector('input') ?? panel
    field.focus()
    // What this returns is the effect's cleanup, so it runs when the panel unmounts.
    return stackOverlay({
      panel,
      capturesEscape: true,
      onEscape(event) {
        event.preventDefault()
        dismiss()
      },
    })
  }, [])
  return (
    <div
      ref={panelRef}
      tabIndex={-1}
      className="max-h-72 overflow-y-auto overscroll-contain rounded-control border border-border px-1 pb-1 outline-hidden"
    >
      {children}
    </div>
  )
}
