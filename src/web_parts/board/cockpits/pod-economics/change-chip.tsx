/*
 * Turns a change's direction into the colour of a small chip around its text. A change with
 * direction `none` also gets a tooltip, since its text alone wouldn't tell why there is nothing to
 * compare.
 */
import { TONE_CLASS } from '../../../../renderer/shared/controls/tone-class'
import { cx } from '../../../../renderer/shared/cx'
import { POD_ECONOMICS_SECTIONS_COPY } from './pod-economics-copy'
import type { ChangeChipValue } from './pod-economics-model'

/**
 * Has an entry for each direction, so the lookup needs no fallback.
 */
const TONES = { up: 'green', down: 'red', flat: 'gray', none: 'default' } as const

/** How a plan differs from today. */
export function ChangeChip({ change: { text, direction } }: { readonly change: ChangeChipValue }) {
  return (
    <span
      data-direction={direction}
      data-tip={direction === 'none' ? POD_ECONOMICS_SECTIONS_COPY.notInSnapshot : undefined}
      className={cx('inline-block rounded-tick px-1.5 tabular-nums type-caption', TONE_CLASS[TONES[direction]])}
    >
      {text}
    </span>
  )
}
