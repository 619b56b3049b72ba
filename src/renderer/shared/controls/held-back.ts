import type { MouseEvent } from 'react'

/**
 * Props that disable a control and give the reason as its tooltip; spread them last. Native `disabled` isn't used,
 * since it would hide the reason from both keyboard and pointer.
 */
export function heldBack(reason: string | null | undefined) {
  if (!reason) return null
  return { 'aria-disabled': true, 'aria-description': reason, 'data-tip': reason, onClick: preventClick }
}

/** Keeps a submit button from submitting, and a checkbox from changing. */
export function preventClick(event: MouseEvent) {
  event.preventDefault()
}
