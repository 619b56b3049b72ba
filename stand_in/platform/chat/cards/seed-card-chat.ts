/*
 * Builds one chat that shows the seeded cards without anyone having to ask for them. It creates
 * the thread first, stages the proposals against it, and then writes two exchanges whose tool
 * calls and results carry the cards. The proposals keep a reference to the thread, so messages
 * added after the staging belong to the same chat. The caller gets the thread back and has to
 * store it.
 */
import type { ThreadMessage } from '../../agents/agent-run'
import { PEOPLE } from '../../company/people'
import { stableId } from '../../company/stable-id'
import type { PlatformState } from '../../state'
import type { ChatThread } from '../chat-thread'
import { DECKS_CHOICE_STEP, PROPOSAL_SEEDS, REFUSAL_STEP } from './proposal-seeds'
import { stageProposal } from './proposal-store'
import { askStep, LINK_STEP, QUESTION_SEEDS } from './question-seeds'

const TITLE = 'Next steps for the hall'
const AGE_MS = 140 * 3_600_000

/** One chat with every card. Idris is a member and Chloé a guest, so each may decide less than Maren. */
export function seedCardChat(state: PlatformState): ChatThread {
  const { manager, workspaces } = state.company
  // All messages share this time, so only their place in the array gives their order.
  const createdAt = new Date(state.startedAt - AGE_MS).toISOString()
  const thread: ChatThread = {
    id: stableId('chat', TITLE),
    workspace: workspaces.tidewell,
    title: TITLE,
    titleIsCustom: false,
    lead: manager,
    otherAgents: [],
    members: [PEOPLE.maren, PEOPLE.idris, PEOPLE.chloe],
    clientId: null,
    modelId: null,
    createdAt,
    messages: [],
  }
  const metadata = { agentId: manager.id }

  function add(message: Omit<ThreadMessage, 'id' | 'createdAt'>) {
    // The count is read before the push, so the first message gets number 0 and no two messages
    // share an input. Inserting one in the middle shifts the ids after it.
    thread.messages.push({ ...message, id: stableId('chat message', `${TITLE} ${thread.messages.length}`), createdAt })
  }

  // Writes the question, then two messages for each call, then the closing text. The first
  // exchange has 12 calls and so makes 1 + 24 + 1 = 26 messages.
  function exchange(question: string, text: string, calls: readonly { tool: string; args?: object; result: object }[]) {
    add({ role: 'user', content: question, createdByUserId: PEOPLE.maren.id })
    for (const { tool, args = {}, result } of calls) {
      const id = stableId('tool call', `${TITLE} ${thread.messages.length}`)
      add({
        role: 'agent',
        content: null,
        metadata,
        toolCalls: [{ id, name: tool, arguments_json: JSON.stringify(args) }],
      })
      // Carries the id of the call above it, which is how chooseDecksFolder finds the step that it
      // rewrites.
      add({ role: 'tool', content: JSON.stringify(result), toolCallId: id })
    }
    add({ role: 'agent', content: text, metadata })
  }

  const proposals = Object.entries(PROPOSAL_SEEDS).map(([word, seed]) =>
    stageProposal(state, thread, seed, stableId('proposal', word)),
  )
  exchange(
    'Prepare everything that follows from Monday’s call.',
    'Here is what I would do. Nothing happens until you approve it.',
    [REFUSAL_STEP, DECKS_CHOICE_STEP, ...proposals],
  )
  // The questions come last: a typed message after them would answer them all.
  exchange('What else do you need?', 'A link, and four questions.', [
    LINK_STEP,
    ...Object.values(QUESTION_SEEDS).map(askStep),
  ])
  return thread
}
