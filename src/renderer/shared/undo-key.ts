import { isLetterKey } from './is-letter-key'

const FIELDS =
  'input:not([type="checkbox"], [type="radio"]), textarea, select, [contenteditable]:not([contenteditable="false"])'

/** Command+Z or Control+Z, unless it was handled already or belongs to a text field. */
export function isUndoKey(event: KeyboardEvent): boolean {
  const { metaKey, ctrlKey, shiftKey, altKey } = event
  const isShortcut = isLetterKey(event, 'z') && (metaKey || ctrlKey) && !shiftKey && !altKey
  return isShortcut && !event.defaultPrevented && !isTypingTarget(event.target)
}

/** A tick box keeps the focus after a click, but takes no text. */
export function isTypingTarget(target: EventTarget | null): boolean {
  return target instanceof Element && target.closest(FIELDS) !== null
}

/**
 * Chromium has one undo history for the whole page, and would undo in the field that was changed last, whichever has the
 * focus. This lets it undo and redo only in the focused one. Returns a stop function.
 */
export function keepUndoInItsField(): () => void {
  function onBeforeInput(event: InputEvent) {
    const focused = document.activeElement
    const isElsewhere = focused !== event.target && focused?.matches(FIELDS)
    if (event.inputType.startsWith('history') && isElsewhere) event.preventDefault()
  }
  window.addEventListener('beforeinput', onBeforeInput, true) // Ahead of the editors, which obey at once.
  return () => window.removeEventListener('beforeinput', onBeforeInput, true)
}
