import { useEffect, useMemo, useSyncExternalStore } from 'react'
import type { AskRow } from '../../../bridge/answers/ask-row'
import { foldPieces } from '../../shared/conversation/fold-pieces'
import { createAskSession } from './create-ask-session'

export type AskSession = ReturnType<typeof useAskSession>

const NO_ROWS: readonly AskRow[] = []

/** Nothing is read until `enabled`. Unmounting cancels an answer that still runs. */
export function useAskSession(callId: string, enabled: boolean) {
  const session = useMemo(() => createAskSession(callId), [callId])
  useEffect(() => (enabled ? session.open() : undefined), [session, enabled])

  const state = useSyncExternalStore(session.subscribe, session.getState)
  const { thread, turn } = state
  const pieces = turn?.pieces
  const answer = useMemo(() => (pieces ? foldPieces(pieces) : null), [pieces])
  return {
    ...state,
    ...session.actions,
    rows: thread.status === 'ready' ? thread.rows : NO_ROWS,
    answer,
    busy: turn !== null && turn.phase !== 'ended',
  }
}
