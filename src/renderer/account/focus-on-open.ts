/** A `ref` callback that focuses the element when it mounts. */
export function focusOnOpen(element: HTMLElement | null) {
  element?.focus()
}
