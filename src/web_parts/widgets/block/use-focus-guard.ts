import { type RefObject, useEffect, useEffectEvent } from 'react'
import { isTypingTarget } from '../../../renderer/shared/undo-key'

/** Between a Tab and the focus that it moves. */
const TAB_MS = 500
/** A widget that renders anew after an entry may focus its field once. */
const STOLEN_AGAIN_MS = 5_000

/** The last one that the page heard of. It hears a mouse enter a widget, but no press in there, and no finger. */
let lastPointer: PointerEvent | null = null
const onPointer = (event: PointerEvent) => {
  lastPointer = event
}
window.addEventListener('pointermove', onPointer, true)
window.addEventListener('pointerdown', onPointer, true)

/**
 * A widget has the keyboard only after a press in it or a Tab into it. One that takes it by itself would get what is
 * typed elsewhere, so the focus goes back to where it was. If the widget soon takes it again, `onStolen` must remove its
 * frame.
 */
export function useFocusGuard(iframeRef: RefObject<HTMLIFrameElement | null>, onStolen: () => void) {
  const reportStolen = useEffectEvent(onStolen)
  useEffect(() => {
    let tabbedAt = Number.NEGATIVE_INFINITY
    let stolenAt = Number.NEGATIVE_INFINITY
    let focused: EventTarget | null = document.activeElement

    function onKeyDown({ key, timeStamp }: KeyboardEvent) {
      if (key === 'Tab') tabbedAt = timeStamp
    }
    function onFocusIn({ target }: FocusEvent) {
      if (target !== iframeRef.current) focused = target
    }
    /** The page loses the focus to a frame in it. */
    function onBlur({ timeStamp }: FocusEvent) {
      const frame = iframeRef.current
      if (!frame || document.activeElement !== frame) return
      // After a scroll, the browser works out `:hover` from where the mouse entered the widget.
      const isPressed = frame.matches(':hover') || lastPointer?.target === frame || lastPointer?.pointerType === 'touch'
      const mayTake = isPressed || timeStamp - tabbedAt < TAB_MS || !isTypingTarget(focused)
      if (mayTake && !document.querySelector('dialog:modal')) return
      console.warn('cortex.widget_took_focus')
      if (timeStamp - stolenAt < STOLEN_AGAIN_MS) reportStolen()
      stolenAt = timeStamp
      // While the event lasts, the browser would go on sending the keys to the frame.
      setTimeout(() => {
        frame.blur()
        if (focused instanceof HTMLElement) focused.focus({ preventScroll: true })
      })
    }

    window.addEventListener('keydown', onKeyDown, true)
    window.addEventListener('focusin', onFocusIn, true)
    window.addEventListener('blur', onBlur)
    return () => {
      window.removeEventListener('keydown', onKeyDown, true)
      window.removeEventListener('focusin', onFocusIn, true)
      window.removeEventListener('blur', onBlur)
    }
  }, [iframeRef])
}
