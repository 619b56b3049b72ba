import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { useTrackOpenDraft } from './board-drafts'

type DraftOptions = {
  readonly control: RefObject<HTMLElement | null>
  /** The draft was dropped. */
  readonly onCancel?: () => void
  /** A change of it drops the draft. */
  readonly resetKey?: number
  readonly onReset?: () => void
}

/** What is being typed into a control, or walked to, and isn't saved yet. `null` while it shows its saved value. */
export function useDraft({ control, onCancel, resetKey = 0, onReset }: DraftOptions) {
  const [draft, setDraft] = useState<string | null>(null)
  const draftRef = useRef<string | null>(null)
  const escape = useRef<Event | null>(null)
  const isOpen = draft !== null
  useTrackOpenDraft(isOpen)

  /** Without a value it clears the draft, and cancels nothing. */
  function set(next: string | null) {
    draftRef.current = next
    setDraft(next)
  }
  function discard() {
    if (draftRef.current === null) return
    set(null)
    onCancel?.()
  }

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.isComposing || document.activeElement !== control.current) return
    escape.current = event
    discard()
  })
  useEffect(() => {
    if (!isOpen) return
    // Before the control's own keys, and before anything that Escape would close around it.
    window.addEventListener('keydown', onKeyDown, true)
    return () => window.removeEventListener('keydown', onKeyDown, true)
  }, [isOpen])

  const seenResetKey = useRef(resetKey)
  const onResetKey = useEffectEvent(() => {
    discard()
    onReset?.()
  })
  useLayoutEffect(() => {
    if (seenResetKey.current === resetKey) return
    seenResetKey.current = resetKey
    onResetKey()
  }, [resetKey])

  /** Whether this key press is the one that has just dropped the draft. */
  const escapedBy = (event: Event) => escape.current === event
  return { draft, draftRef, set, discard, escapedBy }
}
