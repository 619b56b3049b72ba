import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { isUndoKey } from '../../shared/undo-key'
import { beginUndoableChange, OFFER_TAKES_OVER, retireLiveUndo } from '../../shared/undo-offers'
import { useWindowKeyDown } from '../../shared/use-window-key-down'
import type { UndoOffer } from '../common/tasks-note'

const KEEP_MS = 15_000

export type UndoEntry = {
  /** What was done. */
  readonly message: string
  readonly toast?: boolean
  readonly undo: () => void
  /** Runs when the offer ends without being used. */
  readonly end?: () => void
  /** Runs instead of `end` when the screen goes, for an offer that outlives it. */
  readonly leave?: () => void
}

/** `id` tells one toast from the next. */
type NumberedOffer = UndoOffer & { readonly id: number }

/**
 * One offer to undo at a time, for the newest change or none. It ends unused when another change begins anywhere on the
 * page, after its time, and when the scope or the screen goes. Its toast keeps its own, shorter time and calls `closeToast`.
 */
export function useUndoOffers(scope: string | null) {
  const current = useRef<UndoEntry | null>(null)
  const count = useRef(0)
  const [shown, setShown] = useState<{ readonly offer: NumberedOffer; readonly toast: boolean } | null>(null)

  const actions = useMemo(() => {
    function take(): UndoEntry | null {
      const entry = current.current
      current.current = null
      setShown(null)
      return entry
    }
    const endOffer = () => take()?.end?.()
    function offerUndo(entry: UndoEntry) {
      endOffer()
      retireLiveUndo()
      current.current = entry
      const offer = { id: ++count.current, message: entry.message, run: () => take()?.undo() }
      setShown({ offer, toast: entry.toast ?? false })
    }
    /** Call it as a change begins. What it returns tells whether that is still the newest one. */
    function beginChange(): () => boolean {
      endOffer()
      return beginUndoableChange()
    }
    /** Before the screen may go: an offer that outlives it stays. */
    const endIfBound = () => !current.current?.leave && endOffer()
    function leave() {
      const entry = take()
      if (entry?.leave) entry.leave()
      else entry?.end?.()
    }
    return { offerUndo, endOffer, endIfBound, beginChange, leave }
  }, [])
  const { endOffer, leave } = actions

  useEffect(() => OFFER_TAKES_OVER.add(endOffer), [endOffer])

  const offer = shown?.offer ?? null
  useEffect(() => {
    if (!offer) return
    const timer = setTimeout(endOffer, KEEP_MS)
    return () => clearTimeout(timer)
  }, [offer, endOffer])

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new scope ends the offer.
  useEffect(() => {
    window.addEventListener('pagehide', endOffer)
    return () => {
      window.removeEventListener('pagehide', endOffer)
      leave()
    }
  }, [scope, endOffer, leave])

  const closeToast = useCallback(() => setShown((now) => now && { ...now, toast: false }), [])
  return { offer, toast: shown?.toast ? offer : null, closeToast, ...actions }
}

/** Command+Z or Control+Z runs the offer, unless the person is typing. */
export function useUndoKey(offer: UndoOffer | null) {
  useWindowKeyDown((event) => {
    if (!offer || !isUndoKey(event)) return
    event.preventDefault()
    offer.run()
  })
}
