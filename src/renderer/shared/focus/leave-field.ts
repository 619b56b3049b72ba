/** Whether somebody has left the field that sent this event. If only the window lost the focus, it is still the active one. */
export const hasLeft = ({ target }: { readonly target: EventTarget | null }) => document.activeElement !== target

/**
 * A look at another window or at the search leaves no field, but the browser sends "focusout" then, too. It ends at the
 * field, so that `onBlur` doesn't hear of it. `onBlurCapture` does: React calls it on the event's way down.
 * A look at the search does leave a field in a floating panel, since some of these save and close then.
 */
export function ignoreWindowBlur() {
  const end = (event: Event) => event.stopPropagation()
  function onFocusOut({ target }: Event) {
    if (!(target instanceof Element)) return
    const isField = target.matches('input, textarea') && !target.closest('[role="dialog"]')
    const isLook = isField ? mayTypeOn({ target }) : !hasLeft({ target })
    if (isLook) target.addEventListener('focusout', end, { once: true })
  }
  document.documentElement.addEventListener('focusout', onFocusOut, { capture: true })
}

/** Whether somebody may type on there later: only the window lost the focus, or a dialog such as the search came over it. */
export const mayTypeOn = (event: { readonly target: Element }) =>
  !hasLeft(event) || (!event.target.closest('dialog') && document.querySelector('dialog:modal') !== null)

/** Leaves a field. In a window without the focus, the browser sends no event for that. */
export function leaveField(field: HTMLElement) {
  const hadFocus = document.hasFocus()
  field.blur()
  if (!hadFocus) field.dispatchEvent(new FocusEvent('focusout', { bubbles: true }))
}
