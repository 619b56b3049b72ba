/*
 * Tests the whole document page against a fake bridge: reading, editing, renaming, moving, and
 * files that can't be shown. showDocument renders the page and answers its first requests; after
 * that each test answers the later ones by hand, and so decides what happens before an answer
 * arrives and what after. Some tests put tiny components in the shared table of web parts, which
 * is restored after each test. Kept text belongs to a document's id, so tests that edit mostly use
 * an id of their own.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useEffect } from 'react'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { shownEditor } from '../../../../tests/test-editor'
import { cortexDocumentSchema } from '../../../bridge/cortex/cortex-document'
import { webJson } from '../../../bridge/web-answer'
import { setPendingPictures } from '../../shared/cortex/pending-pictures'
import { briefSaved } from '../../shared/kept-text/kept-briefs'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { KeptPagesProvider } from '../../shared/reads/kept-pages'
import { CORTEX_COPY } from '../cortex-copy'
import { CORTEX_WEB_PARTS, type WebDocEditorProps, type WebDocViewerProps } from '../cortex-web-parts'
import type { CortexBrowse } from '../library/cortex-browse'
import { SAMPLE_TREE } from '../tree/sample-tree'
import { pathToDocument } from '../tree/tree-nodes'
import { DOCUMENT_COPY } from './document-copy'
import { DocumentView } from './document-view'

/**
 * Serves as both pins and stars: nothing is marked, and toggling does nothing.
 */
const MARKS = { has: () => false, toggle() {} }
/**
 * The empty `reader` matters: it isn't null, which is what the page asks for before it reads a
 * file.
 */
const PICTURE = { viewerKind: 'image', body: { kind: 'web_only' }, reader: {}, canDownloadSource: true }

/**
 * Its version, 'v2', differs from the 'v1' that showDocument gives the page.
 */
const SAVED = webJson(200, { document: { updatedAt: 'v2' } })

const press = (name: string | RegExp, role = 'button') => userEvent.click(screen.getByRole(role, { name }))
/**
 * Puts the same words in the body and in `editing`, so the reading view and the editor start from
 * one text.
 */
const withText = (markdown: string) => ({
  body: { kind: 'markdown', markdown },
  editing: { contentMarkdown: markdown },
})

/**
 * Prints the text and version it was given, so a test can check which ones the page chose.
 */
const Editor = lazyComponent(async () => ({ document }: WebDocEditorProps) => (
  <p>
    Editing “{document.editing?.contentMarkdown}”, of {document.updatedAt}
  </p>
))
/**
 * Takes the focus as it mounts, which shows whether the page leaves the caret alone afterwards.
 */
const FocusedEditor = lazyComponent(async () => () => {
  useEffect(() => screen.getByRole('textbox').focus(), [])
  return <textarea />
})
const ChipText = () => <p>With chips</p>
const Viewer = ({ onNeedsNewer }: WebDocViewerProps) => <input type="button" value="Too old" onClick={onNeedsNewer} />

const WEB_PARTS = { ...CORTEX_WEB_PARTS }
// The parts are put back into the same object, because the components look them up there when they
// render. The copy above was made before any test replaced one.
afterEach(() => {
  Object.assign(CORTEX_WEB_PARTS, WEB_PARTS)
})

/** For somebody with one workspace, who never chooses. */
async function showDocument(fields: object) {
  // Editor requests are answered with SAVED straight away; reads of the document wait for
  // answerRead.
  const bridge = fakeBridge({ cortex: { editorRequest: async () => SAVED } })
  const browse: CortexBrowse = {
    nodes: SAMPLE_TREE,
    now: 0,
    pins: MARKS,
    pinned: [],
    truncated: false,
    places: { workspaceId: 'w', onChanged() {}, onFolderDeleted() {} },
    openHome() {},
    openNode() {},
    openKey() {},
    openDocument: vi.fn(),
  }
  const path = pathToDocument(SAMPLE_TREE, 'plan', null)
  // The wrapper stays when `leave` renders null, so only the page goes, and a message that comes
  // later can still be found on the screen.
  const { rerender } = render(<DocumentView browse={browse} slug="plan" path={path} stars={MARKS} />, {
    wrapper: ({ children }) => <KeptPagesProvider userId="maren">{children}</KeptPagesProvider>,
  })
  // Later fields win: `next` replaces the defaults, so answerRead({}) brings the same 'v1'
  // document with the text “old”.
  async function answerRead(next: object) {
    const plan = {
      slug: 'plan',
      documentId: 'd1',
      title: 'Plan',
      updatedAt: 'v1',
      viewerKind: 'text',
      ...withText('old'),
    }
    // Lets effects and settled promises finish, so that a read started by the step before is there
    // to be answered.
    await act(async () => {})
    await bridge.answer('cortex.document', {
      status: 'ok',
      document: cortexDocumentSchema.parse({ ...plan, ...next }),
      webLink: null,
    })
  }
  await bridge.answer('workspace.getState', { status: 'ready', chosen: null, options: [] })
  await answerRead(fields)
  return { bridge, browse, answerRead, leave: () => rerender(null) }
}

// The three cases: an untouched editor takes over the newer text, one that was typed in keeps its
// own (“My ” before “old”), and a failed read leaves what was there.
test.each([
  { typed: '', read: 'newer', shows: 'newer' },
  { typed: 'My ', read: 'newer', shows: 'My old' },
  { typed: '', read: null, shows: 'old' },
])('Edit opens at once. After $typed is typed and $read is read, it shows $shows', async ({ typed, read, shows }) => {
  const { bridge, answerRead } = await showDocument({ documentId: crypto.randomUUID() })
  await press('Edit')
  expect((await shownEditor()).getText()).toBe('old')
  if (typed) await userEvent.keyboard(typed)
  // Null stands for a read that fails. The last line checks that this raises no alert.
  if (read) await answerRead(withText(read))
  else await bridge.answer('cortex.document', { status: 'unavailable', retryAfterMs: null })
  await waitFor(async () => expect((await shownEditor()).getText()).toBe(shows))
  expect(screen.queryByRole('alert')).toBeNull()
})

test('a newer version doesn’t replace an editor that a picture is on its way into', async () => {
  const { answerRead } = await showDocument({ documentId: crypto.randomUUID() })
  await press('Edit')
  const editor = await shownEditor()
  // Nothing has been typed, so without the pending picture the newer text would replace the
  // editor, as in the first case above. The count must be set before the read is answered.
  setPendingPictures(1)
  await answerRead(withText('newer'))
  // Written through the editor object held from before. Finding “Picture old” in the shown editor
  // proves that it is still the same one.
  editor.commands.insertContent('Picture ')
  await act(async () => setPendingPictures(0))
  expect((await shownEditor()).getText()).toBe('Picture old')
})

test('Edit opens on this window’s last save if the page is older', async () => {
  Object.assign(CORTEX_WEB_PARTS, { WebDocEditor: Editor })
  await showDocument({ documentId: 'd3', updatedAt: '2026-03-07T09:00:00Z' })
  const saved = { contentMarkdown: 'typed just now', lastEditedAt: '2026-03-07T10:00:00Z' }
  // The save is an hour newer than the page's version, so the editor must open on the saved text
  // and carry the save's time as its version.
  act(() => briefSaved({ kind: 'document', placeId: 'd3' }, saved.contentMarkdown, saved))
  await press('Edit')
  screen.getByText(`Editing “typed just now”, of ${saved.lastEditedAt}`)
})

test('a text that the notice saves while the document is being read shows soon, and the page says so until then', async () => {
  const { answerRead } = await showDocument({ documentId: 'd2', updatedAt: '2026-03-07T09:00:00Z' })
  const saved = { contentMarkdown: 'left unsaved', lastEditedAt: '2026-03-07T10:00:00Z' }
  act(() => briefSaved({ kind: 'document', placeId: 'd2' }, saved.contentMarkdown, saved))
  // The save is newer than the text on the page, so the page says so. The read that follows has
  // the save's time and text, which ends the message.
  screen.getByText(DOCUMENT_COPY.stillSaving)
  await answerRead({ documentId: 'd2', updatedAt: saved.lastEditedAt, ...withText(saved.contentMarkdown) })
  screen.getByText('left unsaved')
  expect(screen.queryByText(DOCUMENT_COPY.stillSaving)).toBeNull()
})

test.each(['mention:1', 'page:cortex/1', 'date:2026-03-05', 'remind:1'])('a text with %s shows chips', async (href) => {
  Object.assign(CORTEX_WEB_PARTS, { WebWidgetText: ChipText })
  // The reader is needed as well: without one, the same link would be shown as plain markdown.
  await showDocument({ ...withText(`See [@this](${href})`), reader: {} })
  screen.getByText('With chips')
})

test('a new, empty document opens for editing, with the caret in it', async () => {
  Object.assign(CORTEX_WEB_PARTS, { WebDocEditor: FocusedEditor })
  await showDocument(withText(''))
  expect(document.activeElement).toBe(screen.getByRole('textbox'))
})

test('a document that was empty when it was last shown, and has a text by now, is there to be read', async () => {
  // The first answer is empty, so the editor opens by itself. The second has a text and nothing
  // was typed, so the page goes back to reading.
  const { answerRead } = await showDocument({ documentId: crypto.randomUUID(), ...withText('') })
  await shownEditor()
  await answerRead(withText('Written since'))
  await screen.findByRole('button', { name: 'Edit' })
  expect(screen.queryByRole('textbox')).toBeNull()
})

test('a press that was meant for “Edit” doesn’t close an editor that has just opened by itself', async () => {
  // Only the performance clock is faked. It stands still until the test moves it on, while the
  // timers that the test itself waits on keep running.
  vi.useFakeTimers({ toFake: ['performance'] })
  onTestFinished(() => void vi.useRealTimers())
  const { answerRead } = await showDocument(withText(''))
  await answerRead(withText(''))
  const { view } = await shownEditor()
  // No time has passed since the editor opened, so this press must leave it open with the focus
  // inside.
  await press('Done')
  expect(document.activeElement).toBe(view.dom)

  // A second later the same press counts, and the page shows the text that is read next.
  vi.advanceTimersByTime(1_000)
  await press('Done')
  await answerRead(withText('saved'))
  screen.getByText('saved')
})

test('the editor stays after “Done” for whoever has gone back into the text, until the next “Done”', async () => {
  const { answerRead } = await showDocument({ documentId: crypto.randomUUID() })
  await press('Edit')
  const { view } = await shownEditor()
  await answerRead({})
  // In the first round the focus returns to the text before the read is answered, so the editor
  // must stay. In the second nobody goes back, and it must be gone.
  for (const isBack of [true, false]) {
    await press('Done')
    if (isBack) act(() => view.focus())
    await answerRead({})
    expect(view.dom.isConnected).toBe(isBack)
  }
})

test('a double click on “Edit” opens the editor', async () => {
  const { answerRead } = await showDocument({})
  // `detail` is the browser's click count. The first click opens the editor and turns the button
  // into “Done”, so the second click of the pair lands on that and must not close it.
  fireEvent.click(screen.getByText('Edit'), { detail: 1 })
  await answerRead({})
  const { view } = await shownEditor()
  fireEvent.click(screen.getByText('Done'), { detail: 2 })
  expect(document.activeElement).toBe(view.dom)
})

test('a name is saved on leaving the field, but not after Escape and not when it is blank', async () => {
  const { bridge } = await showDocument({})
  // Escape drops the first name, the second is blank, and only the third is sent, without the
  // spaces around it: one request, for “New”.
  for (const keys of ['Other{Escape}', ' {Enter}', ' New {Tab}']) {
    await press(DOCUMENT_COPY.more)
    await press('Rename', 'menuitem')
    await userEvent.keyboard(keys)
  }
  expect(bridge.requests('cortex.rename')).toMatchObject([[{ title: 'New' }]])
  // The heading must follow the name in the answer, “New (2)”, and not the one that was typed.
  await bridge.answer('cortex.rename', { status: 'ok', title: 'New (2)', updatedAt: 'v2' })
  expect(screen.getByRole('heading', { level: 1 }).textContent).toBe('New (2)')
})

test('after the page was left, a refused rename is still told, and a copy does not open', async () => {
  const { bridge, browse, leave } = await showDocument({})
  await press(DOCUMENT_COPY.more)
  await press(DOCUMENT_COPY.duplicate, 'menuitem')
  await press(DOCUMENT_COPY.more)
  await press('Rename', 'menuitem')
  await userEvent.keyboard('New{Tab}')
  // Both requests are still open when the page goes. The copy then mustn't take the person away
  // from where they are now, but the refusal must still reach them, with the document's name
  // because its page is gone.
  leave()
  await bridge.answer('cortex.duplicate', { status: 'ok', slug: 'plan-copy' })
  await bridge.answer('cortex.rename', { status: 'refused', message: null })
  expect(browse.openDocument).not.toHaveBeenCalled()
  screen.getByText(`“Plan”: ${CORTEX_COPY.renameRefused}`)
})

test('a move that the platform questions is sent again only with the person’s consent', async () => {
  const { bridge } = await showDocument({})
  await press(DOCUMENT_COPY.more)
  await press(DOCUMENT_COPY.moveTo, 'menuitem')
  await press(/^Old/, 'radio')
  await press(DOCUMENT_COPY.moveHere)
  await bridge.answer('cortex.move', { status: 'confirm', message: 'More people will see it.' })
  screen.getByText('More people will see it.')
  await press(DOCUMENT_COPY.moveAnyway)
  // The first request says that nobody has agreed yet. Only pressing the button under the question
  // sends the second, to the same folder, with the consent set.
  expect(bridge.requests('cortex.move').flat()).toMatchObject([
    { toFolderId: 'Old', confirmVisibilityChange: false },
    { toFolderId: 'Old', confirmVisibilityChange: true },
  ])
})

// Each row closes off a file in its own way: blank text, widgets without a reader, an original
// that is gone although downloads are allowed, a picture that may not be downloaded, and a kind
// that no viewer knows.
test.each([
  { fields: withText(' \n'), shows: DOCUMENT_COPY.documentEmpty },
  { fields: { body: { kind: 'markdown', markdown: 'a', widgets: 2 } }, shows: DOCUMENT_COPY.widgetsOnWeb(2) },
  {
    fields: { viewerKind: 'word', canDownloadSource: true, reader: { hasOriginal: false } },
    shows: DOCUMENT_COPY.noOriginalTitle,
  },
  { fields: { ...PICTURE, canDownloadSource: false }, shows: DOCUMENT_COPY.pictureNotAllowed },
  { fields: { ...PICTURE, viewerKind: 'hologram', canDownloadSource: false }, shows: DOCUMENT_COPY.webOnlyTitle },
])('shows "$shows", and neither reads nor offers a file', async ({ fields, shows }) => {
  const { bridge } = await showDocument(fields)
  screen.getByText(shows)
  expect(screen.queryByRole('button', { name: DOCUMENT_COPY.downloadOriginal })).toBeNull()
  expect(bridge.requests('cortex.viewerRead')).toEqual([])
})

test('a file that is no picture fails, and can be read again', async () => {
  const { bridge } = await showDocument(PICTURE)
  // A single zero byte is enough, since the page checks the status and type and leaves decoding to
  // the browser.
  const file = { kind: 'answer', status: 200, documentId: null, body: new Uint8Array(1) } as const
  await bridge.answer('cortex.viewerRead', { ...file, contentType: 'application/octet-stream' })
  await press('Try again')
  // The part after the semicolon must be cut off, so the address below begins with plain
  // “image/png”; “AA==” is the one zero byte in base64.
  await bridge.answer('cortex.viewerRead', { ...file, contentType: 'image/png; charset=binary' })
  const picture = await screen.findByRole('img', { name: 'Plan' })
  expect(picture).toHaveProperty('src', 'data:image/png;base64,AA==')

  // The read itself succeeded, so this is the other way to fail. The retry has to clear it and
  // show the picture again.
  fireEvent.error(picture) // As for a damaged file.
  screen.getByText(DOCUMENT_COPY.pictureFailed)
  await press('Try again')
  await bridge.answer('cortex.viewerRead', { ...file, contentType: 'image/png' })
  await screen.findByRole('img', { name: 'Plan' })
})

test('a viewer that needs a newer app gives way to the link to the web', async () => {
  Object.assign(CORTEX_WEB_PARTS, { WebDocViewer: Viewer })
  // The 'pdf' kind replaces 'image', which sends the document to the web viewer and not to the
  // picture component.
  await showDocument({ ...PICTURE, viewerKind: 'pdf' })
  await press('Too old')
  // Both must be there: the note that says why, and the message that holds the link.
  screen.getByText(DOCUMENT_COPY.viewerNeedsNewer)
  screen.getByText(DOCUMENT_COPY.webOnlyTitle)
})
