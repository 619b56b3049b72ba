/** Whether the keyboard has not gone elsewhere: it is inside the container, or on nothing at all. */
export function keyboardStillIn(container?: Element | null): boolean {
  const focused = document.activeElement
  // A press on plain words leaves the focus on the page, or on the dialog around them: on no control.
  const isOnNothing = !focused || focused.matches('body, main, dialog')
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

/** For what leaves the page: once it is gone, and the focus with it, the keyboard goes on from here. */
export function restoreFocus(to: () => HTMLElement | null | undefined) {
  queueMicrotask(() => {
    if (keyboardStillIn()) to()?.focus()
  })
}
