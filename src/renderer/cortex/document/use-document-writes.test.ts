import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { type AnswerOf, fakeBridge } from '../../../../tests/fake-bridge'
import { cortexDocumentSchema } from '../../../bridge/cortex/cortex-document'
import { CORTEX_COPY } from '../cortex-copy'
import { useDeleteDocument, useRenameDocument } from './use-document-writes'

test.each<[AnswerOf<'cortex.delete'> | Error, string | null]>([
  [{ status: 'not-found' }, null],
  [{ status: 'refused', message: 'In use' }, 'In use'],
  [{ status: 'refused', message: null }, CORTEX_COPY.deleteRefused],
  [{ status: 'unavailable', retryAfterMs: null, mayBeDone: true }, CORTEX_COPY.deleteMaybe],
  [{ status: 'needs-newer' }, CORTEX_COPY.needsNewer],
  [{ status: 'signed-out' }, CORTEX_COPY.deleteFailed],
  [new Error('broken'), CORTEX_COPY.deleteMaybe],
])('a delete answered %j', async (answer, message) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const document = async () => ({ status: 'unavailable', retryAfterMs: null }) as const
  fakeBridge({
    cortex: { document, delete: () => (answer instanceof Error ? Promise.reject(answer) : Promise.resolve(answer)) },
  })
  const onDeleted = vi.fn()
  const { result } = renderHook(() => useDeleteDocument('plan', 'd1', onDeleted))
  expect(await act(result.current.remove)).toBe(message === null)
  expect(result.current.state).toEqual(message ? { status: 'failed', message } : { status: 'idle' })
  expect(onDeleted).toHaveBeenCalledTimes(message ? 0 : 1)
})

test("a rename reports the platform's title, and is not sent without a document id", async () => {
  const bridge = fakeBridge({ cortex: { rename: async () => ({ status: 'ok', title: 'Tidied', updatedAt: '' }) } })
  const onRenamed = vi.fn()
  for (const documentId of [null, 'd1']) {
    const { result } = renderHook(() => useRenameDocument('plan', documentId, onRenamed))
    await act(() => result.current.rename('tidied'))
  }
  expect(bridge.requests('cortex.rename')).toEqual([[{ slug: 'plan', documentId: 'd1', title: 'tidied' }]])
  expect(onRenamed.mock.calls).toEqual([['Tidied']])
})

test('a change whose answer was lost counts as made if the document shows it', async () => {
  const lost = async () => ({ status: 'unavailable', retryAfterMs: null, mayBeDone: true }) as const
  const fields = { slug: 'plan', title: 'Tidied', updatedAt: 'v2', viewerKind: 'text', body: { kind: 'markdown' } }
  const answers: AnswerOf<'cortex.document'>[] = [
    { status: 'ok', webLink: null, document: cortexDocumentSchema.parse(fields) },
    { status: 'not-found' },
  ]
  const document = async () => answers.shift() ?? ({ status: 'signed-out' } as const)
  fakeBridge({ cortex: { document, rename: lost, delete: lost } })
  const onRenamed = vi.fn()
  const renaming = renderHook(() => useRenameDocument('plan', 'd1', onRenamed))
  expect(await act(() => renaming.result.current.rename('Tidied'))).toBe(true)
  expect(onRenamed).toHaveBeenCalledExactlyOnceWith('Tidied')
  const deleting = renderHook(() => useDeleteDocument('plan', 'd1', vi.fn()))
  expect(await act(deleting.result.current.remove)).toBe(true)
})
