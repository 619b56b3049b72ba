import type { AnswerTool } from '../../../bridge/answers/ask-row'
import { isSlackRequest } from '../../../bridge/chat/slack-request'
import { foldPieces } from '../../shared/conversation/fold-pieces'
import type { OpenChat } from '../store/open-chat'

/**
 * The answers that this page's messages gave to ask cards, by tool call id. A card's own answer closes only that card;
 * a typed message answers every card that was still open before it. A request to Slack answers none.
 */
export function cardAnswersSent({ saved, turns }: Pick<OpenChat, 'saved' | 'turns'>): ReadonlyMap<string, string> {
  const rows = saved?.status === 'ready' ? saved.rows : []
  const waiting = new Set(rows.flatMap((row) => (row.kind === 'answer' ? waitingCards(row.tools) : [])))
  const answers = new Map<string, string>()
  for (const turn of turns) {
    const answered = turn.card ? [turn.card.toolCallId] : isSlackRequest(turn.message) ? [] : [...waiting]
    // A message that may not have arrived leaves the cards open. If it did, the next catch-up closes them.
    const isUnconfirmed = turn.refusal !== null || turn.cancelledEarly
    for (const id of isUnconfirmed ? [] : answered) {
      if (waiting.delete(id)) answers.set(id, turn.message)
    }
    for (const id of waitingCards(foldPieces(turn.pieces).tools)) waiting.add(id)
  }
  return answers
}

function waitingCards(tools: readonly AnswerTool[]): string[] {
  return tools.flatMap(({ card }) => (card?.type === 'ask' && !card.answer ? card.toolCallId : []))
}
