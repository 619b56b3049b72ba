/*
 * Gathers one clip's tracks and combines them into a stream: the screen, window or camera first,
 * then the microphone, then the crop, the bubble and the computer's sound. Losing the picture or
 * being refused the microphone ends the capture through one failure path, while trouble with the
 * bubble or the computer's sound only sends a notice. The steps share a list of what must be
 * stopped and a flag that silences reports. Release can come while a device is still being asked
 * for, so what arrives late has to be stopped as well.
 */
import {
  CAPTURE_ERROR_NAME,
  type CaptureBubble,
  type CaptureReport,
  MAX_VIDEO_SIDE,
  type PrepareCommand,
} from '../../../bridge/clips/capture-messages'
import type { Corner, Rect, Size } from '../../../bridge/clips/clip-area'
import type { CaptureMedia } from './browser-media'
import type { Compositor } from './composite-camera'

const WHOLE_PICTURE: Rect = { x: 0, y: 0, width: 1, height: 1 }

export type Capture = ReturnType<typeof createCapture>

type Deps = {
  readonly media: CaptureMedia
  readonly report: (report: CaptureReport) => void
  readonly onPictureEnded: () => void
}
type Failure = Omit<Extract<CaptureReport, { type: 'failed' }>, 'type'>
/**
 * The size is null when the track doesn't tell it or it exceeds the limit for a video's side.
 */
type Prepared = { readonly stream: MediaStream; readonly size: Size | null }

/** The picture and sound of one clip, from asking for them to letting them go. Once released it reports nothing. */
export function createCapture({ media, report: send, onPictureEnded }: Deps) {
  /** Of everything that is held, in the order in which it was asked for. */
  const stops: (() => void)[] = []
  let isReleased = false
  let compositor: Compositor | null = null
  // A drag can come before the compositor exists. It is kept here and wins over the corner in the
  // command.
  let draggedCorner: Corner | null = null

  const report = (message: CaptureReport) => void (isReleased || send(message))

  function release() {
    // The flag goes up before anything stops, so nothing that follows from stopping is reported.
    // Emptying the list lets a later call stop just what was added since.
    isReleased = true
    compositor?.stop()
    for (const stop of stops.splice(0)) stop()
  }

  /** What arrives after the release is let go at once. */
  function hold(stream: MediaStream): MediaStream {
    for (const track of stream.getTracks()) stops.push(() => track.stop())
    if (isReleased) release()
    return stream
  }

  function fail(failure: Failure): null {
    // Reported before the release, which would silence it. The null lets callers return the
    // failure directly.
    report({ type: 'failed', ...failure })
    release()
    return null
  }

  /** Null when it failed, which it has reported, or was released meanwhile. */
  async function prepare({ video, microphoneId, computerSound }: PrepareCommand): Promise<Prepared | null> {
    const source = await (video.kind === 'camera' ? reachCamera(video.cameraId) : reachDisplay(computerSound))
    if (!source) return null
    const microphone = microphoneId === null ? [] : await reachMicrophone(microphoneId)
    if (!microphone) return null

    const [original] = source.getVideoTracks()
    if (!original) return fail({ reason: 'source-ended' })
    // A camera clip has neither crop nor bubble, so both fall back to null.
    const { crop = null, bubble = null } = video.kind === 'display' ? video : {}
    let picture = crop ? cropped(original, crop) : original
    if (picture && bubble) picture = await withBubble(picture, bubble)
    // An MP4 has one picture size, and can't be decoded from where a resized window changes it.
    const canResize = video.kind === 'display' && original.getSettings().displaySurface !== 'monitor'
    // Still the original means that neither a crop nor a bubble has fixed the size. Cropping to
    // the whole picture does it instead.
    if (picture === original && canResize) picture = cropped(original, WHOLE_PICTURE)
    // A null picture has already been reported as failed.
    if (!picture || isReleased) return null
    // The listener below would miss an end that has already happened.
    if (original.readyState === 'ended') return fail({ reason: 'source-ended' }) // While the devices were asked for.

    // This callback doesn't pass through report, so it needs its own check for the release.
    original.addEventListener('ended', () => isReleased || onPictureEnded())
    original.addEventListener('mute', () => report({ type: 'picture', live: false }))
    original.addEventListener('unmute', () => report({ type: 'picture', live: true }))
    const [computer] = source.getAudioTracks()
    const sound = computer ? withComputerSound(computer, microphone) : microphone
    return { stream: media.combine([picture, ...sound]), size: recordedSize(original, crop) }
  }

  async function reachCamera(cameraId: string) {
    try {
      return hold(await media.getCamera(cameraId))
    } catch (error) {
      console.error('clip capture: the picture was refused', error)
      return fail({ reason: deviceFailure(error, 'camera'), error: captureErrorName(error) })
    }
  }

  /** A clip without the computer's sound is better than none. */
  async function reachDisplay(withSound: boolean) {
    let soundError: string | undefined
    try {
      // Only a request with sound is tried again. The first error is kept for the notice, or for
      // the failure report if the second try is refused too.
      const display = await media.getDisplay(withSound).catch((error) => {
        if (!withSound) throw error
        console.warn('clip capture: the screen with the computer’s sound was refused; trying without the sound', error)
        soundError = captureErrorName(error)
        return media.getDisplay(false)
      })
      // Covers both the retry and a display that was granted without sound. In the second case
      // there is no error to send.
      if (withSound && display.getAudioTracks().length === 0) {
        report({ type: 'notice', notice: 'computer-sound-unavailable', error: soundError })
      }
      return hold(display)
    } catch (error) {
      console.error('clip capture: the picture was refused', error)
      return fail({ reason: 'display-refused', error: captureErrorName(error), soundError })
    }
  }

  async function reachMicrophone(microphoneId: string) {
    try {
      const tracks = hold(await media.getMicrophone(microphoneId)).getAudioTracks()
      tracks[0]?.addEventListener('ended', () => report({ type: 'notice', notice: 'microphone-lost' }))
      return tracks
    } catch (error) {
      console.error('clip capture: the microphone was refused', error)
      return fail({ reason: deviceFailure(error, 'microphone'), error: captureErrorName(error) })
    }
  }

  function cropped(picture: MediaStreamTrack, crop: Rect) {
    try {
      return media.crop(picture, crop)
    } catch (error) {
      console.error('clip capture: the part of the screen could not be kept', error)
      return fail({ reason: 'recorder-failed', error: captureErrorName(error) })
    }
  }

  // Gives back the plain picture when the camera can't be used, so a missing bubble doesn't cost
  // the clip.
  async function withBubble(picture: MediaStreamTrack, { cameraId, corner, ratio }: CaptureBubble) {
    function withoutBubble(why: string, error: unknown) {
      console.warn(why, error)
      report({ type: 'notice', notice: 'camera-unavailable', error: captureErrorName(error) })
      return picture
    }
    let camera: MediaStream
    try {
      camera = hold(await media.getCamera(cameraId))
    } catch (error) {
      return withoutBubble('clip capture: the camera for the bubble was refused', error)
    }
    try {
      const [face] = camera.getVideoTracks()
      // Thrown into the catch below, which handles it like a failed composite.
      if (!face) throw new Error('The camera gave no picture')
      const onCameraLost = () => report({ type: 'notice', notice: 'camera-lost' })
      compositor = media.composite(picture, face, { corner: draggedCorner ?? corner, ratio, onCameraLost })
      return compositor.track
    } catch (error) {
      // The camera is on the stop list too, but would otherwise stay on until the clip ends.
      // Stopping a track twice does no harm.
      for (const track of camera.getTracks()) track.stop()
      return withoutBubble('clip capture: the camera could not be drawn into the clip', error)
    }
  }

  // What it returns replaces the microphone's tracks: the mix, which already contains the
  // microphone, or those same tracks when mixing isn't possible.
  function withComputerSound(computer: MediaStreamTrack, microphone: MediaStreamTrack[]) {
    if (computer.readyState === 'ended') {
      report({ type: 'notice', notice: 'computer-sound-unavailable' }) // macOS refused it: "ended" has been and gone.
      return microphone
    }
    computer.addEventListener('ended', () => report({ type: 'notice', notice: 'computer-sound-lost' }))
    try {
      const mix = media.mix({ computer, microphone: microphone[0] ?? null })
      stops.push(mix.stop)
      return [mix.track]
    } catch (error) {
      console.warn('clip capture: the computer’s sound could not be mixed in', error)
      // Calling stop fires no "ended" event, so the listener above doesn't add a second notice.
      computer.stop()
      report({ type: 'notice', notice: 'computer-sound-unavailable', error: captureErrorName(error) })
      return microphone
    }
  }

  function setCorner(corner: Corner) {
    draggedCorner = corner
    compositor?.setCorner(corner)
  }

  return { prepare, release, setCorner }
}

/**
 * A 1920 by 1080 picture cropped to half its width and a quarter of its height gives 960 by 270.
 */
function recordedSize(picture: MediaStreamTrack, crop: Rect | null): Size | null {
  const { width = 0, height = 0 } = picture.getSettings()
  // At least one pixel, even where a thin crop rounds to zero.
  const kept = (side: number, fraction = 1) => Math.max(1, Math.round(side * fraction))
  const size = { width: kept(width, crop?.width), height: kept(height, crop?.height) }
  // Checks the track's own sides, because an unknown side of 0 has become 1 in the size.
  return width > 0 && height > 0 && Math.max(size.width, size.height) <= MAX_VIDEO_SIDE ? size : null
}

function deviceFailure(error: unknown, device: 'camera' | 'microphone') {
  // An exact device id that matches nothing gives OverconstrainedError, so it counts as missing.
  // NotAllowedError counts as refused.
  const isMissing = ['NotFoundError', 'OverconstrainedError'].includes(captureErrorName(error))
  return `${device}-${isMissing ? 'missing' : 'refused'}` as const
}

/** Main logs it, so it is never the message, which can name a device or a window. */
export function captureErrorName(error: unknown): string {
  // Anything can be thrown, even null or a string. Without a name that passes the pattern it
  // becomes "Error".
  const name = typeof error === 'object' && error !== null && 'name' in error ? error.name : null
  return typeof name === 'string' && CAPTURE_ERROR_NAME.test(name) ? name : 'Error'
}
