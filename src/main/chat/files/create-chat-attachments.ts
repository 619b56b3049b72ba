/*
 * Turns the id of a saved attachment into a picture for the page, or opens the file through the
 * system. Both ways begin with `sign`, which asks the server for an address and withholds one
 * outside the storage. A refusal from there is returned as it is. The address itself stays in
 * here: callers get a status, and for a picture its bytes as a data address.
 */
import { z } from 'zod'
import { MAX_ATTACHMENT_BYTES, SHOWN_IMAGE_MIME_TYPES } from '../../../bridge/chat/attachments'
import { isSafeExternalUrl } from '../../../bridge/is-safe-external-url'
import type { Refused } from '../../backend/api/api-answer'
import type { IsStorageAddress } from '../../backend/links/is-recording-link'
import type { Log } from '../../backend/logger'
import { dataAddress } from '../../backend/pictures/create-picture-cache'
import { type ChatRequests, threadPath } from '../create-chat-requests'
import type { ChatStorage } from './create-chat-storage'

const NOT_SHOWN = { status: 'not-shown' } as const
const NOT_OPENED = { status: 'not-opened' } as const

/**
 * In lower case because the preview compares it exactly: "Image/PNG" becomes "image/png".
 */
const signedRead = z.object({ url: z.string(), mimeType: z.string().toLowerCase() })

type Deps = {
  readonly api: ChatRequests
  readonly storage: ChatStorage
  /**
   * Serves the log alone, to tell a missing setting from a wrong address. `isStorageAddress` makes
   * the decision.
   */
  readonly storageOrigin: string | null
  readonly isStorageAddress: IsStorageAddress
  readonly openExternal: (url: string) => Promise<void>
  readonly log: Log
}

/** The files of saved messages. A page names one by its id, and never sees its signed address. */
export function createChatAttachments({ api, storage, storageOrigin, isStorageAddress, openExternal, log }: Deps) {
  async function previewAttachment(threadId: string, attachmentId: string) {
    const signed = await sign(threadId, attachmentId)
    if (signed.status !== 'ok') return signed
    // Tested before the download, so a file that can't be shown costs no transfer.
    if (!signed.url || !SHOWN_IMAGE_MIME_TYPES.includes(signed.mimeType)) return NOT_SHOWN
    const file = await storage.download(signed.url, MAX_ATTACHMENT_BYTES)
    if (file.kind !== 'ok') return NOT_SHOWN
    return { status: 'ok', dataUrl: dataAddress(signed.mimeType, file.bytes) } as const
  }

  async function openAttachment(threadId: string, attachmentId: string) {
    const signed = await sign(threadId, attachmentId)
    if (signed.status !== 'ok') return signed
    // Being in the storage isn't enough here, as the address is handed to the system.
    if (!signed.url || !isSafeExternalUrl(signed.url)) return NOT_OPENED
    try {
      await openExternal(signed.url)
    } catch {
      log.warn('chat.file_not_opened', { attachmentId }) // Without the system's error, which may quote the address.
      return NOT_OPENED
    }
    log.info('chat.file_opened', { attachmentId })
    return { status: 'opened' } as const
  }

  /** `url` is null for an address outside the storage. */
  async function sign(threadId: string, attachmentId: string) {
    // The id is encoded to stay one path segment: "a/b" becomes "a%2Fb".
    const answer = await api.ask({
      step: 'attachment',
      request: { method: 'GET', path: threadPath(threadId, `attachments/${encodeURIComponent(attachmentId)}`) },
      threadId,
      reply: signedRead,
      own: missingFile,
    })
    if (answer.status !== 'ok') return answer
    const { url, mimeType } = answer.reply
    const isInStorage = isStorageAddress(url)
    if (!isInStorage) log.error('chat.file_address_refused', { configured: storageOrigin !== null })
    // Still "ok" with a null address, so that each caller can answer in its own terms, "not-shown"
    // or "not-opened".
    return { status: 'ok', url: isInStorage ? url : null, mimeType } as const
  }

  return { previewAttachment, openAttachment }
}

function missingFile({ status }: Refused) {
  return status === 404 ? ({ status: 'not-found' } as const) : null
}
