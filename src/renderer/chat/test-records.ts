import type { ChatAgent } from '../../bridge/chat/chat-agent'
import type { ChatThreadRow } from '../../bridge/chat/chat-thread'

// Records for the chat's tests. An id is also the name.

export function threadRow(threadId: string, fields: Partial<ChatThreadRow> = {}): ChatThreadRow {
  const lead = { agentId: null, agentName: null, agentPicture: null }
  return { threadId, title: threadId, lastMessageAt: null, client: null, ...lead, ...fields }
}

export function chatAgent(id: string, isManager = false): ChatAgent {
  return { id, name: id, description: null, initials: '', picture: null, isManager }
}
