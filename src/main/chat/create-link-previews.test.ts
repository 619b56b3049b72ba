/*
 * Checks when a link preview is read again and which icons are let through. The real request
 * helper and workspace choice are used with a `send` that gives one fixed answer, so the number of
 * its calls is the number of reads. The clock is a plain object that the tests move forward.
 */
import { expect, test, vi } from 'vitest'
import type { ApiAnswer } from '../backend/api/api-answer'
import { createCallsRequests } from '../backend/api/create-calls-requests'
import { createWorkspaceChoice } from '../backend/workspace/create-workspace-choice'
import { createLinkPreviews } from './create-link-previews'

const LINK = 'https://a.example/guide'
const log = { debug() {}, info() {}, warn() {}, error() {} }
const ok = (body: unknown): ApiAnswer => ({ kind: 'ok', status: 200, body })
const refused = (status: number): ApiAnswer => ({ kind: 'refused', status, code: null, retryAfterMs: null, body: null })

function previewsAnswering(answer: ApiAnswer) {
  const send = vi.fn(async () => answer)
  const clock = { now: 1 }
  const workspace = createWorkspaceChoice({ filePath: null, log })
  const requests = createCallsRequests({ vemra: { send }, workspace, log })
  return { ...createLinkPreviews({ requests, log, now: () => clock.now }), send, clock, requests, workspace }
}

test('reads a page once whatever its fragment, and again for another sign-in or workspace', async () => {
  const { linkPreview, send, requests, workspace } = previewsAnswering(ok({ title: ' A\n guide ' }))
  // The second call starts before the first has its answer, so both must share one request.
  const previews = await Promise.all([linkPreview(`${LINK}#a`), linkPreview(`${LINK}#b`)])
  expect(previews.map(({ title }) => title)).toEqual(['A guide', 'A guide'])
  expect(send.mock.calls).toMatchObject([[{ body: { url: LINK } }, {}]])

  // Counts as another sign-in, even without a sign-out before it.
  requests.setActive(true)
  await linkPreview(LINK)
  workspace.offer([{ id: 'other', name: 'Other' }])
  workspace.choose('other')
  await linkPreview(LINK)
  // One read for the first two calls, one for the new sign-in and one for the other workspace.
  expect(send).toHaveBeenCalledTimes(3)
})

// `reads` holds the running totals after the second and the third call. [1, 2] means that the
// repeat at once came from the cache and the one a minute later didn't.
test.each([
  { what: 'a title', answer: ok({ title: 'Guide' }), reads: [1, 1] },
  { what: 'no title', answer: ok({ title: ' ' }), reads: [1, 2] },
  { what: 'a 404', answer: refused(404), reads: [1, 1] },
  { what: 'a 503', answer: refused(503), reads: [2, 3] },
  { what: 'no answer', answer: { kind: 'unreachable' } as const, reads: [2, 3] },
  { what: 'an unreadable reply', answer: ok('<html>'), reads: [2, 3] },
])('after $what, asking again at once and a minute later makes $reads reads', async ({ answer, reads }) => {
  const { linkPreview, send, clock } = previewsAnswering(answer)
  const readsAfter = async (ms: number) => {
    clock.now += ms
    // An unreadable reply rejects, and here only the number of reads counts.
    await linkPreview(LINK).catch(() => null)
    return send.mock.calls.length
  }
  await readsAfter(0)
  expect([await readsAfter(0), await readsAfter(60_000)]).toEqual(reads)
})

// The last icon has valid characters, but its 100,000 of them decode to 75,000 bytes, more than
// the 65,536 allowed.
test.each([
  [{ type: 'Image/PNG; charset=binary', data: 'aGk=' }, 'data:image/png;base64,aGk='],
  [{ type: 'image/svg+xml', data: 'aGk=' }, null],
  [{ type: 'image/png', data: '"><b>' }, null],
  [{ type: 'image/png', data: 'A'.repeat(100_000) }, null],
])('icon %#', async (icon, url) => {
  expect(await previewsAnswering(ok({ title: 'Guide', icon })).linkPreview(LINK)).toEqual({ title: 'Guide', icon: url })
})
