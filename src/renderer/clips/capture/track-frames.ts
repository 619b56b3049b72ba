// Chromium's way from a video track to its frames and back. TypeScript's DOM types lack both classes.
import type { Rect, Size } from '../../../bridge/clips/clip-area'

const STILL_REPEAT_MS = 250
const FIRST_FRAME_WAIT_MS = 1000

type GeneratedTrack = MediaStreamTrack & { readonly writable: WritableStream<VideoFrame> }

declare const MediaStreamTrackProcessor: new (init: {
  track: MediaStreamTrack
}) => {
  readonly readable: ReadableStream<VideoFrame>
}
declare const MediaStreamTrackGenerator: new (init: { kind: 'video' }) => GeneratedTrack

export function canGenerateTracks(): boolean {
  return ['MediaStreamTrackProcessor', 'MediaStreamTrackGenerator', 'OffscreenCanvas'].every(
    (name) => name in globalThis,
  )
}

/** Whoever takes a frame must close it: a source has only a few, and stalls without them. */
export const framesOf = (track: MediaStreamTrack) => new MediaStreamTrackProcessor({ track }).readable
export const generateTrack = () => new MediaStreamTrackGenerator({ kind: 'video' })

/** Resolves when a track has sent a frame, or has sent none for a while. */
export async function firstFrame(track: MediaStreamTrack) {
  const reader = framesOf(track).getReader()
  const timer = setTimeout(() => void reader.cancel(), FIRST_FRAME_WAIT_MS)
  const { value: frame } = await reader.read()
  clearTimeout(timer)
  frame?.close()
  await reader.cancel()
}

/** Video stores colour for blocks of two by two pixels, so lengths must be even. */
export function even(length: number): number {
  return Math.max(0, Math.floor(length / 2) * 2)
}

/** The canvas is opaque, so what is cleared is black. */
export function createCanvasContext() {
  const context = new OffscreenCanvas(2, 2).getContext('2d', { alpha: false })
  if (!context) throw new Error('This browser cannot draw on an offscreen canvas')
  return context
}

/** What the canvas shows now. Whoever takes the frame must close it. */
export function frameOf(canvas: OffscreenCanvas): VideoFrame {
  return new VideoFrame(canvas, { timestamp: Math.round(performance.now() * 1000), alpha: 'discard' })
}

/** A window that is resized during the clip keeps its shape, between black bars. */
export function fitInto(frame: Size, canvas: Size): Rect {
  const scale = Math.min(canvas.width / frame.width, canvas.height / frame.height)
  const [width, height] = [frame.width * scale, frame.height * scale]
  return { x: (canvas.width - width) / 2, y: (canvas.height - height) / 2, width, height }
}

/**
 * A track of one size that shows a part of another, given in fractions, and ends with it. The part is drawn: a frame
 * that only has a smaller `visibleRect` is recorded black in some pixel formats.
 */
export function cropTrack(track: MediaStreamTrack, crop: Rect): MediaStreamTrack {
  const context = createCanvasContext()
  const { canvas } = context
  const cropped = generateTrack()
  let hasSize = false
  let repeatTimer: ReturnType<typeof setTimeout> | undefined
  const stopRepeating = () => clearTimeout(repeatTimer)

  function draw(frame: VideoFrame) {
    const part = partOf(frame, crop)
    if (!hasSize) Object.assign(canvas, { width: part.width, height: part.height })
    hasSize = true
    const { x, y, width, height } = fitInto(part, canvas)
    context.clearRect(0, 0, canvas.width, canvas.height)
    context.drawImage(frame, part.x, part.y, part.width, part.height, x, y, width, height)
  }

  /** A source that stands still sends no frames, and a recorder can't ask a generated track for one. */
  function handOver(output: TransformStreamDefaultController<VideoFrame>) {
    stopRepeating()
    output.enqueue(frameOf(canvas))
    repeatTimer = setTimeout(handOver, STILL_REPEAT_MS, output)
  }

  const cut = new TransformStream<VideoFrame, VideoFrame>({
    transform(frame, output) {
      try {
        draw(frame)
        handOver(output)
      } finally {
        frame.close()
      }
    },
    flush: stopRepeating,
  })
  framesOf(track)
    .pipeThrough(cut)
    .pipeTo(cropped.writable)
    .catch((error) => console.warn('clip capture: the part of the screen stopped', error))
    .finally(stopRepeating)
  return cropped
}

function partOf({ displayWidth, displayHeight }: VideoFrame, crop: Rect): Rect {
  return {
    x: Math.round(displayWidth * crop.x),
    y: Math.round(displayHeight * crop.y),
    width: even(Math.round(displayWidth * crop.width)),
    height: even(Math.round(displayHeight * crop.height)),
  }
}
