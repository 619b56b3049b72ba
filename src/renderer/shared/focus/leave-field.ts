/** Whether somebody has left the field that sent this "blur". If only the window lost the focus, it is still the active one. */
export const hasLeft = ({ target }: { readonly target: EventTarget }) => document.activeElement !== target

/** Whether somebody may type on there later: only the window lost the focus, or a dialog such as the search came over it. */
export const mayTypeOn = (event: Parameters<typeof hasLeft>[0]) =>
  !hasLeft(event) || document.querySelector('dialog:modal') !== null

/** Leaves a field. In a window without the focus, the browser sends no event for that. */
export function leaveField(field: HTMLElement) {
  const hadFocus = document.hasFocus()
  field.blur()
  if (!hadFocus) field.dispatchEvent(new FocusEvent('focusout', { bubbles: true }))
}
