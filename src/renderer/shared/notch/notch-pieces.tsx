// The small pieces of the dark look that the notch and the clip panel share.
import { Check, Pause, Play, Square, SquareArrowOutUpRight } from 'lucide-react'
import type { ReactNode } from 'react'
import type { CallSource } from '../../../bridge/calls/call-values'
import { cx } from '../cx'
import { PlatformLogo } from '../icons/platform-logo'

/**
 * Tile and logo sizes are paired here, so a new size needs both.
 */
const TILE = {
  ear: { tile: 'size-5.5 rounded-control', logo: 'size-3.5' },
  card: { tile: 'size-9.5 rounded-menu', logo: 'size-5' },
  large: { tile: 'size-11 rounded-[12px]', logo: 'size-6' },
}
const ICONS = { play: Play, pause: Pause, open: SquareArrowOutUpRight, stop: Square }
/**
 * Wraps the start delays of the bars, which therefore stay between 0 and 799 ms.
 */
const LEVEL_MS = 800

type NotchTileProps = { size: keyof typeof TILE; app: CallSource | null; dot?: boolean; paused?: boolean }

/** The meeting app's logo, or a camera for a call without an app. */
export function NotchTile({ size, app, dot = false, paused = false }: NotchTileProps) {
  // The whole tile is hidden from screen readers, so the app's name has to be given in text beside
  // it.
  return (
    <span
      aria-hidden
      className={cx('relative grid shrink-0 place-items-center bg-notch-button text-notch-text', TILE[size].tile)}
    >
      <PlatformLogo source={app ?? 'generic'} className={TILE[size].logo} />
      {dot && (
        <span className="absolute -top-0.75 -right-0.75 flex rounded-full bg-notch ring-2 ring-notch">
          <RecordingDot paused={paused} />
        </span>
      )}
    </span>
  )
}

export function RecordingDot({ paused = false }: { paused?: boolean }) {
  // Pausing changes the colour and also ends the pulse. With reduced motion the dot keeps still,
  // and colour alone tells the two states apart.
  const look = paused ? 'bg-notch-paused' : 'bg-notch-record motion-safe:animate-notch-pulse'
  return <span aria-hidden className={cx('size-2.25 shrink-0 rounded-full', look)} />
}

/** Level bars that show that a recording runs. They don't measure the sound. */
export function Wave({ bars, paused = false }: { bars: number; paused?: boolean }) {
  // Up to three bars start at 0, 200 and 400 ms. With more, a step of 200 would repeat from the
  // fifth bar on, as 4 × 200 wraps to 0. 137 shares no factor with 800, so no delay comes back
  // within 800 bars: the seventh bar gets 822 - 800 = 22 ms, out of step with its neighbours.
  const stepMs = bars > 3 ? 137 : 200
  const delaysMs = Array.from({ length: bars }, (_, index) => (index * stepMs) % LEVEL_MS)
  return (
    <span aria-hidden className={cx('flex shrink-0 gap-0.5', paused && 'opacity-35')}>
      {delaysMs.map((delayMs) => (
        <span
          key={delayMs}
          style={{ animationDelay: `${delayMs}ms` }}
          className={cx('h-3.5 w-0.75 rounded-full bg-notch-saved', !paused && 'motion-safe:animate-notch-level')}
        />
      ))}
    </span>
  )
}

export function EndedCheck() {
  return (
    <span aria-hidden className="grid size-5.5 shrink-0 place-items-center rounded-full bg-notch-saved text-notch">
      <Check size={14} strokeWidth={3} />
    </span>
  )
}

/**
 * The alert role makes screen readers announce the text when it appears, without moving the focus.
 */
export function NotchError({ children }: { children: ReactNode }) {
  return (
    <p role="alert" className="type-caption text-notch-record wrap-anywhere">
      {children}
    </p>
  )
}

export function NotchIcon({ name }: { name: keyof typeof ICONS }) {
  const Icon = ICONS[name]
  // The `open` icon is drawn in lines and would turn into a blot if filled; the others are solid
  // shapes.
  return <Icon aria-hidden size={18} strokeWidth={1.75} fill={name === 'open' ? 'none' : 'currentColor'} />
}
