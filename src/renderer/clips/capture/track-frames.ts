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

/** A track that shows a part of another, given in fractions. It ends with its source, and copies no pixels. */
export function cropTrack(track: MediaStreamTrack, crop: Rect): MediaStreamTrack {
  const cropped = generateTrack()
  const cut = new TransformStream<VideoFrame, VideoFrame>({
    transform(frame, output) {
      const { x, y, width, height } = frame.visibleRect ?? new DOMRect(0, 0, frame.codedWidth, frame.codedHeight)
      // Rounded first: a fraction times its own denominator can fall just short of the whole number.
      const left = even(Math.round(width * crop.x))
      const top = even(Math.round(height * crop.y))
      const visibleRect = {
        x: x + left,
        y: y + top,
        width: even(Math.min(Math.round(width * crop.width), width - left)),
        height: even(Math.min(Math.round(height * crop.height), height - top)),
      }
      try {
        output.enqueue(new VideoFrame(frame, { visibleRect }))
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
