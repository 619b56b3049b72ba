// The app's uploads against the platform's routes and storage.
import { createHash, randomBytes } from 'node:crypto'
import { afterEach, assert, beforeEach, expect, test, vi } from 'vitest'
import { PEOPLE } from '../../company/people'
import { type Platform, startPlatform } from '../../start-platform'
import { tasksFor, taskTitled } from '../tasks-for'
import { extrasStore } from './task-extras'
import { signedUrl } from './task-storage'

/**
 * Random content, so a match can't come from a default or from an earlier run.
 */
const bytes = randomBytes(300_000)
/**
 * The pick names no type, so the audio/wav expected below has to come from the rest of the upload.
 */
const pickFile = async () => ({ status: 'picked', name: 'Sweep.wav', bytes }) as const
/**
 * Comparing hashes makes a failure print two short strings instead of 300,000 bytes.
 */
const sha256 = (content: Uint8Array) => createHash('sha256').update(content).digest('hex')

let platform: Platform
beforeEach(async () => {
  platform = await startPlatform({ plain: true })
})
afterEach(() => platform.stop())

/**
 * A function, because beforeEach starts a new platform for each test and the task has to come from
 * the current one.
 */
const task = () => taskTitled(platform, 'Scan the hall')

test('a file comes back from storage as it was sent, and is never overwritten', async () => {
  const answer = await tasksFor(platform, PEOPLE.maren, { pickFile }).attachFile(task().id)
  const attachment = { id: expect.any(String), kind: 'file', name: 'Sweep.wav', sizeBytes: bytes.length }
  expect(answer).toEqual({ status: 'ok', attachment })

  const [stored] = extrasStore(platform).of(task()).attachments
  assert(stored?.kind === 'file')
  // A validly signed address for writing is still answered with 409 once its path holds a file.
  expect((await fetch(signedUrl(platform, 'write', stored.path), { method: 'PUT', body: 'other' })).status).toBe(409)
  const download = await fetch(signedUrl(platform, 'read', stored.path))
  expect(download.headers.get('content-type')).toBe('audio/wav')
  expect(sha256(new Uint8Array(await download.arrayBuffer()))).toBe(sha256(bytes))
})

// The last two columns are the status that the fake storage answers and how often it should be
// called. An address outside the storage stops the upload before any call. In the last case
// storage says 200 but keeps nothing, so it is completing the upload that fails.
test.each([
  ['an address outside the storage', { isStorageAddress: () => false }, 200, 0],
  ['a storage that refuses', {}, 409, 1],
  ['an upload that never came', {}, 200, 1],
])('%s fails the upload', async (_, deps, status, puts) => {
  const fetch = vi.fn(async () => new Response(null, { status }))
  const tasks = tasksFor(platform, PEOPLE.maren, { pickFile, fetch, ...deps })
  expect(await tasks.attachFile(task().id)).toEqual({ status: 'upload-failed' })
  expect(fetch).toHaveBeenCalledTimes(puts)
  expect(extrasStore(platform).of(task()).attachments).toEqual([])
})
