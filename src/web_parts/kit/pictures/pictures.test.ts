/*
 * Follows a picture from its declared type and first bytes through shrinking to the upload's
 * answer. A fake decoder and a fake fetch stand in for the browser and the server, so the tests
 * steer which encoding fits and which status comes back. The files hold only zeros, since outside
 * the icon path the declared type or the name decides.
 */
import { expect, test, vi } from 'vitest'
import type { EncodeTarget } from './browser-editor-image-decoder'
import { pictureBytesOf } from './classify-editor-image'
import { EDITOR_IMAGE_HEIC_MESSAGE, EDITOR_IMAGE_MESSAGES, MAX_EDITOR_IMAGE_BYTES } from './editor-image-rules'
import { planShrinkStep, prepareEditorImage } from './prepare-editor-image'
import { type EditorImageUpload, uploadEditorImage } from './upload-editor-image'

const OWNER = '0a000000-0000-4000-8000-000000000001'
const OTHER = '0b000000-0000-4000-8000-000000000002'
const SRC = `/api/attachments/images/doc/${OWNER}/${OTHER}.png`

const fileOf = (type: string, size = 10, name = 'picture') => new File([new Uint8Array(size)], name, { type })

/** A picture of 4000 by 3000 pixels, whose encodings fit from the given attempt on. */
function fakeDecoder(fitsFrom = 0) {
  // Records each target in the order in which it was tried.
  const targets: EncodeTarget[] = []
  const release = vi.fn()
  // `push` returns the new length, so with `fitsFrom` 3 the first three encodings are one byte too
  // large and the fourth fits.
  const encode = async (target: EncodeTarget) =>
    fileOf(target.type, targets.push(target) > fitsFrom ? 10 : MAX_EDITOR_IMAGE_BYTES + 1)
  return { targets, release, decode: async () => ({ width: 4000, height: 3000, encode, release }) }
}

/**
 * The defaults agree with `SRC`: this surface belongs to a `doc`, and the owner is the same.
 */
function upload(options: Partial<EditorImageUpload>) {
  return uploadEditorImage({
    file: fileOf('image/png'),
    surface: 'cortex-document',
    ownerId: OWNER,
    decode: fakeDecoder().decode,
    ...options,
  })
}

// A declared type outweighs the name, so a PDF called scan.png is no picture. The extension
// `constructor` must not find an inherited property.
test.each([
  ['image/svg+xml', 'logo.png', EDITOR_IMAGE_MESSAGES.unsupported_format],
  ['', 'IMG_1.HEIC', EDITOR_IMAGE_HEIC_MESSAGE],
  ['', 'notes.constructor', EDITOR_IMAGE_MESSAGES.not_an_image],
  ['application/pdf', 'scan.png', EDITOR_IMAGE_MESSAGES.not_an_image],
])('refuses a file of type "%s" named %s', async (type, name, message) => {
  expect(await prepareEditorImage(fileOf(type, 10, name))).toMatchObject({ ok: false, message })
})

// The box size limits the brands. With 0x18, bytes 16 to 24 hold `miaf` and `heic`. With 0x14 the
// box ends after `miaf`, and the `heic` in the version bytes doesn't count either.
test.each([
  ['\xff\xd8\xff', 'taken'],
  ['RIFF....WEBP', 'taken'],
  ['RIFF....WAVE', 'none'],
  ['\0\0\0\x18ftypmif1\0\0\0\0miafheic', 'heic'],
  ['\0\0\0\x14ftypavifheicmiafheic', 'other'],
  ['II*\0', 'other'],
])('reads the first bytes %j as %s', (head, kind) => {
  // One byte per character: a UTF-8 encoder would turn `\xff` into two.
  expect(pictureBytesOf(Uint8Array.from(head, (byte) => byte.charCodeAt(0)))).toBe(kind)
})

test('sends a picture untouched up to the limit, and shrinks a larger one step by step', async () => {
  const { decode, targets, release } = fakeDecoder(3)
  const atLimit = fileOf('image/png', MAX_EDITOR_IMAGE_BYTES)
  expect(await prepareEditorImage(atLimit, decode)).toMatchObject({ type: 'image/png' })
  expect(await prepareEditorImage(fileOf('image/png', atLimit.size + 1), decode)).toMatchObject({ type: 'image/webp' })
  expect(targets.map(({ width, quality }) => [width, quality])).toEqual([
    [2560, 0.85],
    [2560, 0.75],
    [2560, 0.6],
    [1920, 0.6],
  ])
  // Once for two pictures: the one at the limit was not decoded.
  expect(release).toHaveBeenCalledOnce()
  // The scale is 0.256 × 0.75³ = 0.108, so 10 pixels become 1.08, rounded to 1.
  expect(planShrinkStep(10_000, 10, 5)).toMatchObject({ width: 1080, height: 1 })
})

test('tries a GIF as a PNG first, and gives up after the last step', async () => {
  const { decode, targets } = fakeDecoder(7)
  expect(await prepareEditorImage(fileOf('image/gif'), decode)).toMatchObject({ reason: 'too_large' })
  // One PNG at full size, then the six shrink steps.
  expect(targets).toHaveLength(7)
  expect(targets[0]).toEqual({ type: 'image/png', width: 4000, height: 3000 })
})

// An address for another owner or kind is refused even with a 201. A first 415 leads to a second
// request.
test.each([
  [[201], SRC, undefined],
  [[200], SRC, 'failed'],
  [[201], SRC.replace(OWNER, OTHER), 'failed'],
  [[201], SRC.replace('doc', 'task'), 'failed'],
  [[201], `${SRC}?size=2`, 'failed'],
  [[413], SRC, 'too_large'],
  [[404], SRC, 'forbidden'],
  [[415, 201], SRC, undefined],
  [[415, 415], SRC, 'failed'],
])('answers %j with %s give the refusal %s', async (statuses, src, reason) => {
  const left = [...statuses]
  const result = await upload({ fetchImpl: async () => Response.json({ src }, { status: left.shift() }) })
  expect(result).toMatchObject(reason ? { reason } : { ok: true, src })
  // Every planned answer was used, so the retry did take place.
  expect(left).toEqual([])
})

test('does not retry a picture that was already re-encoded', async () => {
  const fetchImpl = async () => new Response(null, { status: 415 })
  // In the table above a second 415 gives `failed`, so this reason shows that the first answer was
  // final.
  expect(await upload({ file: fileOf('image/gif'), fetchImpl })).toMatchObject({ reason: 'unsupported_format' })
})

test('tells a silent platform, a cancelled upload and a failed request apart', async () => {
  // Never settles, so only the timeout or the signal can end the upload.
  const silent = () => new Promise<Response>(() => {})
  const results = await Promise.all([
    upload({ fetchImpl: silent, timeoutMs: 1 }),
    upload({ fetchImpl: silent, timeoutMs: 1, signal: AbortSignal.abort() }),
    upload({ fetchImpl: () => Promise.reject(new TypeError('Failed to fetch')) }),
  ])
  expect(results).toMatchObject([{ reason: 'timed_out' }, { reason: 'aborted' }, { reason: 'network' }])
})
