/*
 * Brings files and links into the library as documents. A file takes three calls: the first
 * reserves a storage path with a token, the upload puts the bytes there, and the last makes a
 * document of them. They share the store's `files` map, keyed by storage path, where null bytes
 * mean reserved but not yet uploaded. A link needs one call, or a second one to confirm a private
 * import.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { cortexFileRefusal, cortexUploadCap } from '../../../src/bridge/cortex/cortex-upload'
import { json, type ProductRoute, type Route, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { cortexStore } from './cortex-store'
import { addingTo, placeSchema } from './folder-routes'

const INTAKE = '/api/desktop/cortex/intake'
const SIGNED_UPLOADS = '/storage/v1/object/upload/sign'
/** Links to these hosts count as private: the platform reads them with the person's own account. */
const PRIVATE_HOSTS = new Set(['docs.google.com', 'drive.google.com'])

const fileSchema = z.object({ filename: z.string().min(1), mimeType: z.string() })
/**
 * The place lies beside the file's own fields in one flat body, which is why the handlers can pass
 * the whole body to `addingTo`.
 */
const uploadSchema = fileSchema.extend({ sizeBytes: z.number() }).and(placeSchema)
const filingSchema = fileSchema.extend({ storagePath: z.string() }).and(placeSchema)
const linkSchema = z.object({ url: z.url(), privateImportAcknowledged: z.boolean().optional() }).and(placeSchema)

export function intakeRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'POST',
      path: `${INTAKE}/upload-url`,
      answer: withBody(uploadSchema, (request) =>
        addingTo(state, request, request.body, () => {
          const { filename, mimeType, sizeBytes } = request.body
          const userMessage = cortexFileRefusal(filename, sizeBytes, mimeType)
          // One message covers both reasons for a refusal, so the size is compared again to choose
          // the status. A file that is too large and also of a wrong type gets 413.
          if (userMessage && sizeBytes > cortexUploadCap(mimeType)) return refuse(413, 'too_large', { userMessage })
          if (userMessage) return refuse(415, 'unsupported_type', { userMessage })
          // The workspace id in front is what `finalize` checks before it files the upload.
          const storagePath = `${request.workspace.id}/${randomUUID()}`
          const token = randomUUID()
          cortexStore(state).files.set(storagePath, { token, bytes: null })
          return json({
            storagePath,
            uploadUrl: `${state.backendUrl}${SIGNED_UPLOADS}/cortex/${storagePath}?token=${token}`,
          })
        }),
      ),
    },
    {
      method: 'POST',
      path: `${INTAKE}/finalize`,
      answer: withBody(filingSchema, (request) =>
        addingTo(state, request, request.body, (folder, library) => {
          const { filename, mimeType, storagePath } = request.body
          const bytes = cortexStore(state).files.get(storagePath)?.bytes
          // This covers a path that was never reserved, one whose upload hasn't arrived, and one
          // that belongs to another workspace. All get the same answer.
          if (!bytes || !storagePath.startsWith(`${request.workspace.id}/`)) return refuse(422, 'not_uploaded')
          // The title loses its last extension only if something stands before the dot:
          // “report.v2.pdf” becomes “report.v2”, while “.env” stays whole. Text and JSON keep
          // their content as markdown, and other types start with none.
          const { slug } = library.addDocument({
            title: filename.replace(/(?<=.)\.[^.]*$/, ''),
            markdown: mimeType.startsWith('text/') || mimeType === 'application/json' ? bytes.toString() : '',
            folderId: folder.id,
            source: { kind: 'file', mimeType, storagePath },
          })
          return json({ slug }, 201)
        }),
      ),
    },
    {
      method: 'POST',
      path: `${INTAKE}/link`,
      answer: withBody(linkSchema, (request) =>
        addingTo(state, request, request.body, (folder, library) => {
          const { url, privateImportAcknowledged } = request.body
          const { hostname, pathname } = new URL(url)
          // A missing acknowledgement counts as no. The caller is expected to send the same link
          // again with the flag set, since nothing has been stored yet.
          if (PRIVATE_HOSTS.has(hostname) && !privateImportAcknowledged) {
            const userMessage = `This file is private. Once imported, everyone who can open “${folder.name}” can read it.`
            return refuse(409, 'private_import_unconfirmed', { userMessage })
          }
          // The query and fragment are left out of the title, and a closing slash is dropped, so a
          // link to a bare host is titled by the host alone.
          const title = `${hostname}${pathname}`.replace(/\/$/, '')
          const source = { kind: 'link', url } as const
          const { slug } = library.addDocument({ title, markdown: `Imported from ${url}`, folderId: folder.id, source })
          return json({ slug }, 201)
        }),
      ),
    },
  ]
}

/** The storage accepts each signed upload once. */
export function uploadRoutes(state: PlatformState, bucket = 'cortex'): Route[] {
  return [
    {
      method: 'PUT',
      path: `${SIGNED_UPLOADS}/${bucket}/*`,
      // The rest of the path is the key under which the upload was reserved, whatever the bucket.
      // The token is checked before the duplicate, so only a caller with the right token learns
      // that the bytes are already there.
      answer({ params, query, bytes }) {
        const file = cortexStore(state).files.get(params.rest ?? '')
        if (!file || file.token !== query.get('token')) return refuse(403, 'invalid_signature')
        if (file.bytes) return refuse(409, 'duplicate')
        file.bytes = bytes
        return json({ path: params.rest })
      },
    },
  ]
}
