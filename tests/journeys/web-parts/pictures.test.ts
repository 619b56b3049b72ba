/*
 * Sends pictures made in the page through the app's own upload code and looks at what goes out on
 * the wire. `makeSample` draws the file, `upload` sends it and keeps the sent copy, and `probe`
 * has ffprobe read that copy, so size and codec are judged by a second program. The relay script
 * must be in the page before the first upload.
 */
import { execFileSync } from 'node:child_process'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { signedInApp } from '../signed-in-app'
import { bundleRelay } from './bundle-relay'

const MIB = 1024 * 1024
const UPLOADS = { method: 'POST', path: '/api/desktop/cortex/pictures' } as const

test('real pictures are shrunk and stored, and each failure has its reason', async () => {
  const [{ page, platform }, relayScript] = await Promise.all([signedInApp(), bundleRelay()])
  await page.evaluate(relayScript)

  const noise = await upload(page, 'noise')
  expect(noise).toMatchObject({ outcome: 'stored', probed: 'webp,2560,1920', alpha: 255 })
  // Noise hardly compresses: 3200 * 2400 pixels with three random bytes each are about 22 MiB.
  expect(noise.originalBytes).toBeGreaterThan(20 * MIB)
  expect(noise.sentBytes).toBeLessThan(4 * MIB)
  // 400 by 200 shrinks to 256 by 128, and the quarter turn in the photo's EXIF makes that 128 by
  // 256.
  expect(await upload(page, 'turned')).toMatchObject({ outcome: 'stored', probed: 'webp,128,256' })
  expect(await upload(page, 'transparent')).toMatchObject({
    outcome: 'stored',
    probed: 'webp,256,128',
    alpha: 0,
  })

  expect((await upload(page, 'broken')).outcome).toBe('unsupported_format')
  platform.faults.add({ ...UPLOADS, kind: 'refuse', status: 403, code: 'read_only' })
  expect((await upload(page, 'transparent')).outcome).toBe('forbidden')
  // A minute's delay against a limit of 200 ms, so the upload gives up long before the answer.
  platform.faults.add({ ...UPLOADS, kind: 'slow', ms: 60_000 })
  expect((await upload(page, 'transparent', 200)).outcome).toBe('timed_out')
})

type Sample = 'noise' | 'turned' | 'transparent' | 'broken'

/** Uploads a sample to a document, and probes what was sent. The small samples are re-encoded as icons are. */
async function upload(page: Page, sample: Sample, timeoutMs?: number) {
  // A handle keeps the file in the page, as a `File` can't be returned from it as plain data.
  const file = await page.evaluateHandle(makeSample, sample)
  const { sentBase64, ...report } = await file.evaluate(
    async (file, { sample, timeoutMs }) => {
      const { document } = await (await testRelay.webFetch('/api/cortex/documents/instrument-register')).json()
      testRelay.editingDocument('instrument-register', document.id)
      let sent = new Blob()
      const result = await testRelay.uploadEditorImage({
        file,
        surface: 'cortex-document',
        ownerId: document.id,
        timeoutMs,
        shrink: { maxDimension: 256, alwaysReencode: sample === 'turned' || sample === 'transparent' },
        // Notes the picture as it is sent, after any shrinking, and passes the request on
        // unchanged.
        fetchImpl(address, init) {
          const part = init.body instanceof FormData && init.body.get('file')
          if (part instanceof Blob) sent = part
          return testRelay.webFetch(address, init)
        },
      })
      if (!result.ok) return { outcome: result.reason }
      const bitmap = await createImageBitmap(sent)
      const context = new OffscreenCanvas(1, 1).getContext('2d')
      // Moves the picture up and left until its last pixel falls on the only one of this canvas:
      // for 256 by 128, by 255 and 127.
      context?.drawImage(bitmap, 1 - bitmap.width, 1 - bitmap.height)
      return {
        outcome: 'stored',
        originalBytes: file.size,
        sentBytes: sent.size,
        sentBase64: await new Promise<string | undefined>((resolve) => {
          // The bytes leave the page as base64 text. The part before the comma is the data URL's
          // prefix.
          const reader = new FileReader()
          reader.onload = () => resolve(String(reader.result).split(',')[1])
          reader.readAsDataURL(sent)
        }),
        alpha: context?.getImageData(0, 0, 1, 1).data[3], // Of the bottom right pixel.
      }
    },
    { sample, timeoutMs },
  )
  // A failed upload has no bytes, so `probed` stays undefined and ffprobe isn't run.
  return { ...report, probed: sentBase64 && probe(Buffer.from(sentBase64, 'base64')) }
}

/** A picture's codec, width and height. */
function probe(picture: Buffer): string {
  // The last `-` makes ffprobe read the picture from its input. The query is split at spaces, so
  // no argument may contain one.
  const query = '-v error -show_entries stream=codec_name,width,height -of csv=p=0 -'
  return `${execFileSync('ffprobe', query.split(' '), { input: picture })}`.trim()
}

/** Runs in the page. */
async function makeSample(sample: Sample): Promise<File> {
  if (sample === 'broken') return new File(['Not a picture'], 'broken.png', { type: 'image/png' })
  const canvas = sample === 'noise' ? new OffscreenCanvas(3200, 2400) : new OffscreenCanvas(400, 200)
  const context = canvas.getContext('2d')
  if (sample === 'noise') {
    const pixels = new ImageData(canvas.width, canvas.height)
    // Every fourth byte is alpha and stays at 255, which keeps the noise opaque.
    for (let at = 0; at < pixels.data.length; at++) pixels.data[at] = at % 4 === 3 ? 255 : Math.random() * 256
    context?.putImageData(pixels, 0, 0)
  } else context?.fillRect(0, 0, 100, 100)
  if (sample !== 'turned') return new File([await canvas.convertToBlob()], 'sample.png', { type: 'image/png' })

  // An EXIF segment with one entry: orientation 6, a quarter turn to the right.
  const exif = 'ffe1 0022 457869660000 4d4d002a00000008 0001 0112 0003 00000001 00060000 00000000'
  // Reads two hex digits as one byte. The spaces match nothing, so each group needs an even number
  // of digits.
  const segment = Uint8Array.from(exif.match(/\w\w/g) ?? [], (hex) => Number.parseInt(hex, 16))
  const jpeg = await canvas.convertToBlob({ type: 'image/jpeg' })
  // The segment goes right behind the two bytes that start every JPEG.
  return new File([jpeg.slice(0, 2), segment, jpeg.slice(2)], 'photo.jpg', { type: 'image/jpeg' })
}
