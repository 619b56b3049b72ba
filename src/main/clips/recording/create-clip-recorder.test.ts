/*
 * Drives the clip recorder through whole clips on fake timers, with the tests playing the part of
 * the capture page. `clipRecorderFor` supplies the recorder with its fake disk and windows, and
 * `recording` brings it to the point where one piece is written. The single tests each pin one
 * ending or refusal. The last test mixes random steps and then checks what must hold after any
 * order of events.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clipRecorderFor, SCREEN_REQUEST } from '../../../../tests/clip-recorder-for'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { seededRandom } from '../../../../tests/seeded-random'
import type { ClipStartRequest } from '../../../bridge/clips/clip-recording'
import { followBubble } from '../overlays/follow-bubble'
import { CLIP_COPY, writeFailureMessage } from './clip-copy'
import { createClipKeepAwake } from './create-clip-keep-awake'

const DISK_FULL = Object.assign(new Error('No space left'), { code: 'ENOSPC' })
const AREA_REQUEST: ClipStartRequest = { ...SCREEN_REQUEST, source: { kind: 'area' } }
const PART = { x: 100, y: 100, width: 500, height: 250 }

/**
 * Moves the fake clock and lets pending promises run. Without an argument it only does the latter.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms)

beforeEach(() => void vi.useFakeTimers({ now: 0 }))
afterEach(() => void vi.useRealTimers())

/** Records, with one piece written. */
async function recording(request = SCREEN_REQUEST, rig = clipRecorderFor()) {
  await rig.recorder.start(request)
  rig.pageReady()
  rig.recorder.captureReport({ type: 'prepared', container: 'mp4' })
  // Uses up the countdown. The 'prepared' report has come already, so the file is made when the
  // count reaches zero, and 'started' is heeded only after that.
  await pass(3000)
  rig.recorder.captureReport({ type: 'started' })
  await rig.recorder.captureChunk(Uint8Array.of(1))
  return rig
}

test('saves the time that ran, the last pieces, and each notice once', async () => {
  const { recorder, disk, commands } = await recording({ ...SCREEN_REQUEST, source: { kind: 'window', windowId: 'w' } })
  // These 2000 ms and the 500 ms after resuming make the 2500 ms of the saved clip; the minute
  // spent paused doesn't count.
  await pass(2000)
  recorder.captureReport({ type: 'picture', live: false })
  recorder.pause()
  expect(recorder.getState()).toEqual({ status: 'paused', elapsedMs: 2000, pictureHidden: true })
  await pass(60_000)
  recorder.resume()
  await pass(500)
  // The same notice comes twice, yet the saved state may carry one warning only.
  for (const _ of [1, 2]) recorder.captureReport({ type: 'notice', notice: 'computer-sound-unavailable' })
  const done = recorder.done()
  // This piece comes after Done but before 'stopped', while the recorder still waits for the page,
  // so it belongs in the file.
  void recorder.captureChunk(Uint8Array.of(2))
  recorder.captureReport({ type: 'stopped' })
  await done

  expect(recorder.getState()).toMatchObject({
    status: 'saved',
    clip: { durationMs: 2500, source: { kind: 'window', name: 'Plan' } },
    warnings: [CLIP_COPY.computerSoundOnMac],
  })
  expect([...disk.files.values()]).toEqual([[1, 2]])
  expect(commands.map(({ type }) => type)).toEqual(['prepare', 'record', 'pause', 'resume', 'stop'])
})

test('a full disk keeps what was written, and nothing after the gap', async () => {
  const { recorder, disk } = await recording()
  // Fails a single disk operation. Piece 2 is lost to it, and piece 3 has to be dropped although
  // the disk would take it again, or the file would have a gap.
  vi.spyOn(disk, 'before').mockRejectedValueOnce(DISK_FULL)
  for (const piece of [2, 3]) void recorder.captureChunk(Uint8Array.of(piece))
  await pass()
  expect(recorder.getState()).toMatchObject({ status: 'failed', message: writeFailureMessage(DISK_FULL), clip: {} })
  expect([...disk.files.values()]).toEqual([[1]])
})

test('a last piece that is lost after Done is not reported as a success', async () => {
  const { recorder } = await recording()
  const done = recorder.done()
  // The clip is already being saved when this comes. The save goes on, but its outcome has to turn
  // into a failure that still holds the clip.
  recorder.captureReport({ type: 'failed', reason: 'recorder-failed' })
  await done
  expect(recorder.getState()).toMatchObject({ status: 'failed', message: CLIP_COPY.stoppedUnexpectedly, clip: {} })
})

test('grants its source only while starting, and names the settings of a refusal', async () => {
  const { recorder } = clipRecorderFor()
  await recorder.start({ ...SCREEN_REQUEST, computerSound: true })
  expect([recorder.grantedSource()?.id, recorder.computerSoundGranted()]).toEqual(['source', true])
  recorder.captureReport({ type: 'failed', reason: 'display-refused' })
  expect(recorder.getState()).toMatchObject({ status: 'failed', permission: 'screen', clip: null })
  // A clip of the camera alone needs no display, so it gets neither a source nor the computer's
  // sound, even though the sound was requested.
  await recorder.start({ ...SCREEN_REQUEST, source: { kind: 'camera', cameraId: 'c' }, computerSound: true })
  expect([recorder.grantedSource(), recorder.computerSoundGranted()]).toEqual([null, false])
})

test('a page that never loads fails the clip, and one that never starts has its clock begun', async () => {
  const { recorder, pageReady } = clipRecorderFor()
  await recorder.start(SCREEN_REQUEST)
  // The limit that the capture window sets on loading, as no `pageReady` was sent.
  await pass(15_000)
  expect(recorder.getState()).toMatchObject({ status: 'failed', message: CLIP_COPY.couldNotStart })

  await recorder.start(SCREEN_REQUEST)
  pageReady()
  recorder.captureReport({ type: 'prepared', container: 'webm' })
  // Three seconds of countdown and then the five that the recorder waits for a first picture. The
  // page never says 'started', so the clock begins by itself.
  await pass(8000)
  expect(recorder.getState().status).toBe('recording')
  void recorder.done()
  // The page doesn't answer the stop either, so the full wait of Done runs out, and with no piece
  // written there is nothing to save.
  await pass(10_000)
  expect(recorder.getState()).toMatchObject({ status: 'failed', message: CLIP_COPY.nothingRecorded })
})

test('an area is fitted and cropped, and goes when its clip is cancelled or another kind starts', async () => {
  const rig = clipRecorderFor()
  const { recorder, area, areaWindow, commands } = rig
  area.pick()
  // An area without width counts as no area, so the start is refused before a clip exists.
  area.set({ ...PART, width: 0 })
  expect(await recorder.start(AREA_REQUEST)).toEqual({ status: 'unavailable', message: CLIP_COPY.noArea })
  area.set({ ...PART, width: 5000 })
  await recording(AREA_REQUEST, rig)
  // The numbers are shares of a screen 1000 wide and 500 high. x is 100 / 1000 = 0.1, and the
  // width of 5000 is cut to the 900 left beside it, so 0.9.
  expect(commands[0]).toMatchObject({ video: { crop: { x: 0.1, y: 0.2, width: 0.9, height: 0.5 } } })
  expect(areaWindow.shows).toBe('edge')
  await recorder.cancel()
  expect(areaWindow.shows).toBe('nothing')

  area.pick()
  await recorder.start(SCREEN_REQUEST)
  expect([areaWindow.shows, area.state().status]).toEqual(['nothing', 'none'])
})

test('device lists are answered by number, and the window closes after the last', async () => {
  const { recorder, pageReady, windows } = clipRecorderFor()
  const first = expect(recorder.listDevices()).rejects.toThrow('did not list')
  const second = recorder.listDevices()
  pageReady()
  await pass()
  const devices = { microphones: [], cameras: [{ id: 'c', label: 'Desk' }] }
  // Answers the second request only. The first stays open, which is why one window is still there
  // below, until its own limit rejects it.
  recorder.captureReport({ type: 'devices', requestId: 2, ...devices })
  expect(await second).toEqual(devices)
  expect([windows.size, recorder.cameraName('c')]).toEqual([1, 'Desk'])
  await pass(10_000)
  await first
  expect(windows.size).toBe(0)
})

test('random presses, reports and disk trouble never lose order, and leave nothing behind', async () => {
  for (let seed = FIRST_SEED; seed < FIRST_SEED + 40; seed++) {
    await walk(seed).catch((cause) => Promise.reject(new Error(`Seed ${seed} failed`, { cause })))
  }
}, 60_000)

async function walk(seed: number) {
  // The same seed gives the same walk, so the seed named in a failure is enough to replay it.
  const random = seededRandom(seed * 7919)
  const { recorder, quit, area, areaWindow, disk, windows, log, pageReady, crashPage } = clipRecorderFor()
  const held = { blocker: false, bubble: false }
  const hold = (change: Partial<typeof held>) => void Object.assign(held, change)
  const blocker = {
    // `hold` returns undefined, so `??` supplies the id that the caller expects.
    start: () => hold({ blocker: true }) ?? 1,
    stop: () => hold({ blocker: false }) ?? true,
    isStarted: () => held.blocker,
  }
  recorder.onStateChanged(createClipKeepAwake(blocker, log).follow)
  followBubble({
    recorder,
    bubble: { show: () => hold({ bubble: true }), hide: () => hold({ bubble: false }), isSender: () => false },
    currentScreen: () => ({ id: 1, bounds: PART, workArea: PART }),
  })
  // Slow and failing disk work lets cancels, crashes and new starts fall between the steps of a
  // write.
  disk.before = async () => {
    if (random() < 0.4) await new Promise((resolve) => setTimeout(resolve, random() * 1500))
    if (random() < 0.05) throw DISK_FULL
  }

  const keptIds = new Set<string>()
  // Counts clips that were started and haven't ended. The peak must be exactly 1: two starts at
  // once may never both win, and at least one must succeed for the walk to mean anything.
  let takes = 0
  let mostTakes = 0
  let wasBusy = false
  // Runs on across clips and wraps at 256 to fit a byte, so a lost or swapped piece shows up as a
  // jump in the file.
  let lastPiece = 0
  recorder.onStateChanged((state) => {
    if ('clip' in state && state.clip) keptIds.add(state.clip.id)
    const isBusy = !['idle', 'saved', 'failed'].includes(state.status)
    if (wasBusy && !isBusy) takes -= 1
    wasBusy = isBusy
  })
  async function start(request: ClipStartRequest) {
    if ((await recorder.start(request)).status === 'started') mostTakes = Math.max(mostTakes, ++takes)
  }
  function playPage() {
    // Sends everything a page would say in one go, whatever state the recorder is in, so many of
    // these reports come too early, twice or without a clip.
    pageReady()
    recorder.captureReport({ type: 'prepared', container: 'mp4' })
    recorder.captureReport({ type: 'started' })
    for (const _ of [1, 2]) void recorder.captureChunk(Uint8Array.of(++lastPiece % 256))
  }
  const rareSteps = [
    () => Promise.all([start(SCREEN_REQUEST), start(SCREEN_REQUEST)]),
    () => start({ ...SCREEN_REQUEST, bubbleCameraId: 'c' }),
    () => [area.pick(), area.set(PART), start(AREA_REQUEST)],
    recorder.pause,
    recorder.resume,
    recorder.done,
    recorder.cancel,
    crashPage,
    () => recorder.listDevices().catch(() => {}),
    () => recorder.captureReport({ type: 'stopped' }),
    () => recorder.captureReport({ type: 'failed', reason: random() < 0.5 ? 'source-ended' : 'recorder-failed' }),
  ]
  for (let step = 0; step < 150; step++) {
    void (random() < 0.6 ? playPage() : rareSteps[Math.floor(random() * rareSteps.length)]?.())
    await pass(random() < 0.3 ? 0 : random() * 2000)
  }
  await start(SCREEN_REQUEST) // It drops an area that waits for its clip.
  // Isn't awaited, because the shutdown may wait on timers that only the next line moves.
  void quit.shutDown()
  await pass(120_000)

  expect(mostTakes).toBe(1)
  expect({
    ...held,
    windows: windows.size,
    files: disk.openFiles,
    area: areaWindow.shows,
    timers: vi.getTimerCount(),
  }).toEqual({ blocker: false, bubble: false, windows: 0, files: 0, area: 'nothing', timers: 0 })
  // The index and the disk must hold just the clips that some outcome reported, in the same order.
  // A cancelled clip that stayed behind, or a saved one that went missing, fails here.
  expect([...disk.records.keys()]).toEqual([...keptIds])
  expect([...disk.files.keys()]).toEqual([...keptIds].map((id) => `${id}.mp4`))
  for (const pieces of disk.files.values()) {
    // Each byte must be one more than the byte before it, such as 254, 255, 0.
    expect(pieces).toEqual(pieces.map((_, place) => ((pieces[0] ?? 0) + place) % 256))
  }
}
