import { useCallback, useRef } from 'react'
import { holdUntilSent } from '../../shared/unsent/unsent-work'

/** Sends one change after another, in the order of the presses, so that the last choice is the one that is kept. */
export function useInTurn() {
  /** Null while nothing is out. It never rejects. */
  const last = useRef<Promise<void> | null>(null)
  return useCallback(<Answer>(send: () => Promise<Answer>): Promise<Answer> => {
    const sent = holdUntilSent(last.current ? last.current.then(send) : send())
    const end = () => {
      if (last.current === ended) last.current = null
    }
    const ended: Promise<void> = sent.then(end, end)
    last.current = ended
    return sent
  }, [])
}
