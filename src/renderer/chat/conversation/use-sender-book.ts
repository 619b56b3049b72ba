import { useMemo, useState } from 'react'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { useAgentRoster } from '../../shared/faces/agent-faces-provider'
import { faceOf } from '../../shared/faces/face-of'
import type { MembersRead, Viewer } from '../members/member-rows'
import type { OpenChat } from '../store/open-chat'
import { leadId, type SenderBook } from './senders'

/** Keeps its identity while somebody types or an answer streams, so that the saved rows aren't rendered again. */
export function useSenderBook(
  { agentId, agentName, elsewhere }: OpenChat,
  thread: ChatThreadRow | undefined,
  members: MembersRead,
  viewer: Viewer,
): SenderBook {
  const roster = useAgentRoster().agents
  const book = useMemo(() => {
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

  // After a change of workspace the roster is that of another one, and the chat isn't listed: its names stay known.
  const [own, setOwn] = useState(book)
  if (elsewhere === null && own !== book) setOwn(book)
  return useMemo(
    () =>
      elsewhere === null
        ? book
        : { ...book, lead: own.lead, agents: own.agents, people: [...book.people, ...own.people] },
    [elsewhere, book, own],
  )
}
