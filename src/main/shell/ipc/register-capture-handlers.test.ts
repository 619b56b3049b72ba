/*
 * Registers the capture handlers on a fake `ipcMain` that keeps the listeners in a map, then calls
 * those listeners directly, as Electron would. A request must come from both the right sender and
 * the right address to reach its operation.
 */
import { expect, test, vi } from 'vitest'
import { fakeLog } from '../../../../tests/fake-system'
import { IPC_CHANNELS } from '../../../bridge/contract'
import { APP_URL } from '../security/app-page'
import { createIpc, type IpcMain } from './create-ipc'
import { registerCaptureHandlers } from './register-capture-handlers'

const CAPTURE_PAGE = 7

test.each([
  [IPC_CHANNELS.clipCaptureReady, undefined],
  [IPC_CHANNELS.clipCaptureChunk, Uint8Array.of(1)],
  [IPC_CHANNELS.clipCaptureReport, { type: 'stopped' }],
])('%s is taken from the capture page alone', async (channel, argument) => {
  const handlers = new Map<string, Parameters<IpcMain['handle']>[1]>()
  // One mock serves as all three operations, so a call that reached the wrong one or slipped past
  // a rejection would show in the count below.
  const taken = vi.fn()
  registerCaptureHandlers(
    { isCaptureSender: (id) => id === CAPTURE_PAGE, captureReady: taken, captureChunk: taken, captureReport: taken },
    createIpc({ ipcMain: { handle: (name, handler) => void handlers.set(name, handler) }, log: fakeLog() }),
    APP_URL,
  )
  const send = (id: number, url: string) =>
    handlers.get(channel)?.(
      { sender: { id, send() {}, once() {}, isDestroyed: () => false }, senderFrame: { url } },
      argument,
    )

  // Right address with the wrong sender, then the reverse: neither is enough alone.
  await expect(send(1, APP_URL)).rejects.toThrow('IPC call rejected')
  await expect(send(CAPTURE_PAGE, 'https://example.com/')).rejects.toThrow('IPC call rejected')
  // A fragment after the app's address still counts as the app's page.
  await send(CAPTURE_PAGE, `${APP_URL}#clip-capture`)
  expect(taken).toHaveBeenCalledOnce()
})
