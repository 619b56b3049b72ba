import { expect, onTestFinished, test, vi } from 'vitest'
import { createPdfRendererLoader, destroyPdfLoadingTask, waitForPdfTeardowns } from './pdf-renderer'

test('callers share one load of the library, and a failed one is tried again', async () => {
  const openPdf = vi.fn()
  const importLibrary = vi.fn().mockRejectedValueOnce(new Error('No chunk')).mockResolvedValue({ openPdf })
  const load = createPdfRendererLoader(importLibrary)
  await expect(load()).rejects.toThrow('No chunk')
  expect(await Promise.all([load(), load()])).toEqual([openPdf, openPdf])
  expect(importLibrary).toHaveBeenCalledTimes(2)
})

test('the next document waits for a teardown, but not for one that hangs', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const never = new Promise<never>(() => {})
  destroyPdfLoadingTask({ promise: never, destroy: () => never }, {})
  const onDone = vi.fn()
  void waitForPdfTeardowns().then(onDone)
  await vi.advanceTimersByTimeAsync(2_999)
  expect(onDone).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(onDone).toHaveBeenCalled()
})
