import type { FocusEvent, RefObject } from 'react'

/** Whether a blur moves the focus to an element outside all of these. Focus that goes nowhere doesn't count. */
export function focusLeft({ relatedTarget }: FocusEvent, ...insides: readonly RefObject<HTMLElement | null>[]) {
  return relatedTarget !== null && !insides.some(({ current }) => current?.contains(relatedTarget))
}
