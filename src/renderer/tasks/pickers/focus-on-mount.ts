/** A ref for the element that takes the focus when its card or panel opens. */
export function focusOnMount(element: HTMLElement | null) {
  element?.focus({ preventScroll: true })
}
