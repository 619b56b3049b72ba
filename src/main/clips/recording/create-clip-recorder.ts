// idle → starting → recording ⇄ paused → saving → saved or failed → idle
// A cancel or a failure while starting keeps nothing. Once it records, every ending but a cancel saves what there is.
import type { CaptureFailure, CaptureReport } from '../../../bridge/clips/capture-messages'
import type { Corner } from '../../../bridge/clips/clip-area'
import {
  type ClipPermission,
  type ClipRecorderState,
  type ClipStartAnswer,
  type ClipStartRequest,
  isClipOutcome,
  isClipRecording,
} from '../../../bridge/clips/clip-recording'
import { createListeners } from '../../../bridge/create-listeners'
import type { StartTimer } from '../../../bridge/time/start-timer'
import { errorMessage } from '../../backend/error-message'
import type { OnShutdown } from '../../backend/quit-hooks'
import { CLIP_COPY, writeFailureMessage } from './clip-copy'
import type { CaptureWindow } from './create-capture-window'
import { settingsPermissionFor } from './create-clip-permissions'
import { createDeviceLists } from './create-device-lists'
import { type PlanDeps, planClip } from './plan-clip'
import { discardTake, type SaveDeps, saveTake } from './save-take'
import { type ClipWriter, elapsedAt, newTake, prepareCommand, recordOf, type Take } from './take'

const COUNTDOWN_TICK_MS = 1000
/**
 * How long the page may take to say 'started' after the record command. After that the clock runs
 * without it.
 */
const FIRST_PICTURE_WAIT_MS = 5000
const STOP_WAIT_MS = 10_000
/** Saving must fit into the time that clips get before the app quits. */
const QUIT_STOP_WAIT_MS = 3000

const BUSY: ClipStartAnswer = { status: 'unavailable', message: CLIP_COPY.busy }

export type ClipRecorder = ReturnType<typeof createClipRecorder>

export type ClipRecorderDeps = PlanDeps &
  SaveDeps & {
    readonly capture: Pick<CaptureWindow, 'open' | 'send' | 'close'>
    readonly now: () => number
    readonly newId: () => string
    readonly later: StartTimer
    readonly onShutdown: OnShutdown
    /** Quits the app and opens it again. */
    readonly reopen: () => void
  }

type FailureReport = { readonly reason: CaptureFailure; readonly error?: string; readonly soundError?: string }

/** Owns the one clip that is being made: it drives the capture page, and writes the pieces that the page sends. */
export function createClipRecorder(deps: ClipRecorderDeps) {
  const { capture, files, index, platform, log, now, later, onShutdown } = deps
  const listeners = createListeners<ClipRecorderState>()
  let state: ClipRecorderState = { status: 'idle' }
  let current: Take | null = null
  // The removals of dropped clips that are still under way. `cancel` and the shutdown wait for
  // them.
  let discarding: Promise<unknown> = Promise.resolve()

  // `current` stays set while `saveTake` works, though the take is over by then. New starts are
  // therefore still refused, while reports and pieces from the page are no longer taken.
  const liveTake = () => (current && !current.over ? current : null)
  const isRunning = () => isClipRecording(state)
  // Listing devices uses the same window, so the lists must know when a clip holds it.
  const devices = createDeviceLists({ capture, later, isClipUsingWindow: () => liveTake() !== null })

  function setState(next: ClipRecorderState) {
    state = next
    listeners.notify(next)
  }

  async function start(request: ClipStartRequest): Promise<ClipStartAnswer> {
    if (current) return BUSY
    const planned = await planClip(request, devices.cameraName, deps)
    if (planned.status !== 'planned') return planned
    if (current) return BUSY // Another start won meanwhile.

    const take = newTake(planned.plan, deps.newId(), now())
    // Nothing is awaited between the check above and this line, so two starts that planned side by
    // side can't both get here.
    current = take
    // The countdown and the loading of the page run side by side, and `begin` waits for whichever
    // takes longer.
    countDown(take)
    capture.open().then(
      () => take.over || capture.send(prepareCommand(take)),
      (error) => fail(take, CLIP_COPY.couldNotStart, { step: 'open', error: errorMessage(error) }),
    )
    return { status: 'started' }
  }

  function countDown(take: Take) {
    // From 3 this publishes 3, 2, 1 and 0. No timer is set at 0, and `begin` may then go on.
    if (take.countdown > 0) {
      take.stopTimer = later(COUNTDOWN_TICK_MS, () => {
        take.countdown -= 1
        countDown(take)
      })
    }
    setState({ status: 'starting', countdown: take.countdown })
    begin(take)
  }

  /** Called when the countdown moves and when the page has prepared. The later of the two makes the file. */
  function begin(take: Take) {
    if (take.countdown > 0 || !take.prepared) return
    const record = recordOf(take, take.prepared)
    const makeFile = async () => {
      take.file = { name: record.file, writer: await files.create(record.file) }
      await index.add(record)
    }
    // The head of the chain in which the pieces queue up. The record command goes out only once
    // the file and its index entry exist, so the page has somewhere to send its first piece.
    take.writes = makeFile().then(
      () => sendRecord(take),
      (error) => fail(take, writeFailureMessage(error), { step: 'create', error: errorMessage(error) }),
    )
  }

  function sendRecord(take: Take) {
    // The clip may have been cancelled while its file was being made.
    if (take.over) return
    take.recordSentAt = now()
    // Takes over the timer slot of the countdown, which has run out by now, so `drop` has a single
    // timer to stop.
    take.stopTimer = later(FIRST_PICTURE_WAIT_MS, () => {
      log.warn('clips.first_picture_late', { id: take.id, sinceRecordMs: FIRST_PICTURE_WAIT_MS })
      running(take)
    })
    capture.send({ type: 'record' })
  }

  function running(take: Take) {
    // Both the 'started' report and the timer above lead here, and the first one moves the state
    // on, so the second does nothing. A 'started' that comes before the record command went out is
    // ignored too.
    if (state.status !== 'starting' || take.recordSentAt === null) return
    take.stopTimer()
    log.info('clips.recording', {
      id: take.id,
      kind: take.source.kind,
      container: take.prepared?.container,
      microphone: take.microphoneId !== null,
      computerSound: take.computerSound,
      firstPictureMs: Math.round(now() - take.pressedAt),
      sinceRecordMs: Math.round(now() - take.recordSentAt),
    })
    take.runningSince = now()
    publishClock(take)
  }

  function publishClock({ elapsedMs, runningSince, pictureHiddenSince }: Take) {
    // Listeners get the time added up so far and the moment the clock last began, so they can
    // count on by themselves between two states.
    const clock = { elapsedMs, ...(pictureHiddenSince !== null && { pictureHidden: true as const }) }
    setState(runningSince === null ? { status: 'paused', ...clock } : { status: 'recording', ...clock, runningSince })
  }

  function stopClock(take: Take) {
    // Has to come before `runningSince` is cleared, as the running stretch is counted from it.
    take.elapsedMs = elapsedAt(take, now())
    take.runningSince = null
  }

  function picture(take: Take, live: boolean) {
    const { id, source, pictureHiddenSince } = take
    // Skips a report that changes nothing, such as a live picture that was never hidden.
    if (!isRunning() || live === (pictureHiddenSince === null)) return
    if (pictureHiddenSince === null) log.warn('clips.picture_muted', momentOf(take))
    else log.info('clips.picture_unmuted', { id, kind: source.kind, mutedMs: Math.round(now() - pictureHiddenSince) })
    take.pictureHiddenSince = live ? null : now()
    publishClock(take)
  }

  function momentOf(take: Take) {
    return { id: take.id, kind: take.source.kind, elapsedMs: Math.round(elapsedAt(take, now())) }
  }

  function failed(take: Take, { reason, error, soundError }: FailureReport) {
    // Nothing is worth keeping yet, so the take is dropped, and the state names the permission
    // whose settings may help.
    if (state.status === 'starting') {
      const context = { step: 'prepare', reason, error, soundError }
      fail(take, CLIP_COPY.failure[reason], context, settingsPermissionFor(reason, platform))
    } else if (reason !== 'source-ended') {
      log.warn('clips.capture_failed', { id: take.id, reason, error, soundError })
      cutShort(take, CLIP_COPY.stoppedUnexpectedly)
    } else if (isRunning()) {
      // A source that ends by itself, such as a closed window, is an ordinary end: the clip is
      // saved without `failure` being set.
      take.pictureEnded = true
      log.info('clips.picture_ended', momentOf(take))
      void finish(take, null)
    }
  }

  async function write(take: Take, writer: ClipWriter, bytes: Uint8Array) {
    // Checked when the piece's turn comes, not when it arrived, since an earlier piece may have
    // failed or the clip been dropped meanwhile.
    if (take.over || take.hasWriteFailed) return
    try {
      await writer.write(bytes)
    } catch (error) {
      take.hasWriteFailed = true // A later piece would follow a gap.
      if (take.over) return
      const context = { step: 'write', error: errorMessage(error) }
      // The file exists a little before the state becomes 'recording', so a piece can fail while
      // the clip still counts as starting.
      if (state.status === 'starting') return fail(take, writeFailureMessage(error), context)
      log.error('clips.failed', { id: take.id, ...context })
      cutShort(take, writeFailureMessage(error))
    }
  }

  /** Saves what was written, and reports it as a failure. */
  function cutShort(take: Take, message: string) {
    // The first cause stands. A full disk isn't replaced by the page failure that may follow it.
    take.failure ??= message
    // When Done is already waiting for the page, this ends the wait at once, and `finish` below
    // returns the save already under way.
    take.endStopWait()
    void finish(take, null)
  }

  /** Without a stop wait the page isn't asked for its last pieces. Later callers share the first one's work. */
  function finish(take: Take, stopWaitMs: number | null): Promise<void> {
    take.finishing ??= stopAndSave(take, stopWaitMs)
    return take.finishing
  }

  async function stopAndSave(take: Take, stopWaitMs: number | null) {
    // Stopped first, so that the wait for the page and the disk doesn't count as clip time.
    stopClock(take)
    setState({ status: 'saving', elapsedMs: take.elapsedMs })
    if (stopWaitMs !== null) await stopPage(take, stopWaitMs)
    await take.writes
    // Set only after the queued writes, because `write` skips the pieces of a take that is over,
    // and the last ones would be lost.
    take.over = true
    capture.close()
    await take.writes // One more piece may have begun meanwhile.
    const outcome = await saveTake(take, deps)
    // Cleared before the outcome is published, so a listener that starts the next clip at once
    // isn't told that the recorder is busy.
    current = null
    setState(outcome)
  }

  function stopPage(take: Take, waitMs: number) {
    return new Promise<void>((resolve) => {
      const stopTimer = later(waitMs, () => {
        log.warn('clips.stop_unanswered', { id: take.id })
        resolve()
      })
      // In place before the stop command goes out, so that the answer, a failure or a lost window
      // can each end the wait and clear its timer.
      take.endStopWait = () => {
        stopTimer()
        resolve()
      }
      capture.send({ type: 'stop' })
    })
  }

  function fail(take: Take, message: string, context: object, permission: ClipPermission | null = null) {
    // A take that was dropped or saved already has its outcome, and a late error must not replace
    // it.
    if (take.over) return
    log.error('clips.failed', { id: take.id, ...context })
    drop(take, { status: 'failed', message, clip: null, ...(permission && { permission }) })
  }

  function drop(take: Take, next: ClipRecorderState) {
    // Must come before the window is closed: closing it while it loads rejects `open`, which calls
    // `fail` again for this take.
    take.over = true
    take.stopTimer()
    capture.send({ type: 'cancel' })
    capture.close()
    current = null
    // Isn't awaited, so the new state shows at once. Joined to the earlier removals, so that
    // waiting for this promise covers them all.
    discarding = Promise.all([discarding, discardTake(take, deps)])
    setState(next)
  }

  /** It also dismisses an outcome. A clip that is being saved stays. */
  async function cancel() {
    if (isClipOutcome(state)) return setState({ status: 'idle' })
    if (!current || state.status === 'saving') return
    log.info('clips.cancelled', { id: current.id })
    drop(current, { status: 'idle' })
    await discarding
  }

  async function end(stopWaitMs: number) {
    // A clip that hasn't begun is cancelled, and one that records is saved. If it is being saved
    // already, this only waits for that save, and the stop wait given here has no effect.
    if (current) await (state.status === 'starting' ? cancel() : finish(current, stopWaitMs))
  }

  onShutdown(async () => {
    await end(QUIT_STOP_WAIT_MS)
    await discarding // Or the next start would keep a cancelled clip as one that a crash cut off.
  })

  function followReport(take: Take, report: Exclude<CaptureReport, { type: 'devices' }>) {
    switch (report.type) {
      case 'prepared':
        // A second 'prepared' would go through `begin` again and make the file twice.
        if (take.prepared) return
        take.prepared = report
        return begin(take)
      case 'started':
        return running(take)
      case 'stopped':
        return take.endStopWait()
      case 'picture':
        return picture(take, report.live)
      case 'notice':
        if (take.notices.has(report.notice)) return
        take.notices.add(report.notice)
        return log.warn('clips.capture_notice', { id: take.id, notice: report.notice, error: report.error })
      case 'failed':
        return failed(take, report)
    }
  }

  /** The take that may be given the screen right now. */
  const displayTake = () => (state.status === 'starting' && current?.source.kind !== 'camera' ? current : null)

  return {
    getState: () => state,
    onStateChanged: listeners.add,
    current: (): Pick<Take, 'source' | 'bubbleCameraId' | 'area'> | null => liveTake(),
    listDevices: devices.list,
    cameraName: devices.cameraName,

    start,
    cancel,
    done: () => end(STOP_WAIT_MS),
    pause() {
      if (!current || state.status !== 'recording') return
      // The page is told before the clock stops, and `publishClock` then reports 'paused' because
      // `runningSince` is null.
      capture.send({ type: 'pause' })
      stopClock(current)
      publishClock(current)
    },
    resume() {
      if (!current || state.status !== 'paused') return
      capture.send({ type: 'resume' })
      // Starts a new stretch on top of `elapsedMs`, so the pause itself isn't counted.
      current.runningSince = now()
      publishClock(current)
    },
    setBubbleCorner(corner: Corner) {
      const take = liveTake()
      // The corner matters only for a window clip with a camera bubble, and the page hears of it
      // only when it changes.
      if (take?.source.kind !== 'window' || !take.bubbleCameraId || take.bubbleCorner === corner) return
      take.bubbleCorner = corner
      capture.send({ type: 'bubble-corner', corner })
    },
    quitAndReopen() {
      if (current) throw new Error('A clip is being recorded')
      log.info('clips.reopen_for_permission')
      deps.reopen()
    },
    grantedSource: () => displayTake()?.source ?? null,
    computerSoundGranted: () => displayTake()?.computerSound ?? false,
    /** Resolves when the piece is on disk, so that the page sends no faster than the disk takes it. */
    async captureChunk(bytes: Uint8Array) {
      const take = liveTake()
      // Without a file there is nowhere to write, so a piece that comes before the file is made is
      // dropped.
      if (!take?.file || bytes.length === 0) return
      const { writer } = take.file
      // Each piece waits for the one before it, which keeps them in order on disk. `write` catches
      // the disk's error itself, so a failed piece doesn't break the chain for `stopAndSave`,
      // which waits on it.
      take.writes = take.writes.then(() => write(take, writer, bytes))
      await take.writes
    },
    captureReport(report: CaptureReport) {
      const take = liveTake()
      // Device lists are answered with or without a clip, so they don't depend on a take.
      if (report.type === 'devices') devices.reported(report)
      else if (take) followReport(take, report)
    },
    captureGone() {
      const take = liveTake()
      if (!take) return
      if (state.status === 'starting') return fail(take, CLIP_COPY.couldNotStart, { step: 'gone' })
      // A lost page can't answer the stop command. The wait ends here and the save goes on with
      // the pieces that arrived.
      if (state.status === 'saving') return take.endStopWait()
      log.warn('clips.capture_gone', { id: take.id })
      cutShort(take, CLIP_COPY.stoppedUnexpectedly)
    },
  }
}
