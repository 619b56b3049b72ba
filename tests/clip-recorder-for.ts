/*
 * Joins a real clip recorder, capture window and clip area to fake windows, a fake quit and a disk
 * made of maps. Commands to the pages collect in `commands`, and the test plays the pages' side
 * with `pageReady` and `crashPage`. The recorder's state also drives the area, whose visible form
 * can be read from `areaWindow`.
 */
import { EventEmitter } from 'node:events'
import type { BrowserWindow } from 'electron'
import type { CaptureCommand } from '../src/bridge/clips/capture-messages'
import type { ClipStartRequest } from '../src/bridge/clips/clip-recording'
import { startTimer } from '../src/bridge/time/start-timer'
import { fakeQuit } from '../src/main/backend/fake-quit'
import type { ClipRecord } from '../src/main/clips/library/clip-record'
import { createClipArea } from '../src/main/clips/overlays/create-clip-area'
import { createCaptureWindow } from '../src/main/clips/recording/create-capture-window'
import { type ClipRecorderDeps, createClipRecorder } from '../src/main/clips/recording/create-clip-recorder'
import { fakeLog } from './fake-system'

const BOUNDS = { x: 100, y: 0, width: 1000, height: 500 }

export const SCREEN_REQUEST: ClipStartRequest = {
  source: { kind: 'screen' },
  microphoneId: null,
  computerSound: false,
  bubbleCameraId: null,
}

/**
 * A clip recorder with its real capture window and area, over a disk in memory. Every operation of the disk first waits
 * for `disk.before`, which a test makes slow or failing. It needs fake timers.
 */
export function clipRecorderFor(overrides: Partial<ClipRecorderDeps> = {}) {
  const log = fakeLog()
  // Commands to all windows share this list, in the order they were sent.
  const commands: CaptureCommand[] = []
  const windows = new Set<ReturnType<typeof openWindow>>()
  const disk = {
    files: new Map<string, number[]>(),
    records: new Map<string, ClipRecord>(),
    openFiles: 0,
    // Looked up on `disk` at each operation, so a test can replace it at any time, even between
    // two writes.
    async before(_operation: 'create' | 'write' | 'add') {},
  }
  // Pages and clips count together: if one page was opened first, the next clip is `clip-2`.
  let lastId = 0

  function openWindow() {
    const send = (_channel: string, command: CaptureCommand) => void commands.push(command)
    const webContents = Object.assign(new EventEmitter(), { id: ++lastId, send })
    const window = Object.assign(new EventEmitter(), {
      webContents,
      // Being in `windows` is what makes a window alive, so `createWindow` must add it before
      // handing it out.
      isDestroyed: (): boolean => !windows.has(window),
      destroy() {
        // Removed before `closed` is emitted, so that listeners already see it as destroyed.
        windows.delete(window)
        window.emit('closed')
      },
    })
    return window
  }

  async function create(file: string) {
    // Waiting comes first, so a failure here leaves no file and no open handle behind.
    await disk.before('create')
    const bytes: number[] = []
    disk.files.set(file, bytes)
    // Goes up on create and down on close, so zero at the end of a test means that each opened
    // file was closed.
    disk.openFiles += 1
    return {
      get size() {
        return bytes.length
      },
      async write(piece: Uint8Array) {
        // If this rejects, none of the piece is stored and `size` stays as it was.
        await disk.before('write')
        bytes.push(...piece)
      },
      async close() {
        disk.openFiles -= 1
      },
    }
  }

  const capture = createCaptureWindow({
    createWindow() {
      const window = openWindow()
      windows.add(window)
      return window as unknown as BrowserWindow // It has all that the capture window uses.
    },
    // The recorder is made further down and needs `capture` itself. The arrow function reads it
    // only when a window is gone, by which time it must exist.
    onGone: () => recorder.captureGone(),
    log,
    later: startTimer,
  })
  const areaWindow = { shows: 'nothing' }
  const area = createClipArea({
    window: {
      showPicking: () => void Object.assign(areaWindow, { shows: 'picking' }),
      showEdge: () => void Object.assign(areaWindow, { shows: 'edge' }),
      hide: () => void Object.assign(areaWindow, { shows: 'nothing' }),
    },
    currentScreen: () => ({ id: 1, bounds: BOUNDS, workArea: BOUNDS }),
  })
  const quit = fakeQuit()
  // The overrides are spread last and replace whole members: a test that passes `files` must
  // supply all the functions it needs, since they aren't merged with these.
  const recorder = createClipRecorder({
    onShutdown: quit.hooks.onShutdown,
    capture,
    area,
    sources: {
      screenOf: async () => ({ kind: 'area', id: 'screen:1', name: 'Screen' }),
      resolve: async (choice) => ({ kind: choice.kind, id: 'source', name: 'Plan' }),
    },
    permissions: { missing: async () => null, message: (permission) => `Allow the ${permission}` },
    files: {
      create,
      remove: async (file) => void disk.files.delete(file),
      size: async () => null,
      flatten: async () => null,
    },
    index: {
      async add(record) {
        await disk.before('add')
        disk.records.set(record.id, record)
      },
      async update(id, change) {
        const record = { ...disk.records.get(id), ...change } as ClipRecord // Only what was added is updated.
        disk.records.set(id, record)
        return record
      },
      remove: async (id) => void disk.records.delete(id),
    },
    computerSound: { status: 'available' },
    platform: 'darwin',
    log,
    // Reads `Date` at each call, so fake timers that are installed later still take effect.
    now: () => Date.now(),
    newId: () => `clip-${++lastId}`,
    later: startTimer,
    reopen() {},
    ...overrides,
  })
  recorder.onStateChanged((state) => area.follow(state, recorder.current()?.source.kind === 'area'))

  // Goes through the windows that are open when the test calls the result, not those that were
  // open when it was made.
  const eachPage = (act: (page: EventEmitter & { id: number }) => void) => () => {
    for (const { webContents } of windows) act(webContents)
  }
  return {
    recorder,
    quit,
    area,
    areaWindow,
    commands,
    windows,
    disk,
    log,
    pageReady: eachPage(({ id }) => capture.pageReady(id)),
    crashPage: eachPage((page) => page.emit('render-process-gone', {}, { reason: 'crashed' })),
  }
}
