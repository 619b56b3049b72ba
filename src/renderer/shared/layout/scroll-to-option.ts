/** Brings a list's highlighted option into sight. One that the mouse points at stays where it is, or a press would miss it. */
export function scrollToOption(option: Element | null) {
  if (!option?.matches(':hover')) option?.scrollIntoView?.({ block: 'nearest' }) // Unit tests run without layout.
}
