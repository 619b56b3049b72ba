/*
 * Turns main's commands into a recorded clip: "prepare" opens the devices, "record" starts a
 * recorder on their stream, and "stop" or "cancel" ends it. Pieces leave through the `sends` queue
 * one after another, and the closing report queues behind them, so main hears of the end only
 * after the last piece. `recording` names the current recorder, and its listeners ignore events
 * once it is another or null. A recording's `status` decides which report, if any, its end gives.
 */
import type {
  CaptureApi,
  CaptureCommand,
  CaptureReport,
  ClipContainer,
  PrepareCommand,
} from '../../../bridge/clips/capture-messages'
import type { Corner } from '../../../bridge/clips/clip-area'
import { browserMedia, type CaptureMedia, type RecorderOptions } from './browser-media'
import { type Capture, captureErrorName, createCapture } from './create-capture'

const CLIP_MIME_TYPES = { mp4: 'video/mp4;codecs=avc1,mp4a.40.2', webm: 'video/webm;codecs=vp9,opus' }
const VIDEO_BITS_PER_SECOND = 4_000_000
const CHUNK_MS = 1000

type Recording = {
  readonly recorder: MediaRecorder
  /** "broken": it failed, which has been or will be reported. */
  status: 'running' | 'asked-to-stop' | 'broken'
  hasLostPiece: boolean
}

/** The whole page of the hidden capture window: it follows main's commands, and draws nothing. Returns its stop. */
export function runCapturePage(api: CaptureApi, media: CaptureMedia = browserMedia): () => void {
  let capture: Capture | null = null
  // Set only after a preparation has succeeded, and cleared with the devices. `record` refuses
  // without it.
  let prepared: { readonly stream: MediaStream; readonly container: ClipContainer } | null = null
  let recording: Recording | null = null
  let draggedCorner: Corner | null = null
  /** The pieces, and the reports that must not overtake them. It never rejects. */
  let sends = Promise.resolve()

  function report(message: CaptureReport) {
    api.report(message).catch((error) => console.error('clip capture: report failed', error))
  }

  function afterSends(run: () => void | Promise<void>) {
    // If `run` rejected, what is queued after it would be skipped. That is why `sendPiece` catches
    // its own errors.
    sends = sends.then(run)
  }

  function release() {
    capture?.release()
    capture = null
    prepared = null
  }

  async function prepare(command: PrepareCommand) {
    release()
    capture = createCapture({ media, report, onPictureEnded })
    // The corner is kept outside the capture, so one that was dragged earlier also holds for the
    // next capture.
    if (draggedCorner) capture.setCorner(draggedCorner)
    const ready = await capture.prepare(command)
    if (!ready) return
    const container = media.isTypeSupported(CLIP_MIME_TYPES.mp4) ? 'mp4' : 'webm'
    prepared = { stream: ready.stream, container }
    report({ type: 'prepared', container, ...(ready.size && { size: ready.size }) })
  }

  function onPictureEnded() {
    // The stop listener finds the status still "running" and reports "source-ended", after the
    // last piece. Without a recording there is no such listener, so the report is made below.
    if (recording) return stopRecorder(recording)
    release()
    afterSends(() => report({ type: 'failed', reason: 'source-ended' }))
  }

  function record() {
    if (!prepared) return report({ type: 'failed', reason: 'recorder-failed' })
    try {
      const recorder = media.createRecorder(prepared.stream, recorderOptions(prepared.container))
      // Must be set before the recorder starts, because the listeners compare themselves with
      // `recording` and would ignore their own events.
      recording = { recorder, status: 'running', hasLostPiece: false }
      follow(recording)
      recorder.start(CHUNK_MS)
    } catch (error) {
      console.error('clip capture: the recorder could not be made', error)
      recording = null
      report({ type: 'failed', reason: 'recorder-failed', error: captureErrorName(error) })
    }
  }

  /** A recording that is no longer the current one was cancelled, and stays silent. */
  function follow(followed: Recording) {
    const { recorder } = followed
    const isCurrent = () => recording === followed
    recorder.addEventListener('start', () => isCurrent() && report({ type: 'started' }))
    recorder.addEventListener('dataavailable', ({ data }) => {
      if (isCurrent() && data.size > 0) afterSends(() => sendPiece(followed, data))
    })
    recorder.addEventListener('error', (event) => {
      if (!isCurrent()) return
      console.error('clip capture: the recorder failed', event.error)
      // A recorder that fails also fires "stop". With this status, that listener releases the
      // devices but adds no second report.
      followed.status = 'broken'
      afterSends(() => report({ type: 'failed', reason: 'recorder-failed', error: captureErrorName(event.error) }))
    })
    recorder.addEventListener('stop', () => {
      if (!isCurrent()) return
      recording = null
      // The status is read when the queue gets here, not when the recorder stops. A piece that is
      // still waiting may fail first and make it "broken", and then no "stopped" is sent.
      afterSends(() => {
        release()
        if (followed.status === 'asked-to-stop') report({ type: 'stopped' })
        if (followed.status === 'running') report({ type: 'failed', reason: 'source-ended' })
      })
    })
  }

  /** After a lost piece nothing more is sent: the file would have a hole, where it now only ends early. */
  async function sendPiece(from: Recording, piece: Blob) {
    // Checked when the piece has its turn: if pieces 1, 2 and 3 are queued and 1 fails, 2 and 3
    // are dropped here.
    if (from.hasLostPiece) return
    try {
      await api.chunk(new Uint8Array(await piece.arrayBuffer()))
    } catch (error) {
      console.error('clip capture: a piece of video could not be sent', error)
      from.hasLostPiece = true
      from.status = 'broken'
      stopRecorder(from)
      report({ type: 'failed', reason: 'recorder-failed', error: captureErrorName(error) })
    }
  }

  function stop() {
    // Main gets its "stopped" even when the recorder has already ended, but still after the queued
    // pieces.
    if (!recording) return afterSends(() => report({ type: 'stopped' }))
    // A "broken" recording keeps its status, so that its failure isn't followed by "stopped".
    if (recording.status === 'running') recording.status = 'asked-to-stop'
    stopRecorder(recording)
  }

  function cancel() {
    const dropped = recording
    // Cleared before the recorder is stopped, so that its last piece and its "stop" event are
    // ignored.
    recording = null
    if (dropped) stopRecorder(dropped)
    release()
  }

  async function listDevices(requestId: number) {
    const devices = await media.listDevices().catch((error) => {
      console.error('clip capture: the microphones and cameras could not be listed', error)
      return { microphones: [], cameras: [] }
    })
    report({ type: 'devices', requestId, ...devices })
  }

  function onCommand(command: CaptureCommand) {
    switch (command.type) {
      case 'prepare':
        return void prepare(command)
      case 'record':
        return record()
      case 'pause':
        // A recorder throws when it is paused while inactive, so a late command is dropped.
        if (recording?.recorder.state === 'recording') recording.recorder.pause()
        return
      case 'resume':
        if (recording?.recorder.state === 'paused') recording.recorder.resume()
        return
      case 'stop':
        return stop()
      case 'cancel':
        return cancel()
      case 'bubble-corner':
        draggedCorner = command.corner
        return capture?.setCorner(command.corner)
      case 'list-devices':
        return void listDevices(command.requestId)
    }
  }

  const unsubscribe = api.onCommand(onCommand)
  api.ready().catch((error) => console.error('clip capture: main was not told the page is ready', error))
  return () => {
    unsubscribe()
    cancel()
  }
}

/** An MP4 piece ends only at a key frame. Without one every second, a crash would lose all since the last. */
function recorderOptions(container: ClipContainer): RecorderOptions {
  return {
    mimeType: CLIP_MIME_TYPES[container],
    videoBitsPerSecond: VIDEO_BITS_PER_SECOND,
    ...(container === 'mp4' && { videoKeyFrameIntervalDuration: CHUNK_MS }),
  }
}

function stopRecorder({ recorder }: Recording) {
  if (recorder.state !== 'inactive') recorder.stop()
}
