// Which view the notch shows, and the size of the black shape around it. Sizes are in pixels.
import type { RecorderView } from '../../shared/reads/use-remote-state'

type GrownView = 'detect' | 'preparing' | 'open' | 'reminder' | 'failed'
export type NotchView = GrownView | 'none' | 'compact' | 'ended'

type Size = { readonly width: number; readonly height: number }
export type NotchShape = {
  readonly width: number
  /** Null: as high as its content. */
  readonly height: number | null
  readonly radius: number
  readonly paddingTop: number
  /** It keeps the notch's own height. */
  readonly slim: boolean
}

const CAPSULE_REST: Size = { width: 72, height: 32 }
const CAPSULE_TOP = 16
const BELOW_NOTCH = 8
/** The room on each side of the notch. It holds a clock of over an hour. */
const RECORDING_EAR = 88
const ENDED_EAR = 88
const PUFF = { side: 6, height: 4, radius: 2 }
const GROWN_WIDTH: Readonly<Record<GrownView, number>> = {
  detect: 420,
  preparing: 380,
  open: 420,
  reminder: 420,
  failed: 420,
}
const RADIUS: Readonly<Record<NotchView, number>> = {
  none: 10,
  compact: 12,
  ended: 12,
  detect: 26,
  preparing: 26,
  reminder: 26,
  failed: 26,
  open: 30,
}
/** Until the content has been measured. */
export const FIRST_BODY_HEIGHT = 54

type Facts = { readonly opened: boolean; readonly endedIsDue: boolean; readonly hasReminder: boolean }

/** A call wins over an ended recording, and that over a reminder. */
export function notchViewOf({ status }: RecorderView, { opened, endedIsDue, hasReminder }: Facts): NotchView {
  if (status === 'call-detected') return 'detect'
  if (status === 'preparing') return 'preparing'
  if (status === 'recording') return opened ? 'open' : 'compact'
  if (status === 'loading') return 'none'
  if (status === 'error') return hasReminder ? 'reminder' : 'failed'
  if (endedIsDue) return 'ended'
  return hasReminder ? 'reminder' : 'none'
}

export function notchShapeOf(view: NotchView, rest: Size, capsule: boolean, puffed: boolean): NotchShape {
  const radius = RADIUS[view]
  const slim = { ...rest, radius, paddingTop: 0, slim: true }
  if (view === 'none') return slim
  if (view === 'ended') return { ...slim, width: rest.width + 2 * ENDED_EAR }
  if (view === 'compact') {
    const width = rest.width + 2 * RECORDING_EAR
    if (!puffed) return { ...slim, width }
    return { ...slim, width: width + 2 * PUFF.side, height: rest.height + PUFF.height, radius: radius + PUFF.radius }
  }
  const paddingTop = capsule ? CAPSULE_TOP : rest.height + BELOW_NOTCH
  return { width: GROWN_WIDTH[view], height: null, radius, paddingTop, slim: false }
}

export function restSize(capsule: boolean): Size {
  return capsule ? CAPSULE_REST : notchSizeOf(menuBarHeight())
}

/** The hardware notch is as high as the menu bar and scales with it. While the bar is hidden, its usual height stands in. */
function notchSizeOf(menuBar: number): Size {
  const height = menuBar >= 32 && menuBar <= 48 ? menuBar : 32
  return { width: Math.round(height * 5.8), height }
}

/** The notch is on the primary screen, whose top is 0. */
function menuBarHeight(): number {
  return 'availTop' in screen ? Number(screen.availTop) : 0
}

/** As a CSS `border-radius`. A slim capsule is round at both ends; the notched form meets the top edge. */
export function shapeCorners({ radius, slim }: NotchShape, height: number, capsule: boolean): string {
  if (!capsule) return `0 0 ${radius}px ${radius}px`
  return `${slim ? height / 2 : radius}px`
}

export function shapeDurationMs(view: NotchView): number {
  return isGrown(view) ? 560 : 420
}

/** The shape is about to shrink, so the old content leaves first and isn't squeezed. */
export function closesTo(from: NotchView, to: NotchView): boolean {
  return from !== 'none' && (to === 'none' || (isGrown(from) && !isGrown(to)))
}

function isGrown(view: NotchView): view is GrownView {
  return view in GROWN_WIDTH
}
