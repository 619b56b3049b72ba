const WAIT_MS = 500
/** So long after one tooltip, the next comes at once: the person is looking along a row of buttons. */
const MOVING_ON_MS = 300

/** Tells which tooltip to show, as pointer and keyboard move over the page. The answer stops it. */
export function followTips(show: (tip: Tip | null) => void): () => void {
  let anchor: Element | null = null
  let shown = false
  let hiddenAt = Number.NEGATIVE_INFINITY
  let timer: ReturnType<typeof setTimeout> | undefined

  const hide = () => {
    clearTimeout(timer)
    if (!shown) return
    shown = false
    hiddenAt = performance.now()
    show(null)
  }
  const moveTo = (tip: Tip | null) => {
    if (tip?.anchor === anchor) return
    const isMovingOn = shown || performance.now() - hiddenAt < MOVING_ON_MS
    anchor = tip?.anchor ?? null
    if (!tip) return hide()
    clearTimeout(timer)
    const showNow = () => {
      shown = true
      show(tip)
    }
    if (isMovingOn) showNow()
    else timer = setTimeout(showNow, WAIT_MS)
  }

  const listening = new AbortController()
  const options = { signal: listening.signal, capture: true }
  const onPointerOver = ({ target, pointerType }: PointerEvent) => {
    if (pointerType !== 'touch') moveTo(target instanceof Element ? tipAt(target) : null)
  }
  const onFocusIn = ({ target }: FocusEvent) => {
    if (target instanceof Element && target.matches(':focus-visible')) moveTo(tipWithin(target))
  }
  document.addEventListener('pointerover', onPointerOver, options)
  document.documentElement.addEventListener('pointerleave', () => moveTo(null), { signal: listening.signal })
  document.addEventListener('focusin', onFocusIn, options)
  document.addEventListener('focusout', () => moveTo(null), options)
  // Whoever acts has read enough. The same tooltip returns only after the pointer or the focus has been elsewhere.
  for (const act of ['pointerdown', 'keydown', 'scroll']) document.addEventListener(act, hide, options)
  return () => {
    clearTimeout(timer)
    listening.abort()
  }
}

export interface Tip {
  readonly anchor: Element
  readonly text: string
}

const TIPS = '[data-tip], [data-tip-cut]'

/** The nearest text that explains a place on the page. */
function tipAt(place: Element): Tip | null {
  for (let anchor = place.closest(TIPS); anchor; anchor = anchor.parentElement?.closest(TIPS) ?? null) {
    const text = tipOf(anchor)
    if (text) return { anchor, text }
  }
  return null
}

/** The keyboard stops at a row; the words that are cut off stand in it. */
function tipWithin(focused: Element): Tip | null {
  const cut = [...focused.querySelectorAll('[data-tip-cut]')].find(tipOf)
  return tipAt(cut ?? focused)
}

function tipOf(element: Element): string | null {
  const text = element.getAttribute('data-tip')
  if (!element.hasAttribute('data-tip-cut')) return text
  const isCut = element.scrollWidth > element.clientWidth || element.scrollHeight > element.clientHeight
  return isCut ? text || element.textContent : null
}
