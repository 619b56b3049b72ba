/**
 * Builds the two inline chips that stand where a picture is not shown: one after a failed load,
 * one while an upload runs. Both are detached DOM elements made with the `span` helper and share
 * one class string. The caller places them: the image node view swaps the first in, and the upload
 * decorations draw the second as a widget.
 */
const UPLOADING_PICTURE_LABEL = 'Uploading picture…'
const IMAGE_UNAVAILABLE_LABEL = 'Image unavailable'

const SVG = 'http://www.w3.org/2000/svg'
const CROSSED_OUT_PICTURE = 'M3 3l18 18M9 4h9a2 2 0 0 1 2 2v9M20 20H6a2 2 0 0 1-2-2V4M4 16l5-5 6 6'

/** No taller than a line of text. */
export const PICTURE_CHIP_CLASS =
  'mx-0.5 inline-flex max-w-full items-center gap-1.5 rounded-control border border-border bg-subtle px-2 py-px align-middle text-secondary type-caption'

/** Stands in for a picture that can't be loaded. */
export function renderFallback(alt: unknown): HTMLElement {
  // The alternative text "Plan" shows "Plan" and adds " (image unavailable)" for screen readers
  // only. Null or blank text shows "Image unavailable" alone.
  const label = typeof alt === 'string' ? alt.trim() : ''
  // Without the SVG namespace the browser would make an unknown HTML element and draw nothing.
  const icon = document.createElementNS(SVG, 'svg')
  icon.setAttribute('viewBox', '0 0 24 24')
  icon.setAttribute('aria-hidden', 'true')
  icon.setAttribute('class', 'size-3.5 shrink-0 fill-none stroke-2 stroke-current [stroke-linecap:round]')
  icon.appendChild(document.createElementNS(SVG, 'path')).setAttribute('d', CROSSED_OUT_PICTURE)

  const chip = span(PICTURE_CHIP_CLASS, icon, span('truncate', label || IMAGE_UNAVAILABLE_LABEL))
  if (label) chip.append(span('sr-only', ` (${IMAGE_UNAVAILABLE_LABEL.toLowerCase()})`))
  return chip
}

/** Holds the place of a picture while it uploads. */
export function renderMarker(): HTMLElement {
  const ring = span('size-3 rounded-full border-[1.5px] border-current/25 border-t-current motion-safe:animate-spin')
  ring.setAttribute('aria-hidden', 'true')
  const marker = span(`${PICTURE_CHIP_CLASS} select-none`, ring, UPLOADING_PICTURE_LABEL)
  marker.contentEditable = 'false'
  marker.setAttribute('role', 'status')
  marker.setAttribute('aria-live', 'polite')
  return marker
}

function span(className: string, ...children: (Node | string)[]): HTMLElement {
  const element = Object.assign(document.createElement('span'), { className })
  element.append(...children)
  return element
}
