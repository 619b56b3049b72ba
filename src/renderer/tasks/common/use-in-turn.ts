import { useCallback, useState } from 'react'
import { createTurns } from '../../shared/unsent/create-turns'

/** Sends one change after another, in the order of the presses, so that the last choice is the one that is kept. */
export function useInTurn() {
  const [inTurn] = useState(createTurns)
  return useCallback(<Answer>(send: () => Promise<Answer>) => inTurn('change', send), [inTurn])
}
