// Cards are mounted anew when a catch-up turns a live answer into saved rows, and when their chat moves between the
// page and a window. These hooks carry over what the person had typed and ticked, and the focus.
import { useCallback, useSyncExternalStore } from 'react'
import { tabStopsIn } from '../../shared/focus/restore-focus'
import { createSnapshot } from '../../shared/reads/create-snapshot'
import type { KeptForCard } from '../store/create-kept-cards'
import { useChatCards } from './chat-cards'

/** Made on first use, and kept for the thread. The key names the kind of value and the card. */
export function useKeptForCard<Value extends KeptForCard>(key: string, create: () => Value): Value {
  const { kept } = useChatCards()
  if (!kept.has(key)) kept.set(key, create())
  return kept.get(key) as Value // Each key has one caller, and so one type.
}

/** Like `useState`, but kept. The setter takes the fields that change. `textOf` gives what the person typed. */
export function useCardInput<Input extends object>(
  key: string,
  initial: Input,
  textOf: (input: Input) => string = () => '',
) {
  const { subscribe, get, change } = useKeptForCard(key, () => {
    const input = createSnapshot(initial)
    return {
      ...input,
      holdsInput: () => input.get() !== initial,
      holdsText: () => textOf(input.get()).trim() !== '',
      typed: () => textOf(input.get()),
    }
  })
  return [useSyncExternalStore(subscribe, get), change] as const
}

type FocusPlace = {
  readonly cardId: string
  readonly index: number
  readonly start: number | null
  readonly end: number | null
}

/** Set only between a card's removal and the end of the same commit. */
let handedOver: FocusPlace | null = null

/** A ref for the card's root. The card that replaces it gets the focus and the caret at the same place. */
export function useFocusHandover(cardId: string) {
  return useCallback(
    (root: HTMLElement | null) => {
      if (!root) return
      if (handedOver?.cardId === cardId) {
        const control = tabStopsIn(root)[handedOver.index]
        control?.focus({ preventScroll: true })
        if (hasCaret(control)) control.setSelectionRange(handedOver.start, handedOver.end)
      }
      return () => {
        const focused = document.activeElement
        if (!(focused instanceof HTMLElement) || !root.contains(focused)) return
        const caret = hasCaret(focused)
          ? { start: focused.selectionStart, end: focused.selectionEnd }
          : { start: null, end: null }
        handedOver = { cardId, index: tabStopsIn(root).indexOf(focused), ...caret }
        queueMicrotask(() => {
          handedOver = null
        })
      }
    },
    [cardId],
  )
}

function hasCaret(element: Element | undefined): element is HTMLInputElement | HTMLTextAreaElement {
  return (
    (element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement) && element.selectionStart !== null
  )
}
