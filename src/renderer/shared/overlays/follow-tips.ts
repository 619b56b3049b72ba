const DELAY_MS = 500
/** Within this time after one tooltip, the next shows at once: the person is scanning a row of buttons. */
const SKIP_DELAY_MS = 300

/** Reports which tooltip to show as the pointer and the focus move. Returns a stop function. */
export function followTips(show: (tip: Tip | null) => void): () => void {
  let anchor: Element | null = null
  let shown = false
  let hiddenAt = Number.NEGATIVE_INFINITY
  let timer: ReturnType<typeof setTimeout> | undefined
  /** Shows what the focus asked for a moment ago. */
  let dueByFocus: (() => void) | null = null

  const hide = () => {
    clearTimeout(timer)
    dueByFocus = null
    if (!shown) return
    shown = false
    hiddenAt = performance.now()
    show(null)
  }
  const moveTo = (tip: Tip | null, byFocus = false) => {
    if (tip?.anchor === anchor) return
    const skipsDelay = shown || performance.now() - hiddenAt < SKIP_DELAY_MS
    anchor = tip?.anchor ?? null
    if (!tip) return hide()
    clearTimeout(timer)
    const showNow = () => {
      dueByFocus = null
      const text = tip.anchor.isConnected ? tipOf(tip.anchor) : null // What held half a second ago may be over.
      if (!text) return
      shown = true
      show({ ...tip, text })
    }
    if (skipsDelay) return showNow()
    timer = setTimeout(showNow, DELAY_MS)
    dueByFocus = byFocus ? showNow : null
  }
  /** The focus often scrolls the page to where it lands. Its tooltip then comes once that is over. */
  const onScroll = () => {
    const due = dueByFocus
    hide()
    if (!due) return
    timer = setTimeout(due, DELAY_MS)
    dueByFocus = due
  }

  const listening = new AbortController()
  const options = { signal: listening.signal, capture: true }
  const onPointerOver = ({ target, pointerType }: PointerEvent) => {
    if (pointerType !== 'touch') moveTo(target instanceof Element ? tipAt(target) : null)
  }
  const onFocusIn = ({ target }: FocusEvent) => {
    if (target instanceof Element && target.matches(':focus-visible')) moveTo(tipWithin(target), true)
  }
  document.addEventListener('pointerover', onPointerOver, options)
  document.documentElement.addEventListener('pointerleave', () => moveTo(null), { signal: listening.signal })
  document.addEventListener('focusin', onFocusIn, options)
  document.addEventListener('focusout', () => moveTo(null), options)
  let pressed: Element | null = null
  const onPointerDown = () => {
    pressed = shown ? anchor : null
    hide()
  }
  /**
   * A finger can't hover: a tap shows the tooltips that ask for it, and the next tap hides them. A mouse or a key has
   * just hidden them, and its click brings them back.
   */
  const onClick = ({ target, pointerType }: PointerEvent) => {
    const isTouch = pointerType === 'touch'
    const tip = target instanceof Element ? tipAt(target) : null
    if (isTouch) anchor = null
    if (!tip?.anchor.hasAttribute('data-tip-tap') || (isTouch && tip.anchor === pressed)) return
    anchor = tip.anchor
    shown = true
    show(tip)
  }
  // Any action hides the tooltip. It returns only after the pointer or the focus has been elsewhere.
  document.addEventListener('pointerdown', onPointerDown, options)
  document.addEventListener('click', onClick, options)
  document.addEventListener('keydown', hide, options)
  document.addEventListener('scroll', onScroll, options)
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

/** The nearest tooltip at or above this element. */
function tipAt(place: Element): Tip | null {
  for (let anchor = place.closest(TIPS); anchor; anchor = anchor.parentElement?.closest(TIPS) ?? null) {
    const text = tipOf(anchor)
    if (text) return { anchor, text }
  }
  return null
}

/** The focus lands on a row, while the truncated text is one of its descendants. */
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
