/*
 * Draws a small tile with one glyph. A given colour replaces the dark background by inline style,
 * and the ink is left to a CSS expression, so the browser works it out for any colour it can read.
 */
import { cx } from '../../../renderer/shared/cx'

const SIZES = {
  tree: 'size-4.5 rounded-tick text-[10px]',
  rail: 'size-6 rounded-control text-xs',
  dialog: 'size-9 rounded-card text-base',
}

interface InitialChipProps {
  /** One character or emoji. */
  readonly glyph: string
  /** Any CSS colour. */
  readonly color?: string | null
  readonly size?: keyof typeof SIZES
  readonly ariaHidden?: boolean
}

export function InitialChip({ glyph, color, size = 'tree', ariaHidden }: InitialChipProps) {
  return (
    <span
      aria-hidden={ariaHidden}
      style={color ? { backgroundColor: color, color: readableInkOn(color) } : undefined}
      className={cx(
        'inline-grid shrink-0 select-none place-items-center bg-dark font-semibold text-on-dark leading-none inset-ring inset-ring-primary/10',
        SIZES[size],
      )}
    >
      {glyph}
    </span>
  )
}

/** White below the luminance at which both inks contrast equally, near-black above it. */
function readableInkOn(color: string): string {
  // The large factor turns the slope into a switch at 0.185: a luminance of 0.1 gives 85, cut to
  // 1, and 0.5 gives -315, raised to 0.003.
  const channel = 'clamp(0.003, (0.185 - y) * 1000, 1)'
  return `color(from ${color} xyz calc(${channel} * 0.9505) ${channel} calc(${channel} * 1.089))`
}
