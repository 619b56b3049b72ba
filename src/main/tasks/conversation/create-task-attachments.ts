/*
 * Lists, adds, opens and deletes the files and links attached to a task. A file takes three steps
 * that must run in order: a start request that returns an upload address and a storage path, the
 * upload of the bytes to that address, and a complete request that names the path and returns the
 * attachment. A link takes one request. Outcomes such as an empty file or a failed upload come
 * back as a status, and `refusing` turns the server's refusals into the same statuses.
 */
import { z } from 'zod'
import { isSafeExternalUrl } from '../../../bridge/is-safe-external-url'
import { readableList } from '../../../bridge/readable-list'
import type { TaskAttachment } from '../../../bridge/tasks/task-attachment'
import type { Refused } from '../../backend/api/api-answer'
import { askFields, askRoute, unreadReply } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import type { Fetch } from '../../backend/api/create-net-fetch'
import { isUnknownRoute, mapActionRefusal, mapWorkspaceRefusal } from '../../backend/api/refusals'
import { mimeTypeOf } from '../../backend/files/mime-type-of'
import { putInStorage } from '../../backend/files/put-in-storage'
import type { PickedFile } from '../../backend/files/read-picked-file'
import type { IsStorageAddress } from '../../backend/links/is-recording-link'
import type { Log } from '../../backend/logger'
import { textOrNull } from '../records/task-replies'
import { missingIssue, NOT_AVAILABLE } from '../task-refusals'
import { tasksPath } from '../tasks-path'

export const ATTACHMENT_CHANGING_ROUTES = [
  'tasks-attachment-start',
  'tasks-attachment-complete',
  'tasks-attachment-link',
  'tasks-attachment-delete',
]

/**
 * 26,214,400 bytes, and a file of exactly this size is still accepted. That is about 210 seconds
 * at 1 Mbit/s, within the 300 seconds below, so raising this limit means checking the timeout too.
 */
export const ATTACHMENT_MAX_BYTES = 25 * 1_048_576
/** Enough for the largest file at 1 Mbit/s. */
const UPLOAD_TIMEOUT_MS = 5 * 60_000
const UPLOAD_EVENTS = { refused: 'tasks.attachment_upload_refused', failed: 'tasks.attachment_upload_failed' }

const EMPTY = { status: 'empty' } as const
const TOO_LARGE = { status: 'too-large' } as const
const UPLOAD_FAILED = { status: 'upload-failed' } as const
const INVALID_LINK = { status: 'invalid-link' } as const
const GONE = { status: 'gone' } as const
const DONE = { status: 'ok' } as const

const sentSchema = z.object({
  id: z.string(),
  kind: z.string(),
  fileName: textOrNull,
  url: textOrNull,
  sizeBytes: z.number().nullable().default(null),
})
/**
 * The transform drops `url` as a field of its own, so neither the list nor a newly added
 * attachment carries a file's address to the caller.
 */
const attachmentSchema = sentSchema.transform(toAttachment)
const listSchema = z.object({ attachments: readableList(attachmentSchema) })
const addedSchema = z.object({ attachment: attachmentSchema })
const uploadSchema = z.object({ uploadUrl: z.string(), path: z.string() })
const downloadSchema = z.object({ downloadUrl: z.string() })

/** What attachments need of the computer and of the storage. */
export type AttachmentDeps = {
  readonly pickFile: () => Promise<PickedFile>
  readonly openExternal: (url: string) => Promise<void>
  readonly isStorageAddress: IsStorageAddress
  readonly fetch: Fetch
}
/**
 * The only outcome of the picker that carries a name and bytes, so `attach` can't be called with
 * another.
 */
type Picked = Extract<PickedFile, { status: 'picked' }>
type Deps = AttachmentDeps & { readonly requests: Requests; readonly log: Log }

/** A task's files and links. Pages name them by id, and see neither a path nor a signed address. */
export function createTaskAttachments({ requests, pickFile, openExternal, isStorageAddress, fetch, log }: Deps) {
  const pathOf = (taskId: string, ...segments: string[]) => tasksPath(taskId, 'attachments', ...segments)
  // `own` looks at a refusal first, then missingTask does. When both give null, mapActionRefusal
  // is left to deal with it.
  const refusing = <Own>(own: (refused: Refused) => Own | null) =>
    mapActionRefusal(requests, (refused) => own(refused) ?? missingTask(refused))

  // Every request here uses `bound`, not the outer `requests`, so that all steps stay in the
  // workspace where the person began.
  async function attach(bound: Requests, taskId: string, { name: fileName, bytes }: Picked) {
    const sizeBytes = bytes.byteLength
    // Both size checks come before the first request, so a file that can't be taken starts no
    // upload on the server.
    if (sizeBytes === 0) return EMPTY
    if (sizeBytes > ATTACHMENT_MAX_BYTES) return TOO_LARGE
    // Guessed from the name once and used in all three steps, so that start, upload and complete
    // agree on the type.
    const mimeType = mimeTypeOf(fileName)

    const started = await askRoute(bound, {
      route: 'tasks-attachment-start',
      request: { method: 'POST', path: pathOf(taskId, 'uploads'), body: { fileName, sizeBytes, mimeType } },
      reply: uploadSchema,
      refused: refusing(fileRefused),
    })
    // A refused start is the answer for the whole call: without an upload address there is nowhere
    // to put the bytes.
    if (started.status !== 'ok') return started
    const { uploadUrl, path } = started.reply
    // The upload doesn't go through askRoute, so it is handed the signal of the bound requests
    // itself.
    const signal = bound.signal()
    const upload = { url: uploadUrl, mimeType, bytes, timeoutMs: UPLOAD_TIMEOUT_MS, signal, events: UPLOAD_EVENTS }
    // If the bytes didn't arrive, the complete request isn't sent, so no attachment is registered
    // for them.
    if (!(await putInStorage({ isStorageAddress, log, fetch }, upload))) return UPLOAD_FAILED
    // Completing names the storage path, not the upload address. If the server finds the upload
    // missing or expired, the person sees the same 'upload-failed' as when the upload itself
    // fails.
    return askFields(bound, {
      route: 'tasks-attachment-complete',
      request: { method: 'POST', path: pathOf(taskId, 'uploads', 'complete'), body: { path, fileName, mimeType } },
      reply: addedSchema,
      refused: refusing((refused) =>
        refused.code === 'upload_missing' || refused.code === 'upload_expired' ? UPLOAD_FAILED : fileRefused(refused),
      ),
    })
  }

  return {
    attachments: async (taskId: string) =>
      askFields(requests, {
        route: 'tasks-attachments',
        request: { method: 'GET', path: pathOf(taskId) },
        reply: listSchema,
        refused: mapWorkspaceRefusal(requests, missingIssue),
      }),

    async attachFile(taskId: string) {
      const begun = requests.bound() // The picker may stay open through a change of workspace.
      const file = await pickFile()
      // What isn't a picked file, such as a closed picker, is passed back as it is, and no request
      // is made.
      return file.status === 'picked' ? begun.chain((bound) => attach(bound, taskId, file)) : file
    },

    async attachLink(taskId: string, url: string) {
      // The prefix rules out plain http and other schemes before the general check. The server may
      // still turn an address down: a 400 whose code contains 'url' gives the same 'invalid-link'.
      if (!url.startsWith('https://') || !isSafeExternalUrl(url)) return INVALID_LINK
      return askFields(requests, {
        route: 'tasks-attachment-link',
        request: { method: 'POST', path: pathOf(taskId), body: { url } },
        reply: addedSchema,
        refused: refusing(({ status, code }) => (status === 400 && code?.includes('url') ? INVALID_LINK : null)),
      })
    },

    // The download address is asked for at each opening and used here at once. The caller learns
    // only the status, never the address.
    async openAttachment(taskId: string, attachmentId: string) {
      const answer = await askRoute(requests, {
        route: 'tasks-attachment-open',
        request: { method: 'GET', path: pathOf(taskId, attachmentId, 'download') },
        reply: downloadSchema,
        refused: refusing(({ code }) => (code === 'attachment_not_found' ? GONE : null)),
      })
      if (answer.status !== 'ok') return answer
      // The address goes to openExternal, which acts on the computer itself, so it is checked even
      // though it comes from the API. The log gets a reason but not the address, which may be
      // signed.
      if (!isSafeExternalUrl(answer.reply.downloadUrl)) {
        log.warn('tasks.attachment_open_refused', { reason: 'not_web' })
        return GONE
      }
      await openExternal(answer.reply.downloadUrl)
      return DONE
    },

    /** One that is already gone counts as deleted. */
    deleteAttachment: async (taskId: string, attachmentId: string) =>
      askFields(requests, {
        route: 'tasks-attachment-delete',
        request: { method: 'DELETE', path: pathOf(taskId, attachmentId) },
        reply: unreadReply,
        refused: refusing(({ code }) => (code === 'attachment_not_found' ? DONE : null)),
      }),
  }
}

/** A link goes by its address. A file's address may be signed, and stays here. */
function toAttachment({ id, kind, fileName, url, sizeBytes }: z.infer<typeof sentSchema>): TaskAttachment {
  // `||` treats an empty file name like a missing one. A 'url' without a name then shows its
  // address, and any other kind shows null.
  return { id, kind, name: fileName || (kind === 'url' ? url : null), sizeBytes }
}

/**
 * The unknown route is ruled out first, so that a server without attachments isn't taken for a
 * missing task. Null means that the refusal is about something else.
 */
function missingTask(refused: Refused) {
  if (isUnknownRoute(refused)) return NOT_AVAILABLE
  return refused.status === 404 && refused.code === 'issue_not_found' ? ({ status: 'not-found' } as const) : null
}

/**
 * A 413 means too large whatever its code, while a 400 counts as empty only with one of the two
 * codes. For the rest, null lets `refusing` go on to missingTask.
 */
function fileRefused({ status, code }: Refused) {
  if (status === 413) return TOO_LARGE
  return status === 400 && (code === 'empty_file' || code === 'missing_file') ? EMPTY : null
}
