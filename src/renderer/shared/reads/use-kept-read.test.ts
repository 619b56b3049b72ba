import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { createKeptReads } from './create-kept-reads'
import { useKeptRead } from './use-kept-read'

type Page = { readonly status: 'loading' | 'ready' | 'failed'; readonly text?: string }
const FAILED: Page = { status: 'failed' }

function openScreen() {
  const store = createKeptReads<Page>()
  store.keepOnly('a')
  const read = vi.fn<() => Promise<Page>>()
  const question = { store, workspace: 'a', key: 'list', read, rejected: FAILED }
  const show = () =>
    renderHook(() =>
      useKeptRead<Page>({ ...question, verdict: (page) => (page.status === 'failed' ? 'failed' : { keep: page }) }),
    )
  return { read, show }
}

test('a screen that comes back shows its last answer at once, and keeps it when the fresh read fails', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { read, show } = openScreen()
  read.mockResolvedValueOnce({ status: 'ready', text: 'Monday' })
  const first = show()
  expect(first.result.current.state).toEqual({ status: 'loading' })
  await waitFor(() => expect(first.result.current.state).toMatchObject({ text: 'Monday' }))
  first.unmount()

  read.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce({ status: 'ready', text: 'Tuesday' })
  const { result } = show()
  expect(result.current.state).toMatchObject({ text: 'Monday' })
  await waitFor(() => expect(result.current.refreshFailed).toBe(true))
  expect(result.current.state).toMatchObject({ text: 'Monday' })
  await act(async () => result.current.retry())
  expect(result.current).toMatchObject({ refreshFailed: false, state: { text: 'Tuesday' } })
})
