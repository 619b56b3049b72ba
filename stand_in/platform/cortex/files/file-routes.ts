/*
 * Hands out the original file behind an uploaded document, as a download or as a signed link.
 * documentRead builds a GET route that first finds the document for the caller, and the Google and
 * widget routes build on it too. For originals, withOriginal then gets the bytes and checks the
 * download right before the route's own action runs. Bytes that did not exist yet are kept in the
 * store, so later requests get the same ones.
 */
import { readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import mime from 'mime'
import { type Answer, empty, file, json, type ProductRequest, type ProductRoute, refuse } from '../../route'
import type { PlatformState } from '../../state'
import { cortexStore } from '../cortex-store'
import type { StoredDocument } from '../create-library'
import { canDownload, fileKindOf } from '../document-answer'
import { SAMPLE_FILES } from './sample-files'
import { type FileContent, signedFiles } from './signed-files'
import { drawFloorPlan, writeDocx } from './write-files'
import { writePdf } from './write-pdf'

export type DocumentAction = (document: StoredDocument, request: ProductRequest) => Answer

/** A GET below a document that the person can see. */
export function documentRead(state: PlatformState, tail: string, action: DocumentAction): ProductRoute {
  return {
    method: 'GET',
    path: `/api/desktop/cortex/documents/:slug/${tail}`,
    answer(request) {
      const document = cortexStore(state).libraryOf(request.workspace).documentFor(request, request.params.slug)
      return document ? action(document, request) : refuse(404, 'not_found')
    },
  }
}

/** A document's original file. */
export function fileRoutes(state: PlatformState): ProductRoute[] {
  const withOriginal = (tail: string, action: (original: FileContent, document: StoredDocument) => Answer) =>
    documentRead(state, tail, (document, caller) => {
      // The original is looked for before the right is checked. A document without one thus gives
      // 404 to everybody who can see it, and 403 means that there is one which this caller may not
      // have.
      const original = originalOf(state, document)
      if (!original) return refuse(404, 'no_original')
      return canDownload(caller, document) ? action(original, document) : refuse(403, 'source_denied')
    })

  return [
    withOriginal('source', (original, document) => {
      // A video is not sent as an attachment: the client is redirected to a signed link.
      if (fileKindOf(document) === 'video') return empty(302, { location: signedFiles(state).sign(original) })
      return attachment(original, document)
    }),
    withOriginal('source-url', (original) => json({ url: signedFiles(state).sign(original) })),
  ]
}

function attachment({ bytes, mimeType }: FileContent, { id, title }: StoredDocument): Answer {
  const answer = file(bytes, mimeType)
  // A title can hold characters that a header can't, so the name is percent-encoded: “Fee & plan”
  // as a PDF becomes Fee%20%26%20plan.pdf. A type without a known extension gets “bin”.
  const name = encodeURIComponent(`${title}.${mime.getExtension(mimeType) ?? 'bin'}`)
  const headers = { 'content-disposition': `attachment; filename*=UTF-8''${name}`, 'x-cortex-document-id': id }
  return { ...answer, headers: { ...answer.headers, ...headers } }
}

/** An upload's own bytes. The files of the starting content are written when somebody first asks for them. */
function originalOf(state: PlatformState, document: StoredDocument): FileContent | null {
  const { source } = document
  if (source.kind !== 'file' || source.storagePath === null) return null
  const { files } = cortexStore(state)
  // Stored bytes win, then a sample with the same base name, and last a file made from the
  // document's own title and text.
  const bytes =
    files.get(source.storagePath)?.bytes ?? SAMPLE_FILES[basename(source.storagePath)]?.() ?? writeOriginal(document)
  // An existing entry is left alone, so its token survives. Once the bytes are stored, later
  // changes to the markdown no longer reach the file.
  if (!files.has(source.storagePath)) files.set(source.storagePath, { token: '', bytes })
  return { bytes, mimeType: source.mimeType }
}

function writeOriginal(document: StoredDocument): Buffer {
  const { title, markdown } = document
  switch (fileKindOf(document)) {
    case 'pdf':
      return writePdf([{ title, text: markdown }])
    case 'word':
      return writeDocx([title, markdown])
    case 'image':
      return drawFloorPlan()
    case 'video':
      return readFileSync(join(import.meta.dirname, '../../calls/recording/meeting.mp4'))
    default:
      return Buffer.from(markdown)
  }
}
