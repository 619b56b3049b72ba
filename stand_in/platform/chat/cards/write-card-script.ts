/*
 * Turns certain chat messages into an agent's scripted reply with cards. cardSteps tries the cases
 * in a fixed order: an answer to a card, a message to pass on to Slack, then the opening words for
 * a link, a question or a proposal. Proposals are staged while the steps are built, so each call
 * with such a message adds new ones to the stores.
 */
import type { CardAnswer } from '../../../../src/bridge/chat/card-answer'
import type { AgentScript } from '../../agents/agent-run'
import type { PlatformState } from '../../state'
import type { Agent, ChatThread } from '../chat-thread'
import { DECKS_CHOICE_STEP, PROPOSAL_SEEDS, REFUSAL_STEP, slackSeed } from './proposal-seeds'
import { stageProposal } from './proposal-store'
import { askStep, LINK_STEP, QUESTION_SEEDS } from './question-seeds'

/**
 * The s flag lets the text run over several lines, while the destination ends on the first.
 */
const SLACK_REQUEST = /^Send this to Slack, to (?<where>[^\n]+), word for word:\n\n(?<text>.+)/s

type Sent = { readonly message: string; readonly cardAnswer?: CardAnswer }

/** The answer to a message that asks for cards or answers one, else null. The platform's README lists the words. */
export function writeCardScript(
  state: PlatformState,
  thread: ChatThread,
  agent: Agent,
  sent: Sent,
): AgentScript | null {
  const steps = cardSteps(state, thread, sent)
  return steps && { agentId: agent.id, steps }
}

function cardSteps(
  state: PlatformState,
  thread: ChatThread,
  { message, cardAnswer }: Sent,
): AgentScript['steps'] | null {
  // Comes first, so that an answer which happens to begin with "propose" isn't taken for a
  // request.
  if (cardAnswer) return [{ text: cardAnswer.value === null ? 'All right, I’ll go on without it.' : 'Thanks, noted.' }]

  const { where, text } = SLACK_REQUEST.exec(message)?.groups ?? {}
  if (where && text) {
    const destination = where.startsWith('#') ? { channel: where } : { targetLabel: `DM to ${where.replace(/^@/, '')}` }
    return [
      { text: 'The message waits for you to post it.' },
      stageProposal(state, thread, slackSeed(destination, text)),
    ]
  }

  const lowerCase = message.toLowerCase()
  // Finds words anywhere in the message and returns them in the table's order: "Propose an email
  // and a recap" gives the recap first. Without a match only the opening text remains.
  const mentioned = <Value>(table: Record<string, Value>) =>
    Object.entries(table).flatMap(([word, value]) => (lowerCase.includes(word) ? [value] : []))
  if (lowerCase.startsWith('suggest a link')) return [{ text: 'This would help.' }, LINK_STEP]
  if (lowerCase.startsWith('ask me'))
    return [{ text: 'I need to know a little more.' }, ...mentioned(QUESTION_SEEDS).map(askStep)]
  if (!lowerCase.startsWith('propose')) return null
  return [
    { text: 'Here is what I would do.' },
    ...mentioned<AgentScript['steps'][number]>({ deletion: REFUSAL_STEP, slides: DECKS_CHOICE_STEP }),
    ...mentioned(PROPOSAL_SEEDS).map((seed) => stageProposal(state, thread, seed)),
  ]
}
