import { useCallback, useState } from 'react'
import { beginWork } from '../../shared/unsent/begin-work'
import { createTurns } from '../../shared/unsent/create-turns'

/** Sends one change after another, in the order of the presses, so that the last choice is the one that is kept. */
export function useInTurn() {
  const [inTurn] = useState(createTurns)
  return useCallback(<Answer>(send: () => Promise<Answer>) => inTurn('change', send), [inTurn])
}

/** The same for requests: each goes to the workspace of its press, and none out under the next person's sign-in. */
export function useRequestInTurn() {
  const inTurn = useInTurn()
  return useCallback(
    <Answer>(send: (workspaceId: string) => Promise<Answer>) => {
      const { workspaceId, isOver } = beginWork()
      return inTurn(async () => (isOver() ? ({ status: 'signed-out' } as const) : send(workspaceId)))
    },
    [inTurn],
  )
}
