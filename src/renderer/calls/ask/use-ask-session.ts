/*
 * Ties an ask session to a component: an effect opens it while `enabled`, and
 * `useSyncExternalStore` rerenders on its updates. The hook returns the session's state merged
 * with its actions, plus values derived from the thread and the turn.
 */
import { useEffect, useMemo, useSyncExternalStore } from 'react'
import type { AskRow } from '../../../bridge/answers/ask-row'
import { foldPieces } from '../../shared/conversation/fold-pieces'
import { useKeptPages } from '../../shared/reads/kept-pages'
import { useHeldText } from '../../shared/unsent/held-texts'
import { createAskSession } from './create-ask-session'
import { createUnsentQuestions } from './unsent-questions'

export type AskSession = ReturnType<typeof useAskSession>

/**
 * One shared array, so `rows` keeps its identity across renders while the thread is loading or
 * failed.
 */
const NO_ROWS: readonly AskRow[] = []

/** Nothing is read until `enabled`. Unmounting cancels an answer that still runs. */
export function useAskSession(callId: string, enabled: boolean) {
  const unsent = useKeptPages()?.of(createUnsentQuestions)
  useHeldText(unsent?.holdsText)
  const session = useMemo(() => createAskSession(callId, unsent), [callId, unsent])
  useEffect(() => (enabled ? session.open() : undefined), [session, enabled])

  const state = useSyncExternalStore(session.subscribe, session.getState)
  const { thread, turn } = state
  const pieces = turn?.pieces
  // The session builds a new `pieces` array for each piece it receives, while typing a draft keeps
  // the old one, so keystrokes don't fold the answer again.
  const answer = useMemo(() => (pieces ? foldPieces(pieces) : null), [pieces])
  return {
    ...state,
    ...session.actions,
    rows: thread.status === 'ready' ? thread.rows : NO_ROWS,
    answer,
    busy: turn !== null && turn.phase !== 'ended',
  }
}
