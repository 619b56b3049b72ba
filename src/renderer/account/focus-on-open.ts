/** As a `ref`: the keyboard starts here when the element appears. */
export function focusOnOpen(element: HTMLElement | null) {
  element?.focus()
}
