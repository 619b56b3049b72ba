import { type RefObject, useLayoutEffect } from 'react'

const MOTIONS = {
  /** Menus, popovers and tooltips. `placePopupMenu` sets the direction. */
  float: { inMs: 120, outMs: 80, from: '0 var(--from-anchor, -4px)' },
  dialog: { inMs: 200, outMs: 140, from: '0 8px' },
  drawer: { inMs: 200, outMs: 140, from: '100% 0' },
  sheet: { inMs: 200, outMs: 140, from: '0 100%' },
  dim: { inMs: 200, outMs: 140, from: 'none' },
}

export type OverlayMotion = keyof typeof MOTIONS

/**
 * Animates an overlay in and out. The owner unmounts it at once: the exit animation runs on the detached element, which
 * is inert and hidden from screen readers.
 */
export function useOverlayMotion(ref: RefObject<HTMLElement | null>, kind: OverlayMotion) {
  useLayoutEffect(() => {
    const element = ref.current
    if (!element || !('animate' in element)) return // Unit tests run without animations.
    const { inMs, outMs, from } = MOTIONS[kind]
    const away = matchMedia('(prefers-reduced-motion: reduce)').matches
      ? { opacity: 0 }
      : { opacity: 0, translate: from }
    element.animate([away, {}], { duration: inMs, easing: EASING })
    return () => {
      const rect = element.getBoundingClientRect()
      const { scrollTop } = element
      queueMicrotask(() => {
        // In a hidden page no animation ends, and the element's text would count as unsaved work.
        if (element.isConnected || rect.width === 0 || document.hidden) return
        const layer = reattachForExit(element, rect)
        element.scrollTop = scrollTop
        element
          .animate([{}, away], { duration: outMs, easing: EASING, fill: 'forwards' })
          .finished.finally(() => layer.remove())
      })
    }
  }, [ref, kind])
}

const EASING = 'cubic-bezier(0.2, 0.9, 0.3, 1)'

/** Reattaches the element at its last position, in the top layer, since the dialog that held it may have closed. */
function reattachForExit(element: HTMLElement, { top, left, width, height }: DOMRect): HTMLElement {
  const layer = document.createElement('div')
  layer.className = 'pointer-events-none fixed inset-0 size-full overflow-visible bg-transparent'
  layer.popover = 'manual'
  layer.inert = true
  layer.ariaHidden = 'true'
  const px = (length: number) => `${length}px`
  Object.assign(element.style, { position: 'fixed', inset: 'auto', margin: '0', maxHeight: 'none', maxWidth: 'none' })
  Object.assign(element.style, { top: px(top), left: px(left), width: px(width), height: px(height) })
  layer.append(element)
  document.body.append(layer)
  layer.showPopover()
  return layer
}
