/*
 * Handles a task's attachments, which are either an https address or a file in storage. A file
 * takes three steps: uploads hands out a path and a signed address, the client writes the bytes
 * there, and uploads/complete attaches what has arrived. Until that last step the task shows
 * nothing of the file. The entries are kept in the task's extras and the bytes in taskFiles,
 * joined by the path.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { ATTACHMENT_MAX_BYTES } from '../../../../src/main/tasks/conversation/create-task-attachments'
import { json, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { TASKS } from '../task-access'
import type { Attachment, TaskExtras } from './extras-model'
import { withExtras } from './task-extras'
import { signedUrl, taskFiles } from './task-storage'

const ATTACHMENTS = `${TASKS}/:id/attachments`
const ATTACHMENT_GONE = refuse(404, 'attachment_not_found')

const fileSchema = z.object({ fileName: z.string().min(1), mimeType: z.string() })

export function attachmentRoutes(state: PlatformState): ProductRoute[] {
  function add({ attachments }: TaskExtras, attachment: Attachment) {
    attachments.push(attachment)
    return json({ attachment }, 201)
  }

  return [
    {
      method: 'GET',
      path: ATTACHMENTS,
      answer: (request) => withExtras(state, request, 'read', ({ attachments }) => json({ attachments })),
    },
    {
      method: 'POST',
      path: ATTACHMENTS,
      answer: withBody(z.object({ url: z.string() }), (request) =>
        withExtras(state, request, 'change', (extras) => {
          const { url } = request.body
          // URL.parse gives null for text that is no address, so this one test refuses both that
          // and any scheme but https.
          if (URL.parse(url)?.protocol !== 'https:') return refuse(400, 'invalid_url')
          return add(extras, { id: randomUUID(), kind: 'url', url })
        }),
      ),
    },
    {
      method: 'POST',
      path: `${ATTACHMENTS}/uploads`,
      answer: withBody(fileSchema.extend({ sizeBytes: z.int() }), (request) =>
        withExtras(state, request, 'change', (_, task) => {
          // This size is only what the client announces; the attachment later takes its size from
          // the stored bytes.
          if (request.body.sizeBytes === 0) return refuse(400, 'empty_file')
          if (request.body.sizeBytes > ATTACHMENT_MAX_BYTES) return refuse(413, 'too_large')
          // The path begins with the task's id, which uploads/complete relies on to tell whose
          // upload it is. The random part gives each upload a place of its own.
          const path = `${task.id}/${randomUUID()}`
          return json({ uploadUrl: signedUrl(state, 'write', path), path })
        }),
      ),
    },
    {
      method: 'POST',
      path: `${ATTACHMENTS}/uploads/complete`,
      answer: withBody(fileSchema.extend({ path: z.string() }), (request) =>
        withExtras(state, request, 'change', (extras, task) => {
          const { path, fileName } = request.body
          // Accepts only a path that was made for this task, so a file uploaded for one task can't
          // be attached to another. A path with no bytes behind it is refused in the same way.
          const stored = path.startsWith(`${task.id}/`) && taskFiles(state).get(path)
          if (!stored) return refuse(400, 'upload_missing')
          return add(extras, { id: randomUUID(), kind: 'file', fileName, sizeBytes: stored.bytes.length, path })
        }),
      ),
    },
    {
      method: 'GET',
      path: `${ATTACHMENTS}/:attachmentId/download`,
      answer: (request) =>
        withExtras(state, request, 'read', ({ attachments }) => {
          const found = attachments.find(({ id }) => id === request.params.attachmentId)
          if (!found) return ATTACHMENT_GONE
          // An address is handed back as it was given. A file gets a newly signed address with
          // each request, since only its path is stored.
          return json({ downloadUrl: found.kind === 'url' ? found.url : signedUrl(state, 'read', found.path) })
        }),
    },
    {
      method: 'DELETE',
      path: `${ATTACHMENTS}/:attachmentId`,
      answer: (request) =>
        withExtras(state, request, 'change', ({ attachments }) => {
          const index = attachments.findIndex(({ id }) => id === request.params.attachmentId)
          if (index < 0) return ATTACHMENT_GONE
          attachments.splice(index, 1)
          return json({ ok: true })
        }),
    },
  ]
}
