/*
 * Puts together the operations on recorded calls: those of six smaller factories, and the reads
 * for the list, one call and its recording. A read asks through `askRoute`, gets null for a
 * refusal that `refused` leaves open, and chooses its own status for it. Good answers of the list
 * and of a call are then reshaped: members become pictures and links are checked before the result
 * goes on. `requests` and `photos` are shared state, and `setActive` resets both.
 */
import { z } from 'zod'
import { type CallListAnswer, type CallListQuery, callListPage } from '../../bridge/calls/call-list'
import { type CallPageData, callPage } from '../../bridge/calls/call-record'
import type { ServiceAnswer } from '../../bridge/service-answer'
import type { ApiFailure } from '../backend/api/api-answer'
import { askRoute } from '../backend/api/ask-route'
import type { RequestScope, Requests } from '../backend/api/create-calls-requests'
import type { IsStorageAddress } from '../backend/links/is-recording-link'
import { vemraPageLink } from '../backend/links/vemra-page-link'
import type { Log } from '../backend/logger'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
import { CALLS_PATH, callPath } from './call-path'
import { callDetailWithPhotos, listItemWithPhotos } from './call-pictures'
import { createBotRecording } from './create-bot-recording'
import { createCallDelete } from './create-call-delete'
import { createCallOrganize } from './create-call-organize'
import { createCallShare } from './create-call-share'
import { createRecordCall } from './create-record-call'
import { createReviewActions } from './create-review-actions'

/**
 * The only filters that reach the server; another key in the query object is not sent on.
 */
const FILTERS = ['capture', 'month', 'tag', 'client', 'cursor'] as const
/**
 * Checks only that the address is text. Whether it may be used is decided in `getMediaUrl`.
 */
const mediaLink = z.object({ url: z.string(), contentType: z.string().max(255) })

type CallAnswer = ServiceAnswer<{ readonly call: CallPageData }>
type MediaAnswer = ServiceAnswer<z.infer<typeof mediaLink>> | { readonly status: 'link-refused' }

type Deps = {
  readonly requests: Requests
  readonly isStorageAddress: IsStorageAddress
  readonly vemraOrigin: string | null
  readonly photos: PeoplePhotos
  readonly log: Log
}

/** The team's recorded calls. */
export function createCalls({ requests, isStorageAddress, vemraOrigin, photos, log }: Deps) {
  /** Null for "not_found": each read below chooses its own status for that. */
  const refused = (route: string, answer: ApiFailure, asked: RequestScope) =>
    requests.refusal(route, answer, asked, ({ code }) => {
      if (code !== 'forbidden') return null
      // The picked workspace is closed to this person, so it is dropped. `asked` says which
      // request's pick is meant.
      requests.forgetPick(asked)
      return { status: 'forbidden' } as const
    })

  // The spreads come first, so a function written out below would win over one of the same name
  // from a factory. Among the factories, a later one wins.
  return {
    ...createBotRecording(requests),
    ...createReviewActions(requests),
    ...createCallOrganize(requests),
    ...createCallDelete(requests),
    ...createCallShare(requests),
    ...createRecordCall(requests),

    async list({ tab = 'my', ...filters }: CallListQuery = {}): Promise<CallListAnswer> {
      // Keeps filters that have a value: `{ month: '', client: null, cursor: '40' }` leaves just
      // `cursor`. The tab is not among them, as it is always sent.
      const set = FILTERS.flatMap((key) => (filters[key] ? [[key, filters[key]] as const] : []))
      const request = { method: 'GET', path: CALLS_PATH, query: { tab, ...Object.fromEntries(set) } } as const
      const answer = await askRoute(requests, { route: 'list', request, reply: callListPage, refused })
      // The list names no record, so "not_found" here means that the workspace has no calls area.
      if (!answer) return { status: 'calls-off' }
      if (answer.status !== 'ok') return answer
      const { result, ...page } = answer.reply
      // Pictures are looked up side by side, and `Promise.all` keeps the order of the calls. If
      // one lookup rejects, so does the whole list.
      const items = await Promise.all(result.items.map((item) => listItemWithPhotos(item, photos)))
      return { status: 'ok', page: { ...page, result: { ...result, items } } }
    },

    async get(callId: string): Promise<CallAnswer> {
      const request = { method: 'GET', path: callPath(callId) } as const
      const answer = await askRoute(requests, { route: 'call', request, reply: callPage, refused })
      if (!answer) return { status: 'not-found' }
      if (answer.status !== 'ok') return answer
      const { dto, scorecardLink, ...page } = answer.reply
      // If no usable address comes out, the whole scorecard link becomes null below, so that no
      // link is shown without a target.
      const href = scorecardLink && vemraPageLink(scorecardLink.href, vemraOrigin)
      const call = {
        ...page,
        dto: await callDetailWithPhotos(dto, photos),
        scorecardLink: href ? { ...scorecardLink, href } : null,
        webLink: vemraPageLink(`/cortex/calls/${encodeURIComponent(dto.callId)}`, vemraOrigin),
      }
      return { status: 'ok', call }
    },

    /** A temporary address of the recording. Only addresses in our own storage are accepted. */
    async getMediaUrl(callId: string): Promise<MediaAnswer> {
      const request = { method: 'GET', path: `${callPath(callId)}/media-url` } as const
      const answer = await askRoute(requests, { route: 'media-url', request, reply: mediaLink, refused })
      if (!answer) return { status: 'not-found' }
      if (answer.status !== 'ok') return answer
      // Checked before the address is handed out. On a mismatch the caller gets just a status,
      // without the address.
      if (isStorageAddress(answer.reply.url)) return { status: 'ok', ...answer.reply }
      // Logs the event alone; the refused address, which may carry a token, stays out of the log.
      log.warn('calls.media_link_refused')
      return { status: 'link-refused' }
    },

    // Clears the pictures on signing in as well as on signing out, so that those loaded before the
    // change aren't shown after it.
    setActive(signedIn: boolean) {
      photos.clear()
      requests.setActive(signedIn)
    },
  }
}
