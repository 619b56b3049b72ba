/*
 * Checks the document editor against a fake bridge, and the cache writer behind it against a real
 * query cache. The editor tests cover a restored copy that must catch up before editing, and
 * pictures that are pending when the editor goes. The cache tests seed one entry, feed it save
 * answers or a leaving text, and then look at its text, its out-of-date mark and its read time.
 */
import { act, render, renderHook, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { ReactNode } from 'react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { pasteInto, shownEditor } from '../../../../tests/test-editor'
import { webJson } from '../../../bridge/web-answer'
import { queryKeys } from '../../runtime/query/query-keys'
import { useAppQueryCache } from '../../runtime/query/use-app-query'
import { WorkspaceQueryProvider } from '../../runtime/query/workspace-query-provider'
import { DocContentEditor } from './doc-content-editor'
import { DocumentSchema } from './document-schema'
import { useCortexDocumentMarks, useKeptDocumentWriter } from './kept-document-writer'

const NOON = '2026-03-05T12:00:00Z'
const editorOf = (renderStamp?: string) => (
  <DocContentEditor docSlug="notes" initialContent="old" initialSavedAtISO={NOON} renderStamp={renderStamp} />
)

test('a copy that was shown before can be edited only once the latest text is in', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const bridge = fakeBridge()
  const first = render(editorOf('read 1'))
  expect((await shownEditor()).isEditable).toBe(true)
  first.unmount()

  // The same stamp as in the first render makes this a restored copy, so it stays read-only until
  // a read of the stored text succeeds.
  render(editorOf('read 1'))
  const editor = await shownEditor()
  await bridge.answer('cortex.editorRequest', { kind: 'unreachable' })
  expect(editor.isEditable).toBe(false)

  await userEvent.click(await screen.findByRole('button', { name: 'Try again' }))
  await bridge.answer('cortex.editorRequest', webJson(200, { document: { contentMarkdown: 'new', updatedAt: NOON } }))
  await waitFor(() => expect(editor.isEditable).toBe(true))
  // Adopting the latest text must not be an undo step, or one undo would bring back "old" and
  // autosave would send it.
  expect(editor.commands.undo()).toBe(false)
  expect(editor.getText()).toBe('new')
  screen.getByTestId('cortex-doc-saved')
})

test('uploads share one look-up, hold the page, and are reported when the editor goes', async () => {
  const bridge = fakeBridge()
  const { unmount } = render(editorOf())
  // dispatchEvent gives false when a listener prevented the event, so false means that the page is
  // being held.
  const mayUnload = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  const picture = new File(['x'], 'a.png', { type: 'image/png' })
  expect(mayUnload()).toBe(true)
  // The look-up gets no answer in this test, so both pictures stay pending until the editor
  // unmounts.
  await pasteInto(await shownEditor(), { files: [picture, picture] })
  expect(bridge.requests('cortex.editorRequest')).toHaveLength(1)
  expect(mayUnload()).toBe(false)
  await screen.findByText(/still uploading/)

  act(unmount)
  await screen.findByText(/left the document before it finished uploading/)
  expect(mayUnload()).toBe(true)
})

const useTools = () => ({ cache: useAppQueryCache(), ...useKeptDocumentWriter('d1'), ...useCortexDocumentMarks() })

function keptDetail() {
  const key = queryKeys.documents.detail('w', 'd1')
  const doc = DocumentSchema.parse({ id: 'd1', slug: 'a', title: 'A', updatedAt: NOON, indexingStatus: 'ready' })
  const wrapper = ({ children }: { children: ReactNode }) => (
    <WorkspaceQueryProvider workspaceId="w">{children}</WorkspaceQueryProvider>
  )
  const { cache, ...tools } = renderHook(useTools, { wrapper }).result.current
  // The read time 7 is easy to recognise later: if a write counted as a fresh read, dataUpdatedAt
  // would no longer be 7.
  cache.setQueryData(key, { status: 'found', doc }, { updatedAt: 7 })
  return {
    ...tools,
    save: (change = {}) => tools.saved({ document: { ...doc, contentMarkdown: 'saved', ...change } }),
    entry: () => ({
      text: cache.getQueryData<{ doc: typeof doc }>(key)?.doc.contentMarkdown,
      ...cache.getQueryState(key),
    }),
  }
}

// The entry starts at version NOON with an empty text. An equal version is written, while one a
// second older is ignored without a mark. An answer with another id or a missing field can't be
// merged, so the entry is marked out of date instead.
test.each([
  { answer: 'of the same version', change: {}, text: 'saved', isInvalidated: false },
  { answer: 'of an older version', change: { updatedAt: '2026-03-05T11:59:59Z' }, text: '', isInvalidated: false },
  { answer: 'for another document', change: { id: 'd2' }, text: '', isInvalidated: true },
  { answer: 'without all fields', change: { rules: undefined }, text: '', isInvalidated: true },
])('the cached details after a save answer $answer', ({ change, text, isInvalidated }) => {
  const { save, entry } = keptDetail()
  save(change)
  expect(entry()).toEqual({ text, isInvalidated, dataUpdatedAt: 7 })
})

test.each([false, true])('a save clears the mark of its leaving text, but no other (marked: %s)', (isMarked) => {
  const { leaving, markAll, save, entry } = keptDetail()
  leaving('left')
  expect(entry()).toMatchObject({ text: 'left', isInvalidated: true })
  // markAll forgets that the mark came from the leaving text. The save then still writes its text
  // but must put the mark back, since something else may have changed too.
  if (isMarked) markAll()
  save()
  expect(entry()).toMatchObject({ text: 'saved', isInvalidated: isMarked })
})
