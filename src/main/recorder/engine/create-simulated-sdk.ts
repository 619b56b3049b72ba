/*
 * Plays the part of a recording engine with timers alone. `start` begins an endless round of
 * calls, each detected, titled and closed before the next is scheduled. A recording starts a talk
 * that sends the script word by word, each step scheduling the next, until the script ends or the
 * talk is no longer the current one. Waits go through `after`, so `shutdown` can cancel whatever
 * is pending.
 */
import type { RecorderMeeting } from '../../../bridge/recorder/recorder-state'
import { type StartTimer, startTimer } from '../../../bridge/time/start-timer'
import type { AudioDevice, EngineEvent, RecordingEngine } from './recording-engine'
import { PRETEND_DEVICES, PRETEND_HEADSET, SCRIPT, SIMULATED_CALL_TITLES, TIMING } from './simulated-data'

/** "windows" and "system" behave like the SDK on Windows and on macOS. */
export const SIMULATED_DEVICES = ['windows', 'unplugged', 'system', 'failing'] as const

export type SimulationOptions = {
  readonly losesPicture?: boolean
  readonly devices?: (typeof SIMULATED_DEVICES)[number]
  /** The calls get a generic title, so they are offered and not recorded at once. */
  readonly unscheduled?: boolean
  readonly app?: RecorderMeeting['app']
  /** The wait before each call. */
  readonly untilCallStartsMs?: number
}

/**
 * Compared by identity, not by `meetingId`: two recordings of the same meeting are two talks.
 */
type Talk = { readonly meetingId: string; readonly beganAt: number }
type Clock = { readonly now?: () => number; readonly schedule?: StartTimer }

/** An engine for development: calls come and go, and a recording talks through a script. It records nothing. */
export function createSimulatedSdk({
  losesPicture = false,
  devices = 'windows',
  unscheduled = false,
  app = 'meet',
  untilCallStartsMs = TIMING.untilCallStartsMs,
  now = Date.now,
  schedule = startTimer,
}: SimulationOptions & Clock = {}): RecordingEngine {
  // The cancel functions of the timers that have not yet run.
  const timers = new Set<() => void>()
  let send: (event: EngineEvent) => void = () => {}
  let callNumber = 0
  let byHandNumber = 0
  let currentTalk: Talk | null = null
  let isPaused = false

  function after(ms: number, run: () => void) {
    // `schedule` must not call back at once: `cancel` has no value until it returns, and reading
    // it earlier throws.
    const cancel = schedule(ms, () => {
      timers.delete(cancel)
      run()
    })
    timers.add(cancel)
  }

  function beginCall() {
    callNumber += 1
    const id = `simulated-call-${callNumber}`
    const title = unscheduled ? SIMULATED_CALL_TITLES.unscheduled : SIMULATED_CALL_TITLES.scheduled
    after(untilCallStartsMs, () => {
      // The title is held back at first, as the real facts of a window arrive bit by bit. A null
      // `app` leaves `platform` out.
      send({ type: 'meeting-detected', meeting: { id, title: null, app }, ...(app && { platform: app }) })
      after(TIMING.untilTitleShowsMs, () => send({ type: 'meeting-updated', meeting: { id, title, app } }))
      // The next call is scheduled only when this one closes, so calls don't overlap. With the
      // default timing the first is detected at 0:30 and closes at 10:30, and the second is
      // detected at 11:00.
      after(TIMING.callLengthMs, () => {
        send({ type: 'meeting-closed', meetingId: id })
        beginCall()
      })
    })
  }

  function beginRecording(meetingId: string) {
    currentTalk = { meetingId, beganAt: now() }
    // Kept apart from `currentTalk`, which may change while this talk's timers are waiting.
    const talk = currentTalk
    send({ type: 'recording-started', meetingId })
    after(TIMING.untilNoticeSentMs, () => send({ type: 'notice', meetingId, status: 'sent' }))
    if (losesPicture) {
      after(TIMING.untilPictureLostMs, () => send({ type: 'media', meetingId, media: 'video', capturing: false }))
      after(TIMING.untilPictureBackMs, () => send({ type: 'media', meetingId, media: 'video', capturing: true }))
    }
    sayLine(talk, 0)
  }

  function sayLine(talk: Talk, index: number) {
    const scripted = SCRIPT[index]
    // Past the last line the talk just falls silent; the recording goes on until it is stopped.
    if (!scripted) return
    const { meetingId } = talk
    const { speaker, text, raises } = scripted
    const secondsIn = () => Math.floor((now() - talk.beganAt) / 1000)
    // Id and start are fixed once, so every event of this line rewrites the same one.
    const line = { id: `${meetingId}-line-${index}`, startedAt: secondsIn(), speaker }
    const words = text.split(' ')

    function sayWords(count: number) {
      // Ends the chain of timers after a stop, a shutdown or a newer recording, even one with the
      // same meeting id.
      if (talk !== currentTalk) return
      // A pause asks again every 200 ms with the same count, so no word is lost or skipped.
      if (isPaused) return after(TIMING.perWordMs, () => sayWords(count))
      const final = count === words.length
      // Each event carries the text so far, not just the new word. The script's first line has
      // seven words and gives seven events, the last of them final.
      send({ type: 'transcript', meetingId, line: { ...line, text: words.slice(0, count).join(' '), final } })
      if (!final) return after(TIMING.perWordMs, () => sayWords(count + 1))
      if (raises) {
        send({ type: 'raised', meetingId, item: { ...raises, id: `${meetingId}-raised-${index}`, at: secondsIn() } })
      }
      after(TIMING.betweenLinesMs, () => sayLine(talk, index + 1))
    }
    sayWords(1)
  }

  // Throws for "system" and "failing", which makes both `listAudioDevices` and `setAudioDevice`
  // reject.
  function listDevices(): AudioDevice[] {
    if (devices === 'system') throw new Error('The pretend recorder uses the system’s own sound settings')
    if (devices === 'failing') throw new Error('The pretend recorder could not list its sound devices')
    const connected = PRETEND_DEVICES.filter(({ id }) => devices !== 'unplugged' || !PRETEND_HEADSET.includes(id))
    return connected.map((device) => ({ ...device }))
  }

  return {
    liveTranscript: true,
    inCallAgent: true,
    picksDevices: devices !== 'system',
    async start(onEvent) {
      send = onEvent
      beginCall()
    },
    startRecording: async (meetingId) => after(TIMING.untilRecordingStartsMs, () => beginRecording(meetingId)),
    async stopRecording(meetingId) {
      // Stopping another meeting leaves the current talk alone.
      if (currentTalk?.meetingId === meetingId) currentTalk = null
      // Otherwise a recording stopped during a pause would leave the next one silent.
      isPaused = false
      after(TIMING.untilRecordingStopsMs, () => send({ type: 'recording-ended', meetingId }))
    },
    async pauseRecording() {
      isPaused = true
    },
    async resumeRecording() {
      isPaused = false
    },
    async prepareByHandRecording() {
      byHandNumber += 1
      return `simulated-by-hand-${byHandNumber}`
    },
    listAudioDevices: async () => listDevices(),
    async setAudioDevice(deviceId, direction) {
      // The list is read even for a null id, so "system" and "failing" reject that too. A known id
      // with the wrong direction counts as not listed.
      const isListed = listDevices().some((device) => device.id === deviceId && device.direction === direction)
      if (deviceId !== null && !isListed) throw new Error('The pretend recorder has no such device')
    },
    async requestPermission() {},
    async shutdown() {
      currentTalk = null
      // This also drops a "recording-ended" still waiting to be sent; "stopped" is the last event.
      // The call counter stays, so a new start goes on with fresh ids.
      for (const cancel of timers) cancel()
      timers.clear()
      send({ type: 'stopped' })
    },
  }
}
