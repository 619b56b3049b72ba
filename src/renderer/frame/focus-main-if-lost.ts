import { keyboardStillIn } from '../shared/focus/restore-focus'

/**
 * A lost focus, as after sign-in, goes to the main content, not before the whole strip. The element is focusable only
 * for that: otherwise a click on plain text would focus it, and the arrow keys would no longer scroll what was clicked.
 */
export function focusMainIfLost(main: HTMLElement | null) {
  if (!main || !keyboardStillIn()) return
  main.tabIndex = -1
  main.focus()
  for (const type of ['blur', 'pointerdown']) {
    main.addEventListener(type, () => main.removeAttribute('tabindex'), { once: true })
  }
}
