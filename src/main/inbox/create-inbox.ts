/*
 * Wires requests, row reader, answer stores and picture caches into one set of inbox methods. For
 * a list, the reply passes a loose schema, the reader turns its entries into rows, both answer
 * stores learn which questions were listed, and picture keys are added last. The answer stores
 * take a marker before the request leaves and get the result afterwards, so that a late reply is
 * matched to the state it was asked in. `setActive` passes a change of session on to the stores
 * and empties both picture caches.
 */
import { z } from 'zod'
import type { InboxRefusal } from '../../bridge/inbox/inbox-answers'
import type { InboxCount, InboxListName, InboxListPage } from '../../bridge/inbox/inbox-list'
import type { Requests, RequestsOptions } from '../backend/api/create-calls-requests'
import { vemraPageLink } from '../backend/links/vemra-page-link'
import type { Log } from '../backend/logger'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
import { collectAvatars } from './collect-avatars'
import { createInboxActions } from './create-inbox-actions'
import { createInboxAnswers } from './create-inbox-answers'
import { createInboxMyWork } from './create-inbox-my-work'
import { createInboxTasks } from './create-inbox-tasks'
import { createRowReader } from './create-row-reader'
import { createUnsentAnswers, type UnsentAnswersDeps } from './create-unsent-answers'
import {
  createInboxRequests,
  INBOX_LIST_PATH,
  INBOX_PAGE_SIZE,
  INBOX_PATH,
  optionalText,
  readInbox,
} from './inbox-requests'

const COUNT_PATH = `${INBOX_PATH}/count`

const entries = z.unknown().array()
/**
 * Entries stay `unknown` here, so that one of an unfamiliar kind doesn't fail the whole reply; the
 * reader judges them one by one.
 */
const listSchema = z.object({
  items: entries,
  notices: entries,
  noticesUnavailable: entries,
  mentionsHasMore: z.boolean(),
  projects: entries.nullish(),
  nextCursor: optionalText,
})
/**
 * Zero is allowed; -1 and 1.5 make the whole count reply unreadable.
 */
const count = z.int().nonnegative()
const countSchema = z.object({ total: count, lanes: z.object({ email: count, mentions: count.nullish() }) })

type Deps = UnsentAnswersDeps & {
  readonly createRequests: (options: RequestsOptions) => Requests
  readonly agentPictures: PeoplePhotos
  readonly photos: PeoplePhotos
  readonly vemraOrigin: string | null
  /** The computer's clock. */
  readonly clock: { readonly now: () => number; readonly timeZone: () => string }
  readonly log: Log
}
type ListRequest = { readonly status?: InboxListName; readonly cursor?: string | null }
type Answer<Payload> = Promise<({ readonly status: 'ok' } & Payload) | InboxRefusal>

/** The bridge area `inbox`. */
export function createInbox({ createRequests, agentPictures, photos, vemraOrigin, clock, log, ...held }: Deps) {
  const requests = createInboxRequests(createRequests, log)
  const linkOf = (path: string) => vemraPageLink(path, vemraOrigin)
  const reader = createRowReader(log, linkOf)
  const answers = createInboxAnswers(requests, log)
  const unsent = createUnsentAnswers({ ...held, requests, log })

  // One collector serves the whole page. Lookups run side by side, and one that rejects fails the
  // page, as `Promise.all` passes the rejection on.
  async function withPictures(items: ReturnType<typeof reader.items>) {
    const { avatars, keyOf } = collectAvatars()
    const rows = items.map(async ({ row, agentUrl, assigneeUrl }) => {
      const [avatarKey, photoKey] = await Promise.all([keyOf(agentPictures, agentUrl), keyOf(photos, assigneeUrl)])
      // Replaces the reader's null placeholders. A null or absent assignee adds nothing here, so
      // the row keeps what the reader gave it.
      return { ...row, avatarKey, ...(row.assignee && { assignee: { ...row.assignee, avatarKey: photoKey } }) }
    })
    return { rows: await Promise.all(rows), avatars }
  }

  return {
    ...createInboxActions(requests, reader, log),
    ...createInboxTasks({ requests, photos, reader, log }),
    ...createInboxMyWork(requests, clock),
    answerStates: answers.answerStates,
    holdAnswer: unsent.holdAnswer,
    heldAnswers: unsent.heldAnswers,

    async answerQuestion(ask: Parameters<typeof answers.answerQuestion>[0]) {
      // Taken before the wait, because it holds on to the texts of the present user. If the
      // request throws, `onSent` isn't called and the held answer stays.
      const onSent = unsent.sending(ask.questionId)
      const sent = await answers.answerQuestion(ask)
      onSent(sent.result)
      return sent
    },

    async list({ status = 'pending', cursor }: ListRequest): Answer<{ readonly page: InboxListPage }> {
      // Just the first page of the pending list gets a mark; an empty cursor counts as the first
      // page too.
      const mark = status === 'pending' && !cursor ? answers.listing() : null
      // Must run before the request: it notes the workspace and the texts in use now, and either
      // may change during the wait.
      const onListed = unsent.listing()
      const query = { status, limit: INBOX_PAGE_SIZE, ...(cursor && { cursor }) }
      const answer = await readInbox(requests, 'inbox-list', { path: INBOX_LIST_PATH, query }, listSchema)
      if (answer.status !== 'ok') return answer

      const { reply } = answer
      const items = reader.items(reply.items)
      const questionIds = items.filter(({ row }) => row.kind === 'question').map(({ row }) => row.id)
      if (mark) answers.listed(mark, questionIds)
      // Awaited so that held answers already carry this list's workspace when the page arrives and
      // `heldAnswers` filters by it.
      await onListed(questionIds)
      const page = {
        notices: reader.notices(reply.notices),
        noticesUnavailable: reader.unavailable(reply.noticesUnavailable),
        mentionsHasMore: reply.mentionsHasMore,
        ...(await withPictures(items)),
        projects: reader.projects(reply.projects),
        inboxLink: linkOf('/inbox'),
        nextCursor: reply.nextCursor || null,
      }
      return { status: 'ok', page }
    },

    async count(): Answer<InboxCount> {
      const answer = await readInbox(requests, 'inbox-count', { path: COUNT_PATH }, countSchema)
      if (answer.status !== 'ok') return answer
      const { total, lanes } = answer.reply
      // A missing or null mentions count becomes null, while a real 0 stays 0.
      return { status: 'ok', total, email: lanes.email, mentions: lanes.mentions ?? null }
    },

    setActive(isActive: boolean, _cause?: 'asked' | 'lost', userId: string | null = null) {
      // When this returns false, the stores and picture caches keep what they hold.
      if (!requests.setActive(isActive)) return
      unsent.setActive(isActive, userId)
      answers.setActive(isActive)
      agentPictures.clear()
      photos.clear()
    },
  }
}
