/*
 * Tests how the body of a document is shown for each kind of source: its text, an editor, a table,
 * a sheet or a video. `bodyOf` builds a sample document and derives the branch from it, so the
 * tests choose fields and not a branch. Tables and sheets get their answers from fetch functions
 * passed in, and the video from the fake bridge. Where a preview isn't possible, the document's
 * text must still be there, below the reason.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { GOOGLE_DOC_TEXT_COPY_NOTICE } from '../editor/viewer/google-copy'
import { CSV_EMPTY, CSV_ERROR } from '../editor/viewer/grid-copy'
import { VIDEO_PLAYBACK_ERROR } from '../editor/viewer/reader-copy'
import { WorkspaceQueryProvider } from '../runtime/query/workspace-query-provider'
import { CortexDocBody } from './cortex-doc-body'
import { CSV_ROW_CAP } from './csv/parse-csv'
import type { DocBodyContext } from './doc-body-context'
import type { DocReaderView } from './reader-view'
import { resolveCortexDocRenderBranch } from './render-branch'
import { sampleDocument } from './sample-document'
import './text-body' // The editor's code, which would otherwise load while a test waits for it.
import { takeDownloadClick } from './web-doc-viewer'

const SHEET = { sourceUrl: 'https://docs.google.com/spreadsheets/d/abc/edit' }
const GOOGLE_DOC = { sourceUrl: 'https://docs.google.com/document/d/abc/edit' }

/**
 * `more` is spread last, so a test can replace any of the props set before it.
 */
function bodyOf(fields: Partial<DocReaderView>, more: Partial<DocBodyContext> = {}) {
  const doc = sampleDocument(fields)
  const fileAccess = { confirmed: true, checkFailed: false }
  return (
    <WorkspaceQueryProvider workspaceId="w">
      <CortexDocBody {...{ doc, fileAccess }} branch={resolveCortexDocRenderBranch(doc)} canDownloadSource {...more} />
    </WorkspaceQueryProvider>
  )
}

// The last case turns the sheet's address from https into http, after which it is shown as a text
// copy and not as a live sheet.
test.each([
  [{ sourceMimeType: 'application/pdf', hasOriginal: false }, 'The original is missing'],
  [{ sourceMimeType: 'application/vnd.ms-excel' }, 'No preview for this file'],
  [{ sourceUrl: 'https://drive.google.com/file/d/abc', hasOriginal: false }, 'Open in Google Drive'],
  [GOOGLE_DOC, GOOGLE_DOC_TEXT_COPY_NOTICE],
  [{ ...SHEET, sourceUrl: SHEET.sourceUrl.replace('https', 'http') }, /copy of its text/],
])('%j says why it is not shown, over its text, and reads nothing', (fields, notice) => {
  const bridge = fakeBridge()
  render(bodyOf(fields))
  screen.getByText(notice)
  screen.getByText('Eight microphones, in two rows.')
  // No request may go out for a file that can't be shown.
  expect(bridge.requests('cortex.viewerRead')).toEqual([])
})

test('only a text without a file or a mirror can be edited', async () => {
  fakeBridge()
  const { rerender } = render(bodyOf({ hasOriginal: false }))
  await screen.findByRole('textbox')
  // The same document becomes a mirror, and the editor has to go.
  rerender(bodyOf({ hasOriginal: false, googleSyncState: 'synced' }))
  expect(screen.queryByRole('textbox')).toBeNull()
})

// Only the exact path and query count. One more parameter or another host makes it an ordinary
// link.
test.each([
  ['/api/cortex/documents/plan/source?download=1', true],
  ['/api/cortex/documents/plan/source?download=1&x', false],
  ['https://spy.example/api/cortex/documents/plan/source?download=1', false],
])('a click inside a link to %s is a download: %s', (href, isTaken) => {
  const link = document.createElement('a')
  link.setAttribute('href', href)
  // The click lands on an element inside the link, so the link has to be found from there.
  const event = { target: link.appendChild(document.createElement('i')), preventDefault: vi.fn() }
  expect(takeDownloadClick(event, () => {})).toBe(isTaken)
  // `Number` turns the flag into 1 or 0 calls: a link that isn't taken is left to the browser.
  expect(event.preventDefault).toHaveBeenCalledTimes(Number(isTaken))
})

test('a table is cut only beyond the cap, and another document starts over', async () => {
  const onCsvRowCount = vi.fn()
  const table = (slug: string, text: string) =>
    bodyOf({ id: slug, slug, sourceMimeType: 'text/csv' }, { csvFetch: async () => new Response(text), onCsvRowCount })
  // A header and exactly as many rows as the cap, so nothing is cut and the text doesn't say
  // "First".
  const { rerender } = render(table('full', `Seat${'\nA'.repeat(CSV_ROW_CAP)}`))
  await screen.findByText('500 rows · 1 column', { selector: 'p' })
  // Leaves a search without matches behind, which must not hide the rows of the next document.
  fireEvent.change(screen.getByPlaceholderText('Search rows…'), { target: { value: 'none' } })

  rerender(table('longer', `Seat${'\nB'.repeat(CSV_ROW_CAP + 1)}`))
  // The old table is gone at once, before the new text has been read.
  expect(screen.queryByText('Seat')).toBeNull()
  await screen.findByText('First 500 rows · 1 column', { selector: 'p' })
  // The count that is reported covers all 501 rows, not the 500 that are shown.
  await expect.poll(() => onCsvRowCount.mock.lastCall).toEqual(['longer', CSV_ROW_CAP + 1])

  // 500 commas separate 501 empty fields, and this only line is the header, so there are no rows.
  rerender(table('wide', ','.repeat(500)))
  await screen.findByText('0 rows · 501 columns', { selector: 'p' })
  // The 500 columns that are shown, and one further header cell.
  expect(screen.getAllByRole('columnheader')).toHaveLength(1 + 500)
  screen.getByText('Showing the first 500 columns.')

  rerender(table('empty', ''))
  await screen.findByText(CSV_EMPTY)
})

test('a table that is refused says so, over its text', async () => {
  // Keeps the expected warning out of the test output.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  render(bodyOf({ sourceMimeType: 'text/csv' }, { csvFetch: async () => Response.json({}, { status: 413 }) }))
  await screen.findByText(CSV_ERROR)
  screen.getByText('Eight microphones, in two rows.')
})

test('a carried tab needs no request, and a tab that fails turns the sheet into its text', async () => {
  const tab = (tabNumber: number) => ({
    tabNumber,
    rows: [[`cell ${tabNumber}`, 7, null]],
    totalRows: 1,
    totalColumns: 3,
  })
  // The first answer carries the rows of tab 2, but of tab 3 only its number.
  const first = { ...tab(1), sheetNames: ['One', 'Two', 'Three'], tabCount: 3, tabs: [tab(2), { tabNumber: 3 }] }
  // Any address but that of tab 1 gets an empty object, which is no usable tab.
  const sheetFetch = vi.fn(async (address: string) => Response.json(address.endsWith('=1') ? first : {}))
  render(bodyOf(SHEET, { sheetFetch }))
  fireEvent.click(await screen.findByRole('tab', { name: 'Two' }))
  // Looked up without waiting, as the rows are there already.
  screen.getByText('cell 2')
  expect(sheetFetch).toHaveBeenCalledOnce()
  // End goes to the last tab, "Three", which has to be fetched and fails.
  fireEvent.keyDown(screen.getByRole('tab', { name: 'Two' }), { key: 'End' })
  await screen.findByText('Eight microphones, in two rows.')
})

test('a video gets one new address after each time that it loaded, and goes on where it stopped', async () => {
  // Counts the addresses given out, and makes each one different.
  let signed = 0
  const answer = () => new TextEncoder().encode(JSON.stringify({ url: `https://storage.example/${++signed}` }))
  const viewerRead = async () =>
    ({ kind: 'answer', status: 200, contentType: null, documentId: null, body: answer() }) as const
  fakeBridge({ cortex: { viewerRead } })
  render(bodyOf({ sourceMimeType: 'video/mp4' }))
  const player = () => screen.findByLabelText('Video: Plan')
  Object.defineProperty(await player(), 'paused', { value: false }) // The first address had expired before Play was pressed.
  fireEvent.error(await player())
  fireEvent.loadedMetadata(await player())
  expect(await player()).toHaveProperty('autoplay', true)
  fireEvent.loadedData(await player())
  // The place where playback stopped is read from the player when it fails, so the event sets it
  // to 42.
  fireEvent.error(await player(), { target: { currentTime: 42 } })
  fireEvent.loadedMetadata(await player())
  expect(await player()).toHaveProperty('currentTime', 42)
  // Only the metadata of the third address has loaded, not its data, so this failure gets no new
  // address.
  fireEvent.error(await player())
  await screen.findByText(VIDEO_PLAYBACK_ERROR)
  // The first address, and one after each of the first two failures.
  expect(signed).toBe(3)
})
