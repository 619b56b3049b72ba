import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import type { Tip } from './follow-tips'
import { followTips } from './follow-tips'
import { GAP_PX, placePopupMenu } from './place-popup-menu'
import { useOverlayMotion } from './use-overlay-motion'

/**
 * The tooltips of a window. An element asks for one by an attribute:
 * `data-tip="Close"` names an icon or says why a button is disabled; `data-tip-cut` shows the element's own words, or
 * those of its `data-tip`, only while they are cut off. Within `data-tips-beside` they stand at the right, where they
 * don't cover the next entry of a list. Tooltips are for the eye: what says more than the element's name
 * is also its `aria-description`.
 */
export function Tooltips() {
  const [tip, setTip] = useState<Tip | null>(null)
  useEffect(() => followTips(setTip), [])
  return tip && createPortal(<Slab {...tip} />, tip.anchor.closest('dialog') ?? document.body)
}

function Slab({ anchor, text }: Tip) {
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
      className="pointer-events-none fixed z-50 wrap-anywhere w-max max-w-80 overflow-hidden rounded-control bg-slab px-2 py-1 text-on-slab type-caption"
    >
      {text}
    </div>
  )
}

function placeBeside(slab: HTMLElement, anchor: Element) {
  const { top, right, height } = anchor.getBoundingClientRect()
  slab.style.left = `${right + GAP_PX}px`
  slab.style.top = `${top + (height - slab.offsetHeight) / 2}px`
  slab.style.setProperty('--from-anchor', '0')
}
