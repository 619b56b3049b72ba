import './board-themes.css'
import type { CSSProperties } from 'react'
import { cx } from '../../../renderer/shared/cx'

const SIZE_CLASSES = { hero: 'h-3 w-full', module: 'h-2 w-full max-w-140', inline: 'h-1.5 w-14' }

interface SegmentedGaugeProps {
  /** In percent. */
  readonly value: number
  readonly blocks?: number
  readonly size?: keyof typeof SIZE_CLASSES
  readonly className?: string
}

/** A stripe of blocks. It only decorates the number beside it. */
export function SegmentedGauge({ value, blocks = 20, size = 'hero', className }: SegmentedGaugeProps) {
  const count = Math.max(1, Math.trunc(blocks) || 1)
  const filled = Math.min(100, Math.max(0, value || 0))
  // React's style type doesn't know custom properties.
  const style = { '--gauge-blocks': count, '--gauge-value': `${filled}%` } as CSSProperties
  return (
    <div
      aria-hidden
      data-gauge-blocks={count}
      data-gauge-value={filled}
      style={style}
      className={cx('segmented-gauge', SIZE_CLASSES[size], className)}
    />
  )
}
