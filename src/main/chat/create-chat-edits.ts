/*
 * Sends a new title or a removal to a thread's own path and reports what came of it. Both calls
 * pass the thread id to `api.ask`, so they go to the workspace remembered for that thread, even
 * when another one has been chosen since.
 */
import { z } from 'zod'
import type { Refused } from '../backend/api/api-answer'
import type { Log } from '../backend/logger'
import { type ChatRequests, threadPath } from './create-chat-requests'

const TITLE_REFUSALS = new Map<string | null, 'empty' | 'too-long'>([
  ['title_empty', 'empty'],
  ['title_too_long', 'too-long'],
])

/** Renames and deletes threads. */
export function createChatEdits({ api, log }: { readonly api: ChatRequests; readonly log: Log }) {
  async function renameThread(threadId: string, title: string) {
    const answer = await api.ask({
      step: 'rename',
      request: { method: 'PATCH', path: threadPath(threadId), body: { title } },
      threadId,
      reply: z.object({ thread: z.object({ title: z.string() }) }),
      own: titleRefusal,
    })
    if (answer.status !== 'ok') return answer
    log.info('chat.renamed')
    // The title is taken from the reply, not from the argument, so the caller gets the server's
    // wording if the two differ.
    return { status: 'renamed', title: answer.reply.thread.title } as const
  }

  async function deleteThread(threadId: string) {
    const answer = await api.ask({
      step: 'delete',
      request: { method: 'DELETE', path: threadPath(threadId) },
      threadId,
      reply: z.unknown(),
    })
    if (answer.status !== 'ok') return answer
    log.info('chat.deleted')
    return { status: 'deleted' } as const
  }

  return { renameThread, deleteThread }
}

function titleRefusal({ code }: Refused) {
  // `title_too_long` becomes `title-rejected` with the reason `too-long`. For other codes the null
  // hands the refusal on to the shared thread rules.
  const reason = TITLE_REFUSALS.get(code)
  return reason ? ({ status: 'title-rejected', reason } as const) : null
}
