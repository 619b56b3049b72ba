// Screen and devices in the pages of a partition. Unlike other permissions they are decided at each request, since the
// app grants the screen only for a moment and a test unplugs a camera midway.
import type { WebContents } from 'electron'
import { askForDisplay } from './api/session'
import {
  captureEvents,
  type Device,
  type DeviceState,
  devices,
  type SourcePicture,
  sourcePicture,
} from './capture-sources'
import type { Session } from './devtools'
import { system } from './system'

/**
 * The page asks through this binding, and the host replies with an event of the name below,
 * dispatched on the page's global object.
 */
const MEDIA_BINDING = '__desktopHostMedia'
const MEDIA_EVENT = 'desktop-host-media'

/**
 * With `display` null the page only wants the state of the devices, and nobody is asked for the
 * screen.
 */
type Question = { readonly id: number; readonly display: { readonly audio: boolean } | null }
type Answer = {
  readonly devices: Readonly<Record<Device, DeviceState>>
  readonly granted: { readonly picture: SourcePicture; readonly audio: boolean } | null
}
/**
 * An `answer` belongs to the question with its id. The other two come unasked and name their
 * source: `ended` is the string itself, `resized` carries it as the picture's id. The page tells
 * the three apart by their keys.
 */
type ToPage =
  { readonly id: number; readonly answer: Answer } | { readonly ended: string } | { readonly resized: SourcePicture }
type Settings = {
  readonly binding: string
  readonly event: string
  readonly realScreen: boolean
  readonly mp4: boolean
}

/**
 * Await this before the page navigates: the script runs only in documents that are created after
 * it was added.
 */
export async function attachPageMedia(page: Session, contents: WebContents) {
  const send = (detail: ToPage) =>
    page.notify('Runtime.evaluate', {
      expression: `dispatchEvent(new CustomEvent('${MEDIA_EVENT}', ${JSON.stringify({ detail })}))`,
    })
  const onEnded = (ended: string) => send({ ended })
  const onResized = (resized: SourcePicture) => send({ resized })
  captureEvents.on('ended', onEnded).on('resized', onResized)
  // `captureEvents` is shared by all pages, so without this it would go on sending to a page that
  // is gone.
  contents.once('destroyed', () => captureEvents.off('ended', onEnded).off('resized', onResized))

  page.on('Runtime.bindingCalled', async ({ name, payload }) => {
    if (name !== MEDIA_BINDING) return
    const { id, display }: Question = JSON.parse(payload)
    const streams = display && !contents.isDestroyed() ? await askForDisplay(contents, display.audio) : null
    // Only a granted source with an `id` can be looked up. Whatever else comes back leaves
    // `granted` null, which the page turns into a `NotAllowedError`.
    const picture = streams?.video && 'id' in streams.video && sourcePicture(streams.video.id)
    send({ id, answer: { devices, granted: picture ? { picture, audio: Boolean(streams?.audio) } : null } })
  })

  const settings: Settings = {
    binding: MEDIA_BINDING,
    event: MEDIA_EVENT,
    realScreen: system.headed,
    mp4: process.env.VEMRA_HOST_RECORDS !== 'webm',
  }
  // The functions travel as source text, so the two helpers are handed over as arguments. The
  // outer braces keep `__name` out of the page's global scope.
  const source = `{
    const __name = (run) => run;
    (${fakeMedia})(${JSON.stringify(settings)}, ${drawSource}, ${playTone});
    (${substituteAac})(${settings.mp4});
  }`
  // The binding comes first, because `fakeMedia` reads it as soon as a document starts.
  await page.send('Runtime.addBinding', { name: MEDIA_BINDING })
  await page.send('Page.addScriptToEvaluateOnNewDocument', { source })
}

// Only the source of the functions below reaches the page, so they must not refer to anything outside themselves.

function fakeMedia({ binding, event, realScreen }: Settings, draw: typeof drawSource, play: typeof playTone) {
  const { mediaDevices } = navigator
  if (!mediaDevices) return // The empty page that every window begins with.
  const post: (question: string) => void = Reflect.get(globalThis, binding)
  // The originals are kept before they are replaced below, and bound because these methods fail
  // without their `mediaDevices`.
  const getUserMedia = mediaDevices.getUserMedia.bind(mediaDevices)
  const getDisplayMedia = mediaDevices.getDisplayMedia.bind(mediaDevices)
  const enumerateDevices = mediaDevices.enumerateDevices.bind(mediaDevices)
  // Entries must stay after their answer: the map's size is the next id, so removing one would
  // give out a number that is still in use.
  const waiting = new Map<number, (answer: Answer) => void>()
  const handedOut: { readonly source: string; readonly track: MediaStreamTrack }[] = []

  addEventListener(event, (received) => {
    const { detail } = received as CustomEvent<ToPage> // The host sends nothing else under this name.
    if ('answer' in detail) return waiting.get(detail.id)?.(detail.answer)
    for (const { source, track } of handedOut) {
      if ('resized' in detail) {
        const { id, width, height } = detail.resized
        // A canvas track follows its canvas, and `paint` reads the new size at its next run. A
        // track of the real screen isn't of this class and is left alone.
        if (source === id && track instanceof CanvasCaptureMediaStreamTrack)
          Object.assign(track.canvas, { width, height })
      } else if (source === detail.ended && track.readyState !== 'ended') {
        // `stop()` fires no `ended` event by itself, so the page is told by hand. The check of
        // `readyState` spares tracks that have ended already.
        track.stop()
        track.dispatchEvent(new Event('ended'))
      }
    }
  })
  const ask = (display: Question['display']) =>
    new Promise<Answer>((resolve) => {
      const id = waiting.size
      waiting.set(id, resolve)
      post(JSON.stringify({ id, display }))
    })

  mediaDevices.enumerateDevices = async () => {
    const { camera, microphone } = (await ask(null)).devices
    const states = { videoinput: camera, audioinput: microphone, audiooutput: 'connected' }
    // A refused device is still listed, only an unplugged one disappears.
    return (await enumerateDevices()).filter(({ kind }) => states[kind] !== 'unplugged')
  }

  mediaDevices.getUserMedia = async (wanted) => {
    const source = wanted?.video ? 'camera' : 'microphone'
    // The state is asked anew for each request, so a camera that was unplugged a moment ago
    // already fails here.
    const state = (await ask(null)).devices[source]
    if (state === 'refused') throw new DOMException('Permission denied', 'NotAllowedError')
    if (state === 'unplugged') throw new DOMException('Requested device not found', 'NotFoundError')
    const stream = await getUserMedia(wanted)
    // Remembered under the device's name, by which a later `ended` message finds the tracks to
    // stop.
    for (const track of stream.getTracks()) handedOut.push({ source, track })
    return stream
  }

  mediaDevices.getDisplayMedia = async (wanted) => {
    const { granted } = await ask({ audio: Boolean(wanted?.audio) })
    if (!granted) throw new DOMException('Permission denied', 'NotAllowedError')
    const { picture, audio } = granted
    // Windows are drawn even where the real screen can be captured.
    const isReal = realScreen && picture.id.startsWith('screen')
    // Chromium is asked for the picture alone. Sound, where it was granted, is the tone added
    // below.
    const stream = isReal ? await getDisplayMedia({ video: wanted?.video }) : draw(picture)
    for (const track of stream.getTracks()) handedOut.push({ source: picture.id, track })
    if (audio) for (const track of play().getTracks()) stream.addTrack(track)
    return stream
  }
}

/** A source's colours under its name, with a mark that moves along the top. */
function drawSource({ name, colors, displayId, ...size }: SourcePicture): MediaStream {
  const canvas = Object.assign(document.createElement('canvas'), { width: size.width, height: size.height })
  const context = canvas.getContext('2d', { alpha: false })
  const stream = canvas.captureStream()
  for (const track of stream.getTracks()) {
    // A canvas track doesn't say what it shows, so the surface is added for callers that tell a
    // screen from a window by it.
    const settings = { ...track.getSettings(), displaySurface: displayId ? 'monitor' : 'window' }
    track.getSettings = () => settings
  }
  const paint = () => {
    // The stream turns inactive once all its tracks have ended, those of an added tone included.
    // Then the timer stops itself.
    if (!context || !stream.active) return clearInterval(timer)
    const { width, height } = canvas
    for (const quarter of [0, 1, 2, 3]) {
      // Quarters run left to right, then down: in 1280 × 720, quarter 3 starts at 640, 360. Fewer
      // than four colours repeat, so two of them make two columns.
      context.fillStyle = `rgb(${colors[quarter % colors.length]})`
      context.fillRect(((quarter % 2) * width) / 2, (Math.floor(quarter / 2) * height) / 2, width / 2, height / 2)
    }
    context.fillStyle = 'white'
    context.font = '16px sans-serif'
    context.fillText(name, 12, 28)
    // The mark moves 100 pixels a second and starts again at the left edge, after 12.8 seconds at
    // a width of 1280.
    context.fillRect((performance.now() / 10) % width, 0, 24, 6)
  }
  const timer = setInterval(paint, 1000 / 30)
  return stream
}

/** The computer's sound: a steady tone of 3 kHz at 0.4 of the full level, which a test can tell from the microphone. */
function playTone(): MediaStream {
  const context = new AudioContext()
  const tone = new OscillatorNode(context, { frequency: 3000 })
  // The tone ends in a stream and isn't connected to the speakers.
  const output = new MediaStreamAudioDestinationNode(context)
  tone.connect(new GainNode(context, { gain: 0.4 })).connect(output)
  tone.start()
  return output.stream
}

/** Debian's Chromium has no AAC. With Opus in its place, clips are MP4 here as they are in Electron. */
function substituteAac(mp4: boolean) {
  if (!mp4) return
  // For example, `video/mp4;codecs=avc1.42E01E,mp4a.40.2` becomes
  // `video/mp4;codecs=avc1.42E01E,opus`. Types without that codec pass unchanged.
  const substitute = (mimeType = '') => mimeType.replace('mp4a.40.2', 'opus')
  const Recorder = MediaRecorder
  globalThis.MediaRecorder = class extends Recorder {
    static override isTypeSupported(mimeType: string) {
      // The question gets the same substitution as the constructor, so a type that is reported as
      // supported is also the one recorded with.
      return Recorder.isTypeSupported(substitute(mimeType))
    }
    constructor(stream: MediaStream, options?: MediaRecorderOptions) {
      super(stream, { ...options, mimeType: substitute(options?.mimeType) })
    }
  }
}
