/*
 * Runs the notch, its surface and the panel together against a fake helper. Messages go in through
 * `say` or `press`, each of which waits for pending work, and `view` reads the view that was last
 * sent to the helper. Windows, devices, permissions and sharing are stubs that a test can change
 * midway, and time moves only through `pass`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clipRecorderFor } from '../../../../tests/clip-recorder-for'
import { fakeSource } from '../../../../tests/fake-system'
import type { ClipShareChange } from '../../../bridge/clips/clip'
import type { ClipPermission, PermissionRecheck } from '../../../bridge/clips/clip-recording'
import { startTimer } from '../../../bridge/time/start-timer'
import type { ClipMessage, ShownClip } from '../../backend/clip-notch-protocol'
import { clipPanelSurface } from './clip-panel-surface'
import { createClipNotch } from './create-clip-notch'
import { createClipPanel } from './create-clip-panel'

const BOUNDS = { x: 0, y: 0, width: 1512, height: 982 }
/**
 * Just below 1, to catch a percentage that is rounded up to 100.
 */
const UPLOADING = { status: 'uploading', progress: 0.999, waiting: null } as const

/**
 * Even with 0 it lets promises settle, which the synchronous timer call would not.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms)
const windowOf = (id: string) => ({ id, name: id, app: null, preview: null, icon: null })

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** The panel, opened in the notch of a computer without a camera. */
async function openedNotch() {
  // Null stands for nothing missing. It is a mock so that a test can withhold a permission later.
  const missing = vi.fn(async (): Promise<ClipPermission | null> => null)
  const rig = clipRecorderFor({ permissions: { missing, message: () => 'Allow it' } })
  const { area, log } = rig
  // Held in an object, so that both window reads below see the ids a test puts in later.
  const open = { ids: ['plan', 'notes'] }
  const recorder = {
    ...rig.recorder,
    listWindows: vi.fn(async () => open.ids.map(windowOf)),
    // Separate from `listWindows`, so one read can fail while the other still tells which windows
    // are open.
    openWindowIds: async () => open.ids,
    listDevices: async () => ({ microphones: [], cameras: [] }),
    getComputerSound: () => ({ status: 'unavailable', message: 'Too old' }) as const,
    recheckPermission: (): PermissionRecheck => ({ status: 'reopen', message: 'Reopen it' }),
    openPermissionSettings: async () => {},
  }
  const messages = fakeSource<ClipMessage>({ type: 'clip-action', action: '' })
  const shares = fakeSource<ClipShareChange>({ clipId: '', share: UPLOADING, copied: false })
  const screenReader = fakeSource(false)
  const showClip = vi.fn<(clip: ShownClip | null) => void>()
  const notch = createClipNotch({
    recorder,
    area,
    native: { showClip, showClipPictures() {}, onClipMessage: messages.onStateChanged },
    sharing: {
      shareStateOf: () => ({ status: 'not-shared' }),
      share: async () => ({ status: 'uploading', share: UPLOADING }),
      // Refuses, so that pressing cancel leaves the upload as it is and gives a problem to show.
      cancelShare: () => Promise.reject(new Error('Refused')),
      onShareChanged: shares.onStateChanged,
    },
    placeNow: () => ({ screen: { id: 1, internal: true, bounds: BOUNDS, workArea: BOUNDS }, notched: true }),
    openClip: async () => {},
    log,
    later: startTimer,
  })
  const window = { show: vi.fn(), hide: vi.fn(), isShown: () => false, resize() {} }
  const surface = clipPanelSurface({
    native: notch,
    // As the helper never fails here, the screen reader alone decides between notch and window.
    nativeFailed: () => false,
    onNativeFailed() {},
    window,
    assistiveTech: screenReader.getState,
    onAssistiveTechChanged: screenReader.onStateChanged,
    log,
  })
  const panel = createClipPanel({ recorder, surface, registerShortcut: () => true, platform: 'darwin', log })
  // The panel is built on the surface, and the surface on the notch, so the notch can get its
  // panel only now. It has to have it before the panel opens.
  notch.attach(panel)
  panel.open()
  await pass()

  async function say(message: ClipMessage) {
    messages.push(message)
    await pass()
  }
  const press = (action: string) => say({ type: 'clip-action', action })
  // Undefined after the notch has been cleared with null, as well as before the first call.
  const view = () => showClip.mock.lastCall?.[0]?.view
  return { ...rig, recorder, missing, open, shares, screenReader, window, say, press, view }
}

test('refuses whatever its view does not offer', async () => {
  const { say, press, view, log, recorder } = await openedNotch()
  await say({ type: 'clip-source', source: 'window' })
  const before = view()
  await say({ type: 'clip-pick', row: 'window', option: 'secret' })
  await say({ type: 'clip-pick', row: 'camera', option: 'any' })
  await say({ type: 'clip-switch', row: 'computer-sound', on: true })
  await press('start')
  await press('done')
  // One for each request: a window that isn't listed, a camera without a row, a switch that is
  // blocked, a start with no window picked, and `done`, which a setup doesn't offer.
  expect(log.events.filter((event) => event.endsWith('_refused'))).toHaveLength(5)
  expect([view(), recorder.getState().status]).toEqual([before, 'idle'])
})

test('follows windows that close and open, and keeps its tiles when a new read fails', async () => {
  const { say, view, open, recorder } = await openedNotch()
  await say({ type: 'clip-source', source: 'window' })
  await say({ type: 'clip-pick', row: 'window', option: 'plan' })
  expect(view()).toMatchObject({ canStart: true })
  open.ids = ['notes', 'new']
  // Fails a single read, so the one after it succeeds again.
  recorder.listWindows.mockRejectedValueOnce(new Error('Busy'))
  await pass(1500)
  // The picked window `plan` has closed, so its tile is gone and nothing can start. The tile for
  // `new` needs the read that failed. There are four rows, as no bubble means no camera row.
  expect(view()).toMatchObject({ canStart: false, rows: [{ tiles: [{ id: 'notes' }] }, {}, {}, {}] })
  await pass(1500)
  expect(JSON.stringify(view())).toContain('"id":"new"')
})

test('a missing permission is checked again until it asks for a restart', async () => {
  const { press, view, missing } = await openedNotch()
  missing.mockResolvedValue('screen')
  await press('start')
  expect(view()).toMatchObject({ problem: 'Allow it', settings: 'Open System Settings', canStart: true })
  await pass(1000)
  expect(view()).toMatchObject({ problem: 'Reopen it', settings: 'Quit and reopen' })
  // Once a restart is asked for, checking again is pointless, so no timer may be left.
  expect(vi.getTimerCount()).toBe(0)
})

test('shares a saved clip, and begins the next one afresh', async () => {
  const { say, press, view, recorder, pageReady, shares, disk } = await openedNotch()
  // Differs from the default, so that the last check can tell a fresh setup from one that kept its
  // choices.
  await say({ type: 'clip-pick', row: 'microphone', option: 'none' })
  await press('start')
  pageReady()
  recorder.captureReport({ type: 'prepared', container: 'mp4' })
  await pass(8000)
  await recorder.captureChunk(Uint8Array.of(1))
  await press('done')
  await pass(10_000)

  await press('copy-link')
  await press('cancel-upload')
  // The refused cancel shows as a problem beside the upload, which still counts as running.
  expect(view()).toMatchObject({ status: 'Uploading… 99%', problem: 'That didn’t work. Try again.' })
  // The id is made during the test, so it is read back from the stored records.
  const [clipId = ''] = disk.records.keys()
  shares.push({ clipId, share: { status: 'shared', url: 'link' }, copied: true })
  expect(view()).toMatchObject({ status: 'Clip ready · link copied' })

  await press('new-clip')
  expect(view()).toMatchObject({ kind: 'clip-setup', rows: [{}, { value: 'Default microphone' }, {}] })
})

test('moves to the window while a screen reader runs', async () => {
  const { view, screenReader, window } = await openedNotch()
  screenReader.push(true)
  // The notch is emptied, and the window takes over the panel with the focus it was opened with.
  expect([view(), window.show.mock.calls]).toEqual([undefined, [[{ focus: true }]]])
  screenReader.push(false)
  // Back in the notch, the setup is sent again and the window is hidden just once.
  expect([view()?.kind, window.hide.mock.calls.length]).toEqual(['clip-setup', 1])
})
