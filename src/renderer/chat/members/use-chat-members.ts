/*
 * Reads a chat's members and the people who can still be added, and turns the bridge's answers
 * into statuses the panel and picker can draw. Both hooks go through `useRead`, with a null key
 * where there is nothing to read. Members are read as soon as there is a thread; addable people
 * wait until they are asked for. Refusals that a retry can't help become "closed" with a reason,
 * and other bad answers become "failed".
 */
import { useState } from 'react'
import type { ChatPerson } from '../../../bridge/chat/chat-thread'
import { useRead } from '../../shared/reads/use-read'
import { CHAT_COPY } from '../chat-copy'
import type { ChatApi } from '../store/create-chat-state'
import type { MembersRead } from './member-rows'
import { MEMBERS_COPY } from './members-copy'

const UNSAVED = { status: 'unsaved' } as const
const FAILED = { status: 'failed' } as const

export type AddablePeople =
  | { readonly status: 'loading' | 'failed' }
  | { readonly status: 'ready'; readonly people: readonly ChatPerson[] }
  /** `reason` shows in place of the list. */
  | { readonly status: 'closed'; readonly reason: string }

export type ChatMembers = ReturnType<typeof useChatMembers>

/** Reads a thread's members, and again whenever `revision` changes. Those that are known stay on screen meanwhile. */
export function useChatMembers(threadId: string | null, revision: string) {
  const { state, latest, retry } = useRead<MembersRead>({
    key: threadId || null,
    read: () => readMembers(threadId ?? ''),
    rejected: FAILED,
    logName: 'chat.list_members_failed',
  })
  const [readRevision, setReadRevision] = useState(revision)
  // Sets state during render, which makes React render again at once with the new value. The
  // comparison keeps that from looping, and the first render passes it by because both values
  // start equal.
  if (revision !== readRevision) {
    setReadRevision(revision)
    retry()
  }
  // A failed `latest` gives way to `state`, so a retry's progress can show in place of the old
  // failure.
  const read = latest.status === 'failed' ? state : latest
  return { members: threadId ? read : UNSAVED, reloadMembers: retry }
}

/** Who can be added to the thread. Nothing is read before the first `readAddable`. */
export function useAddablePeople(threadId: string | null) {
  // Part of the key below: asking again turns "t 1" into "t 2", and the new key starts a new read.
  // At 0 the key is null.
  const [readCount, setReadCount] = useState(0)
  const { state } = useRead<AddablePeople>({
    key: threadId && readCount > 0 ? `${threadId} ${readCount}` : null,
    read: async () => addableRead(await vemra.chat.listAddable(threadId ?? '')),
    rejected: FAILED,
    logName: 'chat.list_addable_failed',
  })
  // Without a thread the reason is known at once, whatever was asked for.
  const addable: AddablePeople = threadId ? state : { status: 'closed', reason: MEMBERS_COPY.notStarted }
  return { addable, readAddable: () => setReadCount((count) => count + 1) }
}

async function readMembers(threadId: string): Promise<MembersRead> {
  const answer = await vemra.chat.listMembers(threadId)
  return answer.status === 'ok' ? { status: 'ready', people: answer.members, agents: answer.agents } : FAILED
}

function addableRead(answer: Awaited<ReturnType<ChatApi['listAddable']>>): AddablePeople {
  // Not being allowed and a missing thread are final answers, so they close the list rather than
  // offering a retry.
  if (answer.status === 'not-allowed') return { status: 'closed', reason: MEMBERS_COPY.notAllowed }
  if (answer.status === 'not-found') return { status: 'closed', reason: CHAT_COPY.threadGone }
  if (answer.status !== 'ok') return FAILED
  const { people } = answer
  // An empty list closes too, so a "ready" from here has at least one person.
  return people.length > 0 ? { status: 'ready', people } : { status: 'closed', reason: MEMBERS_COPY.nobodyToAdd }
}
