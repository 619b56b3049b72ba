import { type RefObject, useEffectEvent, useId, useLayoutEffect, useRef } from 'react'
import { canTakeKeyboard, keyboardStillIn, restoreFocus } from '../focus/restore-focus'
import { stackOverlay } from './overlay-stack'

interface AnchoredPanelOptions {
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  /** While locked, Escape, the button and outside clicks don't close the panel. */
  readonly locked?: boolean
  readonly buttonRef: RefObject<HTMLElement | null>
  readonly panelRef: RefObject<HTMLElement | null>
  /** Gets the focus on opening, instead of the panel. */
  readonly initialFocus?: RefObject<HTMLElement | null>
  /** Takes the focus after closing when the button can't. */
  readonly fallbackFocus?: () => HTMLElement | null | undefined
}

/** A non-modal panel anchored to a button. Spread `trigger` onto the button, and render `Popover` while open. */
export function useAnchoredPanel(options: AnchoredPanelOptions) {
  const { open, onOpenChange, locked = false, buttonRef, panelRef, initialFocus } = options
  const panelId = useId()
  const wasOpen = useRef(false)

  const fallbackFocus = useEffectEvent(() => options.fallbackFocus?.())
  const onPressOutside = useEffectEvent(() => {
    if (!locked) onOpenChange(false)
  })
  const onEscape = useEffectEvent((event: Event) => {
    if (!keyboardStillIn(panelRef.current) && !buttonRef.current?.contains(document.activeElement)) return
    event.preventDefault()
    if (locked) return
    onOpenChange(false)
    buttonRef.current?.focus()
  })

  useLayoutEffect(() => {
    const panel = panelRef.current
    const button = buttonRef.current
    if (!open && wasOpen.current && keyboardStillIn()) {
      const next = canTakeKeyboard(button) ? button : fallbackFocus()
      next?.focus()
    }
    wasOpen.current = open
    if (!open || !panel) return
    const first = initialFocus?.current ?? panel
    first.focus()
    const unstack = stackOverlay({ panel, anchor: button, onEscape, onPressOutside })
    return () => {
      unstack()
      restoreFocus(fallbackFocus) // The owner may have unmounted together with its button.
    }
  }, [open, panelRef, buttonRef, initialFocus])

  const trigger = {
    'aria-haspopup': 'dialog',
    'aria-expanded': open,
    'aria-controls': open ? panelId : undefined,
    onClick: () => {
      if (!open || !locked) onOpenChange(!open)
    },
  } as const
  return { panelId, trigger }
}
