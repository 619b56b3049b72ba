import { useCallback, useState } from 'react'

/** The call last opened from a list stays mounted there, so that it can take focus back. */
export function useOpenedCall(onOpenCall: (callId: string) => void) {
  const [openedId, setOpenedId] = useState<string | null>(null)
  // A stable callback, or every card would re-render.
  const open = useCallback(
    (callId: string) => {
      setOpenedId(callId)
      onOpenCall(callId)
    },
    [onOpenCall],
  )
  return { openedId, open }
}
