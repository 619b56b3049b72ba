/*
 * Posts the two changes that concern a document's copies through `sendChange`. An answer other
 * than `ok` goes back to the caller as it came, and only a success is logged, without the slug.
 */
import { z } from 'zod'
import type { CortexCopyPlace } from '../../bridge/cortex/cortex-tree'
import type { Requests } from '../backend/api/create-calls-requests'
import type { Log } from '../backend/logger'
import { documentRoute } from './cortex-addresses'
import { NO_REPLY, sendChange } from './send-change'

/**
 * Names only what is used. Other fields of the reply are dropped, but a reply without a slug
 * doesn't fit.
 */
const cortexDuplicatedDocumentSchema = z.object({ document: z.object({ slug: z.string() }) })

/** Makes a copy of a document, or takes it out of a place that only shows it. */
export function createCortexCopies({ requests, log }: { requests: Requests; log: Log }) {
  return {
    async duplicate({ slug }: { readonly slug: string }) {
      const answer = await sendChange(requests, {
        route: 'cortex-duplicate',
        request: { method: 'POST', path: `${documentRoute(slug)}/duplicate`, body: {} },
        reply: cortexDuplicatedDocumentSchema,
      })
      if (answer.status !== 'ok') return answer
      log.info('cortex.document_duplicated')
      return { status: 'ok', slug: answer.reply.document.slug } as const
    },

    async removeFromPlace({ slug, place }: { readonly slug: string; readonly place: CortexCopyPlace }) {
      // The key decides the kind: `{ placementId: 'p1' }` is sent as `{ kind: 'extra',
      // placementId: 'p1' }`, and a place with only an `agencyClientId` gets the kind `today`.
      const extra = 'placementId' in place
      const body = { place: { kind: extra ? 'extra' : 'today', ...place } }
      const answer = await sendChange(requests, {
        route: 'cortex-remove-from-place',
        request: { method: 'POST', path: `${documentRoute(slug)}/remove-from-place`, body },
        reply: NO_REPLY,
        ownWords: true,
      })
      if (answer.status !== 'ok') return answer
      log.info('cortex.document_removed_from_place', { extra })
      return { status: 'ok' } as const
    },
  }
}
