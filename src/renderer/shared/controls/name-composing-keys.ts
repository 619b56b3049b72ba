import { isShortcut } from '../focus/type-ahead'

/**
 * A Mac hands over each key that its input method has used, under the key's own name: the Enter that accepts a word would
 * also send the message. Such a key gets the name that Windows gives it, on which nothing acts. Other listeners still get
 * it. A shortcut keeps its name: Command+Enter saves a text whose last letter is still being composed.
 */
export function nameComposingKeys() {
  window.addEventListener('keydown', onKeyDown, { capture: true })
}

function onKeyDown(event: KeyboardEvent) {
  if (!(event.isComposing || event.keyCode === 229) || isShortcut(event)) return
  if (event.key === 'Escape') event.preventDefault() // The browser would empty a search field.
  Object.defineProperty(event, 'key', { value: 'Process' })
}
