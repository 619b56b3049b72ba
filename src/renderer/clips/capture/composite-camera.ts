/*
 * Draws two live tracks into one canvas and writes the result out as a new video track. A read
 * loop for each source keeps its newest frame, and an arrival from either tries to draw, unless a
 * write is pending or the last draw is too recent. The loops, the drawing and the stopping share
 * the same closure variables. Losing the camera leaves the picture running, while the end of the
 * picture ends the track.
 */
import { type Corner, isLeft, isTop, type Rect, type Size } from '../../../bridge/clips/clip-area'
import { canGenerateTracks, createCanvasContext, even, fitInto, frameOf, framesOf, generateTrack } from './track-frames'

const COMPOSITE_FRAME_MS = 1000 / 30
/** Frames don't arrive evenly. Insisting on the whole interval would drop every other one. */
const MIN_DRAW_GAP_MS = 0.8 * COMPOSITE_FRAME_MS
const MAX_COMPOSITE_SIDE = 2560

export type Compositor = ReturnType<typeof compositeCamera>
export type CompositeOptions = {
  readonly corner: Corner
  /** The bubble's diameter over the picture's shorter side. */
  readonly ratio: number
  readonly onCameraLost: () => void
}

/**
 * Draws a window's picture with the camera in a round bubble. Frames of either track drive it, since a hidden page gets
 * no animation frames and a window that stands still sends none.
 */
export function compositeCamera(
  picture: MediaStreamTrack,
  camera: MediaStreamTrack,
  { corner: firstCorner, ratio, onCameraLost, edgeColor }: CompositeOptions & { readonly edgeColor: string },
) {
  if (!canGenerateTracks()) throw new Error('This browser cannot draw the camera into a video track')
  const context = createCanvasContext()
  const { canvas } = context
  const track = generateTrack()
  const writer = track.writable.getWriter()
  // Each slot owns its frame. A frame is reused for later draws until a newer one replaces it, so
  // a still window keeps its picture while the camera moves.
  const newest: { picture: VideoFrame | null; camera: VideoFrame | null } = { picture: null, camera: null }
  let corner = firstCorner
  let isCameraOn = true
  let hasEnded = false
  let isWriting = false
  let drawnAt: number | null = null

  async function follow(source: MediaStreamTrack, slot: keyof typeof newest, isWanted: () => boolean) {
    const reader = framesOf(source).getReader()
    for (let read = await reader.read(); !read.done; read = await reader.read()) {
      if (!isWanted()) {
        read.value.close()
        return reader.cancel()
      }
      keep(slot, read.value)
      drawIfDue()
    }
  }

  // Closes the frame it replaces, since unclosed frames can use up the source's buffers and stall
  // it. Null just empties the slot.
  function keep(slot: keyof typeof newest, frame: VideoFrame | null) {
    newest[slot]?.close()
    newest[slot] = frame
  }

  function drawIfDue() {
    const now = performance.now()
    // A slow writer makes draws be skipped, not queued. The gap is about 26.7 ms, so a frame 20 ms
    // after the last draw is kept but waits for the next arrival.
    if (isWriting || !newest.picture || (drawnAt !== null && now - drawnAt < MIN_DRAW_GAP_MS)) return
    if (drawnAt === null) Object.assign(canvas, compositeSize(sizeOf(newest.picture))) // A file has one size.
    drawnAt = now
    try {
      const { x, y, width, height } = fitInto(sizeOf(newest.picture), canvas)
      // A window resized later may not fill the canvas, and old pixels would stay in the margins.
      context.clearRect(0, 0, canvas.width, canvas.height)
      context.drawImage(newest.picture, x, y, width, height)
      if (newest.camera) drawBubble(context, newest.camera, bubbleCircle(canvas, corner, ratio), edgeColor)
      void handOver(frameOf(canvas))
    } catch (error) {
      // The camera is given up first, so the next draw tries the picture alone.
      if (isCameraOn) loseCamera(error)
      else console.warn('clip capture: a frame could not be drawn', error)
    }
  }

  async function handOver(frame: VideoFrame) {
    // Set before the first await, so no other draw can start in between.
    isWriting = true
    try {
      await writer.write(frame)
    } catch (error) {
      if (!hasEnded) console.warn('clip capture: the drawn picture was not taken', error)
    } finally {
      frame.close()
      isWriting = false
    }
  }

  function loseCamera(error?: unknown) {
    // The ended event and the read loop can both lead here, but the notice goes out once, and not
    // after a stop.
    if (!isCameraOn || hasEnded) return
    isCameraOn = false
    keep('camera', null)
    if (error) console.warn('clip capture: the camera stopped being drawn', error)
    onCameraLost()
  }

  function stop() {
    if (hasEnded) return
    // Set first, so that each loop closes its next frame and quits, and the camera's end isn't
    // reported as a loss.
    hasEnded = true
    keep('picture', null)
    keep('camera', null)
    writer.close().catch((error) => {
      console.warn('clip capture: the drawn picture did not end cleanly', error)
      track.stop()
    })
  }

  camera.addEventListener('ended', () => loseCamera())
  follow(camera, 'camera', () => isCameraOn && !hasEnded).then(() => loseCamera(), loseCamera)
  follow(picture, 'picture', () => !hasEnded)
    .catch((error) => console.warn('clip capture: the window’s picture stopped', error))
    .finally(stop)

  const setCorner = (next: Corner) => {
    corner = next
  }
  return { track: track as MediaStreamTrack, setCorner, stop }
}

function drawBubble(
  context: OffscreenCanvasRenderingContext2D,
  frame: VideoFrame,
  { x, y, radius, edge }: ReturnType<typeof bubbleCircle>,
  edgeColor: string,
) {
  const square = cameraSquare(sizeOf(frame))
  context.save()
  try {
    // With the origin at the bubble's centre, the flip mirrors the camera in place.
    context.translate(x, y)
    context.scale(-1, 1) // Mirrored, like the bubble on the screen.
    context.beginPath()
    context.arc(0, 0, radius, 0, 2 * Math.PI)
    context.clip()
    context.drawImage(frame, square.x, square.y, square.width, square.height, -radius, -radius, 2 * radius, 2 * radius)
    context.beginPath()
    // A stroke straddles its path. With radius 200 and edge 8 the path runs at 196, so the ring
    // covers 192 to 200 and the clip cuts nothing off.
    context.arc(0, 0, radius - edge / 2, 0, 2 * Math.PI)
    context.lineWidth = edge
    context.strokeStyle = edgeColor
    context.stroke()
  } finally {
    context.restore()
  }
}

const sizeOf = (frame: VideoFrame): Size => ({ width: frame.displayWidth, height: frame.displayHeight })

function compositeSize({ width, height }: Size): Size {
  const scale = Math.min(1, MAX_COMPOSITE_SIDE / Math.max(width, height))
  return { width: even(width * scale), height: even(height * scale) }
}

/**
 * For 1600 by 1000 and a ratio of 0.4 the radius is 200 and the inset 250, which puts a bottom
 * right bubble's centre at 1350, 750.
 */
function bubbleCircle({ width, height }: Size, corner: Corner, ratio: number) {
  const radius = even(Math.min(width, height) * ratio) / 2
  const inset = radius + even(radius / 4)
  return {
    x: isLeft(corner) ? inset : width - inset,
    y: isTop(corner) ? inset : height - inset,
    radius,
    edge: Math.max(2, even(radius / 25)),
  }
}

/**
 * The middle of the camera's picture: 1280 by 720 gives a square of 720 that starts at x 280.
 */
function cameraSquare({ width, height }: Size): Rect {
  const side = Math.min(width, height)
  return { x: (width - side) / 2, y: (height - side) / 2, width: side, height: side }
}
