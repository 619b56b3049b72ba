export interface Tip {
  readonly anchor: Element
  readonly text: string
}

const TIPS = '[data-tip], [data-tip-cut]'

/** The nearest text that explains a place on the page. */
export function tipAt(place: Element): Tip | null {
  for (let anchor = place.closest(TIPS); anchor; anchor = anchor.parentElement?.closest(TIPS) ?? null) {
    const text = tipOf(anchor)
    if (text) return { anchor, text }
  }
  return null
}

/** The keyboard stops at a row; the words that are cut off stand in it. */
export function tipWithin(focused: Element): Tip | null {
  const cut = [...focused.querySelectorAll('[data-tip-cut]')].find(tipOf)
  return tipAt(cut ?? focused)
}

function tipOf(element: Element): string | null {
  const text = element.getAttribute('data-tip')
  if (!element.hasAttribute('data-tip-cut')) return text
  const isCut = element.scrollWidth > element.clientWidth || element.scrollHeight > element.clientHeight
  return isCut ? text || element.textContent : null
}
