// What can be undone on the page. There is one offer at a time, whoever made it: the newest.
import { useSyncExternalStore } from 'react'
import { createListeners } from '../../bridge/create-listeners'

/** What an undo button outside its owner shows. `message` says what was changed. */
export type ButtonOffer = { readonly message: string; readonly run: () => void }

/** Whoever offers an undo listens to this, and then ends the offer. */
export const OFFER_TAKES_OVER = createListeners()

/** Ends every offer on the page. Call it before a newer one is made. */
export const retireLiveUndo = () => OFFER_TAKES_OVER.notify()

let changes = 0

/**
 * Call it as a change begins. What it returns tells whether that is still the newest change. Older offers keep their
 * buttons, but lose the undo key, which takes back the newest change or nothing.
 */
export function beginUndoableChange(): () => boolean {
  changes += 1
  return untilNextChange()
}

/** Call it as an offer is made. What it returns tells whether that still has the undo key. */
export function untilNextChange(): () => boolean {
  const number = changes
  return () => number === changes
}

const buttonListeners = createListeners()
let buttonOffer: ButtonOffer | null = null

/** Hands an offer to the page's undo button, or takes it back with null. */
export function announceButtonOffer(offer: ButtonOffer | null) {
  buttonOffer = offer
  buttonListeners.notify()
}

export const useButtonOffer = () => useSyncExternalStore(buttonListeners.add, () => buttonOffer)
