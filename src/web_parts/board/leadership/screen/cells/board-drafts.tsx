import { createContext, useContext, useLayoutEffect } from 'react'

/** Counts one more draft that is open, until the returned function is called. */
export type TrackDraft = () => () => void

const BoardDraftsContext = createContext<TrackDraft | null>(null)

/** Lets the page know which of its fields hold something that isn't saved yet. */
export const BoardDraftsProvider = BoardDraftsContext.Provider

export function useTrackOpenDraft(isOpen: boolean) {
  const track = useContext(BoardDraftsContext)
  useLayoutEffect(() => {
    return isOpen ? track?.() : undefined
  }, [isOpen, track])
}
