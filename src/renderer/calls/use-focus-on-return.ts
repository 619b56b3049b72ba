import { useLayoutEffect, useRef } from 'react'
import { canTakeKeyboard, keyboardStillIn } from '../shared/focus/restore-focus'
import { focusCall, focusOffGoneCard } from './library/list/focus-call'

/** When a call's page closes, focus goes to that call in the list, or to its neighbour if it was deleted. */
export function useFocusOnReturn(openCallId: string | null, shownList: () => HTMLElement | null) {
  const visit = useRef<{ callId: string | null; wasDeleted?: boolean; opener?: Element | null }>({ callId: null })

  useLayoutEffect(() => {
    const { callId, wasDeleted, opener } = visit.current
    if (openCallId !== null) {
      visit.current.callId = openCallId
      return
    }
    if (callId === null) return
    visit.current = { callId: null }
    const list = shownList()
    if (!list || !keyboardStillIn()) return
    if (!wasDeleted && canTakeKeyboard(opener)) return opener.focus()
    focusCall(list, callId)
    if (wasDeleted) focusOffGoneCard(list, callId)
  })

  return {
    /** For a call that is opened from outside the list: the focus returns to the control that has it now. */
    rememberOpener() {
      visit.current.opener = document.activeElement
    },
    markDeleted() {
      visit.current.wasDeleted = true
    },
  }
}
