/*
 * Checks how an answer of the server becomes a verdict, then drives the embedded preview through
 * its phases. Fake timers stand for both the load limit and the pause between checks, and
 * `request` replaces the network. Tests fire the frame's load event by hand, since checks start
 * only once the frame is shown.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { jsonResponse } from '../../../../renderer/shared/web/web-response'
import { classifyReverifyResponse } from './reverify-verdict'
import { SlidesPreviewEmbed } from './slides-preview-embed'

// Order matters in these rows: success ignores the body, an inactive account wins over a 404, and
// a 403 wins over "not_found".
test.each([
  [200, { error: 'forbidden' }, 'ok'],
  [404, { reason: 'connector_account_inactive' }, 'account_inactive'],
  [404, { reason: 'connector_access_denied' }, 'revoked'],
  [403, { error: 'not_found' }, 'revoked'],
  [404, ['forbidden'], 'deleted'],
  [400, { message: 'Presentation xyz was not found.' }, 'deleted'],
  [500, null, 'transient'],
])('%i with %o means "%s"', (status, body, verdict) => {
  expect(classifyReverifyResponse(status, body)).toBe(verdict)
})

const request = vi.fn(async (_address: string | URL | Request, _init?: RequestInit) => jsonResponse(200, {}))
const frame = () => screen.getByTitle('Live Google Slides deck preview')
const preview = (previewUrl: string) => (
  <SlidesPreviewEmbed {...{ previewUrl, request }} presentationId="a/b" boundedMs={1000} fallback="Another preview" />
)
async function wait(ms: number) {
  await act(() => vi.advanceTimersByTimeAsync(ms))
}
/**
 * Fires both events that a real return brings. The second falls within the 5 seconds after the
 * first and is skipped, so one request goes out.
 */
async function returnToWindow() {
  fireEvent.focus(window)
  fireEvent(document, new Event('visibilitychange'))
  await wait(0)
}

beforeEach(() => {
  vi.useFakeTimers()
  request.mockClear()
})
afterEach(() => vi.useRealTimers())

test('a frame that doesn’t load in time gives way, until there is another address', async () => {
  const { rerender } = render(preview('about:blank?1'))
  await returnToWindow()
  // The listeners are added only in the "shown" phase, so a loading frame asks nothing.
  expect(request).not.toHaveBeenCalled()
  await wait(1000)
  screen.getByText('Another preview')
  rerender(preview('about:blank?2'))
  fireEvent.load(frame())
  // The load came first, so the end of the time limit no longer changes the phase.
  await wait(1000)
  frame()
})

test('each return to the window asks once, and a deck that is gone is withdrawn for good', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  render(preview('about:blank'))
  fireEvent.load(frame())
  await returnToWindow()
  expect(request.mock.calls.map(([address, init]) => [address, init?.cache])).toEqual([
    ['/api/brand-templates/verify?presentationId=a%2Fb', 'no-store'],
  ])
  request.mockResolvedValueOnce(jsonResponse(500, {}))
  // Ten seconds exceed the minimum interval of 5, so the next return may ask again.
  await wait(10_000)
  await returnToWindow()
  frame()
  expect(warn).toHaveBeenCalledWith('slides-preview.reverify_failed', { presentationId: 'a/b', status: 500 })
  request.mockResolvedValueOnce(jsonResponse(403, {}))
  await wait(10_000)
  await returnToWindow()
  expect(screen.getByRole('alert').textContent).toContain('You no longer have access')
  await wait(10_000)
  await returnToWindow()
  // The three are the 200, the 500 and the 403. Leaving "shown" removed the listeners, so the last
  // return adds none.
  expect(request).toHaveBeenCalledTimes(3)
})

test('an older answer never wins over a newer one', async () => {
  let answerFirst = (_response: Response) => {}
  render(preview('about:blank'))
  fireEvent.load(frame())
  // The first check stays open while the second gets its 200. The late 404 then belongs to an
  // older generation and is dropped, so the frame stays.
  request.mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve)))
  await returnToWindow()
  await wait(10_000)
  await returnToWindow()
  answerFirst(jsonResponse(404, {}))
  await wait(0)
  frame()
})
