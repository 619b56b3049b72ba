import { useEffect, useMemo, useRef, useState } from 'react'
import { isUndoKey } from '../../shared/undo-key'
import { OFFER_TAKES_OVER, retireLiveUndo } from '../../shared/undo-offers'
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
  /** Runs instead of `end` when the screen goes or a newer offer is made while the toast shows. */
  readonly leave?: () => void
}

/** `id` tells one toast from the next. */
type ShownOffer = UndoOffer & { readonly id: number; readonly hasUndoKey: () => boolean }

/**
 * One offer to undo at a time. It ends unused when a newer one is made anywhere on the page, after its time, and when
 * the scope or the screen goes. Its toast keeps its own, shorter time and calls `closeToast`.
 */
export function useUndoOffers(scope: string | null) {
  const current = useRef<UndoEntry | null>(null)
  const count = useRef(0)
  const [shown, setShown] = useState<{ readonly offer: ShownOffer; readonly toast: boolean } | null>(null)

  const actions = useMemo(() => {
    function take(): UndoEntry | null {
      const entry = current.current
      current.current = null
      setShown(null)
      return entry
    }
    const endOffer = () => take()?.end?.()
    function offerUndo(entry: UndoEntry) {
      const hasUndoKey = retireLiveUndo()
      current.current = entry
      const offer = { id: ++count.current, message: entry.message, run: () => take()?.undo(), hasUndoKey }
      setShown({ offer, toast: entry.toast ?? false })
    }
    /** Before the screen may go: an offer that outlives it stays. */
    const endIfBound = () => !current.current?.leave && endOffer()
    function leave() {
      const entry = take()
      if (entry?.leave) entry.leave()
      else entry?.end?.()
    }
    function closeToast() {
      if (current.current) current.current = { ...current.current, leave: undefined }
      setShown((now) => now && { ...now, toast: false })
    }
    return { offerUndo, endOffer, endIfBound, leave, closeToast }
  }, [])
  const { endOffer, leave } = actions

  useEffect(() => OFFER_TAKES_OVER.add(leave), [leave])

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

  return { offer, toast: shown?.toast ? offer : null, ...actions }
}

/** Command+Z or Control+Z runs the offer, unless a change has begun since or the person is typing. */
export function useUndoKey(offer: ShownOffer | null) {
  useWindowKeyDown((event) => {
    if (!offer?.hasUndoKey() || !isUndoKey(event)) return
    event.preventDefault()
    offer.run()
  })
}
