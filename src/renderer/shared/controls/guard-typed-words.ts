import { isShortcut } from '../focus/type-ahead'
import { isTypingTarget } from '../undo-key'

const TYPING_PAUSE_MS = 1_000
const CHOICES = '[role^=menuitem], [role=option], [role=listbox], [role=radio], [role=gridcell]'

/**
 * A name that is typed before its field has the focus presses nothing. Its letters do nothing outside a field, but the
 * space between two words would press the button that has the focus, and Enter would take the first of several choices.
 * Enter still presses a button. Other listeners get every key. Returns a stop function.
 */
export function guardTypedWords(): () => void {
  let typedAt = Number.NEGATIVE_INFINITY

  const onKeyDown = (event: KeyboardEvent) => {
    const { key, target, timeStamp } = event
    const presses = key === ' ' || (key === 'Enter' && target instanceof Element && target.matches(CHOICES))
    const takesSpace = isTypingTarget(target) || target instanceof HTMLMediaElement // It pauses a recording.
    if (presses && timeStamp - typedAt < TYPING_PAUSE_MS && !takesSpace) event.preventDefault()
    if ([' ', 'Shift', 'Backspace'].includes(key)) return
    typedAt = key.length === 1 && !isShortcut(event) ? timeStamp : Number.NEGATIVE_INFINITY
  }

  window.addEventListener('keydown', onKeyDown, { capture: true })
  return () => window.removeEventListener('keydown', onKeyDown, { capture: true })
}
