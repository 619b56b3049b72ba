import type { AskRow } from '../../../bridge/answers/ask-row'
import type { AnswerMessage } from '../../../bridge/answers/stream-piece'
import type { TurnPhase } from '../../shared/conversation/fold-pieces'

/** The exchange that is in flight or was just streamed. It stays until the saved rows hold all of it. */
export type AskTurn = {
  readonly requestId: string
  readonly question: string
  readonly pieces: readonly AnswerMessage[]
  readonly phase: TurnPhase
  readonly stopping: boolean
  /** The question is the newest saved row already, so it isn't shown a second time. */
  readonly questionSaved: boolean
}

/** What is left of a turn once these rows have been read. Null when they have replaced it. */
export function turnAfterRead(turn: AskTurn, rows: readonly AskRow[]): AskTurn | null {
  const hasEnded = turn.phase === 'ended'
  const match = matchTurn(rows, turn.question, !hasEnded)
  if (match === 'answered' && hasEnded) return null
  const questionSaved = match === 'asked'
  return questionSaved === turn.questionSaved ? turn : { ...turn, questionSaved }
}

/** Saved rows don't carry the request id, so a turn is recognised by its question at the end of the thread. */
function matchTurn(rows: readonly AskRow[], question: string, beingAnswered = false): 'asked' | 'answered' | 'none' {
  const saved = rows.findLast((row) => row.kind === 'question')
  if (saved?.text.trim() !== question.trim()) return 'none'
  if (saved !== rows.at(-1)) return 'answered'
  // While it is being answered, a row marked unanswered is an earlier attempt.
  return beingAnswered && saved.unanswered ? 'none' : 'asked'
}
