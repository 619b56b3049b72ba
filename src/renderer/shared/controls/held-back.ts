import type { MouseEvent } from 'react'

/**
 * What a control takes last when it can't be used now: presses do nothing, and its tooltip says why. It isn't
 * `disabled`, or neither the keyboard nor the pointer would ever learn the reason.
 */
export function heldBack(reason: string | null | undefined) {
  if (!reason) return null
  return { 'aria-disabled': true, 'aria-description': reason, 'data-tip': reason, onClick: preventClick }
}

/** Keeps a submit button from sending its form, and a tick box from changing. */
export function preventClick(event: MouseEvent) {
  event.preventDefault()
}
