import { useState } from 'react'
import { CARD_COPY, PRESS_FAILED_COPY } from '../../../bridge/meetings/meeting-card'
import { useEscapeCloses } from '../layout/use-escape-closes'
import { useAction } from '../reads/use-action'

/** The buttons of the reminder with this key; Escape dismisses it. After a press, main closes or changes the card. */
export function useCardPress(key: string) {
  const [isStale, setStale] = useState(false)
  const {
    busy,
    error,
    run: press,
  } = useAction(
    async (action: keyof typeof PRESS_FAILED_COPY) => {
      setStale(false)
      const answer = await vemra.meetingCard[action](key)
      setStale(answer.status === 'stale')
    },
    (action) => ({ failed: PRESS_FAILED_COPY[action], logName: 'meeting_card.press_failed' }),
  )

  useEscapeCloses(() => press('dismiss'))

  return { busy, error: isStale ? CARD_COPY.stale : error, press }
}
