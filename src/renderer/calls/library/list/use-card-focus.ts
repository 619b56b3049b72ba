import { type FocusEvent, useLayoutEffect, useRef } from 'react'
import { keyboardStillIn } from '../../../shared/overlays/restore-focus'
import { cardOf } from './focus-call'

/** A card that moves to another row is drawn anew there. If it had the focus, it gets it back. */
export function useCardFocus() {
  const focused = useRef<{ readonly ground: HTMLElement; readonly callId: string } | null>(null)
  useLayoutEffect(() => {
    if (!focused.current || !keyboardStillIn()) return
    const { ground, callId } = focused.current
    cardOf(ground, callId)?.querySelector<HTMLElement>('[data-open-call]')?.focus({ preventScroll: true })
  })
  return {
    onFocus({ target, currentTarget }: FocusEvent<HTMLElement>) {
      const callId = target.closest<HTMLElement>('[data-call-id]')?.dataset.callId
      focused.current = callId === undefined ? null : { ground: currentTarget, callId }
    },
    /** React tells of a focus that went elsewhere, but not of one that left the page with its card. */
    onBlur() {
      focused.current = null
    },
  }
}
