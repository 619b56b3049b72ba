import { type ClipDevices, DEFAULT_CAMERA_ID, DEFAULT_MICROPHONE_ID } from '../../../bridge/clips/clip-recording'
import { type CompositeOptions, compositeCamera } from './composite-camera'
import { mixSound } from './mix-sound'
import { cropTrack, firstFrame } from './track-frames'

const FRAME_RATE = 30
/** The H.264 encoder refuses a larger picture, such as a 5K screen's. It is scaled down, and keeps its shape. */
const DISPLAY = { frameRate: FRAME_RATE, width: { max: 4096 }, height: { max: 2304 } }
/** Without the processing meant for voices, which would duck music. */
const COMPUTER_SOUND = { echoCancellation: false, noiseSuppression: false, autoGainControl: false, channelCount: 2 }

export type CaptureMedia = typeof browserMedia
/** Chromium's own option, which the DOM types lack. */
export type RecorderOptions = MediaRecorderOptions & { readonly videoKeyFrameIntervalDuration?: number }

/** All that the capture page asks of the browser, so that it can be driven without devices. */
export const browserMedia = {
  /** Main decides which screen or window it is. */
  async getDisplay(withSound: boolean) {
    const display = await navigator.mediaDevices.getDisplayMedia({ video: DISPLAY, audio: withSound && COMPUTER_SOUND })
    // Until its first frame a track reports the size that was asked for. The clip can do without the true one.
    await Promise.allSettled(display.getVideoTracks().map(firstFrame))
    return display
  },

  getMicrophone: (id: string) =>
    navigator.mediaDevices.getUserMedia({
      audio: { ...exactDevice(id, DEFAULT_MICROPHONE_ID), echoCancellation: true, noiseSuppression: true },
    }),

  getCamera: (id: string) =>
    navigator.mediaDevices.getUserMedia({
      video: { ...exactDevice(id, DEFAULT_CAMERA_ID), width: 1280, height: 720, frameRate: FRAME_RATE },
    }),

  async listDevices(): Promise<ClipDevices> {
    const all = await navigator.mediaDevices.enumerateDevices()
    const ofKind = (wanted: MediaDeviceKind, unnamed: string) =>
      all
        .filter(({ kind, deviceId }) => kind === wanted && deviceId !== '' && deviceId !== 'default')
        .map(({ deviceId, label }) => ({ id: deviceId, label: label || unnamed }))
    return { microphones: ofKind('audioinput', 'Microphone'), cameras: ofKind('videoinput', 'Camera') }
  },

  crop: cropTrack,
  composite: (picture: MediaStreamTrack, camera: MediaStreamTrack, options: CompositeOptions) =>
    compositeCamera(picture, camera, { ...options, edgeColor: bubbleEdgeColor() }),
  mix: mixSound,
  combine: (tracks: MediaStreamTrack[]) => new MediaStream(tracks),
  isTypeSupported: (mimeType: string) => MediaRecorder.isTypeSupported(mimeType),
  createRecorder: (stream: MediaStream, options: RecorderOptions) => new MediaRecorder(stream, options),
}

function exactDevice(id: string, defaultId: string): MediaTrackConstraints {
  return id === defaultId ? {} : { deviceId: { exact: id } }
}

function bubbleEdgeColor(): string {
  return getComputedStyle(document.documentElement).getPropertyValue('--notch-text').trim() || 'white'
}
