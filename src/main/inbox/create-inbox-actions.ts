/*
 * Sends the person's approvals, rejections and read mentions to the platform, and turns known
 * refusals into results that a page can show. An approval that comes with a message first looks
 * the item up in the pending list and compares the message there with the one passed in. A
 * difference, or a lookup that fails, is returned instead of the approval. Lookup and approval
 * share the bound requests of one chain.
 */
import { isDeepStrictEqual } from 'node:util'
import { z } from 'zod'
import { errorName } from '../../bridge/error-name'
import type { InboxDecisionResult } from '../../bridge/inbox/inbox-answers'
import type { InboxMessage } from '../../bridge/inbox/inbox-list'
import type { Refused } from '../backend/api/api-answer'
import type { Requests } from '../backend/api/create-calls-requests'
import { pathSegment } from '../backend/api/path-segment'
import type { Log } from '../backend/logger'
import type { RowReader } from './create-row-reader'
import {
  fieldOf,
  INBOX_LIST_PATH,
  INBOX_PAGE_SIZE,
  INBOX_PATH,
  isLostWorkspace,
  optionalText,
  readInbox,
  writeInbox,
} from './inbox-requests'

/**
 * Entries stay unknown here, so that one with an unexpected shape doesn't fail the whole page
 * while another entry is looked for.
 */
const pageSchema = z.object({ items: z.unknown().array(), nextCursor: optionalText })
const itemSchema = z.looseObject({ kind: z.literal('decision'), id: z.string() })

/** Decisions on what agents propose, and reading mentions. */
export function createInboxActions(requests: Requests, reader: RowReader, log: Log) {
  // `approve` passes its bound requests as `asked`, so that the decision goes out through the same
  // chain as the comparison before it.
  const decide = async (verb: 'approve' | 'reject', id: string, asked = requests): Promise<InboxDecisionResult> =>
    writeInbox(asked, `inbox-${verb}`, `${INBOX_PATH}/items/${pathSegment(id)}/${verb}`, decisionRefusal)

  /** Why a message must not go out as it is now: it differs from what the person has read, or can't be read. */
  async function objection(
    bound: Requests,
    itemId: string,
    message: InboxMessage,
  ): Promise<InboxDecisionResult | null> {
    try {
      const found = await findDecision(bound, itemId, reader)
      if (found === null) return null // The platform says what became of it.
      if (found.status !== 'ok') return found
      const { details } = found.row
      // A row whose details are not a decision's counts as changed too. The new row goes back with
      // the result, so that the page can show what it says now.
      const isAsRead = details?.kind === 'decision' && isDeepStrictEqual(details.send, message)
      return isAsRead ? null : { status: 'changed', row: found.row }
    } catch (error) {
      // A comparison that throws holds the approval back, since nothing then shows that the
      // message is the one that was read.
      log.error('inbox.message_not_compared', { error: errorName(error) })
      return { status: 'refused', userMessage: null, forbidden: false }
    }
  }

  // In `approve`, the `??` lets the decision go out in two cases: no message was passed, or
  // `objection` returned null. Any other result of the check is the answer.
  return {
    /** `message`: what the person has read of the message that the approval sends. */
    approve: (itemId: string, message: InboxMessage | null = null) =>
      requests.chain(
        async (bound) => (message && (await objection(bound, itemId, message))) ?? decide('approve', itemId, bound),
      ),
    reject: (itemId: string) => decide('reject', itemId),
    markMentionRead: async (mentionId: string) =>
      writeInbox(requests, 'inbox-mention-read', `${INBOX_PATH}/mentions/${pathSegment(mentionId)}/read`),
  }
}

/** Null when the pending list doesn't have it. */
async function findDecision(requests: Requests, itemId: string, reader: RowReader) {
  // Cursors already followed, with null for the first page. If the pages lead null, a, b and back
  // to a, the loop stops after three reads and the error below is thrown, where it would otherwise
  // go round without end.
  const cursors = new Set<string | null>()
  for (let cursor: string | null = null; !cursors.has(cursor); ) {
    cursors.add(cursor)
    const query: Record<string, string> = { status: 'pending', limit: INBOX_PAGE_SIZE, ...(cursor && { cursor }) }
    const answer = await readInbox(requests, 'inbox-list', { path: INBOX_LIST_PATH, query }, pageSchema)
    if (answer.status !== 'ok') return answer
    const { items, nextCursor } = answer.reply
    const [item] = reader.items(items.filter((entry) => itemSchema.safeParse(entry).data?.id === itemId))
    if (item) return { status: 'ok' as const, row: item.row }
    if (!nextCursor) return null
    cursor = nextCursor
  }
  throw new Error('The inbox gives one of its pages twice')
}

function decisionRefusal(refused: Refused): InboxDecisionResult | null {
  const { status, code } = refused
  const userMessage = fieldOf(refused, 'userMessage')
  // Checked by code ahead of the status, so a 403 with one of these codes is a conflict and not a
  // refusal.
  if (code === 'action_not_pending_or_not_found' || code === 'cannot_decide_here') {
    const decisionStatus = fieldOf(refused, 'status')
    return { status: 'conflict', code, decisionStatus, message: fieldOf(refused, 'message'), userMessage }
  }
  if (status === 403) return isLostWorkspace(refused) ? null : { status: 'refused', userMessage, forbidden: true }
  return userMessage === null ? null : { status: 'refused', userMessage, forbidden: false }
}
