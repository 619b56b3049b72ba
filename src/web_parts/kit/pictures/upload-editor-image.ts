/*
 * Takes a picked file through preparation, a POST and a check of the address that comes back, and
 * ends in either that address or a refusal. If the server answers 415 to the caller's own
 * unchanged file, the file is reencoded and posted a second time, never a third. postImage turns
 * what the request throws into refusals and readUploadResponse does the same for statuses, so the
 * steps between them only pass refusals on.
 */
import { sendUnlessAborted } from '../../../renderer/shared/web/web-response'
import { webFetch } from '../../runtime/relay/web-fetch'
import type { EditorImageDecoder } from './browser-editor-image-decoder'
import {
  EDITOR_IMAGE_EXTENSION_FOR_TYPE,
  EDITOR_IMAGE_SURFACE_OWNER_KIND,
  type EditorImageRefusal,
  type EditorImageSurface,
  parseEditorImageSrc,
  refusal,
} from './editor-image-rules'
import { type PreparedImage, prepareEditorImage, reencode, type ShrinkOptions } from './prepare-editor-image'

const EDITOR_IMAGE_UPLOAD_TIMEOUT_MS = 60_000
const EDITOR_IMAGE_UPLOAD_PATH = '/api/attachments/images'
const UNSUPPORTED_MEDIA_TYPE = 415

export interface EditorImageUpload {
  readonly file: File
  readonly surface: EditorImageSurface
  readonly ownerId: string
  readonly signal?: AbortSignal
  readonly shrink?: ShrinkOptions
  readonly decode?: EditorImageDecoder
  readonly fetchImpl?: (address: string, init: RequestInit) => Promise<Response>
  /** For the request alone, not for the preparation before it. */
  readonly timeoutMs?: number
}

export type EditorImageResult = { readonly ok: true; readonly src: string } | EditorImageRefusal

/** Prepares a picture and stores it. It never rejects: a failure is a refusal with a message to show. */
export async function uploadEditorImage(upload: EditorImageUpload): Promise<EditorImageResult> {
  const prepared = await prepareEditorImage(upload.file, upload.decode, upload.shrink)
  if (!prepared.ok) return prepared
  const response = await postImage(prepared, upload)
  // A Response has no `reason`, so its presence marks a refusal.
  if ('reason' in response) return response
  // Compared by identity: a file that preparation replaced gets no second try, and its 415 becomes
  // 'unsupported_format'.
  if (response.status !== UNSUPPORTED_MEDIA_TYPE || prepared.file !== upload.file)
    return readUploadResponse(response, upload)

  // The file isn't what its type claims. It may still be a picture that we can read.
  const reencoded = await reencode(upload.file, 'whole', upload.decode)
  if (!reencoded.ok) return reencoded
  const retried = await postImage(reencoded, upload)
  if ('reason' in retried) return retried
  // This file came out of reencode, so a 415 no longer says anything about the person's format.
  // It's reported as 'failed', where readUploadResponse would say 'unsupported_format'.
  return retried.status === UNSUPPORTED_MEDIA_TYPE ? refusal('failed') : readUploadResponse(retried, upload)
}

async function postImage(
  { file, type }: PreparedImage,
  upload: EditorImageUpload,
): Promise<Response | EditorImageRefusal> {
  const { fetchImpl = webFetch, timeoutMs = EDITOR_IMAGE_UPLOAD_TIMEOUT_MS } = upload
  const body = new FormData()
  // Name and type both follow the prepared type. The person's own file name isn't sent.
  body.set('file', new File([file], `image.${EDITOR_IMAGE_EXTENSION_FOR_TYPE[type]}`, { type }))
  body.set('surface', upload.surface)
  body.set('ownerId', upload.ownerId)

  const limit = new AbortController()
  // Each call starts its own limit, so a retry gets the full time again: by default 60 seconds for
  // each of two requests.
  const timer = setTimeout(() => limit.abort(new DOMException('The upload timed out.', 'TimeoutError')), timeoutMs)
  const signal = upload.signal ? AbortSignal.any([upload.signal, limit.signal]) : limit.signal
  try {
    const send = () => fetchImpl(EDITOR_IMAGE_UPLOAD_PATH, { method: 'POST', body, credentials: 'same-origin', signal })
    return await sendUnlessAborted(send, signal)
  } catch (error) {
    const name = error instanceof DOMException ? error.name : null
    // The caller's signal is asked first, so a cancelled upload counts as 'aborted' even if the
    // limit has run out too.
    if (upload.signal?.aborted) return refusal('aborted')
    if (limit.signal.aborted || name === 'TimeoutError') return refusal('timed_out')
    return refusal(name === 'AbortError' ? 'aborted' : 'network')
  } finally {
    clearTimeout(timer)
  }
}

async function readUploadResponse(
  response: Response,
  { surface, ownerId }: EditorImageUpload,
): Promise<EditorImageResult> {
  if (response.status === 413) return refusal('too_large')
  if (response.status === UNSUPPORTED_MEDIA_TYPE) return refusal('unsupported_format')
  if ([401, 403, 404].includes(response.status)) return refusal('forbidden')
  if (response.status !== 201) return refusal('failed')

  // A body that isn't JSON becomes null and leaves `src` undefined, which the string check below
  // turns into 'failed'.
  const src: unknown = (await response.json().catch(() => null))?.src
  const stored = parseEditorImageSrc(src)
  // A 201 isn't enough: the address must name the owner kind of this surface and the same owner id
  // as the upload.
  const isOwn = stored?.kind === EDITOR_IMAGE_SURFACE_OWNER_KIND[surface] && stored.ownerId === ownerId
  return typeof src === 'string' && isOwn ? { ok: true, src } : refusal('failed')
}
