/*
 * Tests how the library is loaded, how a new document waits for teardowns, and how a canvas is
 * sized. Fakes replace the library and its pages, so no PDF is parsed.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import {
  createPdfRendererLoader,
  destroyPdfLoadingTask,
  type PdfPage,
  paintPdfPage,
  waitForPdfTeardowns,
} from './pdf-renderer'

test('callers share one load of the library, and a failed one is tried again', async () => {
  const openPdf = vi.fn()
  const importLibrary = vi.fn().mockRejectedValueOnce(new Error('No chunk')).mockResolvedValue({ openPdf })
  const load = createPdfRendererLoader(importLibrary)
  await expect(load()).rejects.toThrow('No chunk')
  expect(await Promise.all([load(), load()])).toEqual([openPdf, openPdf])
  // One call for the failure, and one that the two later callers share.
  expect(importLibrary).toHaveBeenCalledTimes(2)
})

test('the next document waits for a teardown, but not for one that hangs', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const never = new Promise<never>(() => {})
  // This teardown never settles, so it stays in the module's set and the time limit alone can end
  // the wait.
  destroyPdfLoadingTask({ promise: never, destroy: () => never }, {})
  const onDone = vi.fn()
  void waitForPdfTeardowns().then(onDone)
  await vi.advanceTimersByTimeAsync(2_999)
  expect(onDone).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(onDone).toHaveBeenCalled()
})

// The last column is the expected pixel ratio, with 2 wanted. For the long page the side decides:
// 65,535 / 50,000 is about 1.31. For the large one the area does: 2 ** 26 / (8,192 × 32,768) is
// 1/4, whose root is 0.5.
test.each([
  ['an ordinary page is rendered as sharply as the screen', 600, 800, 2],
  ['a long page stays within what Chromium renders', 500, 50_000, 1.31],
  ['a large page takes a bounded amount of memory', 8_192, 32_768, 0.5],
])('%s', async (_name, width, height, ratio) => {
  const render = vi.fn(() => ({ promise: Promise.resolve(), cancel() {} }))
  const page = { getViewport: () => ({ width, height }), render, cleanup() {} } as unknown as PdfPage
  const canvas = document.createElement('canvas')
  await paintPdfPage(page, canvas, { scale: 1, pixelRatio: 2 })
  expect(canvas.height).toBeLessThanOrEqual(65_535)
  expect(canvas.width * canvas.height).toBeLessThanOrEqual(2 ** 26)
  expect(canvas.width / width).toBeCloseTo(ratio, 2)
  // The drawing must be scaled by the same ratio as the buffer, or it wouldn't fill the canvas.
  expect(render).toHaveBeenCalledWith(
    expect.objectContaining({ transform: [ratio, 0, 0, ratio, 0, 0].map((n) => expect.closeTo(n, 2)) }),
  )
})
