import { canTakeKeyboard, keyboardStillIn } from './restore-focus'

/**
 * A ref for an element that one of its own buttons removes, such as a row with "Remove". The focus goes to the row
 * beside it, or else to the nearest ancestor that stays. It never lands on a button, which a held key would press.
 */
export function passFocusOn(element: HTMLElement | null) {
  return () => {
    if (!element?.contains(document.activeElement)) return
    const row = element.closest('li')
    const rows = [row?.nextElementSibling, row?.previousElementSibling].filter(
      (other) => !other?.matches('[aria-hidden]'),
    )
    const candidates = [...rows, ...ancestorsOf(element)]
    queueMicrotask(() => {
      const target = candidates.find(canTakeKeyboard)
      if (target && keyboardStillIn()) holdFocusOnce(target, { showsRing: rows.includes(target) })
    })
  }
}

function ancestorsOf({ parentElement }: Element): Element[] {
  return parentElement ? [parentElement, ...ancestorsOf(parentElement)] : []
}

/** The element stops being focusable when the focus leaves, so that later clicks on it behave as before. */
function holdFocusOnce(target: HTMLElement, { showsRing }: { showsRing: boolean }) {
  if (!target.hasAttribute('tabindex')) {
    target.tabIndex = -1
    if (!showsRing) target.style.outline = 'none'
    target.addEventListener('blur', () => target.removeAttribute('tabindex'), { once: true })
  }
  target.focus({ preventScroll: true })
}
