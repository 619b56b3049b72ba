/*
 * Drives the recorder through long random sequences of calls, presses, sign-in changes, engine
 * answers and passing time, and fails when what the recorder shows contradicts what the simulated
 * engine does. The simulation keeps its own books: a capture moves from `starting` to `running`
 * when its start is reported, and from `running` to `ending` when a stop is accepted. Some rules
 * are checked when a request arrives or a start is reported, the rest between two moves. Both
 * kinds of check add to one list of violations, whose first entry ends the history with its step
 * and seed.
 */
import { setImmediate as nextTurn } from 'node:timers/promises'
import { test } from 'vitest'
import { FIRST_SEED } from '../../../../tests/first-seed'
import { seededRandom } from '../../../../tests/seeded-random'
import type { UploadRefusal } from '../upload-answer'
import { createRecorderHarness, type EngineRequest } from './recorder-harness'
import { BY_HAND_ANSWER_MS, BY_HAND_CHECK_IN_MS, START_LIMIT_MS, STOP_RETRY_MS } from './recorder-limits'

const HISTORIES = 200
const STEPS = 200
const CALL_IDS = ['a', 'b']
const HALL = { id: 'hall', name: 'Hall' }
const REFUSALS: readonly UploadRefusal[] = [
  { ok: false, chooseFrom: [HALL] },
  { ok: false, message: 'Offline', retry: true },
  { ok: false, notetakerRecording: { canRecordAnyway: true }, message: 'The notetaker records it' },
]

/** One recording, as the engine knows it. */
type Capture = { token: string; request: EngineRequest; askedAt: number; wasAskedToStop?: true; stopsOwed: number }

test('random histories never record twice, unseen, past a stop or with the wrong token', async () => {
  for (let seed = FIRST_SEED; seed < FIRST_SEED + HISTORIES; seed++) {
    await walk(seed).catch((error) => {
      throw new Error(`${error.message} (run again with SEED=${seed})`, { cause: error })
    })
  }
})

/** Plays the engine, the platform and the person at random, and compares the state with what the engine really does. */
async function walk(seed: number) {
  // The choices below all draw from this one generator, so a seed replays its history only while
  // the number and order of the draws stay the same.
  const random = seededRandom(seed)
  const chance = (share: number) => random() < share
  // An empty list gives undefined here and in `takeAny`, which the callers treat as nothing to do.
  const pick = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)]
  const takeAny = <Item>(items: Item[]) => items.splice(Math.floor(random() * items.length), 1)[0]

  // `onRequest` uses the maps declared below, so the harness can't call it before they are
  // initialised.
  const { recorder, workspace, clock, requests, tokenRequests, send } = createRecorderHarness({ onRequest })
  /** What the engine is about to record, and what it records, by call. */
  const starting = new Map<string, Capture>()
  const running = new Map<string, Capture>()
  /** Accepted stops whose end the engine hasn't reported yet. */
  const ending = new Set<string>()
  const tokens = new Map<string, { callId: string; signIn: number }>()
  const signInOfRequest = new WeakMap<object, number>()
  // Holds captures instead of call ids, so a later recording of the same call doesn't count as
  // closed.
  const closed = new Set<Capture | undefined>()
  const lastStopOutAt = new Map<string, number>()
  const violations: string[] = []
  let isSignedIn = false
  /** Counts the changes of the sign-in. */
  let signIn = 0
  // Stays set after the recording ends, so it means something only together with a state of
  // `recording`.
  let shownCapture: Capture | undefined

  function onRequest(request: EngineRequest) {
    const { name, id, token = '' } = request
    const capture = running.get(id)
    if (name === 'stop' && capture) Object.assign(capture, { wasAskedToStop: true, stopsOwed: 0 })
    if (name !== 'start') return
    if (running.size > 0) violations.push('A start was asked during a recording')
    if (starting.has(id)) violations.push('A start was asked while an earlier one for the call was out')
    if (tokens.get(token)?.callId !== id) violations.push('A token was used for another call')
    if (tokens.get(token)?.signIn !== signIn) violations.push("A token was used under another person's sign-in")
    starting.set(id, { token, request, askedAt: clock.now(), stopsOwed: 0 })
    // An end event names only the call, so an end still due for the earlier recording would be
    // taken for the end of this one.
    ending.delete(id)
  }

  /** A reason to stop the recording that is shown. It is owed until a later request to stop reaches the engine. */
  function oweStop(id?: string) {
    const state = recorder.getState()
    const capture = state.status === 'recording' && (id ?? state.meeting.id) === state.meeting.id && shownCapture
    if (capture) capture.stopsOwed += 1
  }

  async function answerToken() {
    const request = takeAny(tokenRequests)
    if (!request) return
    const refusal = chance(0.2) && pick(REFUSALS)
    const token = `token-${tokens.size}`
    // The token belongs to the sign-in under which it was requested, not the one under which it is
    // answered: asked under 1 and answered under 3, it must not start anything. The fallback -1
    // matches no sign-in, as they count up from 0.
    tokens.set(token, { callId: request.call.meeting.id, signIn: signInOfRequest.get(request) ?? -1 })
    await request.answer(refusal || { ok: true, token, soundOnly: false })
  }

  async function answerEngine() {
    const request = requests.shift()
    if (!request) return
    const { name, id } = request
    const state = recorder.getState()
    // The recorder takes a refused stop of a closed call as accepted, trusting that the engine has ended it.
    const isClosed = state.status === 'recording' && state.meeting.id === id && closed.has(shownCapture)
    // Compares the request itself, because the start may have been reported or have run out of
    // time already. Such a start can't be refused any more and is accepted below.
    if (name === 'start' && starting.get(id)?.request === request && chance(0.15)) {
      starting.delete(id)
      return request.refuse()
    }
    if (name !== 'start' && !isClosed && chance(0.4)) return request.refuse()
    if (name === 'stop' && running.delete(id)) ending.add(id)
    await request.accept()
  }

  function reportStart() {
    const [id, capture] = pick([...starting]) ?? []
    if (!id || !capture) return
    starting.delete(id)
    running.set(id, capture)
    // A start that arrives while another recording is shown must not replace `shownCapture`.
    const wasRecording = recorder.getState().status === 'recording'
    send({ type: 'recording-started', meetingId: id })
    if (wasRecording || recorder.getState().status !== 'recording') return
    shownCapture = capture
    if (tokens.get(capture.token)?.signIn !== signIn) violations.push("Another person's recording is shown")
  }

  function reportEnd() {
    // Without an accepted stop to confirm, the engine sometimes ends a recording that nobody asked
    // it to end.
    const id = pick([...ending]) ?? (chance(0.1) ? pick([...running.keys()]) : undefined)
    if (!id) return
    ending.delete(id)
    running.delete(id)
    send({ type: 'recording-ended', meetingId: id })
  }

  function closeCall() {
    const id = pick(CALL_IDS) ?? ''
    // The debt comes before the event: the recorder may ask for the stop while it handles the
    // event, and only a request made after the debt clears it.
    oweStop(id)
    closed.add(running.get(id))
    send({ type: 'meeting-closed', meetingId: id })
  }

  function reportCall() {
    send({
      type: 'meeting-updated',
      meeting: { id: pick(CALL_IDS) ?? '', title: chance(0.6) ? 'Review' : null, app: null },
    })
  }

  function restartEngine() {
    if (!chance(0.2)) return
    for (const held of [starting, running, ending]) held.clear()
    for (const request of requests.splice(0)) void request.refuse()
    send({ type: 'restarting' })
  }

  function changeSignIn() {
    const signsIn = !isSignedIn || chance(0.5)
    const cause = !signsIn && chance(0.6) ? 'asked' : 'lost'
    if (cause === 'asked') oweStop()
    // Signing out counts too, so somebody who signs out under 1 comes back under 3, and tokens
    // from before are no longer valid.
    if (signsIn !== isSignedIn) signIn += 1
    isSignedIn = signsIn
    recorder.setActive(signsIn, cause)
  }

  /** Presses are often refused, which is all right: only their effects count. */
  function press() {
    const id = pick(CALL_IDS) ?? ''
    const stop = () => {
      oweStop()
      return recorder.stop()
    }
    const { recordCall, recordAnyway, dismissCall, recordByHand, keepRecording, pause, resume } = recorder
    const action = pick([stop, stop, recordCall, recordAnyway, dismissCall, recordByHand, keepRecording, pause, resume])
    // The async wrapper turns an error thrown at once, as by `recordCall`, into a rejection, so
    // that one catch covers both kinds.
    void (async () => action?.(id))().catch(() => {})
  }

  function chooseWorkspace() {
    // Changes the choice without `recorder.chooseWorkspace`, so it isn't marked as the answer to
    // the recorder's question.
    if (workspace.options().length > 0 && !workspace.get()) workspace.choose(HALL.id)
    else workspace.clear()
  }

  // Starts that would reach their limit are dropped before the clock moves, so none is reported
  // after the recorder has given it up.
  async function passTime() {
    const ms = pick([1_000, 1_000, STOP_RETRY_MS, START_LIMIT_MS, BY_HAND_ANSWER_MS, BY_HAND_CHECK_IN_MS]) ?? 0
    // This engine starts within the limit or never.
    for (const [id, { askedAt }] of starting) if (clock.now() + ms >= askedAt + START_LIMIT_MS) starting.delete(id)
    await clock.advance(ms)
  }

  function checkRunning() {
    const state = recorder.getState()
    for (const [id, capture] of running) {
      const isShown = state.status === 'recording' && state.meeting.id === id && capture === shownCapture
      const isStopOut = requests.some((request) => request.name === 'stop' && request.id === id)
      // After a refused stop, the recorder has STOP_RETRY_MS to ask again, counted from the last
      // step that saw a stop waiting.
      const isRetryDue = capture.wasAskedToStop && clock.now() - (lastStopOutAt.get(id) ?? 0) < STOP_RETRY_MS
      if (!isShown && !isStopOut && !isRetryDue) violations.push('A recording runs that nobody sees or tries to stop')
      // A stop that is still out hides the debt. If it is accepted, the capture leaves `running`;
      // if it is refused, the recorder must ask again for the reason that came meanwhile.
      if (isShown && capture.stopsOwed > 0 && !isStopOut) violations.push('A stop was lost')
      if (isShown && state.stopsAt && Date.parse(state.stopsAt) < clock.now() && !isStopOut && !isRetryDue) {
        violations.push('A recording runs on without an answer')
      }
    }
  }

  const person = [press, press, changeSignIn, chooseWorkspace, passTime]
  const engine = [reportCall, reportCall, closeCall, reportStart, reportStart, reportEnd, restartEngine]
  // Repeated entries are weights: of the 17 moves, three answer the engine's requests, so that
  // these rarely pile up.
  const moves = [...person, ...engine, answerToken, answerToken, answerEngine, answerEngine, answerEngine]
  changeSignIn()
  for (let step = 0; step < STEPS; step++) {
    // Lets the promise callbacks of the last move finish, so that the checks don't see a half-done
    // reaction.
    await nextTurn()
    // Must run before the next move, which may change `signIn`.
    for (const request of tokenRequests) if (!signInOfRequest.has(request)) signInOfRequest.set(request, signIn)
    for (const { name, id } of requests) if (name === 'stop') lastStopOutAt.set(id, clock.now())
    checkRunning()
    if (violations.length > 0) throw new Error(`${violations[0]} at step ${step}`)
    await pick(moves)?.()
  }
}
