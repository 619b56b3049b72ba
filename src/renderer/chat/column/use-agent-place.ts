import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import { DEFAULT_AGENT_NAME } from '../../shared/faces/face-of'
import { chatName } from '../faces/chat-names'
import { useChatReads } from '../preferences/chat-reads'
import { placeIdOf } from './column-model'
import { useChatColumn } from './use-chat-column'

export type AgentPlace = ReturnType<typeof useAgentPlace>

/** What an agent's row, tile or face shows. Null is the manager, when the roster has no record of it. */
export function useAgentPlace(agent: ChatAgent | null) {
  const { own: ownThreads, standIns, shown, startingId, openPlace } = useChatColumn()
  const { isUnread } = useChatReads()
  const id = placeIdOf(agent)
  const own = ownThreads.get(id)
  const face = { name: agent?.name ?? DEFAULT_AGENT_NAME, picture: agent?.picture ?? null }
  return {
    id,
    agent,
    face,
    own,
    /** The name that a person gave the chat. */
    named: own?.titleIsCustom && chatName(own) !== face.name ? chatName(own) : null,
    unread: own !== undefined && isUnread(own),
    current: shown !== undefined && (own ? shown.threadId === own.threadId : shown.key === standIns.get(id)?.key),
    /** For the entry's button. */
    buttonProps: {
      'aria-busy': startingId === id || undefined,
      'aria-disabled': startingId !== null || undefined,
      onClick: () => startingId === null && openPlace(agent),
    },
  }
}
