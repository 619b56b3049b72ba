/*
 * Asks the capture page for its microphones and cameras and matches each answer to its request by
 * number. `list` opens the window, sends the request and waits; `reported` brings the page's
 * answer back and settles that wait. Overlapping lists share the window, and `pending` tells when
 * the last has ended.
 */
import type { CaptureReport } from '../../../bridge/clips/capture-messages'
import type { ClipDevices } from '../../../bridge/clips/clip-recording'
import type { StartTimer } from '../../../bridge/time/start-timer'
import type { CaptureWindow } from './create-capture-window'

const DEVICES_WAIT_MS = 10_000

type Deps = {
  readonly capture: Pick<CaptureWindow, 'open' | 'send' | 'close'>
  readonly isClipUsingWindow: () => boolean
  readonly later: StartTimer
}

/** Lists microphones and cameras through the capture page: a device's id holds only in that page's session. */
export function createDeviceLists({ capture, isClipUsingWindow, later }: Deps) {
  const waiting = new Map<number, (devices: ClipDevices) => void>()
  const cameraNames = new Map<string, string>()
  let lastRequestId = 0
  let pending = 0

  function ask(requestId: number) {
    return new Promise<ClipDevices>((resolve, reject) => {
      const stopTimer = later(DEVICES_WAIT_MS, () =>
        reject(new Error('The capture window did not list the microphones and cameras')),
      )
      // Registered before the request is sent, so that the answer finds its waiter.
      waiting.set(requestId, (devices) => {
        stopTimer()
        resolve(devices)
      })
      capture.send({ type: 'list-devices', requestId })
    })
  }

  return {
    async list(): Promise<ClipDevices> {
      const requestId = ++lastRequestId
      pending += 1
      try {
        await capture.open()
        return await ask(requestId)
      } finally {
        // Runs after an answer, a timeout or a failed opening alike. A late answer then finds no
        // waiter.
        waiting.delete(requestId)
        pending -= 1
        // A clip may be using the same window, so it closes only when neither a list nor a clip
        // needs it.
        if (pending === 0 && !isClipUsingWindow()) capture.close()
      }
    },

    reported({ requestId, microphones, cameras }: Extract<CaptureReport, { type: 'devices' }>) {
      // Names are kept even when nobody waits anymore, so `cameraName` can still give them.
      for (const { id, label } of cameras) cameraNames.set(id, label)
      waiting.get(requestId)?.({ microphones, cameras })
    },

    /** Null for the default camera, and for one that was never listed. */
    cameraName: (cameraId: string) => cameraNames.get(cameraId) ?? null,
  }
}
