import { useCallback, useState } from 'react'

/** The call last opened from a list stays drawn there, to take the focus back. */
export function useOpenedCall(onOpenCall: (callId: string) => void) {
  const [openedId, setOpenedId] = useState<string | null>(null)
  // The same function at each drawing, or every card would be drawn again.
  const open = useCallback(
    (callId: string) => {
      setOpenedId(callId)
      onOpenCall(callId)
    },
    [onOpenCall],
  )
  return { openedId, open }
}
