/*
 * Keeps a single live undo offer in a ref and ties its listeners to two abort signals, a short one
 * for the undo key and a longer one for the offer itself. Showing an offer retires the one before
 * it, then sets up the toast, the key, the timer and the page's button, which all lead to the same
 * undo. Every callback holds its own offer and compares it with the ref, so a late click or close
 * of an old toast does nothing.
 */
import { useEffect, useMemo, useRef } from 'react'
import { isTypingTarget, isUndoKey } from '../../../../renderer/shared/undo-key'
import { announceButtonOffer, OFFER_TAKES_OVER, retireLiveUndo } from '../../../../renderer/shared/undo-offers'
import { useIsMounted } from '../../../../renderer/shared/use-is-mounted'
import { useToast } from '../../../kit/overlays/toasts'
import { TIMELINE_TASK_EDIT_COPY } from '../workload-copy'

const UNDO_TOAST_WINDOW_MS = 8_000
const UNDO_BUTTON_WINDOW_MS = 15_000
/** While one of them is open, the undo key is theirs. */
const UNDO_TOAST_KEY_OWNERS = 'dialog[open], [role="menu"], [role="listbox"]'
const keyOwnerShown = () => document.querySelector(UNDO_TOAST_KEY_OWNERS) !== null

export type UndoOffer = { readonly message: string; readonly onUndo: () => void }
type LiveOffer = {
  readonly offer: UndoOffer
  toastId: string
  /** Ends with the toast. */
  readonly key: AbortController
  /** Ends with the offer. */
  readonly life: AbortController
}

/**
 * Offers one undo at a time: in a toast, with the undo key while the toast is up, and for a while longer through the
 * page's undo button. Any newer offer ends it, and so does typing somewhere once the toast has gone.
 */
export function useUndoToast() {
  const { showToast, dismissToast } = useToast()
  const isMounted = useIsMounted()
  const current = useRef<LiveOffer | null>(null)

  const actions = useMemo(() => {
    function retire() {
      const live = current.current
      if (!live) return
      // Cleared before the toast is dismissed, so that an onClose coming from that finds no live
      // offer and endToast doesn't add a focus listener to a dead one.
      current.current = null
      live.key.abort()
      live.life.abort()
      announceButtonOffer(null)
      dismissToast(live.toastId)
    }

    function undo(live: LiveOffer) {
      if (current.current !== live) return
      // Retired first, so that a second click or key press can't run the same undo again.
      retire()
      live.offer.onUndo()
    }

    function endToast(live: LiveOffer) {
      if (current.current !== live || live.key.signal.aborted) return
      live.key.abort()
      const listening = { signal: live.life.signal }
      window.addEventListener('focusin', ({ target }) => isForOthers(target) && retire(), listening)
    }

    function show(offer: UndoOffer) {
      retire()
      if (!isMounted.current) return
      const hasUndoKey = retireLiveUndo()
      const live: LiveOffer = { offer, toastId: '', key: new AbortController(), life: new AbortController() }
      current.current = live
      // The id is filled in afterwards, because the toast's callbacks need the offer object before
      // showToast has returned an id.
      live.toastId = showToast({
        message: offer.message,
        tone: 'success',
        durationMs: UNDO_TOAST_WINDOW_MS,
        action: { label: TIMELINE_TASK_EDIT_COPY.undo, onClick: () => undo(live), onClose: () => endToast(live) },
      })
      const onKeyDown = (event: KeyboardEvent) => {
        if (!hasUndoKey() || !isUndoKey(event) || keyOwnerShown()) return
        event.preventDefault()
        undo(live)
      }
      window.addEventListener('keydown', onKeyDown, { signal: live.key.signal })
      // Counted from the start and not from the end of the toast: after a toast of 8 seconds the
      // page's button has about 7 left.
      const timer = setTimeout(retire, UNDO_BUTTON_WINDOW_MS)
      const stopListening = OFFER_TAKES_OVER.add(retire)
      live.life.signal.addEventListener('abort', () => {
        clearTimeout(timer)
        stopListening()
      })
      announceButtonOffer({ message: offer.message, run: () => undo(live) })
    }
    return { show, retire }
  }, [showToast, dismissToast, isMounted])

  const { retire } = actions
  // On unmount the offer goes too, with its toast, timer and window listeners.
  useEffect(() => retire, [retire])
  return actions
}

const isForOthers = (target: EventTarget | null) =>
  isTypingTarget(target) || (target instanceof Element && target.closest(UNDO_TOAST_KEY_OWNERS) !== null)
