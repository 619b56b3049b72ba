/*
 * Draws a small toned label whose optional explanation is given twice, as a tip attribute and as
 * text for screen readers.
 */
import { TONE_CLASS } from '../../../../renderer/shared/controls/tone-class'
import { cx } from '../../../../renderer/shared/cx'

/**
 * Callers choose a meaning, and the color is settled here alone; CockpitChipTone follows these
 * keys.
 */
const TONES = { actual: 'gray', derived: 'slate', good: 'green', bad: 'red' } as const
export type CockpitChipTone = keyof typeof TONES

interface CapacityCockpitChipProps {
  readonly label: string
  /** What stands behind it. */
  readonly why?: string
  readonly tone?: CockpitChipTone
}

export function CapacityCockpitChip({ label, why, tone = 'actual' }: CapacityCockpitChipProps) {
  return (
    <span
      data-chip={tone}
      data-tip={why}
      className={cx('inline-block whitespace-nowrap rounded-tick px-1.5 type-caption', TONE_CLASS[TONES[tone]])}
    >
      {label}
      {why && <span className="sr-only">. {why}</span>}
    </span>
  )
}
