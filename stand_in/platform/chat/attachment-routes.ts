/*
 * Takes files for chat threads in two steps, as a signed storage would. A thread route first
 * registers the file without its bytes and hands out an upload address; the storage route then
 * fills in the bytes. After that a message can refer to the file, and another thread route signs
 * an address for reading it. The thread routes and storage routes share one store of files and
 * tokens.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { isAttachableMimeType, MAX_ATTACHMENT_BYTES } from '../../../src/bridge/chat/attachments'
import { file, json, type ProductRoute, type Route, refuse, withBody } from '../route'
import { defineStore, type PlatformState } from '../state'
import { withThread } from './chat-store'
import type { ChatThread } from './chat-thread'

export const CHAT_UPLOADS = '/storage/v1/object/upload/sign/chat-attachments'
const CHAT_DOWNLOADS = '/storage/v1/object/sign/chat-attachments'
const ATTACHMENTS = '/api/desktop/chat/threads/:id/attachments'
const LINK_LIFE_MS = 600_000

type StoredFile = {
  /** Also its path in the storage. */
  readonly id: string
  readonly threadId: string
  readonly fileName: string
  readonly mimeType: string
  /**
   * The size announced at registration, which serves as the upper limit for the upload.
   */
  readonly sizeBytes: number
  /** Null until it has been uploaded. */
  bytes: Buffer | null
}

const uploadRequest = z.object({ filename: z.string().min(1), mimeType: z.string(), sizeBytes: z.int().positive() })

/** The files of all chats by id, and the signed addresses through which they are written and read. */
const chatFiles = defineStore(({ backendUrl, now }) => {
  const files = new Map<string, StoredFile>()
  // Null is allowed as a key only so that a missing token can be looked up; it finds nothing, as
  // the stored tokens are UUIDs.
  const tokens = new Map<string | null, { readonly path: string; readonly expiresAt: number }>()
  return {
    files,
    sign(folder: string, id: string) {
      const token = randomUUID()
      // The path includes the folder, so a token for uploading doesn't open the download address
      // of the same file, nor the other way round.
      tokens.set(token, { path: `${folder}/${id}`, expiresAt: now() + LINK_LIFE_MS })
      return `${backendUrl}${folder}/${id}?token=${token}`
    },
    /** The file that this token opens in this folder. */
    signedFile(folder: string, id: string, token: string | null) {
      const signed = tokens.get(token)
      return signed?.path === `${folder}/${id}` && signed.expiresAt > now() ? files.get(id) : undefined
    },
  }
})

/** What a message saves of its files. Null when one of them wasn't uploaded for this thread. */
export function savedAttachments(state: PlatformState, thread: ChatThread, refs: readonly { storagePath: string }[]) {
  // Unknown ids vanish here, and files of other threads or without bytes in the next step. With
  // three references and one unknown, two are left, and the shorter list gives null. No references
  // give an empty list, not null.
  const found = refs.flatMap(({ storagePath }) => chatFiles(state).files.get(storagePath) ?? [])
  const uploaded = found.filter(({ threadId, bytes }) => threadId === thread.id && bytes)
  if (uploaded.length < refs.length) return null
  return uploaded.map(({ id, fileName, mimeType, sizeBytes }) => ({ id, fileName, mimeType, sizeBytes }))
}

export function attachmentRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'POST',
      path: ATTACHMENTS,
      answer: withBody(
        uploadRequest,
        withThread(state, (thread, { body: { filename, mimeType, sizeBytes } }) => {
          if (!isAttachableMimeType(mimeType)) return refuse(415, 'unsupported_mime_type')
          if (sizeBytes > MAX_ATTACHMENT_BYTES) return refuse(413, 'too_large')
          // Taking sign out of the store works because it reads its maps from the closure and not
          // from this.
          const { files, sign } = chatFiles(state)
          const id = randomUUID()
          files.set(id, { id, threadId: thread.id, fileName: filename, mimeType, sizeBytes, bytes: null })
          return json({ storagePath: id, uploadUrl: sign(CHAT_UPLOADS, id) })
        }),
      ),
    },
    {
      method: 'GET',
      path: `${ATTACHMENTS}/:attachmentId`,
      answer: withThread(state, (thread, { params: { attachmentId = '' } }) => {
        const { files, sign } = chatFiles(state)
        const stored = files.get(attachmentId)
        // Also covers an unknown id, whose thread is undefined, so both cases get the same answer.
        if (stored?.threadId !== thread.id) return refuse(404, 'attachment_not_found')
        return json({ url: sign(CHAT_DOWNLOADS, stored.id), mimeType: stored.mimeType })
      }),
    },
  ]
}

export function attachmentStorageRoutes(state: PlatformState): Route[] {
  return [
    {
      method: 'PUT',
      path: `${CHAT_UPLOADS}/:id`,
      answer({ params: { id = '' }, query, headers, bytes }) {
        const stored = chatFiles(state).signedFile(CHAT_UPLOADS, id, query.get('token'))
        if (!stored) return refuse(400, 'link_expired')
        // Compares the whole header, so a type with an added parameter such as a charset is
        // refused unless it was registered that way.
        if (headers['content-type'] !== stored.mimeType) return refuse(415, 'unsupported_mime_type')
        if (bytes.length > stored.sizeBytes) return refuse(413, 'too_large')
        // Changes the record held in the store, which is how savedAttachments learns that the file
        // has arrived. An empty upload counts too, since an empty buffer is truthy.
        stored.bytes = bytes
        return json({ id })
      },
    },
    {
      method: 'GET',
      path: `${CHAT_DOWNLOADS}/:id`,
      answer({ params: { id = '' }, query }) {
        const stored = chatFiles(state).signedFile(CHAT_DOWNLOADS, id, query.get('token'))
        // A valid link to a file that has no bytes yet is refused just like an expired one.
        return stored?.bytes ? file(stored.bytes, stored.mimeType) : refuse(400, 'link_expired')
      },
    },
  ]
}
