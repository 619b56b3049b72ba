/*
 * Serves the GET requests for a document's file, slides and exports, and answers them with bytes.
 * `viewerRequestOf` turns an address into a record of the slug and what is wanted, or gives null
 * so that another family can be asked. The record goes through the given `send`, and the answer
 * becomes a response, a network failure or the 404 of the needs-newer signal. Each route takes
 * exactly the query it expects, and an extra parameter makes the family decline.
 */
import {
  CORTEX_SHEET_TAB_MAX,
  CORTEX_SLIDE_PICTURES_MAX,
  SLIDE_ID,
  type ViewerAnswer,
  type ViewerRequest,
} from '../../../bridge/cortex/cortex-web-requests'
import { abortError, networkFailure, sendUnlessAborted, webResponse } from '../../../renderer/shared/web/web-response'
import { VIEWER_NEEDS_NEWER_MESSAGE } from './fixed-answers'
import { createNeedsNewerSignal, documentAddressOf, requestFamily, type Send } from './request-family'

const READS_WITHOUT_QUERY = new Map<string, 'source' | 'source-url' | 'export-pdf' | 'slides'>([
  ['/source', 'source'],
  ['/source-url', 'source-url'],
  ['/export/pdf', 'export-pdf'],
  ['/slides', 'slides'],
])

const needsNewer = createNeedsNewerSignal(VIEWER_NEEDS_NEWER_MESSAGE)

export const onViewerNeedsNewer = needsNewer.subscribe

/** A document's file and its exports, which come as bytes. */
export function viewerFamily(send: Send<ViewerRequest, ViewerAnswer>) {
  return requestFamily(viewerRequestOf, async (request, signal) => {
    if (signal?.aborted) throw abortError('The viewer stopped waiting.')
    const answer = await sendUnlessAborted(() => send(request), signal)
    if (answer.kind === 'unreachable') throw networkFailure()
    if (answer.kind === 'needs-newer') return needsNewer.respond()

    const headers = new Headers()
    // Null leaves the header out. Passed to `set`, it would become the text "null".
    if (answer.contentType !== null) headers.set('content-type', answer.contentType)
    if (answer.documentId !== null) headers.set('x-cortex-document-id', answer.documentId)
    return webResponse(answer.status, new Uint8Array(answer.body), headers)
  })
}

function viewerRequestOf(method: string, address: string): ViewerRequest | null {
  const document = documentAddressOf(address)
  if (method !== 'GET' || !document) return null
  const { slug, rest } = document
  // "/export/sheet?tab=3" gives the path "/export/sheet", and the rest from "?" on is the query.
  const [path = ''] = rest.split('?', 1)
  const query = new URLSearchParams(rest.slice(path.length))
  // Gives the value only if the parameter stands alone. "?tab=3&x=1" and "?tab=1&tab=2" both have
  // size 2 and give an empty text, which the checks below decline.
  const onlyParameter = (name: string) => (query.size === 1 && query.get(name)) || ''

  if (path === '/export/sheet') {
    if (query.size === 0) return { slug, what: 'export-sheet', tab: null }
    const tab = onlyParameter('tab')
    // One to four digits without a leading zero: "12" becomes 12, while "0" and "012" are
    // declined.
    const isTab = /^[1-9]\d{0,3}$/.test(tab) && Number(tab) <= CORTEX_SHEET_TAB_MAX
    return isTab ? { slug, what: 'export-sheet', tab: Number(tab) } : null
  }
  if (path === '/slides/thumbnails') {
    // Empty pieces are dropped, so "a,,b" holds two ids. A batch that is empty or too long is
    // declined whole, not cut.
    const slideIds = onlyParameter('ids').split(',').filter(Boolean)
    const isBatch = slideIds.length >= 1 && slideIds.length <= CORTEX_SLIDE_PICTURES_MAX
    return isBatch && slideIds.every((id) => SLIDE_ID.test(id)) ? { slug, what: 'slide-pictures', slideIds } : null
  }
  const what = READS_WITHOUT_QUERY.get(path)
  return what && query.size === 0 ? { slug, what } : null
}
