// What can be undone on the page. There is one offer at a time, whoever made it: the newest.
import { useSyncExternalStore } from 'react'
import { createListeners } from '../../bridge/create-listeners'

/** What an undo button outside its owner shows. `message` says what was changed. */
export type ButtonOffer = { readonly message: string; readonly run: () => void }

/** Whoever offers an undo listens to this, and then ends the offer. */
export const OFFER_TAKES_OVER = createListeners()

let changes = 0
function untilNextChange(): () => boolean {
  const number = changes
  return () => number === changes
}

/** Ends every offer on the page, for a newer one. What it returns tells whether that still has the undo key. */
export function retireLiveUndo(): () => boolean {
  OFFER_TAKES_OVER.notify()
  return untilNextChange()
}

/**
 * Call it as a change begins. What it returns tells whether that is still the newest change. Older offers keep their
 * buttons, but lose the undo key, which takes back the newest change or nothing.
 */
export function beginUndoableChange(): () => boolean {
  changes += 1
  return untilNextChange()
}

const buttonListeners = createListeners()
let buttonOffer: ButtonOffer | null = null

/** Hands an offer to the page's undo button, or takes it back with null. */
export function announceButtonOffer(offer: ButtonOffer | null) {
  buttonOffer = offer
  buttonListeners.notify()
}

export const useButtonOffer = () => useSyncExternalStore(buttonListeners.add, () => buttonOffer)
