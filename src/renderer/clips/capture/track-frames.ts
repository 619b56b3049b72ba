// Chromium's way from a video track to its frames and back. TypeScript's DOM types lack both classes.
import type { Rect } from '../../../bridge/clips/clip-area'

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

/**
 * A track that shows a part of another, given in fractions, and ends with it. The part is drawn: a frame that only has
 * a smaller `visibleRect` is recorded black in some pixel formats.
 */
export function cropTrack(track: MediaStreamTrack, crop: Rect): MediaStreamTrack {
  const context = createCanvasContext()
  const { canvas } = context
  const cropped = generateTrack()
  let hasSize = false
  const cut = new TransformStream<VideoFrame, VideoFrame>({
    transform(frame, output) {
      const { displayWidth, displayHeight, timestamp } = frame
      const [x, width] = [Math.round(displayWidth * crop.x), even(Math.round(displayWidth * crop.width))]
      const [y, height] = [Math.round(displayHeight * crop.y), even(Math.round(displayHeight * crop.height))]
      if (!hasSize) Object.assign(canvas, { width, height }) // A file has one size.
      hasSize = true
      try {
        context.drawImage(frame, x, y, width, height, 0, 0, canvas.width, canvas.height)
        output.enqueue(new VideoFrame(canvas, { timestamp, alpha: 'discard' }))
      } finally {
        frame.close()
      }
    },
  })
  framesOf(track)
    .pipeThrough(cut)
    .pipeTo(cropped.writable)
    .catch((error) => console.warn('clip capture: the part of the screen stopped', error))
  return cropped
}
