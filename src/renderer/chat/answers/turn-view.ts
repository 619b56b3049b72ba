/*
 * Folds the raw pieces of one chat turn into what a view needs: the answer, whether it is still
 * working or was stopped, its problem, and whether to show it at all.
 */
import { CONVERSATION_COPY } from '../../shared/conversation/conversation-copy'
import { endMessage, foldPieces } from '../../shared/conversation/fold-pieces'
import type { ChatTurn, TurnProblem } from '../store/open-chat'

type TurnView = ReturnType<typeof turnView>

/** What a turn that was sent from this page shows. */
export function turnView({ pieces, phase, stopping, cancelledEarly, refusal }: ChatTurn) {
  const answer = foldPieces(pieces)
  const working = phase !== 'ended' && answer.ended === null
  // A request to stop isn't enough: an answer that ended otherwise before the stop took hold
  // doesn't count as stopped.
  const stopped = cancelledEarly || (stopping && answer.ended === 'cancelled')
  const endText = answer.ended && endMessage(answer.ended, answer.failedMessage)
  // A refusal wins over the text for how the answer ended.
  const problem: TurnProblem | null = refusal ?? (endText ? { text: endText, openInVemra: false } : null)
  const answerShown = answer.markdown !== '' || answer.tools.length > 0 || working || stopped
  return { answer, working, stopped, problem, answerShown }
}

export function shownMarkdown({ answer, stopped }: TurnView): string {
  return stopped && answer.markdown === '' ? `_${CONVERSATION_COPY.stopped}_` : answer.markdown
}
