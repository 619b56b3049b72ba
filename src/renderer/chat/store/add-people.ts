/*
 * Adds people to a thread and sorts them into those added and a notice for each of the others. One
 * person's notice doesn't stop the next from being tried.
 */
import type { ChatPerson } from '../../../bridge/chat/chat-thread'
import { settleWrite } from '../../shared/writes/settle'
import { CHAT_COPY } from '../chat-copy'
import type { ChatApi } from './create-chat-state'

/** Adds them one after another. `notices` has one for each person who wasn't added. */
export async function addPeople(api: ChatApi, threadId: string, people: readonly ChatPerson[]) {
  const added: ChatPerson[] = []
  const notices: string[] = []
  for (const person of people) {
    const notice = await addPerson(api, threadId, person)
    if (notice) notices.push(notice)
    else added.push(person)
  }
  return { added, notices }
}

/**
 * Gives null when the person is in, and otherwise the text to show.
 */
async function addPerson(api: ChatApi, threadId: string, { userId, displayName }: ChatPerson): Promise<string | null> {
  const answer = await settleWrite('chat.add_member_failed', api.addMember(threadId, userId), {
    async readAgain() {
      const read = await api.listMembers(threadId)
      if (read.status !== 'ok') return 'not-known'
      // Only the given id is lowered, so the match counts on member ids in lower case.
      return read.members.some((member) => member.userId === userId.toLowerCase()) ? 'done' : 'not-done'
    },
  })
  switch (answer.status) {
    case 'added':
      return null
    case 'not-added':
      return CHAT_COPY.notAdded(displayName, answer.message)
    case 'not-found':
      return CHAT_COPY.notAdded(displayName, CHAT_COPY.threadGone)
    case 'unanswered':
      // The write got no answer, so the member list decides. If that couldn't be read either, the
      // notice says "maybe" instead of claiming a failure.
      if (answer.found === 'done') return null
      return answer.found === 'not-known' ? CHAT_COPY.maybeAdded(displayName) : CHAT_COPY.notAddedPlain(displayName)
    default:
      return CHAT_COPY.notAddedPlain(displayName)
  }
}
