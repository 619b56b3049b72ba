import { useEffect, useMemo } from 'react'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { useAgentRoster } from '../../shared/faces/agent-faces-provider'
import { faceOf } from '../../shared/faces/face-of'
import type { MembersRead, Viewer } from '../members/member-rows'
import type { ChatSenders, OpenChat } from '../store/open-chat'
import { useChatStore, useElsewhere } from '../store/use-chat-store'
import { leadId, type SenderBook } from './senders'

/** Keeps its identity while somebody types or an answer streams, so that the saved rows aren't rendered again. */
export function useSenderBook(
  chatKey: string,
  chat: OpenChat,
  thread: ChatThreadRow | undefined,
  members: MembersRead,
  viewer: Viewer,
): SenderBook {
  const { agentId, agentName, senders } = chat
  const { setSenders } = useChatStore()
  const { agents: roster, status } = useAgentRoster()
  const found = useMemo((): ChatSenders => {
    const id = leadId({ agentId, agentName }, thread, roster)
    const readPeople = members.status === 'ready' ? members.people : []
    return {
      lead: { id, ...faceOf({ agentId: id, agentName, picture: thread?.agentPicture }, roster) },
      agents: [...roster, ...(thread?.otherAgents ?? [])],
      people: [
        ...readPeople.map(({ userId, displayName }) => ({ userId, name: displayName })),
        ...(thread?.people ?? []),
      ],
    }
  }, [agentId, agentName, thread, members, roster])

  // After a change of workspace the roster is that of another one, and the chat isn't listed: its names stay known.
  const isElsewhere = useElsewhere(chat) !== null || status === 'loading'
  useEffect(() => {
    if (!isElsewhere) setSenders(chatKey, found)
  }, [isElsewhere, setSenders, chatKey, found])
  const known = isElsewhere ? senders : null
  return useMemo(
    () => (known ? { ...known, viewer, people: [...found.people, ...known.people] } : { ...found, viewer }),
    [known, found, viewer],
  )
}
