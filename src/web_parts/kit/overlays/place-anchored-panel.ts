import type { RefObject } from 'react'
import { ANCHOR_GAP, fitPanelToAnchorSide, placePanelCollisionAware, type Rect, VIEWPORT_PADDING } from './placement'

export type ElementRef = RefObject<HTMLElement | null>

export interface PlacementOptions {
  /** Which edges of panel and anchor line up. */
  readonly align?: 'start' | 'end'
  readonly matchAnchorWidth?: boolean
  /** Elements to keep clear of. */
  readonly avoidRef?: ElementRef
  readonly avoidRefs?: readonly ElementRef[]
  /** An element whose rectangle replaces the window as the bounds. */
  readonly safeBoundsRef?: ElementRef
  /** Pixels, or any CSS length. */
  readonly maxHeight?: number | string
  /** Shortens the panel to the roomier side of the anchor. */
  readonly fitToAnchorSide?: boolean
}

/** Measures the panel and writes its position and its height cap to its style. */
export function placeAnchoredPanel(panel: HTMLElement, anchorElement: HTMLElement, options: PlacementOptions) {
  const anchor = anchorElement.getBoundingClientRect()
  const safeBounds = safeBoundsOf(options.safeBoundsRef?.current)
  const { scrollTop } = panel // Lifting the cap to measure would lose it.

  panel.style.left = '0' // Near the right edge the text would wrap, and measure too narrow.
  if (options.matchAnchorWidth) panel.style.width = `${anchor.width}px`
  let panelSize = capHeight(panel, options.maxHeight)
  let top = anchor.bottom + ANCHOR_GAP

  if (options.fitToAnchorSide) {
    const cap = options.maxHeight === undefined ? '' : getComputedStyle(panel).maxHeight
    const ceiling = cap.endsWith('px') ? Number.parseFloat(cap) : undefined
    const fit = fitPanelToAnchorSide({ anchor, panelHeight: panelSize.height, safeBounds, gap: ANCHOR_GAP, ceiling })
    if (fit.height >= 1) {
      if (fit.height < panelSize.height) panelSize = capHeight(panel, fit.height)
      top = fit.top
    }
  } else {
    if (panelSize.height > safeBounds.height) panelSize = capHeight(panel, safeBounds.height)
    const topAbove = anchor.top - panelSize.height - ANCHOR_GAP
    const passesBottom = top + panelSize.height > safeBounds.top + safeBounds.height
    if (passesBottom && topAbove >= safeBounds.top) top = topAbove
  }

  const left = options.align === 'end' ? anchor.right - panelSize.width : anchor.left
  const obstacles = new Set([options.avoidRef, ...(options.avoidRefs ?? [])].flatMap((ref) => ref?.current ?? []))
  const avoid = [...obstacles].map((element) => element.getBoundingClientRect())
  const spot = placePanelCollisionAware({ panelSize, safeBounds, avoid, preferred: { top, left } })
  panel.style.top = `${spot.top}px`
  panel.style.left = `${spot.left}px`
  panel.style.setProperty('--from-anchor', spot.top < anchor.top ? '4px' : '-4px')
  panel.scrollTop = scrollTop
}

/** An element that is scrolled partly out of the window gives only the part that can be seen. */
function safeBoundsOf(element: HTMLElement | null | undefined): Rect {
  const top = VIEWPORT_PADDING
  const left = VIEWPORT_PADDING
  const bottom = Math.max(top, window.innerHeight - VIEWPORT_PADDING)
  const right = Math.max(left, window.innerWidth - VIEWPORT_PADDING)
  const own = element?.getBoundingClientRect()
  const seen = own && {
    top: Math.max(own.top, top),
    left: Math.max(own.left, left),
    width: Math.min(own.right, right) - Math.max(own.left, left),
    height: Math.min(own.bottom, bottom) - Math.max(own.top, top),
  }
  return seen && seen.width >= 1 && seen.height >= 1 ? seen : { top, left, width: right - left, height: bottom - top }
}

/** Sets or lifts the cap, and returns the panel's size under it. */
function capHeight(panel: HTMLElement, cap: number | string | undefined): Rect {
  panel.style.maxHeight = typeof cap === 'number' ? `${cap}px` : (cap ?? '')
  panel.style.overflowY = cap === undefined ? '' : 'auto'
  return panel.getBoundingClientRect()
}
