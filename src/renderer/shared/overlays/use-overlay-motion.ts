import { type RefObject, useLayoutEffect } from 'react'

const MOTIONS = {
  /** Menus, popovers and tooltips. `placePopupMenu` tells on which side the anchor is. */
  float: { inMs: 120, outMs: 80, from: '0 var(--from-anchor, -4px)' },
  dialog: { inMs: 200, outMs: 140, from: '0 8px' },
  drawer: { inMs: 200, outMs: 140, from: '100% 0' },
  dim: { inMs: 200, outMs: 140, from: 'none' },
}

/**
 * Lets an overlay come in softly and go sooner. Its owner never waits: what still fades is the element that React has
 * already let go, out of reach for pointer, keyboard and screen readers.
 */
export function useOverlayMotion(ref: RefObject<HTMLElement | null>, kind: keyof typeof MOTIONS) {
  useLayoutEffect(() => {
    const element = ref.current
    if (!element || !('animate' in element)) return // Unit tests run without animations.
    const { inMs, outMs, from } = MOTIONS[kind]
    const away = matchMedia('(prefers-reduced-motion: reduce)').matches
      ? { opacity: 0 }
      : { opacity: 0, translate: from }
    element.animate([away, {}], { duration: inMs, easing: SETTLE })
    return () => {
      const place = element.getBoundingClientRect()
      const { scrollTop } = element
      queueMicrotask(() => {
        if (element.isConnected || place.width === 0) return
        const trace = layTrace(element, place)
        element.scrollTop = scrollTop
        element
          .animate([{}, away], { duration: outMs, easing: SETTLE, fill: 'forwards' })
          .finished.finally(() => trace.remove())
      })
    }
  }, [ref, kind])
}

const SETTLE = 'cubic-bezier(0.2, 0.9, 0.3, 1)'

/** Shows the element once more where it stood, above everything: the dialog that held it may be closed. */
function layTrace(element: HTMLElement, { top, left, width, height }: DOMRect): HTMLElement {
  const trace = document.createElement('div')
  trace.className = 'pointer-events-none fixed inset-0 size-full overflow-visible bg-transparent'
  trace.popover = 'manual'
  trace.inert = true
  trace.ariaHidden = 'true'
  const px = (length: number) => `${length}px`
  Object.assign(element.style, { position: 'fixed', inset: 'auto', margin: '0', maxHeight: 'none', maxWidth: 'none' })
  Object.assign(element.style, { top: px(top), left: px(left), width: px(width), height: px(height) })
  trace.append(element)
  document.body.append(trace)
  trace.showPopover()
  return trace
}
