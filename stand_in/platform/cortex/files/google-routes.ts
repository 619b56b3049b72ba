/*
 * Serves the renderings of a mirrored Google file: a sheet's tabs, a deck as PDF, its slide list
 * and its slide pictures. ofKind puts each of them behind the shared document lookup and answers
 * 415 for a document of another kind. The content comes from SHEET and SLIDES whatever the
 * document is; just the deck's title and a refused export depend on it. Sync is the one write: it
 * needs write access, is limited per document and can add to the markdown.
 */
import { type Answer, file, json, type ProductRequest, type ProductRoute, refuse } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { cortexStore } from '../cortex-store'
import { canWrite } from '../create-library'
import { fileKindOf } from '../document-answer'
import { type DocumentAction, documentRead } from './file-routes'
import { googleFileOf, googleSyncStateOf, SHEET, SLIDES } from './google-files'
import { signedFiles } from './signed-files'
import { drawSlide } from './write-files'
import { barChart, writePdf } from './write-pdf'

/** The desktop host sends requests for this host to the platform's backend. */
const GOOGLE_PICTURES = 'https://lh3.googleusercontent.com'
const SLIDE_SIZE = { width: 720, height: 405 }
/**
 * Ids count from 1 and positions from 0, so slide-1 stands at position 0. The thumbnails turn an
 * id back into that position to draw the slide.
 */
const SLIDE_IDS = SLIDES.map((_, index) => `slide-${index + 1}`)
/**
 * The heading row counts towards the limit, so a cut tab shows at most 199 rows below it.
 */
const EXPORT_LIMIT = { rows: 200, columns: 26 }
const SYNC_INTERVAL_MS = 60_000

/** By the document's id. */
const lastSyncedAt = defineStore(() => new Map<string, number>())

/** The renderings of the documents that mirror a file at Google, and their sync. */
export function googleRoutes(state: PlatformState): ProductRoute[] {
  const ofKind = (kind: string, tail: string, action: DocumentAction) =>
    documentRead(state, tail, (document, request) =>
      fileKindOf(document) === kind ? action(document, request) : refuse(415, 'unsupported'),
    )

  return [
    ofKind('google-sheet', 'export/sheet', (_, { query }) => exportTab(Number(query.get('tab') ?? 1))),
    ofKind('google-slide', 'export/pdf', (document) => {
      const { exportRefusal } = googleFileOf(document)
      // The refusal's own name serves as the error code: private goes with 403, too_large with
      // 413.
      if (exportRefusal) return refuse(exportRefusal === 'private' ? 403 : 413, exportRefusal)
      return file(writeDeck(document.title), 'application/pdf')
    }),
    ofKind('google-slide', 'slides', () => json({ available: true, total: SLIDE_IDS.length, slideIds: SLIDE_IDS })),
    ofKind('google-slide', 'slides/thumbnails', (_, { query }) => {
      // Without the parameter nothing is asked for, and both parts of the answer are empty. An
      // empty parameter splits into one empty id, which ends up in failed.
      const asked = query.get('ids')?.split(',') ?? []
      const addressOf = (id: string) =>
        signedFiles(state).sign({ bytes: drawSlide(SLIDE_IDS.indexOf(id)), mimeType: 'image/png' }, GOOGLE_PICTURES)
      // Unknown ids are filtered out before signing, because indexOf would hand drawSlide -1 for
      // them. An id that is asked for twice appears once in the result.
      const thumbnails = Object.fromEntries(
        asked.filter((id) => SLIDE_IDS.includes(id)).map((id) => [id, addressOf(id)]),
      )
      return json({ thumbnails, failed: asked.filter((id) => !SLIDE_IDS.includes(id)) })
    }),
    { method: 'POST', path: '/api/desktop/cortex/documents/:slug/sync', answer: (request) => sync(state, request) },
  ]
}

/** The first tab carries the second along. */
function exportTab(tabNumber: number): Answer {
  const sheetNames = Object.keys(SHEET)
  // Text that is no number becomes NaN, which finds no name, just like 0 or a number past the last
  // tab.
  if (!sheetNames[tabNumber - 1]) return refuse(404, 'no_such_tab')
  return json({ sheetNames, tabCount: sheetNames.length, ...tabOf(tabNumber), tabs: tabNumber === 1 ? [tabOf(2)] : [] })
}

/**
 * The totals describe the uncut tab, so a client can tell that something is missing: Hours sends
 * 200 rows of 26 cells, but reports 241 rows and 41 columns. An empty tab reports 0 for both.
 */
function tabOf(tabNumber: number) {
  const whole = Object.values(SHEET)[tabNumber - 1] ?? []
  const rows = whole.slice(0, EXPORT_LIMIT.rows).map((row) => row.slice(0, EXPORT_LIMIT.columns))
  return { tabNumber, rows, totalRows: whole.length, totalColumns: whole[0]?.length ?? 0 }
}

function writeDeck(deckTitle: string): Buffer {
  const bands = ['125 Hz', '250 Hz', '500 Hz', '1 kHz', '2 kHz', '4 kHz']
  const pages = SLIDES.map((title, slide) => {
    // Gives 0.8 to 2.0 seconds in steps of a tenth, the same on each run. The first slide starts
    // with 0.8 and 1.3.
    const seconds = bands.map((_, band) => (8 + ((band * 5 + slide * 3) % 13)) / 10)
    return { title, text: deckTitle, drawing: barChart(bands, seconds, { x: 64, y: 56, width: 592, height: 170 }) }
  })
  return writePdf(pages, SLIDE_SIZE)
}

/** Somebody at Google has always just added a line. */
function sync(state: PlatformState, request: ProductRequest): Answer {
  const library = cortexStore(state).libraryOf(request.workspace)
  const document = library.documentFor(request, request.params.slug)
  if (!document) return refuse(404, 'not_found')
  if (!canWrite(request)) return refuse(403, 'read_only')
  if (!fileKindOf(document).startsWith('google-')) return refuse(409, 'not_a_mirror')

  // A document that was never synced counts from 0, so no wait is left. After a sync 45.5 seconds
  // ago, 14,500 ms remain and the client is told 15 seconds; rounding down would send it back too
  // early.
  const waitMs = (lastSyncedAt(state).get(document.id) ?? 0) + SYNC_INTERVAL_MS - state.now()
  if (waitMs > 0) return refuse(429, 'rate_limited', { retry_after_seconds: Math.ceil(waitMs / 1_000) })
  // The time is noted before the outcome is known, so a sync that finds the access lost uses up
  // the interval as well.
  lastSyncedAt(state).set(document.id, state.now())

  const answer = { documentId: document.id, googleSyncState: googleSyncStateOf(document) }
  // Lost access is an outcome, not an error: the answer succeeds and the markdown stays as it was.
  if (googleFileOf(document).isAccessLost) return json({ ...answer, outcome: 'access_lost', readPath: null })
  library.change(document, { markdown: `${document.markdown}\n\nNoor added this line in Google.` })
  return json({ ...answer, outcome: 'changed', readPath: 'public' })
}
