/*
 * Runs the kept-text store, the save queues, the notices and the document binding together against
 * a fake bridge. A test types or saves, then plays main and the server by answering the pending
 * requests in order, and checks the notices and the store's record. The store is shared by the
 * whole module, so a test starts it for a new person and stops it at the end. Requests go out
 * asynchronously, which is why many steps flush with an empty `act` before they answer.
 */
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useEffect, useRef } from 'react'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { cortexDocumentSchema } from '../../../bridge/cortex/cortex-document'
import type { KeptBrief } from '../../../bridge/tasks/kept-brief'
import { type WebAnswer, webJson } from '../../../bridge/web-answer'
import {
  answerCortexEditor,
  answerCortexPicture,
  cortexEditorRequestOf,
  cortexPictureSendOf,
  editingDocument,
  editorRequestsSettled,
  onPictureNeedsNewer,
} from '../cortex/cortex-editor-answers'
import { BriefNotice } from './brief-notice'
import { findKeptHomes } from './find-kept-homes'
import {
  keptBrief,
  noteBriefClean,
  noteBriefText,
  openKeptBrief,
  setKeptBriefsWorkspace,
  startKeptBriefs,
  stopKeptBriefs,
} from './kept-briefs'
import { changeBrief, documentSaves, saveBriefText, savedTextOf, saveKeptFirst } from './kept-saves'
import { isInWorkspace } from './kept-text-state'
import { useKeptDocument } from './use-kept-document'

const PLACE = { kind: 'document', placeId: 'd1' } as const
const LIST = { kind: 'list', placeId: 'l1' } as const
/**
 * The slug has to be the one given to `editingDocument`, or the PATCH isn't recognised and `save`
 * throws.
 */
const PATH = '/api/cortex/documents/notes'
/**
 * Goes through the real schema, so a fixture that no longer fits it fails here. The text “base” at
 * version “v1” is where the document tests start.
 */
const DOCUMENT = cortexDocumentSchema.parse({
  slug: 'notes',
  documentId: 'd1',
  title: 'Notes',
  updatedAt: 'v1',
  viewerKind: 'text',
  body: { kind: 'markdown' },
  editing: { contentMarkdown: 'base' },
})
const CONFLICT = webJson(409, { error: 'version_conflict' })
/**
 * Serves as the answer to a save and to a read alike. Its id matches `PLACE`; an answer with
 * another id doesn't count as this document.
 */
const stored = (contentMarkdown: string, updatedAt: string) =>
  webJson(200, { document: { id: 'd1', contentMarkdown, updatedAt } })

/**
 * With `sent` empty, the base alone decides what opening does: “base” matches the server's text
 * and puts “mine” back into the editor, while “older” doesn't and sets “mine” aside.
 */
function keptOn(baseContent: string): KeptBrief {
  const text = { content: 'mine', baseContent, sent: [], why: 'failed', since: 0 } as const
  return { ...PLACE, workspace: '', slug: 'notes', title: 'Notes', text, aside: [] }
}

// Also runs after a failed test, so fake timers can't leak into the next one.
afterEach(() => {
  vi.useRealTimers()
})

/** The store serves a new person in each test, so each starts empty. */
async function signIn(kept: KeptBrief[] = [], keepBrief = async () => ({ onDisk: true })) {
  const bridge = fakeBridge({ tasks: { keptBriefs: async () => kept, keepBrief } })
  // Waiting here means that main's list is in before the test goes on. A test about the time
  // before that has to start the store itself.
  await startKeptBriefs(crypto.randomUUID())
  onTestFinished(stopKeptBriefs)
  return bridge
}

/** The notices above an editor that is nothing but its text. */
function openEditor(readNewer = async () => true) {
  let text = 'base'
  const listeners = new Set<() => void>()
  function setContent(next: string) {
    text = next
    for (const listener of listeners) listener()
  }
  // The event name is ignored, so whichever event the binding listens to fires on each change of
  // content.
  const editor = {
    storage: { markdown: { getMarkdown: () => text } },
    commands: { setContent },
    on: (_: string, listener: () => void) => listeners.add(listener),
    off: (_: string, listener: () => void) => listeners.delete(listener),
  }
  const onReload = vi.fn()
  editingDocument('notes', 'd1')
  const view = render(
    <>
      <BriefNotice place={PLACE} onReload={onReload} readNewer={readNewer} saveNow={() => {}} />
      <Editor editor={editor} />
    </>,
  )
  async function type(next: string) {
    // Lets effects and pending promises finish first, so that the binding has found the editor and
    // a late restore can't overwrite what is typed.
    await act(async () => {})
    act(() => setContent(next))
  }
  return { ...view, onReload, text: () => text, type }
}

function Editor({ editor }: { editor: object }) {
  const root = useRef<HTMLDivElement>(null)
  useKeptDocument(root, DOCUMENT)
  // Later than the binding, like the real one.
  useEffect(() => {
    // The binding gets at the editor through this element's `editor` property. `tabIndex` makes
    // the div focusable, without which the focus could not return to it after “Keep mine”.
    root.current?.append(
      Object.assign(document.createElement('div'), { className: 'ProseMirror', tabIndex: 0, editor }),
    )
  }, [editor])
  return <div ref={root} />
}

async function save(contentMarkdown: string) {
  const request = cortexEditorRequestOf('PATCH', PATH, JSON.stringify({ contentMarkdown, expectedUpdatedAt: 'v1' }))
  if (!request) throw new Error('The save was not recognised')
  const response = answerCortexEditor(request)
  await act(async () => {})
  // Wrapped in an object on purpose. An async function that returned the bare promise would adopt
  // it, and `await save(…)` would then wait for an answer that the test has yet to give.
  return { response }
}

const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))

// The first key starts a 300 ms wait that later keys don't restart. It ends after the third key,
// and the next one after the sixth; the seventh is still waiting when the clock stops at 700 ms. A
// wait that restarted with each key would have sent nothing.
test('typed text reaches main every 300 ms while the typing goes on', async () => {
  const bridge = await signIn()
  vi.useFakeTimers()
  for (let key = 1; key <= 7; key++) {
    noteBriefText(LIST, 'a'.repeat(key), '', false)
    vi.advanceTimersByTime(100)
  }
  expect(bridge.requests('tasks.keepBrief').map(([{ brief }]) => brief.text?.content)).toEqual(['aaa', 'aaaaaa'])
})

test('nothing goes to main until its list has been read, and then nothing of either is lost', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bridge = fakeBridge()
  void startKeptBriefs(crypto.randomUUID())
  const editor = openEditor()
  await bridge.fail('tasks.keptBriefs')
  await editor.type('new')
  expect(screen.getByText(/can’t be kept on this computer just now/)).toBeTruthy()
  // Well past the 300 ms after which typed text normally goes out, so the empty list below isn't
  // just a matter of timing. The list is asked for again in this time too.
  await act(() => vi.advanceTimersByTimeAsync(1_000))
  expect(bridge.requests('tasks.keepBrief')).toEqual([])

  await bridge.answer('tasks.keptBriefs', [keptOn('base')])
  const [{ brief }] = bridge.requests('tasks.keepBrief').at(-1) ?? [{}]
  // `merged` lets the page's own text win, because the editor is open and holds “new”. The earlier
  // “mine” becomes an aside copy.
  expect(brief).toMatchObject({ text: { content: 'new' }, aside: [{ content: 'mine' }] })
  stopKeptBriefs()
})

test('a kept text goes back into the editor, and is saved when the editor closes', async () => {
  const bridge = await signIn([keptOn('base')])
  const editor = openEditor()
  await vi.waitFor(() => expect(editor.text()).toBe('mine'))
  editor.unmount()
  await vi.waitFor(() => expect(bridge.requests('cortex.editorRequest')).toHaveLength(1))
  // Each recorded request is its list of arguments, hence the array. The version is the one the
  // editor opened with.
  expect(bridge.requests('cortex.editorRequest')[0]).toMatchObject([{ save: { expectedUpdatedAt: 'v1' } }])
  await bridge.answer('cortex.editorRequest', stored('mine', 'v2'))
  expect(keptBrief(PLACE).text).toBeNull()
})

test('a text typed on an older version is offered, and deleted only once the newer one can be read', async () => {
  await signIn([keptOn('older')])
  // The first read fails and the later ones succeed. The copy has to survive the failure, so the
  // same button can be pressed again.
  const readNewer = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true)
  const editor = openEditor(readNewer)
  await press('Use the newer one')
  await press('Delete my version')
  expect(screen.getByText(/Couldn’t read the newer one/)).toBeTruthy()
  await press('Delete my version')
  expect(screen.queryByRole('alert')).toBeNull()
  expect(editor.text()).toBe('base')
})

test('a colleague’s change pauses the saving until "Keep mine"', async () => {
  const bridge = await signIn()
  const editor = openEditor()
  await editor.type('mine')
  const { response } = await save('mine')
  await bridge.answer('cortex.editorRequest', CONFLICT)
  // After a conflict the server's text is read. “theirs” is neither the base nor something this
  // window sent, so there is no silent retry and the save is answered 409.
  await bridge.answer('cortex.editorRequest', stored('theirs', 'v2'))
  expect((await response).status).toBe(409)
  // A text in conflict waits for the person, and no save is under way, so a sign-out has nothing
  // to wait for.
  expect(saveKeptFirst()).toBeNull()

  for (const name of ['Use the newer one', 'Go back', 'Keep mine']) await press(name)
  expect(document.activeElement).toBe(document.body) // No press takes the focus from the text.
  // The focus is placed by hand, as a keyboard user would have it. The button goes away once the
  // save lands, and the focus must then move to the text.
  screen.getByRole('button', { name: 'Keep mine' }).focus()
  // “Keep mine” first reads the newest version, then saves on top of it: the next request expects
  // “v2”.
  await bridge.answer('cortex.editorRequest', stored('theirs', 'v2'))
  expect(bridge.requests('cortex.editorRequest').at(-1)).toMatchObject([{ save: { expectedUpdatedAt: 'v2' } }])
  await bridge.answer('cortex.editorRequest', stored('mine', 'v3'))
  expect(editor.onReload).not.toHaveBeenCalled()
  expect(document.activeElement?.className).toBe('ProseMirror')

  await editor.type('mine, and more')
  const { response: next } = await save('mine, and more')
  await bridge.answer('cortex.editorRequest', stored('mine, and more', 'v4'))
  expect([(await next).status, keptBrief(PLACE).text]).toEqual([200, null])
})

test('an editor that opened while "Keep mine" was on its way shows an old version', async () => {
  const bridge = await signIn()
  const opened = { ...PLACE, slug: 'notes', title: '' }
  openKeptBrief({ ...opened, contentMarkdown: 'base', lastEditedAt: 'v1' }, '')
  const kept = documentSaves.keepMine(PLACE, 'mine', null)
  await act(async () => {})
  await bridge.answer('cortex.editorRequest', stored('theirs', 'v2'))
  // This editor opens between the read and the answer to the save. It shows “theirs”, which is out
  // of date as soon as “mine” is stored as “v3”.
  openKeptBrief({ ...opened, contentMarkdown: 'theirs', lastEditedAt: 'v2' }, '')
  await bridge.answer('cortex.editorRequest', stored('mine', 'v3'))
  expect([await kept, keptBrief(PLACE).replaced]).toEqual([true, true])
})

// The answers are given in order, a save's and then that of the read that checks on it. A read
// that finds “mine” turns the 502 into a success, and one that still finds “base” allows a single
// retry on the new version. Rows that end well leave out `why`, because the text is gone by then
// and `text?.why` is undefined.
test.each([
  { when: 'it landed although its answer was lost', answers: [webJson(502, null), stored('mine', 'v2')], status: 200 },
  { when: 'only the version had moved', answers: [CONFLICT, stored('base', 'v2'), stored('mine', 'v3')], status: 200 },
  {
    when: 'the one retry meets a conflict too',
    answers: [CONFLICT, stored('base', 'v2'), CONFLICT, stored('base', 'v3')],
    status: 409,
    why: 'conflict',
  },
  { when: 'it is refused', answers: [webJson(403, { error: 'read_only' })], status: 403, why: 'failed' },
  {
    when: 'another document has the slug',
    answers: [webJson(502, null), webJson(200, { document: { id: 'd2', contentMarkdown: 'mine', updatedAt: 'v2' } })],
    status: 502,
    why: 'failed',
  },
])('a save is answered $status when $when', async ({ answers, status, why }) => {
  const bridge = await signIn()
  // Nothing is typed in this test, so the save has to note the text itself. `saveDocumentText`
  // does so only for an open place with a confirmed version, which this call provides.
  openKeptBrief({ ...PLACE, slug: 'notes', title: '', contentMarkdown: 'base', lastEditedAt: 'v1' }, '')
  editingDocument('notes', 'd1')
  const { response } = await save('mine')
  for (const answer of answers) await bridge.answer('cortex.editorRequest', answer)
  await editorRequestsSettled()
  expect([(await response).status, keptBrief(PLACE).text?.why]).toEqual([status, why])
})

test('the notice of a failed save stays while the typing goes on, until one lands', async () => {
  const bridge = await signIn()
  const editor = openEditor()
  const notice = () => screen.queryByText('Your last changes aren’t saved yet')
  await editor.type('new')
  await save('new')
  await bridge.answer('cortex.editorRequest', webJson(403, { error: 'read_only' }))
  await editor.type('newer')
  // Typing turns “failed” back into “unsaved” but leaves `failure` set, and `isFailing` accepts
  // that pair. Only the save that lands clears `failure`, so typing “newest” doesn't bring the
  // notice back.
  expect([keptBrief(PLACE).text?.why, notice() !== null]).toEqual(['unsaved', true])
  await save('newer')
  await bridge.answer('cortex.editorRequest', stored('newer', 'v2'))
  await editor.type('newest')
  expect(notice()).toBeNull()
})

test('a text over the limit in bytes, which main refuses to keep, gets both notices', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await signIn([], () => Promise.reject(new Error('More unsaved text than the app keeps')))
  // An “ü” takes two bytes in UTF-8, so these 100,001 characters make 200,002 bytes. A check that
  // counted characters would see half of that.
  await openEditor().type('ü'.repeat(100_001))
  expect(screen.getByText('This document is too long to save')).toBeTruthy()
  await screen.findByText('Your text couldn’t be kept on this computer')
  expect(screen.queryByText(/only in this window/)).toBeNull()
})

test('restoring a brief puts its text aside, and supersedes the save that waits behind it', async () => {
  const bridge = await signIn()
  openKeptBrief({ ...LIST, title: '', contentMarkdown: 'base', lastEditedAt: null }, '')
  noteBriefText(LIST, 'mine', 'base', false)
  // Not awaited: the restore has to be still under way when the save below joins the queue behind
  // it.
  void changeBrief({ ...LIST, action: 'restore', revisionId: 'r1', body: '{}' })
  const request = { ...LIST, action: 'save', revisionId: null, body: '{"contentMarkdown":"mine"}' } as const
  const answer = saveBriefText(request, savedTextOf(request) ?? '')
  await act(async () => {})
  await bridge.answer('tasks.briefRequest', webJson(200, { brief: { contentMarkdown: 'old', lastEditedAt: 'v2' } }))
  // The restore raised the generation, so the waiting save is out of date. It is answered 422
  // without a request of its own, which is why the test answers just one.
  expect(await answer).toMatchObject({ status: 422 })
  expect(keptBrief(LIST)).toMatchObject({ text: null, aside: [{ content: 'mine' }], sending: 0 })
})

test('a brief’s text that is undone after a colleague’s change isn’t kept as a version', async () => {
  const bridge = await signIn()
  openKeptBrief({ ...LIST, title: '', contentMarkdown: 'base', lastEditedAt: 'v1' }, '')
  noteBriefText(LIST, 'mine', 'base', false)
  void saveBriefText({ ...LIST, action: 'save', revisionId: null, body: '' }, 'mine')
  await act(async () => {})
  await bridge.answer('tasks.briefRequest', webJson(409, {}))
  const rest = { title: '', frozenSections: [], marks: [], canEdit: true, canLead: false }
  const theirs = { ...LIST, ...rest, contentMarkdown: 'theirs', lastEditedAt: 'v2' }
  await bridge.answer('tasks.brief', { status: 'ok', brief: theirs })
  // Depends on the refused “mine” having left `sent`. If it were still there, `mayStillLand` would
  // hold and `cleaned` would keep the confirmed content as a new text in conflict.
  noteBriefClean(LIST)
  expect(keptBrief(LIST).text).toBeNull()
})

test('only a document that an editor has opened can be saved or given pictures', async () => {
  fakeBridge({ cortex: { addPicture: async () => ({ status: 'needs-newer' }) } })
  expect(cortexEditorRequestOf('GET', '/api/cortex/documents/other', null)).toMatchObject({ slug: 'other' })
  expect(cortexEditorRequestOf('PATCH', '/api/cortex/documents/other', '{}')).toBeNull()
  // The escape is cut short and can't be decoded. It has to give null, not throw.
  expect(cortexEditorRequestOf('GET', '/api/cortex/documents/%E0%A4%A', null)).toBeNull()

  const form = new FormData()
  form.set('surface', 'cortex-document')
  form.set('ownerId', 'd7')
  form.set('file', new Blob(['x']))
  expect(cortexPictureSendOf('POST', '/api/attachments/images', form)).toBeNull()
  editingDocument('seven', 'd7')
  // The same form that was turned down above is accepted now that an editor has opened “d7”.
  const upload = cortexPictureSendOf('POST', '/api/attachments/images', form)
  const listener = vi.fn()
  onTestFinished(onPictureNeedsNewer(listener))
  expect(upload && (await answerCortexPicture(upload)).status).toBe(404)
  expect(listener).toHaveBeenCalledOnce()
})

test('a text that was typed in somebody’s only workspace shows in the one that has its document', async () => {
  const bridge = await signIn([keptOn('base')])
  // The chosen workspace outlives the test otherwise. Null makes `isInWorkspace` accept records of
  // any workspace.
  onTestFinished(() => setKeptBriefsWorkspace(null))
  async function shownIn(workspace: string, answer: WebAnswer) {
    setKeptBriefsWorkspace(workspace)
    const looked = findKeptHomes()
    // The look-up may not have sent its request yet, so the answer is tried again until it is
    // taken. `looked` can only be awaited after that.
    await vi.waitFor(() => bridge.answer('cortex.editorRequest', answer))
    await looked
    return isInWorkspace(keptBrief(PLACE), workspace)
  }
  expect(await shownIn('schools', webJson(404, {}))).toBe(false)
  // The record starts with the workspace “”. A 404 leaves it out of “schools”, and finding the
  // document moves it into “tidewell”.
  expect(await shownIn('tidewell', stored('base', 'v1'))).toBe(true)
})
