/*
 * Checks the viewer's pure helpers: the address builders against the relay's own route family,
 * then the sheet note, the fallback notice and the deck shape against fixed values. Nothing is
 * rendered or fetched.
 */
import { expect, test } from 'vitest'
import { viewerFamily } from '../../runtime/relay/viewer-family'
import {
  exportPdfHref,
  slidesListHref,
  slidesThumbnailsHref,
  sourceHref,
  sourceSignedUrlHref,
} from './document-addresses'
import { clampDeckAspect } from './google-copy'
import { sheetCapNote } from './grid-copy'
import { resolveViewerFallbackNotice } from './reader-copy'

test('the relay serves the addresses that the builders give, but no download link', () => {
  // encodeURIComponent leaves the tilde as it is, so the relay has to accept it unescaped in a
  // slug.
  const slug = 'plan~2'
  const asked: string[] = []
  // The promise never settles, as the test needs only the `what` of each request.
  const family = viewerFamily(({ what }) => new Promise(() => asked.push(what)))
  const addresses = [sourceHref, sourceSignedUrlHref, exportPdfHref, slidesListHref].map((hrefOf) => hrefOf(slug))
  for (const address of [...addresses, slidesThumbnailsHref(slug, ['p1', 'p_2']), sourceHref(slug, true)]) {
    family({ method: 'GET', address, body: null })
  }
  // Six addresses go in and five names come out: the last one, with the download query, must not
  // be asked for. The order is compared too.
  expect(asked).toEqual(['source', 'source-url', 'export-pdf', 'slides', 'slide-pictures'])
})

// The last row has no rendered columns, which must give no note at all.
test.each([
  [500, 26, 'Showing the first 500 of 1200 rows, the first 26 of 40 columns'],
  [1200, 26, 'Showing the first 26 of 40 columns'],
  [1200, 0, null],
])('%i of 1200 rows and %i of 40 columns give the note %j', (renderedRows, renderedColumns, note) => {
  expect(sheetCapNote({ totalRows: 1200, totalColumns: 40, renderedRows, renderedColumns })).toBe(note)
})

test.each([
  ['no-preview', true, 'plan'],
  ['pdf-failed', false, null],
  ['no-original', true, null],
  ['source-denied', true, null],
] as const)('the notice %s, with the right to download: %s, offers %s', (variant, canDownloadSource, downloadSlug) => {
  const notice = resolveViewerFallbackNotice({ variant, slug: 'plan', hasExtractedText: false, canDownloadSource })
  expect(notice.downloadSlug).toBe(downloadSlug)
})

// Null and NaN both fall back to 16 / 9, 4 / 3 is kept, and 40 is cut to 3.
test('a slide that failed to measure gives the usual shape', () => {
  expect([null, Number.NaN, 4 / 3, 40].map(clampDeckAspect)).toEqual([16 / 9, 16 / 9, 4 / 3, 3])
})
