import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import type { Tip } from './follow-tips'
import { followTips } from './follow-tips'
import { GAP_PX, placePopupMenu } from './place-popup-menu'
import { useOverlayMotion } from './use-overlay-motion'

/**
 * The window's tooltips, requested by attribute. `data-tip="Close"` names an icon or says why a button is disabled.
 * `data-tip-cut` shows the element's text, or its `data-tip`, only while that is truncated. Inside `data-tips-beside`
 * they appear to the right, so as not to cover the next list entry. With `data-tip-tap` a tap or a click shows it too. Tooltips are
 * visual only: one that adds to the element's name must also be its `aria-description`.
 */
export function Tooltips() {
  const [tip, setTip] = useState<Tip | null>(null)
  useEffect(() => followTips(setTip), [])
  return tip && createPortal(<Tooltip {...tip} />, tip.anchor.closest('dialog') ?? document.body)
}

function Tooltip({ anchor, text }: Tip) {
  const ref = useRef<HTMLDivElement>(null)
  useOverlayMotion(ref, 'float')
  useLayoutEffect(() => {
    if (!ref.current || !text) return
    if (anchor.closest('[data-tips-beside]')) placeBeside(ref.current, anchor)
    else placePopupMenu(ref.current, anchor, 'center')
  }, [anchor, text])
  return (
    <div
      ref={ref}
      role="tooltip"
      className="pointer-events-none fixed z-50 wrap-anywhere w-max max-w-80 whitespace-pre-line overflow-hidden rounded-control bg-slab px-2 py-1 text-on-slab type-caption"
    >
      {text}
    </div>
  )
}

function placeBeside(tooltip: HTMLElement, anchor: Element) {
  const { top, right, height } = anchor.getBoundingClientRect()
  tooltip.style.left = `${right + GAP_PX}px`
  tooltip.style.top = `${top + (height - tooltip.offsetHeight) / 2}px`
  tooltip.style.setProperty('--from-anchor', '0')
}
