/*
 * Drives the recorder through a harness with a fake engine, fake token requests and a clock that
 * moves on demand, and checks the state it shows. Requests to the engine and for tokens queue up
 * until a test answers them, so each scenario decides in which order answers, events and time
 * arrive. The helpers lead up to a signed-in recorder or a running recording, and the tests go on
 * from there through choosing a call, preparing, recording, signing out and quitting.
 */
import { setImmediate as nextTurn } from 'node:timers/promises'
import { describe, expect, test, vi } from 'vitest'
import type { LiveCallUpdate } from '../../../bridge/recorder/live-call'
import type { UploadRefusal } from '../upload-answer'
import { createRecorderHarness, type EngineRequest } from './recorder-harness'
import {
  BY_HAND_ANSWER_MS,
  BY_HAND_CHECK_IN_MS,
  START_LIMIT_MS,
  STOP_CONFIRM_MS,
  STOP_RETRY_MS,
} from './recorder-limits'
import { RECORDER_COPY } from './recorder-model'

const HALL = { id: 'hall', name: 'Hall' }

/**
 * Without a wait for titles, a call that has none is offered at once, which most scenarios rely
 * on.
 */
async function signedIn(titleWaitMs = 0) {
  const harness = createRecorderHarness({ titleWaitMs })
  const { recorder, requests, tokenRequests, send } = harness
  recorder.setActive(true)
  // Lets the start of the engine settle. Until then the state is "starting".
  await nextTurn()

  /** The oldest open request to the engine, which must be the one named. */
  function take(name: EngineRequest['name']) {
    const request = requests.shift()
    if (request?.name !== name) throw new Error(`Expected "${name}", but the engine got "${request?.name}"`)
    return request
  }
  // An empty queue is passed over without an error, so a token request that was never made shows
  // up in start() as a missing "start".
  const grantToken = (token = 'token') => tokenRequests.shift()?.answer({ ok: true, token, soundOnly: false })
  // Follows the real order: token, request to the engine, its acceptance, and then the event that
  // makes it a recording. The id comes from the request, so this works for calls and recordings by
  // hand alike.
  async function start() {
    await grantToken()
    const request = take('start')
    await request.accept()
    send({ type: 'recording-started', meetingId: request.id })
  }
  /** A call with a title starts on its own; one without is offered. */
  const report = (id: string, title: string | null, link?: string) =>
    send({ type: 'meeting-detected', meeting: { id, title, app: 'meet' }, link })

  return {
    ...harness,
    take,
    grantToken,
    start,
    report,
    refuseToken: (refusal: UploadRefusal) => tokenRequests.shift()?.answer(refusal),
    // Compares just the named fields, so a test can leave out what it isn't about.
    expectState: (state: object) => expect(recorder.getState()).toMatchObject(state),
  }
}

/**
 * The call has the id "a", and the recording by hand gets "by-hand-1". Events in the tests below
 * must use these ids to be matched.
 */
async function recording(how: 'call' | 'by hand' = 'call') {
  const app = await signedIn()
  if (how === 'call') app.report('a', 'Review')
  else await app.recorder.recordByHand()
  await app.start()
  return app
}

describe('choosing what to record', () => {
  test('records scheduled calls one after the other, each once, and pushes only what changed', async () => {
    const { recorder, report, start, send, expectState } = await signedIn()
    const pushed: string[] = []
    recorder.onStateChanged(({ status }) => pushed.push(status))
    report('a', 'Review')
    report('b', 'Planning')
    await start()
    // The same call again, and "b" before it, change nothing in the shown state, so the list holds
    // two entries and not four.
    report('a', 'Review')
    expect(pushed).toEqual(['preparing', 'recording'])

    // "a" is still open when its recording ends, yet the turn passes to "b". Once both were
    // recorded, the state is idle although neither call has closed.
    send({ type: 'recording-ended', meetingId: 'a' })
    expectState({ status: 'preparing', meeting: { id: 'b' } })
    await start()
    send({ type: 'recording-ended', meetingId: 'b' })
    expectState({ status: 'idle' })
  })

  test('offers any other call, and records a dismissed one after all', async () => {
    const { recorder, report, tokenRequests, expectState } = await signedIn()
    report('a', null)
    report('b', null)
    expectState({ status: 'call-detected', meeting: { id: 'a' } })
    // "b" waits behind "a", and a call can't be recorded while another one is on offer.
    expect(() => recorder.recordCall('b')).toThrow('That call cannot be recorded now')
    recorder.dismissCall('a')
    recorder.dismissCall('b')
    // Of the two dismissed calls, the later one is shown, and it can still be recorded.
    expectState({ status: 'skipped', meeting: { id: 'b' }, canRecord: true })
    expect(tokenRequests).toEqual([])
    recorder.recordCall('b')
    expectState({ status: 'preparing', meeting: { id: 'b' } })
  })

  // Both sides of the limit: after exactly 300,000 ms the link still counts as the dismissed call,
  // and one millisecond later it is a new one.
  test.each([
    { closedForMs: 300_000, status: 'idle' },
    { closedForMs: 300_001, status: 'call-detected' },
  ])('a dismissed call whose link comes back after $closedForMs ms: $status', async ({ closedForMs, status }) => {
    const { recorder, report, send, clock, expectState } = await signedIn()
    report('a', null, 'https://meet.example.com/abc')
    recorder.dismissCall('a')
    // An hour passes between the dismissal and the close, which shows that the limit runs from the
    // close.
    await clock.advance(3_600_000)
    send({ type: 'meeting-closed', meetingId: 'a' })
    await clock.advance(closedForMs)
    // Comes back under a new id, so the link is what ties it to the dismissed call.
    report('b', null, 'https://meet.example.com/abc')
    expectState({ status })
  })

  test.each([
    ['dismissed', null],
    ['stopped before its start', 'Review'],
  ])('once a call is %s, its second window is left alone and the next call starts', async (_name, title) => {
    const { recorder, report, expectState } = await signedIn()
    const room = 'https://meet.example.com/abc'
    report('a', title, room)
    report('a in the browser', title, room)
    // "b" shares the link as well but has another title, so being in the same room isn't enough to
    // be left alone.
    report('b', 'Planning', room)
    if (title) await recorder.stop()
    else recorder.dismissCall('a')
    expectState({ status: 'preparing', meeting: { id: 'b' } })
  })

  test('asks about a call only once its title had time to come', async () => {
    const { report, expectState } = await signedIn(4_000)
    report('a', null)
    expectState({ status: 'idle' })
    // The title arrives within the wait, and the call starts without waiting for the rest of it.
    report('a', 'Review')
    expectState({ status: 'preparing' })

    const other = await signedIn(4_000)
    vi.spyOn(other.clock, 'now').mockReturnValue(other.clock.now()) // A clock that is set back doesn't prolong the wait.
    other.report('b', null)
    await other.clock.advance(3_000)
    other.send({ type: 'meeting-closed', meetingId: 'b' })
    other.report('b', null)
    // By now 6,000 ms have passed since the first report but 3,000 since the second, and the
    // second counts. The last 1,000 ms complete its wait of 4,000.
    await other.clock.advance(3_000)
    other.expectState({ status: 'idle' })
    await other.clock.advance(1_000)
    other.expectState({ status: 'call-detected' })
  })

  // A room can host one meeting after another. The same title means the stopped call has come
  // back, while a new title means another meeting that deserves its own recording.
  test.each([
    { title: 'Review', status: 'idle' },
    { title: 'Planning', status: 'preparing' },
  ])('after "Review" was stopped, "$title" in the same room: $status', async ({ title, status }) => {
    const { recorder, report, send, expectState } = await signedIn()
    const room = 'https://meet.example.com/abc'
    report('a', 'Review', room)
    await recorder.stop()
    send({ type: 'meeting-closed', meetingId: 'a' })
    report('b', title, room)
    expectState({ status })
  })

  test('waits for every permission', async () => {
    const { report, send, expectState } = await signedIn()
    send({ type: 'permission', permission: 'microphone', granted: false })
    send({ type: 'permission', permission: 'accessibility', granted: false })
    report('a', 'Review')
    // The microphone was reported first but is listed second, so the order of the list doesn't
    // follow the order of the events.
    expectState({ status: 'needs-permission', missing: ['accessibility', 'microphone'] })
    send({ type: 'permission', permission: 'microphone', granted: true })
    // The call was held back, not dropped: the last grant starts it without a new report.
    send({ type: 'permission', permission: 'accessibility', granted: true })
    expectState({ status: 'preparing' })
  })
})

describe('preparing', () => {
  // For a plain refusal canRecord follows retry. A call that is recorded elsewhere counts as
  // skipped and not as failed.
  test.each<[UploadRefusal, object]>([
    [
      { ok: false, message: 'Offline', retry: true },
      { status: 'failed', message: 'Offline', canRecord: true },
    ],
    [
      { ok: false, message: 'Not allowed', retry: false },
      { status: 'failed', canRecord: false },
    ],
    [
      { ok: false, recordedElsewhere: 'Idris records it' },
      { status: 'skipped', canRecord: false, notetaker: null },
    ],
  ])('a refused token %j', async (refusal, state) => {
    const { recorder, report, refuseToken, send, expectState } = await signedIn()
    report('a', 'Review')
    await refuseToken(refusal)
    expectState(state)
    // None of these refusals came from a notetaker, so there is nothing to override, even where a
    // normal retry is allowed.
    expect(() => recorder.recordAnyway('a')).toThrow('That call cannot be recorded now')
    send({ type: 'meeting-closed', meetingId: 'a' })
    expectState({ status: 'idle' })
  })

  test('"record anyway" survives the question for a workspace', async () => {
    const { recorder, report, refuseToken, workspace, tokenRequests, expectState } = await signedIn()
    report('a', 'Review')
    await refuseToken({ ok: false, notetakerRecording: { canRecordAnyway: true }, message: 'The notetaker' })
    expectState({ status: 'skipped', notetaker: { canRecordAnyway: true } })
    recorder.recordAnyway('a')
    await refuseToken({ ok: false, chooseFrom: [HALL] })
    expectState({ status: 'needs-workspace', workspaces: [HALL] })
    // A choice made outside the recorder is enough here, because "a" is an open call. A recording
    // by hand would need the answer itself, as the next test shows.
    workspace.choose(HALL.id)
    // The refused requests have left the queue, so the one that remains was made after the choice
    // and still carries the flag.
    expect(tokenRequests).toMatchObject([{ call: { meeting: { id: 'a' } }, recordAnyway: true }])
  })

  test('only the answer to its own question starts a recording by hand', async () => {
    const { recorder, refuseToken, workspace, tokenRequests, expectState } = await signedIn()
    await recorder.recordByHand()
    await refuseToken({ ok: false, chooseFrom: [HALL] })
    // Arrives as a choice and not as an answer, so the waiting request is dropped. It isn't kept
    // for later either: the second half has to begin with a new recordByHand.
    workspace.choose(HALL.id) // To see an inbox.
    expectState({ status: 'idle' })
    expect(tokenRequests).toEqual([])

    await recorder.recordByHand()
    await refuseToken({ ok: false, chooseFrom: [HALL] })
    recorder.chooseWorkspace(HALL.id)
    expectState({ status: 'preparing' })
    expect(tokenRequests).toHaveLength(1)
  })

  test('a silent engine fails the attempt, is told to stop, and holds back no later call', async () => {
    const { recorder, report, grantToken, take, clock, expectState } = await signedIn()
    await recorder.recordByHand()
    await grantToken()
    // Accepting the request is not a start. The limit waits for "recording-started", which doesn't
    // come here.
    await take('start').accept()
    await clock.advance(START_LIMIT_MS)
    expectState({ status: 'failed', message: RECORDER_COPY.startFailed })
    // The refusal must not leave the recorder waiting for the abandoned start: the next call is
    // prepared right away.
    await take('stop').refuse()
    report('a', 'Review')
    expectState({ status: 'preparing', meeting: { id: 'a' } })
  })

  // Both people are in the same call, so the two starts carry the same id and can't be told apart
  // by it. What counts is whether the current attempt has asked the engine yet.
  test.each(['before', 'after'])("one person's start that comes %s the next one's token is stopped", async (when) => {
    const { recorder, report, grantToken, take, send, requests, expectState } = await signedIn()
    report('a', 'Review')
    await grantToken('first person')
    await take('start').accept()
    recorder.setActive(false, 'asked')
    recorder.setActive(true)

    if (when === 'after') await grantToken('second person')
    send({ type: 'recording-started', meetingId: 'a' })
    if (when === 'before') await grantToken('second person')
    expectState({ status: 'preparing' })
    // The one request is the stop. In both orders the second person's token is held until the
    // first recording has ended.
    expect(requests).toHaveLength(1)
    await take('stop').accept()
    expect(requests).toEqual([]) // Its end is still to come, and must not count for the next recording.
    send({ type: 'recording-ended', meetingId: 'a' })
    expect(take('start').token).toBe('second person')
    send({ type: 'recording-started', meetingId: 'a' })
    expectState({ status: 'recording' })
  })

  test('keeps trying to stop a recording that nobody waits for, and starts no other meanwhile', async () => {
    const { recorder, report, take, send, clock, tokenRequests, expectState } = await signedIn()
    // No attempt exists, so this start is a stray and is stopped at once.
    send({ type: 'recording-started', meetingId: 'stray' })
    await take('stop').refuse()
    report('a', 'Review')
    await expect(recorder.recordByHand()).rejects.toThrow('can only start while nothing else is recorded')
    // Neither the scheduled call nor the recording by hand got as far as asking for a token.
    expect(tokenRequests).toEqual([])
    await clock.advance(STOP_RETRY_MS)
    await take('stop').accept()
    // The stray counts as ended once this time is over, and "a", which was held back, starts by
    // itself.
    await clock.advance(STOP_CONFIRM_MS) // The engine never reports the end.
    expectState({ status: 'preparing', meeting: { id: 'a' } })
  })
})

describe('recording', () => {
  test('shows the notice and lost media, but nothing as lost while paused', async () => {
    const { recorder, send, take, expectState } = await recording()
    send({ type: 'notice', meetingId: 'a', status: 'sent' })
    // Must not wipe out the "sent" before it.
    send({ type: 'notice', meetingId: 'a', status: 'cancelled' })
    send({ type: 'media', meetingId: 'a', media: 'video', capturing: false })
    expectState({ notice: 'sent', lost: 'picture' })
    send({ type: 'media', meetingId: 'a', media: 'audio', capturing: false })
    // The picture is still missing too, but lost sound is the graver loss and is shown instead.
    expectState({ lost: 'sound' })

    // pause() settles when the engine answers, so the call and the answer have to be awaited
    // together. Awaiting the first alone would hang. The array runs in order, which puts the
    // request in the queue before take looks for it.
    await Promise.all([expect(recorder.pause()).rejects.toThrow(), take('pause').refuse()])
    expectState({ paused: false })
    await Promise.all([recorder.pause(), take('pause').accept()])
    // Neither medium has come back. The loss is merely not shown, since a paused recording isn't
    // expected to capture.
    expectState({ paused: true, lost: null })
  })

  test('pushes the lines of its own call, and names the speakers of a recording by hand', async () => {
    const { recorder, send } = await recording('by hand')
    const updates: LiveCallUpdate[] = []
    recorder.onLiveChanged((update) => updates.push(update))
    const line = { id: '1', startedAt: 0, text: 'Hello', speaker: 'Host', final: true }
    // A line of some other call. The exact comparison at the end would fail if it got through.
    send({ type: 'transcript', meetingId: 'another', line })
    send({ type: 'transcript', meetingId: 'by-hand-1', line })
    send({ type: 'recording-ended', meetingId: 'by-hand-1' })
    expect(updates).toEqual([
      { type: 'line', line: { ...line, speaker: 'You' } },
      { type: 'reset', live: null },
    ])
  })

  test('ends when a stop is never confirmed', async () => {
    const { recorder, take, clock, expectState } = await recording()
    await Promise.all([recorder.stop(), take('stop').accept()])
    // An accepted stop is a promise, not an end: the state stays "recording" until the engine
    // reports the end or the time to confirm it runs out.
    expectState({ status: 'recording', stopping: true })
    await clock.advance(STOP_CONFIRM_MS)
    // "a" is still open and has a title, but it was recorded already and doesn't start again.
    expectState({ status: 'idle' })
  })

  test('a restart of the engine loses the recording, and its end makes the recorder unavailable', async () => {
    const { recorder, quit, send, expectState } = await recording()
    send({ type: 'restarting' })
    // The restart made the recorder forget its calls, so there is none left to record and
    // canRecord is false.
    expectState({ status: 'failed', message: RECORDER_COPY.restarted, canRecord: false })
    expect(recorder.getLive()).toBeNull()
    await quit.shutDown()
    // The failure from the restart gives way, because a stopped engine matters more than a lost
    // recording.
    expectState({ status: 'unavailable' })
  })

  test('a recording by hand checks in, goes on when kept, and stops without an answer', async () => {
    const { recorder, take, send, clock, expectState } = await recording('by hand')
    await clock.advance(BY_HAND_CHECK_IN_MS)
    expectState({ stopsAt: new Date(clock.now() + BY_HAND_ANSWER_MS).toISOString() })
    // Withdraws the announced stop and begins a full new period, counted from this moment.
    recorder.keepRecording()
    // One millisecond short of the second check-in, so no stop is announced yet.
    await clock.advance(BY_HAND_CHECK_IN_MS - 1)
    expectState({ stopsAt: null, stopping: false })

    // The 1 brings the second check-in, and the rest lets its time to answer run out, which leads
    // to a stop.
    await clock.advance(1 + BY_HAND_ANSWER_MS)
    // No person is there to try again, so the recorder repeats a refused stop by itself after
    // STOP_RETRY_MS.
    await take('stop').refuse()
    await clock.advance(STOP_RETRY_MS)
    await take('stop').accept()
    send({ type: 'recording-ended', meetingId: 'by-hand-1' })
    expectState({ status: 'skipped', message: RECORDER_COPY.noAnswer, canRecord: false })
  })

  test('a check-in that fell due during a stop is made when that stop fails', async () => {
    const { recorder, take, clock, expectState } = await recording('by hand')
    // The expectation is attached right away, so the rejection finds a handler whenever it comes.
    const stopped = expect(recorder.stop()).rejects.toThrow()
    // The check-in falls due while the stop is open. Lost at this point, it would leave a
    // recording running that nobody is asked about.
    await clock.advance(BY_HAND_CHECK_IN_MS)
    await Promise.all([stopped, take('stop').refuse()])
    expectState({ stopping: false, stopsAt: expect.any(String) })
  })
})

describe('signing out', () => {
  test('a lost sign-in keeps the recording; signing out on top of it stops it', async () => {
    const { recorder, take, send, requests, expectState } = await recording()
    // "lost" is a sign-in that ended by itself and "asked" a sign-out by the person. The first
    // sends the engine nothing.
    recorder.setActive(false, 'lost')
    expectState({ status: 'recording', signedOut: true })
    expect(requests).toEqual([])

    recorder.setActive(false, 'asked')
    await take('stop').refuse()
    // After the refusal the recording goes on, still marked as signed out, and a second sign-out
    // can try again.
    expectState({ status: 'recording', signedOut: true, stopping: false })
    recorder.setActive(false, 'asked')
    await take('stop').accept()
    send({ type: 'recording-ended', meetingId: 'a' })
    expectState({ status: 'off', signedOutDuring: 'stopped' })
  })

  test('the next person neither sees a recording that still stops, nor has its call recorded again', async () => {
    const { recorder, take, send, requests, expectState } = await recording()
    recorder.setActive(false, 'asked')
    await take('stop').accept()
    // The stop was accepted, but its end hasn't been reported. The new person must see an idle
    // recorder all the same.
    recorder.setActive(true)
    expectState({ status: 'idle' })
    expect(recorder.getLive()).toBeNull()
    await take('stop').refuse() // It has stopped already.
    send({ type: 'recording-ended', meetingId: 'a' })
    expectState({ status: 'idle' })
    // "a" is still open and would start by its title, so an empty queue shows that it counts as
    // recorded across the sign-in.
    expect(requests).toEqual([])
  })

  test('a sign-out during a stop that fails still stops the recording', async () => {
    const { recorder, take, send, expectState } = await recording()
    const stopped = expect(recorder.stop()).rejects.toThrow()
    recorder.setActive(false, 'asked')
    await Promise.all([stopped, take('stop').refuse()])
    // The refusal answered the person's own stop. This second request carries out the sign-out,
    // which must not be lost along with the first.
    await take('stop').accept()
    send({ type: 'recording-ended', meetingId: 'a' })
    expectState({ status: 'off', signedOutDuring: 'stopped' })
  })

  // A refusal that may turn out differently for the next person is tried again at the next
  // sign-in. A call recorded elsewhere stays settled.
  test.each<[UploadRefusal, string]>([
    [{ ok: false, message: 'Sign in again', retry: false }, 'preparing'],
    [{ ok: false, chooseFrom: [HALL] }, 'preparing'],
    [{ ok: false, recordedElsewhere: 'Idris records it' }, 'idle'],
  ])('after %j, the next sign-in leads to %s', async (refusal, status) => {
    const { recorder, report, refuseToken, expectState } = await signedIn()
    // Has to stay dismissed through the new sign-in, or the last row would end in "call-detected"
    // and not in "idle".
    report('dismissed', null)
    recorder.dismissCall('dismissed')
    report('a', 'Review')
    await refuseToken(refusal)
    recorder.setActive(false, 'lost')
    recorder.setActive(true)
    expectState({ status })
  })
})

test('an engine that fails to start or to prepare says so in the state', async () => {
  const broken = createRecorderHarness()
  // Replaced before setActive, which is what starts the engine.
  broken.sdk.start = () => Promise.reject(new Error('No engine'))
  broken.recorder.setActive(true)
  expect(broken.recorder.getState()).toEqual({ status: 'starting' })
  await nextTurn()
  expect(broken.recorder.getState()).toEqual({ status: 'unavailable' })

  const { recorder, sdk, expectState } = await signedIn()
  sdk.prepareByHandRecording = () => Promise.reject(new Error('No sound'))
  await recorder.recordByHand()
  // recordByHand itself doesn't reject, and the failure is read from the state. The id is the
  // plain "by-hand", as the engine gave none.
  expectState({ status: 'failed', meeting: { id: 'by-hand' }, canRecord: false })
})

test('a quit that is called off starts the engine again, but only one that the quit stopped', async () => {
  const { quit, sdk, send, expectState } = await signedIn()
  sdk.shutdown = async () => {} // It reports its stop late.
  await quit.shutDown()
  quit.stayOpen()
  // The quit was called off before this stop was reported. The recorder still has to see that the
  // stop belongs to the quit, and start the engine again.
  send({ type: 'stopped' })
  await nextTurn()
  expectState({ status: 'idle' })

  // This time the engine stopped before the quit began, so staying open doesn't bring it back.
  send({ type: 'stopped' })
  await quit.shutDown()
  quit.stayOpen()
  expectState({ status: 'unavailable' })
})
