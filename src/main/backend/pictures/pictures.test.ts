/*
 * Follows a picture from its address to the data address that a page gets: the check of the
 * address, the limits on bytes and pixels, the cache, and the sources of faces. Tests that need
 * real replies share one local platform, started once; the others feed in answers by hand. Request
 * counts matter as much as results here, because a cached failure and a forgotten one both reach
 * the caller as null.
 */
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { apiClientFor } from '../../../../stand_in/platform/api-client-for'
import { PEOPLE } from '../../../../stand_in/platform/company/people'
import { type Platform, startPlatform } from '../../../../stand_in/platform/start-platform'
import { photoAddress } from '../../../../stand_in/platform/storage/picture-routes'
import { presetAvatar } from '../../../../stand_in/platform/web_app/resizer-routes'
import { readAtMost } from '../api/read-at-most'
import { type IsStorageAddress, isRecordingLink } from '../links/is-recording-link'
import { createAvatars } from './create-avatars'
import { createPeoplePhotos, FACE_WAIT_MS } from './create-people-photos'
import { createPictureCache } from './create-picture-cache'
import { createStorageFiles } from './create-storage-files'
import { createVemraFiles } from './create-vemra-files'
import { personPhotoUrl } from './person-photo-url'
import { type PictureRead, readPublicPicture } from './read-public-picture'

const STORAGE = 'https://files.example.com'
const PHOTO = `${STORAGE}/storage/v1/object/public/avatars/maren.png`
const isStorageAddress: IsStorageAddress = (address) => isRecordingLink(address, STORAGE, { dev: false })
/**
 * `iVBOR` is how the signature of a PNG begins in base64, so this checks the bytes as well as the
 * declared type.
 */
const PNG = expect.stringMatching(/^data:image\/png;base64,iVBOR/)

let platform: Platform
beforeAll(async () => {
  platform = await startPlatform({ plain: true })
})
// The platform is shared, so a fault left behind would break the tests after it.
afterEach(() => platform.faults.clear())
afterAll(() => platform.stop())

// `normal: null` means refused. A bare `?` disappears because parsing gives it an empty `search`.
// The address with `..` parses to the same path as `PHOTO`, so its raw text has to be compared
// too. `PHOTO_PATH` sets no limit on length, so the refusal of the very long name comes from
// `isStorageAddress`.
test.each([
  { value: PHOTO, normal: PHOTO },
  { value: `${PHOTO}?v=12`, normal: `${PHOTO}?v=12` },
  { value: `${PHOTO}?`, normal: PHOTO },
  { value: `${PHOTO}?v=12&token=x`, normal: null },
  { value: `${PHOTO}?v=new`, normal: null },
  { value: `${PHOTO}#face`, normal: null },
  { value: PHOTO.replace('avatars', 'avatars/../avatars'), normal: null },
  { value: PHOTO.replace('public', 'sign'), normal: null },
  { value: PHOTO.replace('files', 'pictures'), normal: null },
  { value: PHOTO.replace('https', 'http'), normal: null },
  { value: PHOTO.replace('//', '//maren@'), normal: null },
  { value: PHOTO.replace('maren', 'm'.repeat(2_048)), normal: null },
  { value: null, normal: null },
])('a photo at $value', ({ value, normal }) => {
  expect(personPhotoUrl(value, isStorageAddress)).toBe(normal)
})

test('an address without encryption is trusted on this machine only, and only in development', () => {
  const local = 'http://127.0.0.1:4000'
  expect(isRecordingLink(`${local}/call.mp4`, local, { dev: true })).toBe(true)
  expect(isRecordingLink(`${local}/call.mp4`, local, { dev: false })).toBe(false)
  // The origin matches and `dev` is on, so the host is what rules this one out.
  expect(isRecordingLink('http://files.example.com/call.mp4', 'http://files.example.com', { dev: true })).toBe(false)
})

// `reads` is the total after a later, third request. A 404 is cached as null and stays at 1, while
// a 429 is passing, isn't kept and leads to 2.
test.each<{ name: string; read: PictureRead; picture: string | null; reads: number }>([
  { name: 'a picture', read: ok('image/PNG; q=1'), picture: 'data:image/png;base64,aGk=', reads: 1 },
  { name: 'an SVG', read: ok('image/svg+xml'), picture: null, reads: 1 },
  { name: 'one that is gone', read: { kind: 'refused', status: 404 }, picture: null, reads: 1 },
  { name: 'one that is too large', read: { kind: 'too-large' }, picture: null, reads: 1 },
  { name: 'a busy storage', read: { kind: 'refused', status: 429 }, picture: null, reads: 2 },
  { name: 'an unreachable storage', read: { kind: 'unreachable' }, picture: null, reads: 2 },
])('$name is read $reads times for two requests', async ({ read, picture, reads }) => {
  const ask = vi.fn(async () => read)
  const { log } = apiClientFor(platform, PEOPLE.maren)
  const cache = createPictureCache({ read: ask, describe: () => ({}), log })
  // The second call joins the first while it is pending, so even a passing failure costs one read
  // here.
  expect(await Promise.all([cache.get('maren'), cache.get('maren')])).toEqual([picture, picture])
  expect(ask).toHaveBeenCalledTimes(1)
  await cache.get('maren')
  expect(ask).toHaveBeenCalledTimes(reads)
})

function ok(contentType: string): PictureRead {
  return { kind: 'ok', contentType, bytes: Buffer.from('hi') }
}

test('a full cache evicts its oldest picture, even one that was just used', async () => {
  const read = vi.fn(async () => ok('image/png'))
  const { log } = apiClientFor(platform, PEOPLE.maren)
  const cache = createPictureCache({ read, describe: () => ({}), log, size: 2 })
  // With room for two, `third` pushes out `first`, although `first` was just used; `second` is
  // still there, and `first` must be read again. Eviction by last use would have read `second`
  // twice.
  for (const key of ['first', 'second', 'first', 'third', 'second', 'first']) await cache.get(key)
  expect(read.mock.calls).toEqual([['first'], ['second'], ['third'], ['first']])
})

test('a late read does not evict the entry that replaced it', async () => {
  const answers: ((read: PictureRead) => void)[] = []
  const { log } = apiClientFor(platform, PEOPLE.maren)
  // Each read stays pending until the test settles it through `answers`.
  const read = () => new Promise<PictureRead>((resolve) => answers.push(resolve))
  const cache = createPictureCache({ read, describe: () => ({}), log })
  const early = cache.get('maren')
  cache.clear()
  const late = cache.get('maren')
  // The first read fails only after `clear` and a second request for the same key. Its failure
  // must not remove the entry that now belongs to `late`.
  answers[0]?.({ kind: 'unreachable' })
  expect(await early).toBeNull()
  // Compares the promises themselves, because `late` is never answered and awaiting it would hang.
  expect(cache.get('maren')).toBe(late)
})

test('faces come from the web app or from the storage, and the log names nobody', async () => {
  const { log, logged, photos } = apiClientFor(platform, PEOPLE.maren)
  const { apiUrl, backendUrl } = platform
  const avatars = createAvatars({ files: createVemraFiles({ apiUrl, fetch, log }), vemraOrigin: apiUrl, photos, log })
  const photo = photoAddress(backendUrl, PEOPLE.aiko)
  const preset = presetAvatar('Minutes')
  // The preset is given as a bare path and as a full address on the web app's origin; both must
  // lead to the resizer.
  for (const address of [preset, apiUrl + preset, photo])
    expect(await avatars.get(address), String(address)).toEqual(PNG)
  for (const address of [null, '', 'https://elsewhere.example/face.png']) expect(await avatars.get(address)).toBeNull()
  expect(logged).toEqual([])

  // The photo is cached by now. Without clearing, it would be answered from memory and the dropped
  // connection would go unnoticed.
  avatars.clear()
  platform.faults.add({ kind: 'drop' })
  expect(await avatars.get(photo)).toBeNull()
  expect(logged).toEqual([expect.stringContaining('storage.photo_unreachable')])
  expect(logged.join()).not.toContain(PEOPLE.aiko.id)
})

test('a photo that takes too long holds up nobody, and is there for the next read', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // A placeholder until the promise below hands over its `resolve`, which happens at once.
  let answer = (_read: PictureRead) => {}
  const reading = new Promise<PictureRead>((resolve) => {
    answer = resolve
  })
  const { log } = apiClientFor(platform, PEOPLE.maren)
  const photos = createPeoplePhotos({ storage: { readPhoto: () => reading }, isStorageAddress, log })
  const first = photos.get(PHOTO)
  // Fires the timer of `within`. That ends only the wait: the read goes on in the cache, so the
  // next request can use its result.
  await vi.advanceTimersByTimeAsync(FACE_WAIT_MS)
  expect(await first).toBeNull()
  answer(ok('image/png'))
  expect(await photos.get(PHOTO)).toBe('data:image/png;base64,aGk=')
})

test('rejects addresses, paths and widths outside the allowed forms', async () => {
  const { log } = apiClientFor(platform, PEOPLE.maren)
  const files = createVemraFiles({ apiUrl: platform.apiUrl, fetch, log })
  const maxBytes = 100
  for (const path of ['//elsewhere.example/a.png', 'https://elsewhere.example/a.png', '/a.png?x=1']) {
    await expect(files.readImage(path, { width: 64, maxBytes }), path).rejects.toThrow('Only a plain path')
  }
  // Just below the range, not whole, and one above the maximum of 1,024.
  for (const width of [0, 1.5, 1_025]) {
    await expect(files.readImage('/a.png', { width, maxBytes }), String(width)).rejects.toThrow(
      'whole number of pixels',
    )
  }
  // Valid arguments do reach the platform, and from there on a failure is returned rather than
  // thrown.
  expect(await files.readImage('/a.png', { width: 64, maxBytes })).toEqual({ kind: 'refused', status: 404 })
  expect(await files.readImage(presetAvatar('Minutes'), { width: 64, maxBytes })).toEqual({ kind: 'too-large' })

  const storage = createStorageFiles({ isStorageAddress, fetch, log })
  // A valid photo address, but not in its normal form, which has no `?`.
  await expect(storage.readPhoto(`${PHOTO}?`, maxBytes)).rejects.toThrow('Only a person’s photo')
})

// Hex of the first bytes, with the size where each format keeps it. The first PNG is 9,933 ×
// 14,043, just under the limit of 150 million. `204e` in the GIF is little-endian for 20,000.
// Lossless and extended WebP store the size minus one, so `1f4e00` is 19,999 and means 20,000.
test.each([
  ['PNG of 139 million', '89504e470d0a1a0a 0000000d49484452 000026cd 000036db', 'ok'],
  ['PNG of 400 million', '89504e470d0a1a0a 0000000d49484452 00004e20 00004e20', 'too-large'],
  ['GIF of 400 million', '474946383961 204e 204e', 'too-large'],
  ['lossy WebP of 268 million', '52494646000000005745425056503820 00000000 3001009d012a ff3f ff3f', 'too-large'],
  ['lossless WebP of 268 million', '5249464600000000574542505650384c 00000000 2f ffffff0f', 'too-large'],
  ['extended WebP of 400 million', '52494646000000005745425056503858 0a000000 20000000 1f4e00 1f4e00', 'too-large'],
])('a %s pixels', async (_name, start, kind) => {
  // These few bytes are far below the limit of 1,000, so `too-large` can come only from the pixel
  // count.
  const bytes = Buffer.from(start.replaceAll(' ', ''), 'hex')
  const read = readPublicPicture(PHOTO, 1_000, { fetch: async () => new Response(bytes), onUnreachable: () => {} })
  expect(await read).toMatchObject({ kind })
})

// `chunksTaken` counts pulls of three bytes. Six allowed bytes take two chunks and a third pull
// that finds the end. With a limit of five, reading stops at the second chunk, and a declared
// length of 6 is refused before any pull.
test.each([
  { name: 'as long as allowed', size: 6, declared: undefined, bytes: Buffer.from('abcabc'), chunksTaken: 3 },
  { name: 'one byte longer', size: 5, declared: undefined, bytes: null, chunksTaken: 2 },
  { name: 'declared too long', size: 5, declared: '6', bytes: null, chunksTaken: 0 },
])('a body $name', async ({ size, declared, bytes, chunksTaken }) => {
  const cancelled = vi.fn()
  let chunks = 0
  // A high-water mark of 0 keeps the stream from pulling a chunk before anybody reads, which would
  // spoil the count of 0.
  const body = new ReadableStream(
    {
      pull(controller) {
        chunks += 1
        if (chunks > 2) controller.close()
        else controller.enqueue(new TextEncoder().encode('abc'))
      },
      cancel: cancelled,
    },
    { highWaterMark: 0 },
  )
  const read = await readAtMost(new Response(body, { headers: declared ? { 'content-length': declared } : {} }), size)
  expect(read && Buffer.from(read)).toEqual(bytes)
  expect(chunks).toBe(chunksTaken)
  // A body that is given up must be cancelled, or its source would stay open; one read to its end
  // needs no cancelling.
  expect(cancelled).toHaveBeenCalledTimes(bytes ? 0 : 1)
})
