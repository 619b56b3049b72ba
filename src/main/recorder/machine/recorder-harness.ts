/*
 * Drives a recorder by hand in tests: engine requests and token requests pile up in `requests` and
 * `tokenRequests` as open promises, and the test settles them in the order it likes. Events go the
 * other way, from `send` to the handler that the recorder gave to `start`. Time moves only through
 * `advance` of the fake clock, which the recorder's `now` and `schedule` both use. Settling a
 * request and advancing the clock both wait a real turn of the event loop, so await them before
 * looking at the state.
 */
import { setImmediate as nextTurn } from 'node:timers/promises'
import type { StartTimer } from '../../../bridge/time/start-timer'
import { fakeQuit } from '../../backend/fake-quit'
import type { Log } from '../../backend/logger'
import { createWorkspaceChoice } from '../../backend/workspace/create-workspace-choice'
import type { EngineEvent, RecordingEngine } from '../engine/recording-engine'
import type { CallToRecord, UploadAnswer } from '../upload-answer'
import { createRecorder } from './create-recorder'

export const SILENT: Log = { debug() {}, info() {}, warn() {}, error() {} }

/** A request to the engine that stays open until the test settles it. */
export type EngineRequest = {
  readonly name: 'start' | 'stop' | 'pause' | 'resume'
  readonly id: string
  readonly token?: string
  readonly accept: () => Promise<void>
  readonly refuse: () => Promise<void>
}
export type TokenRequest = {
  readonly call: CallToRecord
  readonly recordAnyway: boolean
  readonly answer: (answer: UploadAnswer) => Promise<void>
}

type HarnessOptions = { readonly onRequest?: (request: EngineRequest) => void; readonly titleWaitMs?: number }

/** For tests: a recorder whose engine, upload tokens and clock do nothing until the test says so. */
export function createRecorderHarness({ onRequest, titleWaitMs = 0 }: HarnessOptions = {}) {
  const clock = createFakeClock()
  const workspace = createWorkspaceChoice({ filePath: null, log: SILENT })
  const requests: EngineRequest[] = []
  const tokenRequests: TokenRequest[] = []
  // Drops events until the recorder calls `start`, so `send` before that does nothing.
  let onEvent: (event: EngineEvent) => void = () => {}
  let byHandNumber = 0

  // The request is stored and `onRequest` called before the caller gets its promise back, so a
  // test can settle a request from inside `onRequest`. Without that the promise stays open until
  // the test picks the request out of `requests`.
  const ask = (name: EngineRequest['name']) => (id: string, token?: string) =>
    new Promise<void>((resolve, reject) => {
      const request: EngineRequest = {
        name,
        id,
        token,
        // `resolve()` runs first, as the argument; `nextTurn` then waits one turn, in which the
        // promise callbacks that hang on the request can run. A second `accept` or a late `refuse`
        // changes nothing, since a promise settles once.
        accept: () => nextTurn(resolve()),
        refuse: () => nextTurn(reject(new Error('The engine refused'))),
      }
      requests.push(request)
      onRequest?.(request)
    })

  const sdk = {
    liveTranscript: true,
    inCallAgent: false,
    picksDevices: false,
    async start(handler: (event: EngineEvent) => void) {
      onEvent = handler
    },
    startRecording: ask('start'),
    stopRecording: ask('stop'),
    pauseRecording: ask('pause'),
    resumeRecording: ask('resume'),
    prepareByHandRecording: async () => `by-hand-${++byHandNumber}`,
    listAudioDevices: async () => [],
    async setAudioDevice() {},
    async requestPermission() {},
    shutdown: async () => onEvent({ type: 'stopped' }),
  } satisfies RecordingEngine

  const quit = fakeQuit()
  const recorder = createRecorder({
    ...quit.hooks,
    sdk,
    log: SILENT,
    workspace,
    now: () => new Date(clock.now()),
    schedule: clock.schedule,
    titleWaitMs,
    startsOnItsOwn: ({ meeting }) => meeting.title !== null,
    getUploadToken: (call, options) =>
      new Promise((resolve) => {
        const answer = (given: UploadAnswer) => nextTurn(resolve(given))
        tokenRequests.push({ call, recordAnyway: options?.recordAnyway ?? false, answer })
      }),
  })

  return {
    recorder,
    quit,
    sdk,
    workspace,
    clock,
    requests,
    tokenRequests,
    // Looks up `onEvent` at each call. Returning the variable itself would hand out the empty
    // function it holds before `start`.
    send: (event: EngineEvent) => onEvent(event),
  }
}

export function createFakeClock() {
  const timers = new Set<{ readonly dueAt: number; readonly run: () => void }>()
  let now = Date.parse('2026-03-02T09:00:00Z')

  const schedule: StartTimer = (ms, run) => {
    const timer = { dueAt: now + ms, run }
    timers.add(timer)
    // Cancelling a timer that already ran is harmless: it has left the set by then.
    return () => void timers.delete(timer)
  }

  /** Runs the timers that fall due, in order, and lets the promises of each settle. */
  async function advance(ms: number) {
    const endAt = now + ms
    // Sorts again on every round, because a callback may add or cancel timers. With
    // `advance(5000)`, a timer due at 4000 that schedules another 500 ms later sees that one run
    // too, at 4500; one scheduled 2000 ms later is due at 6000 and stays.
    for (;;) {
      const [next] = [...timers].sort((a, b) => a.dueAt - b.dueAt)
      if (!next || next.dueAt > endAt) break
      timers.delete(next)
      now = Math.max(now, next.dueAt)
      next.run()
      await nextTurn()
    }
    now = endAt
  }

  return { now: () => now, schedule, advance }
}
