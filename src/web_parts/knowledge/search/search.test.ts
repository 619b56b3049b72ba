/*
 * Checks the search hook with hand-made event streams, and the link classifier with a table of
 * addresses. The hook's requests stay open until a test resolves them, so a test decides in which
 * order the answers arrive.
 */
import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import { classifySourceLink } from './source-links'
import { useCortexSearchStream } from './use-cortex-search-stream'

/**
 * Each event becomes one `data:` frame, closed by the blank line that makes the parser deliver it.
 */
const streamOf = (...events: object[]) => new Response(events.map((one) => `data: ${JSON.stringify(one)}\n\n`).join(''))
const resultOf = (answer: string) => ({ type: 'result', result: { answer } })

function searchHook() {
  const requests: ((response: Response) => void)[] = []
  const fetcher = () => new Promise<Response>((resolve) => requests.push(resolve))
  return { requests, ...renderHook(() => useCortexSearchStream(fetcher)) }
}

// The 'ping' has a type that the hook doesn't know, and must be skipped without harm to the answer
// after it.
test('an older search that answers last changes nothing', async () => {
  const { result, requests } = searchHook()
  act(() => result.current.search('old'))
  act(() => result.current.search('new'))
  requests[1]?.(streamOf({ type: 'ping' }, { type: 'answer_delta', text: 'New' }, resultOf('New')))
  await waitFor(() => expect(result.current.result?.answer).toBe('New'))

  const late = streamOf({ type: 'answer_delta', text: 'Old' }, resultOf('Old'))
  requests[0]?.(late)
  // Waits until the old stream is really being read. Otherwise the check below could pass just
  // because nothing had happened yet.
  await waitFor(() => expect(late.bodyUsed).toBe(true))
  expect(result.current).toMatchObject({ answerText: 'New', result: { answer: 'New' }, error: false })
})

// In the second case a result follows the error, and must no longer count.
test.each([
  ['ends without a result', () => streamOf({ type: 'answer_delta', text: 'Half' })],
  ['reports an error', () => streamOf({ type: 'error' }, resultOf('Late'))],
  ['is refused', () => new Response('{}', { status: 500 })],
])('a search that %s fails and keeps no text', async (_name, response) => {
  const { result, requests } = searchHook()
  act(() => result.current.search('echo'))
  requests[0]?.(response())
  await waitFor(() => expect(result.current).toMatchObject({ error: true, answerText: '', isLoading: false }))
})

// '/cortex/a/b' has one segment too many for a document, so the source's own address decides. The
// address with two slashes names another host, although its path looks like a document's.
test.each([
  ['/cortex/plan', null, false, 'internal'],
  ['/cortex/plan', 'https://example.com', true, 'denied'],
  ['/cortex/a/b', 'https://example.com', false, 'external'],
  ['//example.com/cortex/plan', null, false, 'unavailable'],
  ['/cortex/a/b', 'javascript:alert(1)', false, 'unavailable'],
])('the link of %s from %s, denied %s, is %s', (href, sourceUrl, denied, kind) => {
  const source = { documentId: 'd', title: 'Plan', sourceKind: 'link', href, sourceUrl }
  expect(classifySourceLink(source, denied).kind).toBe(kind)
})
