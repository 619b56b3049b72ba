/*
 * Stores the files of a message before the message itself goes out, and collects the references
 * that it will carry. For each file, `store` asks the server for a signed address, checks that
 * address and then sends the bytes. `upload` runs this file by file and sorts the outcome into
 * uploaded, cancelled or refused. A cancel takes precedence over a refusal.
 */
import { z } from 'zod'
import { type ChatFile, type NotAttached, resolveAttachmentMimeType } from '../../../bridge/chat/attachments'
import type { ChatRefusal } from '../../../bridge/chat/chat-answers'
import type { Refused } from '../../backend/api/api-answer'
import { isUnknownRoute } from '../../backend/api/refusals'
import type { IsStorageAddress } from '../../backend/links/is-recording-link'
import type { Log } from '../../backend/logger'
import { type ChatRequests, threadPath } from '../create-chat-requests'
import type { ChatStorage } from './create-chat-storage'

/**
 * An empty path fails the reply, as a message couldn't refer to the file by it.
 */
const signedUpload = z.object({ storagePath: z.string().min(1), uploadUrl: z.string() })

export type ChatUploads = ReturnType<typeof createChatUploads>

/** What a message carries in place of a stored file. */
export type UploadRef = {
  readonly storagePath: string
  readonly mimeType: string
  readonly sizeBytes: number
  readonly fileName: string
}
/**
 * References exist for a complete upload alone. After a cancel or a refusal, those of the files
 * already stored are dropped.
 */
type Uploaded =
  | { readonly kind: 'uploaded'; readonly refs: readonly UploadRef[] }
  | { readonly kind: 'cancelled' }
  | { readonly kind: 'refused'; readonly refusal: NotAttached | ChatRefusal }

type Deps = {
  readonly api: ChatRequests
  readonly storage: ChatStorage
  readonly storageOrigin: string | null
  readonly isStorageAddress: IsStorageAddress
  readonly log: Log
}

/** Puts the files of a message into the storage, one after the other. The first that fails ends the upload. */
export function createChatUploads({ api, storage, storageOrigin, isStorageAddress, log }: Deps) {
  async function upload(threadId: string, files: readonly ChatFile[], signal: AbortSignal): Promise<Uploaded> {
    // Filled in the order of `files`. With no files it stays empty and the result is still
    // "uploaded".
    const refs: UploadRef[] = []
    for (const file of files) {
      // Keeps a signal that is already aborted from starting a request.
      if (signal.aborted) return { kind: 'cancelled' }
      const stored = await store(threadId, file, signal)
      // Must come before the look at `stored`: a cancel makes `store` return "failed", which would
      // otherwise be shown as a refused file.
      if (signal.aborted) return { kind: 'cancelled' }
      // A reference has no `status` field, so finding one marks a refusal.
      if ('status' in stored) return { kind: 'refused', refusal: stored }
      refs.push(stored)
    }
    log.info('chat.files_uploaded', { count: refs.length })
    return { kind: 'uploaded', refs }
  }

  async function store(
    threadId: string,
    { fileName, mimeType: reportedType, bytes }: ChatFile,
    signal: AbortSignal,
  ): Promise<UploadRef | NotAttached | ChatRefusal> {
    // Settled once, so that the signing request, the content type of the transfer and the message
    // all name the same type.
    const mimeType = resolveAttachmentMimeType(fileName, reportedType)
    const sizeBytes = bytes.byteLength
    const failed = notAttached(fileName, 'failed')
    const signed = await api.ask({
      step: 'upload',
      request: {
        method: 'POST',
        path: threadPath(threadId, 'attachments'),
        body: { filename: fileName, mimeType, sizeBytes },
      },
      threadId,
      reply: signedUpload,
      own: (refused) => fileRefusal(fileName, refused),
    })
    // "unavailable" would tell the person that the message may have arrived.
    if (signed.status === 'unavailable' || signal.aborted) return failed
    if (signed.status !== 'ok') return signed

    const { storagePath, uploadUrl } = signed.reply
    // The address comes out of a reply, and the person's file would go wherever it points.
    if (!isStorageAddress(uploadUrl)) {
      log.error('chat.upload_address_refused', { configured: storageOrigin !== null })
      return failed
    }
    const isStored = await storage.upload(uploadUrl, mimeType, bytes, signal)
    return isStored ? { storagePath, mimeType, sizeBytes, fileName } : failed
  }

  return { upload }
}

/**
 * Ties a refusal to the file by its status or its code, whichever fits: a 413 without a code is
 * "too-large" too. Null means that the refusal isn't about this file.
 */
function fileRefusal(fileName: string, refused: Refused): NotAttached | null {
  const { status, code } = refused
  if (status === 415 || code === 'unsupported_mime_type') return notAttached(fileName, 'unsupported')
  if (status === 413 || code === 'too_large') return notAttached(fileName, 'too-large')
  // These two say nothing useful about the file, but they still name it, as "failed".
  return isUnknownRoute(refused) || code === 'invalid_body' ? notAttached(fileName, 'failed') : null
}

function notAttached(fileName: string, reason: NotAttached['reason']): NotAttached {
  return { status: 'not-attached', fileName, reason }
}
