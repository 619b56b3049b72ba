/*
 * Brings files and links into a place of the knowledge base. A file is checked locally, then its
 * bytes go to the storage between two calls to the platform, and the `storagePath` from the first
 * reply tells the second what to file. A link needs one call, but the answer may be a question,
 * after which the caller sends it again with the confirmation. A step that doesn't succeed ends
 * the work with its own status, so no later step runs.
 */
import { z } from 'zod'
import type { CortexPlace } from '../../bridge/cortex/cortex-tree'
import { cortexFileRefusal, cortexUploadMime } from '../../bridge/cortex/cortex-upload'
import { isSafeExternalUrl } from '../../bridge/is-safe-external-url'
import { orNull } from '../../bridge/or-null'
import type { Refused } from '../backend/api/api-answer'
import type { Requests } from '../backend/api/create-calls-requests'
import type { Fetch } from '../backend/api/create-net-fetch'
import { putInStorage } from '../backend/files/put-in-storage'
import type { IsStorageAddress } from '../backend/links/is-recording-link'
import type { Log } from '../backend/logger'
import { BASE } from './cortex-addresses'
import type { createFileUploadNotes } from './create-file-upload-notes'
import { refusalMessage, sendChange } from './send-change'

const INTAKE = `${BASE}/intake`
/** Enough for the largest file on a slow line. */
const UPLOAD_TIMEOUT_MS = 15 * 60_000
const UPLOAD_EVENTS = { refused: 'cortex.upload_refused', failed: 'cortex.upload_failed' }
/** The platform has looked at what was sent, and says what is wrong with it. */
const REFUSED_CONTENT = new Set([400, 413, 415, 422])

const PRIVATE_CONFIRM = 'private_import_unconfirmed'
const PRIVATE_QUESTION = 'This link is private. Once imported, everyone who can open this place can read it.'
const HTTPS_ONLY = 'Paste a link that starts with https://.'

const startedSchema = z.object({ uploadUrl: z.string(), storagePath: z.string() })
/**
 * A reply of null is turned into `{ slug: null }`, so the callers can read `reply.slug` without a
 * check. A null slug still counts as success.
 */
const filedSchema = z
  .object({ slug: orNull(z.string()) })
  .nullable()
  .transform((filed) => filed ?? { slug: null })

type Deps = {
  readonly requests: Requests
  readonly isStorageAddress: IsStorageAddress
  readonly log: Log
  readonly fetch: Fetch
  readonly noted: ReturnType<typeof createFileUploadNotes>['noted']
}
type Upload = {
  /** Under which the page has noted the file. */
  readonly uploadId?: string
  readonly place: CortexPlace
  /** Where the batch began. Another workspace may be chosen by now. */
  readonly workspaceId?: string
  readonly file: { readonly name: string; readonly type: string; readonly bytes: Uint8Array<ArrayBuffer> }
}
type Link = { readonly place: CortexPlace; readonly url: string; readonly privateImportAcknowledged: boolean }

/** Adds files and links. A file takes three steps: get an upload address, put the bytes there, have them filed. */
export function createCortexIntake({ requests, isStorageAddress, log, fetch, noted }: Deps) {
  const storage = { isStorageAddress, log, fetch }

  // Both calls and the stop signal come from `bound`, not from the outer `requests`, which keeps
  // the steps of one file in the same chain.
  async function uploadFile(bound: Requests, { place, file: { name, type, bytes } }: Upload) {
    const sizeBytes = bytes.byteLength
    if (sizeBytes === 0) return { status: 'empty' } as const
    const mimeType = cortexUploadMime(name, type)
    const message = cortexFileRefusal(name, sizeBytes, mimeType)
    if (message !== null) {
      log.warn('cortex.upload_refused', { reason: 'kind_or_size', bytes: sizeBytes })
      return { status: 'refused', message } as const
    }

    // Both calls send this same description. `place` is spread, so its `folderId` or
    // `agencyClientId` becomes a field of the body itself.
    const described = { filename: name, mimeType, ...place }
    const started = await sendChange(bound, {
      route: 'cortex-upload',
      request: { method: 'POST', path: `${INTAKE}/upload-url`, body: { ...described, sizeBytes } },
      reply: startedSchema,
      // The order matters: 413 is in `REFUSED_CONTENT` too, so `refusedContent` would turn it into
      // a plain `refused`. A 415 falls through to `refused`, and a 500 gets null from both.
      own: (refused) => tooLarge(refused) ?? refusedContent(refused),
    })
    if (started.status !== 'ok') return started
    const { uploadUrl, storagePath } = started.reply
    const signal = bound.signal()
    const upload = { url: uploadUrl, mimeType, bytes, timeoutMs: UPLOAD_TIMEOUT_MS, signal, events: UPLOAD_EVENTS }
    // Ends before the finalize call, so nothing is filed whose bytes didn't get through.
    if (!(await putInStorage(storage, upload))) return { status: 'upload-failed' } as const

    const filed = await sendChange(bound, {
      route: 'cortex-upload',
      request: { method: 'POST', path: `${INTAKE}/finalize`, body: { ...described, storagePath } },
      reply: filedSchema,
      own: refusedContent,
    })
    if (filed.status !== 'ok') return filed
    log.info('cortex.file_added', { bytes: sizeBytes })
    return { status: 'ok', slug: filed.reply.slug } as const
  }

  // `workspaceId` goes to the chain and `uploadId` to `noted`. Only the place and the file reach
  // `uploadFile`.
  return {
    uploadFile: ({ workspaceId, uploadId, ...upload }: Upload) =>
      noted(
        uploadId,
        requests.chain((bound) => uploadFile(bound, upload), workspaceId),
      ),

    async addLink({ place, url, privateImportAcknowledged: confirmed }: Link) {
      if (!url.startsWith('https://') || !isSafeExternalUrl(url)) {
        return { status: 'refused', message: HTTPS_ONLY } as const
      }
      // Spreading `false` adds nothing, so the flag is sent only when it is true.
      const body = { url, ...place, ...(confirmed && { privateImportAcknowledged: true }) }
      const answer = await sendChange(requests, {
        route: 'cortex-link',
        request: { method: 'POST', path: `${INTAKE}/link`, body },
        reply: filedSchema,
        // The private link's code is looked at first. If it came with a status such as 422,
        // `refusedContent` would make it a final refusal and the question would never be put.
        own: (refused) => privateQuestion(refused, confirmed) ?? refusedContent(refused),
      })
      if (answer.status !== 'ok') return answer
      log.info('cortex.link_added', { confirmed })
      return { status: 'ok', slug: answer.reply.slug } as const
    },
  }
}

function tooLarge(refused: Refused) {
  return refused.status === 413 ? ({ status: 'too-large', message: refusalMessage(refused) } as const) : null
}

function refusedContent(refused: Refused) {
  // Null means that the refusal isn't about the content, as with a 500, and leaves it to
  // `sendChange`.
  if (!REFUSED_CONTENT.has(refused.status)) return null
  return { status: 'refused', message: refusalMessage(refused) } as const
}

function privateQuestion(refused: Refused, confirmed: boolean) {
  if (refused.code !== PRIVATE_CONFIRM) return null
  // The question was already answered with yes. Returning `confirm` again would put the same
  // question to the person over and over.
  if (confirmed) return { status: 'refused', message: null } as const
  return { status: 'confirm', message: refusalMessage(refused) ?? PRIVATE_QUESTION } as const
}
