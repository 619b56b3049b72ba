/*
 * Drives the capture page through its own command listener, over fake tracks and one fake
 * recorder, and checks what it sends and in which order. `capturePage` starts the page and returns
 * the levers: `command` gives an order and lets the promises settle, `handOut` plays a recorded
 * piece, and `record` goes as far as a running recording. `sent` holds pieces and reports in one
 * list, so their order can be compared, and `liveTracks` shows which devices are still held.
 */
import { expect, test, vi } from 'vitest'
import type { CaptureCommand, CaptureReport, PrepareCommand } from '../../../bridge/clips/capture-messages'
import type { CaptureMedia } from './browser-media'
import { runCapturePage } from './run-capture-page'

const DISPLAY = { kind: 'display', crop: null, bubble: null } as const
const PREPARE: PrepareCommand = { type: 'prepare', video: DISPLAY, microphoneId: 'mic', computerSound: false }

/**
 * A timer fires only after the waiting microtasks have run, so the promise chains of the page and
 * its fakes have advanced as far as they can.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))
/**
 * Gives back a function, so that the rejected promise is made only when the page asks, and isn't
 * left unhandled before that.
 */
const refuse = (name: string) => () => Promise.reject(new DOMException('Secret device name', name))

/** The page over fake devices. `sent` has its pieces and reports in the order in which main got them. */
function capturePage(overrides: Partial<CaptureMedia> = {}) {
  for (const level of ['warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {})
  // A track is in here from when it is handed out until its `stop` is called. A size of 0
  // therefore means that the page let go of each one.
  const liveTracks = new Set<EventTarget>()
  async function streamOf(kind: 'video' | 'audio') {
    const track: EventTarget = Object.assign(new EventTarget(), {
      stop: () => liveTracks.delete(track),
      getSettings: () => ({ width: 1000, height: 500, displaySurface: 'monitor' }),
    })
    liveTracks.add(track)
    const only = (wanted: string) => () => (kind === wanted ? [track] : [])
    return { getTracks: () => [track], getVideoTracks: only('video'), getAudioTracks: only('audio') }
  }
  const recorder = Object.assign(new EventTarget(), {
    state: 'recording',
    start() {},
    // The state changes before the event, and the event fires within the call. The page's stop
    // listener has run by the time `stop` returns.
    stop() {
      recorder.state = 'inactive'
      recorder.dispatchEvent(new Event('stop'))
    },
  })
  const media = {
    // Refuses only the request with sound, so by default a test that asks for computer sound sees
    // the page fall back to the picture alone.
    getDisplay: (withSound: boolean) => (withSound ? refuse('NotSupportedError')() : streamOf('video')),
    getCamera: refuse('NotFoundError'),
    getMicrophone: () => streamOf('audio'),
    combine: () => ({}),
    isTypeSupported: () => true,
    createRecorder: () => recorder,
    ...overrides,
  } as unknown as CaptureMedia // It has all that these tests reach.

  const sent: (number | CaptureReport)[] = []
  // The bytes go in one by one: a piece of 1 and 2 adds two numbers to `sent`.
  const chunk = vi.fn(async (bytes: Uint8Array) => void sent.push(...bytes))
  const onCommand = vi.fn((_listener: (command: CaptureCommand) => void) => () => {})
  runCapturePage({ onCommand, ready: async () => {}, chunk, report: async (report) => sent.push(report) }, media)

  async function command(next: CaptureCommand) {
    onCommand.mock.lastCall?.[0](next)
    await settle()
  }
  function handOut(...bytes: number[]) {
    const data = { size: bytes.length, arrayBuffer: async () => Uint8Array.from(bytes).buffer }
    recorder.dispatchEvent(Object.assign(new Event('dataavailable'), { data }))
  }
  async function record() {
    await command(PREPARE)
    await command({ type: 'record' })
    // Drops the "prepared" report, so a test sees only what follows the start. The fake recorder
    // fires no "start" event, so there is no "started" either.
    sent.length = 0
  }
  return { sent, chunk, liveTracks, command, handOut, record }
}

// A row has the refused thing, the change to the prepare command, the changed devices and the
// expected reports. The reports must match in number and order, but may have more fields than are
// listed.
test.each<[string, Partial<PrepareCommand>, Partial<CaptureMedia>, object[]]>([
  [
    'the computer’s sound and the bubble',
    { computerSound: true, video: { ...DISPLAY, bubble: { cameraId: 'c', corner: 'top-left', ratio: 0.3 } } },
    {},
    [
      { notice: 'computer-sound-unavailable', error: 'NotSupportedError' },
      { notice: 'camera-unavailable' },
      { type: 'prepared', container: 'mp4', size: { width: 1000, height: 500 } },
    ],
  ],
  [
    'the display',
    { computerSound: true },
    { getDisplay: (withSound) => refuse(withSound ? 'AbortError' : 'Not a name')() },
    [{ reason: 'display-refused', error: 'Error', soundError: 'AbortError' }],
  ],
  ['the camera', { video: { kind: 'camera', cameraId: 'c' } }, {}, [{ reason: 'camera-missing' }]],
  ['the microphone', {}, { getMicrophone: refuse('NotAllowedError') }, [{ reason: 'microphone-refused' }]],
])('reports a refusal of %s', async (_what, change, media, reports) => {
  const { sent, command } = capturePage(media)
  await command({ ...PREPARE, ...change })
  expect(sent).toMatchObject(reports)
})

test('a sound mix that can’t be made leaves the clip its microphone', async () => {
  const track = (label: string) =>
    Object.assign(new EventTarget(), { label, stop: vi.fn(), getSettings: () => ({ displaySurface: 'monitor' }) })
  const [picture, computer] = [track('picture'), track('computer')]
  const display = { getTracks: () => [picture], getVideoTracks: () => [picture], getAudioTracks: () => [computer] }
  const combine = vi.fn()
  const { sent, liveTracks, command } = capturePage({
    getDisplay: async () => display as unknown as MediaStream, // It has all that the page reads.
    mix() {
      throw new DOMException('No audio device', 'NotSupportedError')
    },
    combine,
  })
  await command({ ...PREPARE, computerSound: true })
  expect(sent).toMatchObject([{ notice: 'computer-sound-unavailable' }, { type: 'prepared' }])
  // The display here is the test's own and isn't in `liveTracks`, which leaves the microphone as
  // the only track there.
  expect(combine).toHaveBeenCalledWith([picture, ...liveTracks])
  expect(computer.stop).toHaveBeenCalled()
})

test('a microphone that goes away is reported, but not one that was let go', async () => {
  const { sent, liveTracks, command, record } = capturePage()
  await record()
  // A set keeps the order of insertion. The microphone is the second track only because the page
  // asks for the display first.
  const [, microphone] = liveTracks
  microphone?.dispatchEvent(new Event('ended'))
  expect(sent).toEqual([{ type: 'notice', notice: 'microphone-lost' }])
  await command({ type: 'cancel' })
  // The same event as before, but after the cancel it must add no second report.
  microphone?.dispatchEvent(new Event('ended'))
  expect(sent).toHaveLength(1)
})

test('"stopped" waits for a slow piece, and then nothing is held', async () => {
  const { sent, chunk, liveTracks, command, handOut, record } = capturePage()
  await record()
  const slow = vi.fn()
  chunk.mockImplementationOnce(() => new Promise((resolve) => slow.mockImplementation(resolve)))
  handOut(1)
  // An empty piece, which the page must skip: `chunk` isn't called for it.
  handOut()
  handOut(2)
  await command({ type: 'stop' })
  expect(sent).toEqual([])
  slow()
  await settle()
  expect([sent, liveTracks.size]).toEqual([[2, { type: 'stopped' }], 0])
})

test('sends nothing after a lost piece, and never calls that recording stopped', async () => {
  const { sent, chunk, command, handOut, record } = capturePage()
  await record()
  chunk.mockRejectedValueOnce(new Error('Gone'))
  handOut(1)
  handOut(2)
  // The stop is asked for before the failing send has had its turn. The failure must still turn
  // "asked-to-stop" into "broken", or a "stopped" would follow the report.
  await command({ type: 'stop' })
  expect(sent).toMatchObject([{ type: 'failed', reason: 'recorder-failed' }])
})

test('a cancel while devices are being asked for lets them go, and reports nothing', async () => {
  const { sent, liveTracks, command } = capturePage()
  // Both commands reach the page before any fake device has answered, so the cancel finds the
  // preparation half done.
  await Promise.all([command(PREPARE), command({ type: 'cancel' })])
  expect([sent, liveTracks.size]).toEqual([[], 0])
})
