import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import mime from 'mime'
import { type Answer, empty, file, json, type ProductRequest, type ProductRoute, refuse } from '../../route'
import type { PlatformState } from '../../state'
import { cortexStore } from '../cortex-store'
import type { StoredDocument } from '../create-library'
import { canDownload, fileKindOf } from '../document-answer'
import { type FileContent, signedFiles } from './signed-files'
import { drawFloorPlan, drawSlide, writeDocx, writePdf } from './write-files'

/** The desktop host sends requests for this host to the platform's backend. */
const GOOGLE_PICTURES = 'https://lh3.googleusercontent.com'
const SLIDES = ['Who we are', 'How a room sounds', 'What we measured', 'What we propose', 'Fee and schedule']
const SLIDE_SIZE = { width: 720, height: 405 }
const SHEET = {
  Open: [
    ['Tender', 'Due', 'Fee', 'Chance'],
    ['Town library reading room', '14 March', '18,000', '60%'],
    ['School sports hall', '2 April', '12,500', '40%'],
    ['Radio drama studio', '30 April', '46,000', '25%'],
  ],
  Won: [
    ['Tender', 'Signed', 'Fee'],
    ['Chamber music hall', '9 January', '64,000'],
  ],
}

type DocumentAction = (document: StoredDocument, request: ProductRequest) => Answer

/** A GET below a document that the person can see. */
function documentRead(state: PlatformState, tail: string, action: DocumentAction): ProductRoute {
  return {
    method: 'GET',
    path: `/api/desktop/cortex/documents/:slug/${tail}`,
    answer(request) {
      const document = cortexStore(state).libraryOf(request.workspace).documentFor(request, request.params.slug)
      return document ? action(document, request) : refuse(404, 'not_found')
    },
  }
}

/** A document's original file, and the renderings of the Google documents. */
export function fileRoutes(state: PlatformState): ProductRoute[] {
  const withOriginal = (tail: string, action: (original: FileContent, document: StoredDocument) => Answer) =>
    documentRead(state, tail, (document, caller) => {
      const original = originalOf(state, document)
      if (!original) return refuse(404, 'no_original')
      return canDownload(caller, document) ? action(original, document) : refuse(403, 'source_denied')
    })
  const ofKind = (kind: string, tail: string, action: DocumentAction) =>
    documentRead(state, tail, (document, request) =>
      fileKindOf(document) === kind ? action(document, request) : refuse(415, 'unsupported'),
    )
  const slideIds = SLIDES.map((_, index) => `slide-${index + 1}`)

  return [
    withOriginal('source', (original, document) => {
      if (fileKindOf(document) === 'video') return empty(302, { location: signedFiles(state).sign(original) })
      return attachment(original, document)
    }),
    withOriginal('source-url', (original) => json({ url: signedFiles(state).sign(original) })),
    ofKind('google-slide', 'export/pdf', (document) => {
      const pages = SLIDES.map((title) => ({ title, text: document.title }))
      return attachment({ bytes: writePdf(pages, SLIDE_SIZE), mimeType: 'application/pdf' }, document)
    }),
    ofKind('google-sheet', 'export/sheet', (_, { query }) => {
      const tabNumber = Number(query.get('tab') ?? 1)
      const sheetNames = Object.keys(SHEET)
      const rows = Object.values(SHEET)[tabNumber - 1]
      if (!rows) return refuse(404, 'no_such_tab')
      const size = { totalRows: rows.length, totalColumns: rows[0]?.length ?? 0 }
      return json({ sheetNames, tabCount: sheetNames.length, tabNumber, rows, ...size })
    }),
    ofKind('google-slide', 'slides', () => json({ available: true, total: slideIds.length, slideIds })),
    ofKind('google-slide', 'slides/thumbnails', (_, { query }) => {
      const asked = query.get('ids')?.split(',') ?? []
      const addressOf = (id: string) =>
        signedFiles(state).sign({ bytes: drawSlide(slideIds.indexOf(id)), mimeType: 'image/png' }, GOOGLE_PICTURES)
      const thumbnails = Object.fromEntries(
        asked.filter((id) => slideIds.includes(id)).map((id) => [id, addressOf(id)]),
      )
      return json({ thumbnails, failed: asked.filter((id) => !slideIds.includes(id)) })
    }),
  ]
}

function attachment({ bytes, mimeType }: FileContent, { id, title }: StoredDocument): Answer {
  const answer = file(bytes, mimeType)
  const name = encodeURIComponent(`${title}.${mime.getExtension(mimeType) ?? 'bin'}`)
  const headers = { 'content-disposition': `attachment; filename*=UTF-8''${name}`, 'x-cortex-document-id': id }
  return { ...answer, headers: { ...answer.headers, ...headers } }
}

/** An upload's own bytes. The files of the starting content are written when somebody first asks for them. */
function originalOf(state: PlatformState, document: StoredDocument): FileContent | null {
  const { source } = document
  if (source.kind !== 'file' || source.storagePath === null) return null
  const { files } = cortexStore(state)
  const bytes = files.get(source.storagePath)?.bytes ?? writeOriginal(document)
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
