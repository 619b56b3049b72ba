import type { ChatPerson } from '../../../bridge/chat/chat-thread'
import { CHAT_COPY } from '../chat-copy'
import type { ChatApi } from './create-chat-state'

type AddAnswer = Awaited<ReturnType<ChatApi['addMember']>> | { readonly status: 'failed' }

/** Adds them one after another. Resolves to a notice for each person who wasn't added. */
export async function addPeople(api: ChatApi, threadId: string, people: readonly ChatPerson[]): Promise<string[]> {
  const notices: string[] = []
  for (const person of people) {
    const answer = await api.addMember(threadId, person.userId).catch((error): AddAnswer => {
      console.error('chat.add_member_failed', error)
      return { status: 'failed' }
    })
    const notice = addedNotice(person, answer)
    if (notice) notices.push(notice)
  }
  return notices
}

function addedNotice({ displayName }: ChatPerson, answer: AddAnswer): string | null {
  if (answer.status === 'added') return null
  if (answer.status === 'not-added') return CHAT_COPY.notAdded(displayName, answer.message)
  if (answer.status === 'not-found') return CHAT_COPY.notAdded(displayName, CHAT_COPY.threadGone)
  return CHAT_COPY.notAddedPlain(displayName)
}
