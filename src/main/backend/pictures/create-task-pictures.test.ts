/*
 * Runs the reader of task pictures against a fake `fetch` and a fake log. `picturesAnswering`
 * builds a new reader with an empty cache, so the request counts of one test don't depend on
 * another.
 */
import { expect, test, vi } from 'vitest'
import { type IsStorageAddress, isRecordingLink } from '../links/is-recording-link'
import { createTaskPictures, TASK_PICTURE_MAX_BYTES } from './create-task-pictures'

const STORAGE = 'https://storage.example.com'
const SIGNED = `${STORAGE}/storage/v1/object/sign/tasks/a.png?token=secret`

const isStorageAddress: IsStorageAddress = (address) => isRecordingLink(address, STORAGE, { dev: false })

/**
 * Mixed case and a parameter make `imageType` normalise the type before it can match its list.
 */
const png = (body: BodyInit = 'png') => new Response(body, { headers: { 'content-type': 'Image/PNG; q=1' } })

function picturesAnswering(answer: () => Response) {
  const warn = vi.fn()
  // Builds a new `Response` for each request, because a body can be read only once.
  const fetch = vi.fn(async () => answer())
  const log = { debug() {}, info() {}, warn, error() {} }
  return { pictures: createTaskPictures({ isStorageAddress, log, fetch }), fetch, warn }
}

test('reads a picture once, however its address changes', async () => {
  const { pictures, fetch } = picturesAnswering(png)
  // Both calls start before an answer arrives, so the second joins the pending read for `a`, and
  // its own address is never fetched.
  const read = await Promise.all([pictures.get({ id: 'a', url: SIGNED }), pictures.get({ id: 'a', url: `${SIGNED}2` })])
  expect(read).toEqual(['data:image/png;base64,cG5n', 'data:image/png;base64,cG5n'])
  expect(fetch).toHaveBeenCalledOnce()
})

// The number counts requests after two reads: 0 if the address is refused beforehand, 1 if the
// refusal is cached, 2 if a 503 is forgotten. The second address begins like a signed one, but
// parsing resolves it to `/storage/auth/v1/user`.
test.each([
  ['not_storage', 'https://elsewhere.example.com/storage/v1/object/sign/a.png', png, 0],
  ['not_storage', `${STORAGE}/storage/v1/object/sign/../../../auth/v1/user`, png, 0],
  ['not_a_picture', SIGNED, () => new Response('<svg/>', { headers: { 'content-type': 'image/svg+xml' } }), 1],
  ['too_large', SIGNED, () => png(new Uint8Array(TASK_PICTURE_MAX_BYTES + 1)), 1],
  ['status', SIGNED, () => new Response(null, { status: 404 }), 1],
  ['status', SIGNED, () => new Response(null, { status: 503 }), 2],
])('refuses with %s, and asks again only after a passing failure (%#)', async (reason, url, answer, requests) => {
  const { pictures, fetch, warn } = picturesAnswering(answer)
  expect(await pictures.get({ id: 'a', url })).toBeNull()
  expect(await pictures.get({ id: 'a', url })).toBeNull()
  expect(fetch).toHaveBeenCalledTimes(requests)
  expect(warn).toHaveBeenCalledWith('tasks.picture_refused', expect.objectContaining({ reason }))
})

test('keeps the signed address out of the log', async () => {
  const { pictures, warn } = picturesAnswering(() => {
    throw new Error(`No answer from ${SIGNED}`)
  })
  expect(await pictures.get({ id: 'a', url: SIGNED })).toBeNull()
  // Without this check, the next one would also pass if nothing had been logged.
  expect(JSON.stringify(warn.mock.calls)).toMatch(/picture_unreachable/)
  expect(JSON.stringify(warn.mock.calls)).not.toMatch(/secret/)
})
