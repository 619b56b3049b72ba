// The embedded editor believes that it talks to the web app. These answer its two routes from the bridge.
import { CORTEX_SLUG_PATTERN } from '../../../bridge/cortex/cortex-limits'
import { createListeners } from '../../../bridge/create-listeners'
import { type DocumentSave, saveDocumentText } from '../kept-text/kept-saves'
import { jsonResponse, networkFailure, responseOf, sendUnlessAborted } from '../web/web-response'

/**
 * Matches a single path segment without a query or a fragment. The slug in it is still
 * percent-encoded.
 */
const DOCUMENT_PATH = /^\/api\/cortex\/documents\/([^/?#]+)$/
const PICTURE_UPLOAD_PATH = '/api/attachments/images'

type EditorRequest = { readonly slug: string; readonly method: 'GET'; readonly body: null } | DocumentSave
type PictureSend = { readonly documentId: string; readonly file: Blob }

/** Document ids by slug. Only a document that an editor has opened can be saved, or be given pictures. */
const editing = new Map<string, string>()
/**
 * Requests that were sent and haven't settled. Each leaves the set when it settles itself, even if
 * its caller stopped waiting.
 */
const travelling = new Set<Promise<unknown>>()
const pictureListeners = createListeners()

export function editingDocument(slug: string, documentId: string) {
  // Opening a slug again replaces its id, so later saves go to the newest one.
  editing.set(slug, documentId)
}

export const onPictureNeedsNewer = pictureListeners.add

/** A read of a document waits for this, so that it never overtakes a save. */
export const editorRequestsSettled = () => Promise.allSettled([...travelling])

/**
 * Null means that the request isn't one to answer here. A read needs only a valid slug; a save
 * also needs a text body and a slug that `editingDocument` has registered, so a PATCH before that
 * gives null.
 */
export function cortexEditorRequestOf(method: string, path: string, body: unknown): EditorRequest | null {
  const slug = slugOf(path)
  if (slug === null) return null
  if (method === 'GET') return { slug, method, body: null }
  const documentId = editing.get(slug)
  return method === 'PATCH' && typeof body === 'string' && documentId ? { slug, method, body, documentId } : null
}

export async function answerCortexEditor(request: EditorRequest, signal?: AbortSignal): Promise<Response> {
  const send = () => {
    const { slug, method } = request
    const sent = method === 'GET' ? vemra.cortex.editorRequest({ method, slug }) : saveDocumentText(request)
    // The set holds `sent` itself and not the promise that `finally` returns, since the removal
    // looks for the same object. It is added at once, so that a read which starts right after a
    // save already finds it.
    travelling.add(sent)
    return sent.finally(() => travelling.delete(sent))
  }
  return responseOf(await sendUnlessAborted(send, signal))
}

/**
 * Accepts only a form that names the document surface, the id of an opened document and a file.
 * With any of these absent, the result is null.
 */
export function cortexPictureSendOf(method: string, path: string, body: unknown): PictureSend | null {
  if (method !== 'POST' || path !== PICTURE_UPLOAD_PATH || !(body instanceof FormData)) return null
  const file = body.get('file')
  // The id is looked up among the opened documents, so a form can't name another one.
  const documentId = [...editing.values()].find((id) => id === body.get('ownerId'))
  return body.get('surface') === 'cortex-document' && documentId && file instanceof Blob ? { documentId, file } : null
}

export async function answerCortexPicture({ documentId, file }: PictureSend, signal?: AbortSignal) {
  // The bridge takes bytes, so the file is read in full before it is sent.
  const send = async () => vemra.cortex.addPicture({ documentId, bytes: new Uint8Array(await file.arrayBuffer()) })
  const answer = await sendUnlessAborted(send, signal)
  switch (answer.status) {
    case 'ok':
      return jsonResponse(201, { src: answer.src })
    case 'too-large':
      return jsonResponse(413, { error: 'too_large' })
    case 'not-a-picture':
      return jsonResponse(415, { error: 'not_an_image' })
    case 'needs-newer':
      // The editor gets a plain 404, so the listeners are the ones who learn that a newer version
      // is needed.
      pictureListeners.notify()
      return jsonResponse(404, { error: 'not_available' })
    // These three look the same to the editor.
    case 'refused':
    case 'not-found':
    case 'forbidden':
      return jsonResponse(403, { error: 'forbidden' })
    // Any other status rejects instead of giving a response, as a fetch does when the network
    // fails.
    default:
      throw networkFailure()
  }
}

function slugOf(path: string): string | null {
  try {
    // The slug is checked after decoding: `a%2Fb` passes the path as one segment, but is tested as
    // `a/b`.
    const slug = decodeURIComponent(DOCUMENT_PATH.exec(path)?.[1] ?? '')
    return CORTEX_SLUG_PATTERN.test(slug) ? slug : null
  } catch {
    return null // A malformed escape.
  }
}
