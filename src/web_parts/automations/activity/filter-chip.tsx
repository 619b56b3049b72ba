/*
 * Draws a filter as a pill that opens a menu of its options: at the default value it shows the
 * filter's label in a quiet colour, and at any other value the chosen option's label in green.
 */
import { ChevronDown } from 'lucide-react'
import { CHOICE_PILL_CLASS } from '../../../renderer/shared/controls/chips'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { ChoiceButton } from '../builder/choice-button'
import type { Choice } from '../catalogue/automation-fields'

type FilterChipProps = {
  readonly label: string
  readonly value: string
  /** Filters nothing. */
  readonly defaultValue: string
  readonly options: readonly Choice[]
  readonly onChange: (value: string) => void
}

export function FilterChip({ label, value, defaultValue, options, onChange }: FilterChipProps) {
  const isSet = value !== defaultValue
  // A value that is missing from the options leaves this undefined, so the pill is coloured as set
  // but falls back to the filter's label.
  const chosen = isSet ? options.find((option) => option.value === value) : undefined
  return (
    <ChoiceButton
      {...{ label, value, options, onChange }}
      shown={chosen?.label ?? ''}
      menu={{ hugContent: 'narrow' }}
      className={cx(CHOICE_PILL_CLASS, isSet && 'tone-green border-transparent')}
      textClassName={cx('gap-1.5 px-2.5 type-caption', isSet ? 'text-accent' : 'text-secondary')}
    >
      {chosen?.label ?? label}
      <StripIcon icon={ChevronDown} size={12} />
    </ChoiceButton>
  )
}
