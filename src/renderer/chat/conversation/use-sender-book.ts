import { useMemo } from 'react'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { useAgentRoster } from '../../shared/faces/agent-faces-provider'
import { faceOf } from '../../shared/faces/face-of'
import type { MembersRead, Viewer } from '../members/member-rows'
import type { OpenChat } from '../store/open-chat'
import { leadId, type SenderBook } from './senders'

/** Keeps its identity while somebody types or an answer streams, so that the saved rows aren't rendered again. */
export function useSenderBook(
  { agentId, agentName }: OpenChat,
  thread: ChatThreadRow | undefined,
  members: MembersRead,
  viewer: Viewer,
): SenderBook {
  const roster = useAgentRoster().agents
  return useMemo(() => {
    const id = leadId({ agentId, agentName }, thread, roster)
    const readPeople = members.status === 'ready' ? members.people : []
    return {
      viewer,
      lead: { id, ...faceOf({ agentId: id, agentName, picture: thread?.agentPicture }, roster) },
      agents: [...roster, ...(thread?.otherAgents ?? [])],
      people: [
        ...readPeople.map(({ userId, displayName }) => ({ userId, name: displayName })),
        ...(thread?.people ?? []),
      ],
    }
  }, [agentId, agentName, thread, members, viewer, roster])
}
