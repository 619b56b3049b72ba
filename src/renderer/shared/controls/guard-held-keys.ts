const TEXTS_OF_SEVERAL_LINES = 'textarea, [contenteditable]:not([contenteditable=false])'

/**
 * A held Enter or Escape acts once. The system repeats it, and each repeat would act on whatever has the focus by then:
 * answer the question that has just opened, or drop the name behind the search that has just closed. Only Enter goes
 * on, if it was pressed in a text of several lines. Returns a stop function.
 */
export function guardHeldKeys(): () => void {
  let pressed: EventTarget | null = null

  const onKeyDown = (event: KeyboardEvent) => {
    const { key, repeat, target } = event
    if (!repeat) pressed = key === 'Enter' ? target : null
    if (!repeat || (key !== 'Enter' && key !== 'Escape')) return
    if (target !== pressed || !(target instanceof Element && target.matches(TEXTS_OF_SEVERAL_LINES))) {
      event.preventDefault()
      event.stopImmediatePropagation()
    }
  }

  window.addEventListener('keydown', onKeyDown, { capture: true })
  return () => window.removeEventListener('keydown', onKeyDown, { capture: true })
}
