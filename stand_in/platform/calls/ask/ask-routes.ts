/*
 * Serves the questions that a person asks about one call: looking up the thread, opening it,
 * reading its messages and streaming an answer. Each route goes through withThread, which finds
 * the call, derives the thread's id from call and person, and hands over the messages. A thread
 * exists once the map has an entry for its id, so a question is refused until a POST to ask-thread
 * has made one.
 */
import { z } from 'zod'
import { ASK_QUESTION_MAX_LENGTH } from '../../../../src/bridge/answers/stream-piece'
import { agentRun, type ThreadMessage } from '../../agents/agent-run'
import { stableId } from '../../company/stable-id'
import { type Answer, json, type ProductRequest, type ProductRoute, refuse, withBody } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { callStore } from '../call-store'
import type { RecordedCall } from '../create-call-history'
import { writeAskAnswer } from './write-ask-answer'

/**
 * Blanks are trimmed before the lengths are checked, so a message of blanks alone fails, and those
 * around a message don't count towards the maximum.
 */
const question = z.object({
  message: z.string().trim().min(1).max(ASK_QUESTION_MAX_LENGTH),
  clientTimezone: z.string().optional(),
})

/** The messages of each thread by its id. Everybody has a thread of their own for a call. */
const askThreads = defineStore(() => new Map<string, ThreadMessage[]>())

export function askRoutes(state: PlatformState): ProductRoute[] {
  type Thread = { readonly call: RecordedCall; readonly id: string; readonly messages: ThreadMessage[] | undefined }

  function withThread(request: ProductRequest, answer: (thread: Thread) => Answer): Answer {
    const call = callStore(state).named(request)
    if (!call) return refuse(404, 'not_found')
    const id = stableId('ask thread', `${call.id} ${request.person.id}`)
    return answer({ call, id, messages: askThreads(state).get(id) })
  }

  return [
    {
      method: 'GET',
      path: '/api/desktop/calls/:id/ask-thread',
      // The id can be worked out before the thread exists, so null is what tells the app that
      // nobody has opened it yet.
      answer: (request) => withThread(request, ({ id, messages }) => json({ threadId: messages ? id : null })),
    },
    {
      method: 'POST',
      path: '/api/desktop/calls/:id/ask-thread',
      answer: (request) =>
        withThread(request, ({ id, messages = [] }) => {
          // Opening a thread again keeps its messages: the empty default applies only when there
          // is no entry, and otherwise the same array is set once more.
          askThreads(state).set(id, messages)
          return json({ threadId: id })
        }),
    },
    {
      method: 'GET',
      path: '/api/desktop/calls/:id/ask-thread/messages',
      answer: (request) =>
        withThread(request, ({ id, messages }) => json({ thread: messages ? { id } : null, messages: messages ?? [] })),
    },
    {
      method: 'POST',
      path: '/api/desktop/calls/:id/ask/stream',
      answer: withBody(question, (request) =>
        withThread(request, ({ call, messages }) => {
          if (!messages) return refuse(404, 'thread_not_found')
          const { body, person } = request
          // The stored array itself is handed on, not a copy, and nothing in these routes adds the
          // question or the answer to it.
          return agentRun(state, {
            messages,
            question: { content: body.message, createdByUserId: person.id },
            script: writeAskAnswer(state, call, body.message),
          })
        }),
      ),
    },
  ]
}
