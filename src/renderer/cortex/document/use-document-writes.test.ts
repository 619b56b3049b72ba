/*
 * Runs the hooks that delete, copy and rename a document against a fake bridge whose answers each
 * test chooses. The delete tests cover how an answer becomes a message, how a lost answer is
 * settled by reading the document again, and what happens to the kept copy. The others check when
 * a finished copy is opened and which title a rename reports.
 */
import { act, renderHook } from '@testing-library/react'
import { createElement, type PropsWithChildren } from 'react'
import { expect, test, vi } from 'vitest'
import { type AnswerOf, fakeBridge } from '../../../../tests/fake-bridge'
import { cortexDocumentSchema } from '../../../bridge/cortex/cortex-document'
import { OutOfSight } from '../../shared/overlays/out-of-sight'
import { KeptPagesProvider } from '../../shared/reads/kept-pages'
import { setWorkWorkspace } from '../../shared/unsent/begin-work'
import { CORTEX_COPY } from '../cortex-copy'
import { useCortexDocument } from './use-cortex-document'
import { useDeleteDocument, useDocumentCopies, useRenameDocument } from './use-document-writes'

// Each row pairs an answer with the message it should leave, where null stands for success. A
// refusal with its own message shows that one, so "In use" wins over `deleteRefused`, which fills
// in when the message is null.
test.each<[AnswerOf<'cortex.delete'> | Error, string | null]>([
  [{ status: 'not-found' }, null],
  [{ status: 'refused', message: 'In use' }, 'In use'],
  [{ status: 'refused', message: null }, CORTEX_COPY.deleteRefused],
  [{ status: 'unavailable', retryAfterMs: null, mayBeDone: true }, CORTEX_COPY.deleteMaybe],
  [{ status: 'needs-newer' }, CORTEX_COPY.needsNewer],
  [{ status: 'signed-out' }, CORTEX_COPY.deleteFailed],
  [new Error('broken'), CORTEX_COPY.deleteMaybe],
])('a delete answered %j', async (answer, message) => {
  // The row that throws may log an error, which would clutter the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The rejection is made only when the hook calls this, so it has a handler from the start.
  const remove = () => (answer instanceof Error ? Promise.reject(answer) : Promise.resolve(answer))
  // Reading the document answers `signed-out`, which can't prove that it is gone. The rows with a
  // lost answer therefore end in `deleteMaybe`.
  fakeBridge({ cortex: { delete: remove, document: async () => ({ status: 'signed-out' }) } })
  const onDeleted = vi.fn()
  const { result } = renderHook(() => useDeleteDocument('plan', 'd1', onDeleted))
  expect(await act(result.current.remove)).toBe(message === null)
  expect(result.current.state).toEqual(message ? { status: 'failed', message } : { status: 'idle' })
  expect(onDeleted).toHaveBeenCalledTimes(message ? 0 : 1)
})

// Here the second look finds no document, so the same lost answer ends as a success.
test('a delete without an answer is done if the document is gone', async () => {
  const lost = { status: 'unavailable', retryAfterMs: null, mayBeDone: true } as const
  fakeBridge({ cortex: { delete: async () => lost, document: async () => ({ status: 'not-found' }) } })
  const onDeleted = vi.fn()
  const { result } = renderHook(() => useDeleteDocument('plan', 'd1', onDeleted))
  expect(await act(result.current.remove)).toBe(true)
  expect(onDeleted).toHaveBeenCalledOnce()
})

test('a delete without an answer is not taken for done because another workspace lacks the document', async () => {
  const lost = { status: 'unavailable', retryAfterMs: null, mayBeDone: true } as const
  // The workspace changes before `not-found` comes back, so that answer says nothing about the
  // workspace the delete was sent from.
  async function lookElsewhere() {
    setWorkWorkspace({ id: 'school', name: 'School' })
    return { status: 'not-found' } as const
  }
  fakeBridge({ cortex: { delete: async () => lost, document: lookElsewhere } })
  const onDeleted = vi.fn()
  const { result } = renderHook(() => useDeleteDocument('plan', 'd1', onDeleted))
  expect(await act(result.current.remove)).toBe(false)
  expect(onDeleted).not.toHaveBeenCalled()
  // The work workspace outlives a test, so it is put back for the ones that follow.
  setWorkWorkspace(null)
})

test('what was read of a deleted document never shows for the next one of its slug', async () => {
  const document = cortexDocumentSchema.parse({
    ...{ slug: 'plan', documentId: 'd1', title: 'Plan', updatedAt: 'v1', viewerKind: 'text' },
    body: { kind: 'markdown', markdown: 'Old' },
  })
  const bridge = fakeBridge({ cortex: { delete: async () => ({ status: 'ok' }) } })
  // The provider supplies the store that both hooks share; without it there would be no kept
  // document for the delete to forget.
  const wrapper = ({ children }: PropsWithChildren) => createElement(KeptPagesProvider, { userId: 'maren', children })
  const { result, rerender } = renderHook(
    (slug: string) => ({
      state: useCortexDocument(slug).state.status,
      remove: useDeleteDocument('plan', 'd1', () => {}).remove,
    }),
    { initialProps: 'plan', wrapper },
  )
  // The workspace is answered first, because documents are kept by workspace as well as by slug.
  await bridge.answer('workspace.getState', { status: 'ready', chosen: null, options: [] })
  await bridge.answer('cortex.document', { status: 'ok', document, webLink: null })
  expect(result.current.state).toBe('ready')
  await act(result.current.remove)
  // Going to another slug and back makes the hook look up `plan` again. A document still in the
  // store would give `ready`; `loading` shows that it was forgotten.
  rerender('other')
  rerender('plan')
  expect(result.current.state).toBe('loading')
})

test.each([true, false])('a copy that is ready opens unless its page is hidden: %s', async (isHidden) => {
  fakeBridge({ cortex: { duplicate: async () => ({ status: 'ok', slug: 'plan-copy' }) } })
  const onDuplicated = vi.fn()
  const wrapper = ({ children }: PropsWithChildren) => createElement(OutOfSight, { value: isHidden }, children)
  // With a null document id there is no typed text to save first, so the copy is requested at
  // once.
  const { result } = renderHook(() => useDocumentCopies('plan', null, { onDuplicated, onRemoved() {} }), { wrapper })
  await act(result.current.duplicate)
  expect(onDuplicated).toHaveBeenCalledTimes(isHidden ? 0 : 1)
})

test("a rename reports the platform's title, and is not sent without a document id", async () => {
  const bridge = fakeBridge({ cortex: { rename: async () => ({ status: 'ok', title: 'Tidied', updatedAt: '' }) } })
  const onRenamed = vi.fn()
  // Both ids go through the same rename. The single request expected below shows that the null one
  // was stopped before the bridge.
  for (const documentId of [null, 'd1']) {
    const { result } = renderHook(() => useRenameDocument('plan', documentId, onRenamed))
    await act(() => result.current.rename('tidied'))
  }
  expect(bridge.requests('cortex.rename')).toEqual([[{ slug: 'plan', documentId: 'd1', title: 'tidied' }]])
  // `tidied` was sent, but the callback gets `Tidied` from the answer.
  expect(onRenamed.mock.calls).toEqual([['Tidied']])
})
