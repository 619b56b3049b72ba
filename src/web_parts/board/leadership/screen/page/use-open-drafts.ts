/*
 * Counts the fields with unsaved input: calling track adds one and returns the function that takes
 * it off again.
 */
import { useCallback, useState } from 'react'
import type { TrackDraft } from '../cells/board-drafts'

/** How many fields hold something that isn't saved yet. */
export function useOpenDrafts(): { readonly open: number; readonly track: TrackDraft } {
  const [open, setOpen] = useState(0)
  const track = useCallback(() => {
    let isOpen = true
    setOpen((count) => count + 1)
    return () => {
      // A repeated call must not lower the count twice.
      if (isOpen) setOpen((count) => count - 1)
      isOpen = false
    }
  }, [])
  return { open, track }
}
