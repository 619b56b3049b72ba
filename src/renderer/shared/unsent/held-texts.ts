import { useEffect } from 'react'
import { useKeptPages } from '../reads/kept-pages'

/** Tells whether a store holds typed text that may not be on screen. */
type HoldsText = () => boolean

/** Text that one person's stores keep for later. It would be gone after a restart, so an update at night waits for it. */
export function createHeldTexts() {
  const stores = new Set<HoldsText>()
  return {
    add: (holdsText: HoldsText) => void stores.add(holdsText),
    any: () => [...stores].some((holdsText) => holdsText()),
    keepOnly() {}, // The text of another workspace counts, too.
  }
}

/** For a store that outlives its screen. The function must be the store's own, and stable. */
export function useHeldText(holdsText: HoldsText | undefined) {
  const held = useKeptPages()?.of(createHeldTexts)
  useEffect(() => {
    if (holdsText) held?.add(holdsText)
  }, [held, holdsText])
}
