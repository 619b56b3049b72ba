/*
 * Sends the requests that create documents and folders, rename or delete folders, and move
 * documents. A method builds one request, hands it to sendChange and returns an answer that is not
 * ok just as it came, so the caller gets the refusal itself. After an ok it writes a log line that
 * names the event but no title, folder name or id. Nothing is kept between calls.
 */
import { z } from 'zod'
import type { CortexPlace } from '../../bridge/cortex/cortex-tree'
import type { Refused } from '../backend/api/api-answer'
import type { Requests } from '../backend/api/create-calls-requests'
import type { Log } from '../backend/logger'
import { BASE, documentRoute, folderRoute } from './cortex-addresses'
import { NO_REPLY, refusalMessage, sendChange } from './send-change'

const SHARING_CHANGED = 'Who can see this document changed in the meantime. Check its sharing and try again.'
const OK = { status: 'ok' } as const

const cortexCreatedDocumentSchema = z.object({ document: z.object({ slug: z.string() }) })

type Move = {
  readonly slug: string
  readonly documentId: string
  readonly toFolderId: string
  /** Where the page saw the document. The platform refuses if somebody has moved it since. */
  readonly expectedFolderId: string | null
  /** The person has agreed that more people will see the document. */
  readonly confirmVisibilityChange: boolean
}

/** Changes of what stands where: new documents, folders and moves. */
export function createCortexPlaceWrites({ requests, log }: { requests: Requests; log: Log }) {
  return {
    async createDocument({ place }: { readonly place: CortexPlace }) {
      const answer = await sendChange(requests, {
        route: 'cortex-create-document',
        request: { method: 'POST', path: `${BASE}/documents`, body: place },
        reply: cortexCreatedDocumentSchema,
      })
      if (answer.status !== 'ok') return answer
      log.info('cortex.document_created')
      return { status: 'ok', slug: answer.reply.document.slug } as const
    },

    async createFolder({ place, name }: { readonly place: CortexPlace; readonly name: string }) {
      // The folder route takes the parent as parentFolderId, while createDocument sends the place
      // as it is. So { folderId: 'f1' } becomes { name, parentFolderId: 'f1' }, and a place
      // without a folderId, such as { agencyClientId: null }, is spread unchanged.
      const parent = 'folderId' in place ? { parentFolderId: place.folderId } : place
      const answer = await sendChange(requests, {
        route: 'cortex-create-folder',
        request: { method: 'POST', path: `${BASE}/folders`, body: { name, ...parent } },
        reply: NO_REPLY,
      })
      if (answer.status !== 'ok') return answer
      log.info('cortex.folder_created')
      return OK
    },

    async renameFolder({ folderId, name }: { readonly folderId: string; readonly name: string }) {
      const answer = await sendChange(requests, {
        route: 'cortex-rename-folder',
        request: { method: 'PATCH', path: folderRoute(folderId), body: { name } },
        reply: NO_REPLY,
      })
      if (answer.status !== 'ok') return answer
      log.info('cortex.folder_renamed')
      return OK
    },

    async deleteFolder({ folderId }: { readonly folderId: string }) {
      const answer = await sendChange(requests, {
        route: 'cortex-delete-folder',
        request: { method: 'DELETE', path: folderRoute(folderId) },
        reply: NO_REPLY,
        ownWords: true,
      })
      if (answer.status !== 'ok') return answer
      log.info('cortex.folder_deleted')
      return OK
    },

    async move({ slug, documentId, toFolderId, expectedFolderId, confirmVisibilityChange: confirmed }: Move) {
      // Spreading false adds nothing, so an unconfirmed move leaves out confirmVisibilityChange
      // instead of sending false. An expectedFolderId of null is still sent.
      const body = {
        toFolderId,
        expectedFolderId,
        expectedDocumentId: documentId,
        ...(confirmed && { confirmVisibilityChange: true }),
      }
      const answer = await sendChange(requests, {
        route: 'cortex-move',
        request: { method: 'POST', path: `${documentRoute(slug)}/move`, body },
        reply: NO_REPLY,
        own: (refused) => visibilityQuestion(refused, confirmed),
      })
      if (answer.status !== 'ok') return answer
      log.info('cortex.document_moved', { confirmed })
      return OK
    },
  }
}

/**
 * Claims a single refusal, the 409 with the code visibility_widens. For others it returns null, so
 * that move gives no special answer to them.
 */
function visibilityQuestion(refused: Refused, confirmed: boolean) {
  if (refused.status !== 409 || refused.code !== 'visibility_widens') return null
  const question = refusalMessage(refused)
  // Somebody who has already agreed is not asked the same thing again: a second such refusal means
  // that the sharing differs from what they agreed to. Without words from the platform there is
  // nothing to ask either, so a confirm answer is given only with a question in it.
  if (confirmed || question === null) return { status: 'refused', message: SHARING_CHANGED } as const
  return { status: 'confirm', message: question } as const
}
