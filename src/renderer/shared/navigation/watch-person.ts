import { controlAt } from '../controls/guard-double-clicks'

const FIELDS = 'input, textarea, select, [contenteditable]:not([contenteditable=false])'

/** Counts what the person begins anywhere in the window: they type, press another control, or go into another field. */
let steps = 0
let pressed: Element | null = null
let focused: EventTarget | null = null

/**
 * Call it when the person presses something whose answer may come late. The function that it returns tells whether they
 * have gone on to something else since. If so, what comes late may neither take the focus nor the place of what they see.
 * Pressing the same control again doesn't count, nor does a focus that is lost because a button was disabled.
 */
export function watchPerson(): () => boolean {
  const before = steps
  return () => steps !== before
}

const onTyped = ({ target }: Event) => {
  // The press that ticks a box has been counted, and may be the one that asked.
  if (!(target instanceof HTMLInputElement && ['checkbox', 'radio'].includes(target.type))) steps += 1
}

const listeners: Record<string, (event: Event) => void> = {
  input: onTyped,
  paste: onTyped,
  drop: onTyped,
  click({ target }) {
    const control = target instanceof Element ? controlAt(target) : null
    if (!control || control === pressed) return
    pressed = control
    steps += 1
  },
  focusin({ target }) {
    // A window that comes back to the front focuses the same element again.
    if (target !== focused && target instanceof Element && target.matches(FIELDS)) steps += 1
    focused = target
  },
  /** The focus went into a frame, whose events don't come here. */
  blur({ target }) {
    if (target === window && document.activeElement?.tagName === 'IFRAME') steps += 1
  },
}
// From the start, since the press that asks is heard before its handler calls `watchPerson`.
for (const [type, listener] of Object.entries(listeners)) window.addEventListener(type, listener, { capture: true })
