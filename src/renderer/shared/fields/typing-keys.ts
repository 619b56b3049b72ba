import type { KeyboardEvent } from 'react'

/** Whether the key is Escape. If so it goes no further, so that it doesn't close the panel around the box as well. */
export function takesEscape(event: KeyboardEvent): boolean {
  if (event.key !== 'Escape' || event.nativeEvent.isComposing) return false
  event.preventDefault()
  event.stopPropagation()
  return true
}

/** Not the Enter that ends the composition of a character. */
export function isEnter(event: KeyboardEvent): boolean {
  return event.key === 'Enter' && !event.nativeEvent.isComposing
}
