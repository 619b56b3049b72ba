/*
 * Checks how createClipTus judges addresses and answers, with a fetch that gives one fixed reply
 * and a signal that is never aborted. Bad addresses must fail before that fetch is called, and
 * each reply must map to the right kind.
 */
import { expect, test, vi } from 'vitest'
import type { Fetch } from '../../backend/api/create-net-fetch'
import { isRecordingLink } from '../../backend/links/is-recording-link'
import { createClipTus, SIGNED_RESUMABLE_PATH } from './create-clip-tus'

const storageOrigin = 'https://storage.example'
const endpoint = storageOrigin + SIGNED_RESUMABLE_PATH
const target = { endpoint, token: 't', bucket: 'clips', objectName: 'o', contentType: 'video/mp4' }
const { signal } = new AbortController()

function tusAnswering(status: number, headers: Record<string, string> = {}) {
  const fetch = vi.fn<Fetch>(async () => new Response(null, { status, headers }))
  const log = { debug() {}, info() {}, warn: vi.fn(), error() {} }
  const isStorageAddress = (address: string) => isRecordingLink(address, storageOrigin, { dev: false })
  return { fetch, log, tus: createClipTus({ isStorageAddress, fetch, log }) }
}

// Each row breaks one rule: another host, a user name, a query, a fragment, a "..", no upload id,
// no host. The same address is also given as the location of a new upload.
test.each([
  `https://elsewhere.example${SIGNED_RESUMABLE_PATH}/1`,
  `https://user@storage.example${SIGNED_RESUMABLE_PATH}/1`,
  `${endpoint}/1?a`,
  `${endpoint}/1#a`,
  `${endpoint}/../1`,
  `${endpoint}/`,
  'https://',
])('nothing is sent to %s', async (address) => {
  const { tus, fetch } = tusAnswering(201, { location: address })
  expect(await tus.offset(address, 't', signal)).toEqual({ kind: 'gone' })
  expect(await tus.send(address, 't', 0, new Uint8Array(1), signal)).toEqual({ kind: 'gone' })
  expect(await tus.create({ ...target, endpoint: address }, 1, signal)).toEqual({ kind: 'refused', status: 0 })
  expect(fetch).not.toHaveBeenCalled()
  // This call does reach fetch, so it must come after the check above; here the location in the
  // reply is what gets refused.
  expect(await tus.create(target, 1, signal)).toEqual({ kind: 'refused', status: 201 })
})

// Offsets from 10 to 20 are possible, so 15 is a piece taken in part, while 21 and 9 are
// conflicts. "1e1" would convert to 10 but isn't plain digits, so it counts as no offset.
test.each([
  [204, '15', 'sent'],
  [204, '21', 'conflict'],
  [204, '9', 'conflict'],
  [204, '1e1', 'conflict'],
  [409, '', 'conflict'],
  [400, '', 'expired'],
  [403, '', 'expired'],
  [410, '', 'gone'],
  [503, '', 'offline'],
])('ten bytes sent at 10 and answered with %i and the offset "%s" are "%s"', async (status, offset, kind) => {
  const { tus } = tusAnswering(status, { 'upload-offset': offset })
  expect(await tus.send(`${endpoint}/1`, 't', 10, new Uint8Array(10), signal)).toMatchObject({ kind })
})

test('a 400 is logged, since a new signature may not help', async () => {
  const { tus, log } = tusAnswering(400)
  expect(await tus.offset(`${endpoint}/1`, 't', signal)).toEqual({ kind: 'expired' })
  // A 401 or 403 also gives "expired", but without this log entry.
  expect(log.warn).toHaveBeenCalledWith('clips.upload_refused', { step: 'offset', status: 400 })
})

test('a network failure is logged without its address', async () => {
  const { tus, fetch, log } = tusAnswering(200)
  fetch.mockRejectedValue(new Error(`No way to ${endpoint}/1`))
  expect(await tus.offset(`${endpoint}/1`, 't', signal)).toEqual({ kind: 'offline' })
  expect(log.warn).toHaveBeenCalledWith('clips.upload_unreachable', { error: 'No way to <address>' })
})
