/*
 * Plays a recording SDK in memory: its methods check and update two maps, and report back through
 * one event emitter. A window must be known, through `openMeeting` or
 * `prepareDesktopAudioRecording`, before it can be recorded. Tests drive the other side through
 * `computer`, which shares the same maps and emitter.
 */
import { EventEmitter } from 'node:events'
import type { SdkEvents, SdkModule, SdkWindow } from '../../src/main/recorder/engine/sdk-module'

/** A recording SDK of our own for tests, loaded by its address like a real one. `computer` plays its surroundings. */
export function createRecordingSdk() {
  const events = new EventEmitter()
  // Windows stay here after a recording or the process ends, which lets `crash` report them again.
  const windows = new Map<string, SdkWindow>()
  /** The upload token of each window that is being recorded. */
  const recordings = new Map<string, string>()
  const emit = <Name extends keyof SdkEvents>(name: Name, payload: SdkEvents[Name]) => void events.emit(name, payload)

  function windowOf(windowId: string): SdkWindow {
    const window = windows.get(windowId)
    if (!window) throw new Error('No such window')
    return window
  }

  // Recordings are dropped without a `recording-ended`, and before the event, so a listener
  // already finds none.
  function exit(status: SdkEvents['shutdown']) {
    recordings.clear()
    emit('shutdown', status)
  }

  const sdk: SdkModule = {
    addEventListener: (name, listener) => void events.on(name, listener),
    async init({ acquirePermissionsOnStartup }) {
      for (const permission of acquirePermissionsOnStartup) emit('permission-status', { permission, granted: true })
    },
    async startRecording({ windowId, uploadToken }) {
      const window = windowOf(windowId)
      recordings.set(windowId, uploadToken)
      // Deferred, so that the caller's await finishes before the event arrives.
      setImmediate(() => emit('recording-started', { window }))
    },
    async stopRecording({ windowId }) {
      const window = windowOf(windowId)
      if (!recordings.delete(windowId)) throw new Error('That window is not being recorded')
      setImmediate(() => emit('recording-ended', { window }))
    },
    pauseRecording: async ({ windowId }) => void windowOf(windowId),
    resumeRecording: async ({ windowId }) => void windowOf(windowId),
    async prepareDesktopAudioRecording() {
      // No window is ever removed, so the size grows with each call and numbers don't repeat.
      const id = `desktop-audio-${windows.size}`
      windows.set(id, { id })
      return id
    },
    listDevices: async () => [
      { id: 'microphone', name: 'Microphone', direction: 'input' },
      { id: 'loopback', name: 'Loopback', direction: 'both' },
      { id: 'speakers', name: 'Speakers', direction: 'output' },
    ],
    async setDesktopAudioDevice() {},
    requestPermission: async (permission) => emit('permission-status', { permission, granted: true }),
    shutdown: async () => exit({ code: 1, signal: null }),
  }

  const computer = {
    emit,
    exit,
    recordings,
    openMeeting(window: SdkWindow) {
      // Stored before the event, because a listener may start recording at once.
      windows.set(window.id, window)
      emit('meeting-detected', { window })
    },
    /** The SDK's process dies, comes back by itself and reports the meetings again. */
    crash() {
      exit({ code: null, signal: 'SIGSEGV' })
      setImmediate(() => {
        for (const window of windows.values()) emit('meeting-detected', { window })
      })
    },
  }
  return { ...sdk, computer }
}

/**
 * Importers of the default share this one instance and its state.
 */
export default createRecordingSdk()
