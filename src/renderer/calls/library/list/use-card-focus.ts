import { type FocusEvent, useLayoutEffect, useRef } from 'react'
import { keyboardStillIn } from '../../../shared/focus/restore-focus'
import { cardOf } from './focus-call'

/** A card that moves to another row is remounted. This gives it its focus back. */
export function useCardFocus() {
  const focused = useRef<{ readonly container: HTMLElement; readonly callId: string } | null>(null)
  useLayoutEffect(() => {
    if (!focused.current || !keyboardStillIn()) return
    const { container, callId } = focused.current
    cardOf(container, callId)?.querySelector<HTMLElement>('[data-open-call]')?.focus({ preventScroll: true })
  })
  return {
    onFocus({ target, currentTarget }: FocusEvent<HTMLElement>) {
      const callId = target.closest<HTMLElement>('[data-call-id]')?.dataset.callId
      focused.current = callId === undefined ? null : { container: currentTarget, callId }
    },
    /** React reports a blur when focus moves, but not when the focused card is unmounted. */
    onBlur() {
      focused.current = null
    },
  }
}
