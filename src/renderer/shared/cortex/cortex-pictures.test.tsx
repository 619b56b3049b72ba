/*
 * Shows one picture through hooks and through plain HTML, with a fake bridge that answers when the
 * test says so. The number of requests tells whether a read was shared or repeated.
 */
import { renderHook } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { forgetCortexPictures, showCortexPictures, useCortexPicture } from './cortex-pictures'

const ID = '11111111-1111-4111-8111-111111111111'
const SRC = `/api/attachments/images/doc/${ID}/${ID}.png`
const PICTURE = 'data:image/png;base64,AA=='

// Forgets the pictures after each test, so that the next one starts with a read of its own.
afterEach(forgetCortexPictures)

test('everybody who shows a picture shares one read, and a failed read is tried again', async () => {
  const bridge = fakeBridge()
  const failed = renderHook(() => useCortexPicture(SRC))
  await bridge.answer('cortex.picture', { status: 'unavailable', retryAfterMs: null })
  expect(failed.result.current).toEqual({ status: 'none' })

  // This hook mounts after the failure and so starts a second read. The image in `root` joins
  // while that read is open, and the last hook mounts once it is done.
  const shown = renderHook(() => useCortexPicture(SRC))
  const root = document.createElement('div')
  const stop = showCortexPictures(root)
  // The images are added after the watch began, so it has to notice new content.
  root.innerHTML = `<img src="${SRC}"><img src="/api/attachments/images/task/${ID}/${ID}.png">`
  await bridge.answer('cortex.picture', { status: 'ok', picture: PICTURE })
  for (const { result } of [shown, renderHook(() => useCortexPicture(SRC))]) {
    expect(result.current).toEqual({ status: 'ready', src: PICTURE })
  }
  // The image changes a little after the answer, so the test waits for it.
  await vi.waitFor(() => expect(root.querySelector('img')?.src).toBe(PICTURE))
  expect(root.querySelector('img')?.dataset.vemraSrc).toBe(SRC)
  // One failed read and one shared read. The `task` image asks for nothing here.
  expect(bridge.requests('cortex.picture')).toHaveLength(2)
  stop()
})
