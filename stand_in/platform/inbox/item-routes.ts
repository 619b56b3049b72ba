/*
 * Answers the app's requests about one caller's inbox: a paged list, a count, decisions on
 * actions, reading mentions and answering questions. Each handler first resolves the caller's
 * inbox from the request, so ids are looked up in that inbox alone. The list and the count are
 * worked out afresh from the stored actions, other items and mentions, which is why a change made
 * by a POST shows in the next GET. Decisions are handed on to the action store, while mentions and
 * questions are changed here directly.
 */
import { z } from 'zod'
import { decideAction } from '../actions/action-store'
import { isOpen, type Verb } from '../actions/agent-action'
import { mailboxStore } from '../email/mailbox-store'
import { json, type ProductRoute, refuse, withBody } from '../route'
import { defineStore, type PlatformState } from '../state'
import { actionsOf, type Inbox, inboxOf, otherItemsOf } from './inbox-store'
import { decisionJson, otherItemJson, projectJson } from './item-json'

export const INBOX = '/api/desktop/inbox'

const NOT_FOUND = refuse(404, 'not_found')
const answerBody = z.object({ answer: z.string().trim().min(1), resolveOnly: z.boolean().optional() })

/** How answers to questions go. The command `inbox` sets it. */
export const answering = defineStore((): { outcome: 'normal' | 'uncleared' | 'no-credits' } => ({ outcome: 'normal' }))

export function itemRoutes(state: PlatformState): ProductRoute[] {
  const decide = (verb: Verb): ProductRoute => ({
    method: 'POST',
    path: `${INBOX}/items/:id/${verb}`,
    answer(request) {
      // Ownership is checked before the decision, so an id from another inbox gets the same 404 as
      // an id that doesn't exist.
      const isOwn = actionsOf(state, inboxOf(state, request)).some(({ id }) => id === request.params.id)
      return isOwn ? decideAction(state, request, request.params.id, verb) : NOT_FOUND
    },
  })

  return [
    {
      method: 'GET',
      path: `${INBOX}/items`,
      answer: (request) => json(pageJson(state, inboxOf(state, request), request.query)),
    },
    {
      method: 'GET',
      path: `${INBOX}/count`,
      answer(request) {
        const inbox = inboxOf(state, request)
        const items = actionsOf(state, inbox).filter(isOpen).length + otherItemsOf(inbox).length
        // With 2 open actions, 1 other item, 3 mentions and 4 pending emails, the total is 10 and
        // the lanes hold 4 and 3.
        const lanes = { email: mailboxStore(state).pendingOf(request).length, mentions: inbox.mentions.size }
        return json({ total: items + lanes.mentions + lanes.email, lanes })
      },
    },
    decide('approve'),
    decide('reject'),
    {
      method: 'POST',
      path: `${INBOX}/mentions/:id/read`,
      answer: (request) =>
        inboxOf(state, request).mentions.delete(request.params.id ?? '') ? json({ ok: true }) : NOT_FOUND,
    },
    {
      method: 'POST',
      path: `${INBOX}/questions/:id/answer`,
      answer: withBody(answerBody, (request) => {
        const { items, answers, clearedQuestionIds } = inboxOf(state, request)
        const questionId = request.params.id ?? ''
        const { answer, resolveOnly } = request.body
        const { outcome } = answering(state)
        if (items.get(questionId)?.seed.kind !== 'question') return NOT_FOUND
        if (clearedQuestionIds.has(questionId)) return refuse(400, 'already_resolved')
        // The answer is stored before the question is cleared. After `uncleared` the caller should
        // therefore retry with `resolveOnly`, since a full retry would push the answer a second
        // time. With `no-credits` nothing has been stored.
        if (!resolveOnly) {
          if (outcome === 'no-credits') return refuse(502, 'answer_not_sent', { reason: 'out_of_credits' })
          answers.push({ questionId, answer })
          if (outcome === 'uncleared') return refuse(502, 'answer_sent_not_resolved')
        }
        clearedQuestionIds.add(questionId)
        return json({ ok: true })
      }),
    },
  ]
}

function pageJson(state: PlatformState, inbox: Inbox, query: URLSearchParams) {
  // A missing or unknown status counts as pending.
  const isPending = query.get('status') !== 'completed'
  const decisions = actionsOf(state, inbox).filter((action) => isOpen(action) === isPending)
  const others = isPending ? otherItemsOf(inbox).flatMap((item) => otherItemJson(state, inbox, item) ?? []) : []
  const items = [...decisions.map((action) => decisionJson(state, inbox, action)), ...others]

  // Highest first. The cursor is the last item's key, so an item that leaves between two pages shifts nothing.
  const keyOf = ({ isUrgent, createdAt, id }: (typeof items)[number]) =>
    `${Number(isPending && isUrgent)} ${createdAt} ${id}`
  const cursor = query.get('cursor')
  // Keys compare as text, so "1 …" for urgent sorts above "0 …", then the newer creation time,
  // then the id. The strict comparison keeps the cursor's own item off the next page.
  const rest = items.filter((item) => !cursor || keyOf(item) < cursor).sort((a, b) => (keyOf(a) < keyOf(b) ? 1 : -1))
  const page = rest.slice(0, Number(query.get('limit') ?? rest.length))
  // Undefined for an empty page, which ends the paging just as a page that takes all the rest
  // does.
  const last = page.at(-1)

  // Mentions aren't paged: each pending page carries them all.
  const mentions = isPending ? [...inbox.mentions.values()] : []
  return {
    items: page,
    nextCursor: last && rest.length > page.length ? keyOf(last) : null,
    notices: mentions.map((one) => ({ ...one, kind: 'mention', createdAt: new Date(one.createdAt).toISOString() })),
    noticesUnavailable: [],
    mentionsHasMore: false,
    projects: state.company.clients.filter(({ id }) => items.some((item) => item.projectId === id)).map(projectJson),
  }
}
