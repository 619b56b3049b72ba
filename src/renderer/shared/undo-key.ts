import { isLetterKey } from './is-letter-key'

/** Command+Z or Control+Z, unless it was handled already or belongs to a text field. */
export function isUndoKey(event: KeyboardEvent): boolean {
  const { metaKey, ctrlKey, shiftKey, altKey } = event
  const isShortcut = isLetterKey(event, 'z') && (metaKey || ctrlKey) && !shiftKey && !altKey
  return isShortcut && !event.defaultPrevented && !isTypingTarget(event.target)
}

/** A tick box keeps the focus after a click, but takes no text. */
export function isTypingTarget(target: EventTarget | null): boolean {
  const fields =
    'input:not([type="checkbox"], [type="radio"]), textarea, select, [contenteditable]:not([contenteditable="false"])'
  return target instanceof Element && target.closest(fields) !== null
}
