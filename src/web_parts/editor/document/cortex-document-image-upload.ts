/*
 * Uploads pictures for a document's text and files them under the document's id. Each upload turns
 * the current slug into an id through a look-up shared per slug, then hands the file to the common
 * upload step. Network errors and unusable answers come back as refusals, which the upload passes
 * on unchanged.
 */
import { z } from 'zod'
import { type EditorImageRefusal, isCanonicalUuid, refusal } from '../../kit/pictures/editor-image-rules'
import { uploadEditorImage } from '../../kit/pictures/upload-editor-image'
import { webFetch } from '../../runtime/relay/web-fetch'
import type { ImageUploader } from '../pictures/image-upload-plugin'
import { cortexDocumentApiPath } from './document-requests'

const CORTEX_PICTURE_REPLACED_MESSAGE =
  "Your picture wasn't added because the document changed while it was uploading. Paste it again."

const documentIdAnswer = z.object({ document: z.object({ id: z.string().refine(isCanonicalUuid) }) })

type Lookup = { readonly ok: true; readonly documentId: string } | EditorImageRefusal
type Options = Pick<ImageUploader, 'onUploadError' | 'onPendingChange'> & { readonly getDocSlug: () => string }

/** The uploader of a document. Pictures are filed under its id, which is looked up once for all of them. */
export function cortexDocumentImageUpload({ getDocSlug, ...listeners }: Options): ImageUploader {
  const lookups = new Map<string, Promise<Lookup>>()

  async function upload(file: File, signal: AbortSignal) {
    const slug = getDocSlug()
    const lookup = lookups.get(slug) ?? lookUpDocumentId(slug)
    // Stored before the await, so two pictures pasted together find the same promise and cause one
    // request. A failed look-up is removed afterwards, so a later picture asks again.
    lookups.set(slug, lookup)
    const found = await lookup
    if (!found.ok) lookups.delete(slug)
    // The look-up doesn't take the signal, because other pictures may be waiting for it. A picture
    // cancelled meanwhile stops here, before its upload starts.
    if (signal.aborted) return refusal('aborted')
    return found.ok ? uploadEditorImage({ file, surface: 'cortex-document', ownerId: found.documentId, signal }) : found
  }

  return { ...listeners, upload, replacedMessage: CORTEX_PICTURE_REPLACED_MESSAGE }
}

async function lookUpDocumentId(slug: string): Promise<Lookup> {
  const response = await webFetch(cortexDocumentApiPath(slug), { credentials: 'same-origin' }).catch(() => null)
  if (!response) return refusal('network')
  if (!response.ok) return refusal([401, 403, 404].includes(response.status) ? 'forbidden' : 'failed')
  const answer = documentIdAnswer.safeParse(await response.json().catch(() => null))
  return answer.success ? { ok: true, documentId: answer.data.document.id } : refusal('failed')
}
