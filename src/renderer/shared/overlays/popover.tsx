import { autoUpdate, FloatingFocusManager, useFloating, useMergeRefs } from '@floating-ui/react'
import { type ReactNode, type RefObject, useEffect, useLayoutEffect } from 'react'
import { cx } from '../cx'
import { tabStopsIn } from '../focus/restore-focus'
import { OverlayLayer } from './overlay-layer'
import { FLOATING_LOOK } from './overlay-look'
import { type MenuAlign, placePopupMenu } from './place-popup-menu'
import { useOverlayMotion } from './use-overlay-motion'

interface PopoverProps {
  /** The `panelId` of `useAnchoredPanel`. */
  readonly id: string
  readonly panelRef: RefObject<HTMLDivElement | null>
  readonly buttonRef: RefObject<HTMLElement | null>
  readonly label: string
  readonly align?: MenuAlign
  /** Tab cycles inside the panel. Otherwise it continues to what follows the button. */
  readonly trapFocus?: boolean
  /** Its width, and its padding if that differs from the default. */
  readonly className?: string
  readonly children: ReactNode
}

/** The panel of `useAnchoredPanel`. Render it only while open. */
export function Popover(props: PopoverProps) {
  return (
    <OverlayLayer>
      <PopoverCard {...props} />
    </OverlayLayer>
  )
}

function PopoverCard(props: PopoverProps) {
  const { id, panelRef, buttonRef, label, align = 'left', trapFocus = false, className = 'p-4', children } = props
  const { context, refs } = useFloating({ open: true })
  const ref = useMergeRefs([panelRef, refs.setFloating])
  useOverlayMotion(panelRef, 'float')

  useLayoutEffect(() => {
    const panel = panelRef.current
    const button = buttonRef.current
    if (!panel || !button) return
    return autoUpdate(button, panel, () => placePopupMenu(panel, button, align, window.innerHeight))
  }, [panelRef, buttonRef, align])

  useEffect(() => {
    const panel = panelRef.current
    const button = buttonRef.current
    if (trapFocus || !panel || !button) return
    const onKeyDown = (event: KeyboardEvent) => tabAsIfAfterButton(event, panel, button)
    document.addEventListener('keydown', onKeyDown)
    return () => document.removeEventListener('keydown', onKeyDown)
  }, [panelRef, buttonRef, trapFocus])

  return (
    // Only the trap: `useAnchoredPanel` moves the focus in and back, and the page stays visible to screen readers.
    <FloatingFocusManager
      context={context}
      disabled={!trapFocus}
      initialFocus={-1}
      returnFocus={false}
      closeOnFocusOut={false}
      getInsideElements={() => [document.body]}
    >
      <div
        ref={ref}
        id={id}
        role="dialog"
        aria-label={label}
        tabIndex={-1}
        className={cx(FLOATING_LOOK, 'outline-hidden', className)}
      >
        {children}
      </div>
    </FloatingFocusManager>
  )
}

/** The panel is portaled to the end of the page, but comes right after its button in the Tab order. */
export function tabAsIfAfterButton(event: KeyboardEvent, panel: HTMLElement, button: HTMLElement) {
  if (event.key !== 'Tab' || event.defaultPrevented) return
  const focused = document.activeElement
  const stops = tabStopsIn(panel)
  const atStart = focused === panel || focused === stops[0]
  const atEnd = focused === stops.at(-1) || stops.length === 0
  if (focused === button && !event.shiftKey && stops[0]) {
    event.preventDefault()
    stops[0].focus()
  } else if (panel.contains(focused) && (event.shiftKey ? atStart : atEnd)) {
    if (event.shiftKey) event.preventDefault()
    button.focus() // Going forwards, the browser's default then continues from the button.
  }
}
