/*
 * Keeps pictures that are pasted into a document and leads readers to them. Both routes start by
 * finding the owner for the caller, and a paste also needs write access. The paste is stored under
 * the owner's id and a random file name, and reading builds the same key from the address. The
 * reader gets no bytes here but a redirect to a freshly signed link.
 */
import { randomUUID } from 'node:crypto'
import { CORTEX_PICTURE_MAX_BYTES } from '../../../../src/bridge/cortex/cortex-picture'
import { EXTENSIONS, pictureTypeOf } from '../../../../src/main/backend/pictures/picture-type-of'
import { empty, json, type ProductRequest, type ProductRoute, refuse } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { cortexStore } from '../cortex-store'
import { canWrite } from '../create-library'
import { GUIDELINES_PICTURE_FILE } from '../seed/file-documents'
import { FLOOR_PLAN_FILE } from '../seed/method-documents'
import { type FileContent, signedFiles } from './signed-files'
import { drawFloorPlan } from './write-files'

const PICTURES = '/api/desktop/cortex/pictures/:documentId'

/** By the owner's id, a slash and the file name. */
const pastedPictures = defineStore(() => new Map<string, FileContent>())
const floorPlan = defineStore(() => ({ bytes: drawFloorPlan(), mimeType: 'image/png' }))

/** The pictures inside documents. */
export function pictureRoutes(state: PlatformState): ProductRoute[] {
  function ownerOf(request: ProductRequest) {
    const library = cortexStore(state).libraryOf(request.workspace)
    // The address holds an id while the library looks up by slug, so the values are searched
    // first. documentFor then decides whether this caller gets the document.
    const owner = [...library.documents.values()].find(({ id }) => id === request.params.documentId)
    return library.documentFor(request, owner?.slug)
  }

  return [
    {
      method: 'GET',
      path: `${PICTURES}/:file`,
      answer(request) {
        const owner = ownerOf(request)
        if (!owner) return refuse(404, 'not_found')
        // Two fixed names lead to the drawn floor plan under whichever document is asked. Other
        // names are looked up under this owner alone, so a paste can't be reached through another
        // document's id.
        const { file } = request.params
        const picture =
          file === FLOOR_PLAN_FILE || file === GUIDELINES_PICTURE_FILE
            ? floorPlan(state)
            : pastedPictures(state).get(`${owner.id}/${file}`)
        return picture ? empty(302, { location: signedFiles(state).sign(picture) }) : refuse(404, 'not_found')
      },
    },
    {
      method: 'POST',
      path: PICTURES,
      async answer(request) {
        const owner = ownerOf(request)
        if (!owner) return refuse(404, 'not_found')
        if (!canWrite(request)) return refuse(403, 'read_only')
        // A Response is borrowed to parse the multipart form from the raw bytes. It needs the
        // request's own content type, which names the boundary between the parts.
        const headers = { 'content-type': request.headers['content-type'] ?? '' }
        const sent = (await new Response(new Uint8Array(request.bytes), { headers }).formData()).get('file')
        // A missing file or a plain text field counts as zero bytes and goes through the same
        // checks.
        const bytes = Buffer.from(sent instanceof Blob ? await sent.arrayBuffer() : new ArrayBuffer(0))
        if (bytes.length > CORTEX_PICTURE_MAX_BYTES) return refuse(413, 'too_large')
        // The type comes from the bytes, and the extension follows from it; the sender's file name
        // and stated type play no part.
        const mimeType = pictureTypeOf(bytes)
        if (!mimeType) return refuse(415, 'not_an_image')
        const path = `${owner.id}/${randomUUID()}.${EXTENSIONS[mimeType]}`
        pastedPictures(state).set(path, { bytes, mimeType })
        return json({ src: `/api/attachments/images/doc/${path}` }, 201)
      },
    },
  ]
}
