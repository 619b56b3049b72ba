const TAB_STOPS = 'a[href], button, input, select, textarea, [tabindex], [contenteditable]'

/** Whether the focus hasn't moved elsewhere: it is inside the container, or on no control at all. */
export function keyboardStillIn(container?: Element | null): boolean {
  const focused = document.activeElement
  // A click on plain text leaves the focus on the body or the enclosing dialog. It starts on `main`. A control that has
  // just been disabled loses it with the next frame.
  const isOnNothing = !focused || focused.matches('body, main, dialog, :disabled')
  return isOnNothing || (container?.contains(focused) ?? false)
}

/** Whether the element is on the page, shown and not disabled, so that focusing it works. */
export function canTakeKeyboard(element: Element | null | undefined): element is HTMLElement {
  return (
    element instanceof HTMLElement &&
    element.isConnected &&
    !element.matches(':disabled') &&
    !element.closest('[inert], [hidden]') &&
    element.checkVisibility?.({ visibilityProperty: true }) !== false // Unit tests run without layout.
  )
}

/** Call when unmounting: if the focus is lost with the element, it moves to `to`. */
export function restoreFocus(to: () => HTMLElement | null | undefined, options?: FocusOptions) {
  queueMicrotask(() => {
    if (keyboardStillIn()) to()?.focus(options)
  })
}

/** What the Tab key reaches inside the container, in document order. */
export function tabStopsIn(container: HTMLElement): readonly HTMLElement[] {
  const stops = [...container.querySelectorAll<HTMLElement>(TAB_STOPS)]
  return stops.filter((stop) => stop.tabIndex >= 0 && canTakeKeyboard(stop))
}
