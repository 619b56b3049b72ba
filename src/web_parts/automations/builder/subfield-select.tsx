/*
 * Shows one value of a short list on a ChoiceButton and hands the person's pick back to the
 * caller. The value, the options and onChange pass straight through and nothing is kept here, so
 * the caller owns the state and has to send the new value back down.
 */
import { ChevronDown } from 'lucide-react'
import { heldBack } from '../../../renderer/shared/controls/held-back'
import { cx } from '../../../renderer/shared/cx'
import { FIELD_CLASS } from '../../../renderer/shared/fields/field-class'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import type { Choice } from '../catalogue/automation-fields'
import { ChoiceButton } from './choice-button'

type SubfieldSelectProps = {
  readonly ariaLabel: string
  readonly value: string
  readonly options: readonly Choice[]
  readonly onChange: (value: string) => void
  readonly placeholder?: string
  readonly className?: string
  readonly disabled?: boolean
  /**
   * Counts only while `disabled` is true. If heldBack returns nothing for it, the button gets a
   * plain `disabled` instead.
   */
  readonly disabledReason?: string
}

/** A choice among a few. A value that isn't offered stays until the person chooses another. */
export function SubfieldSelect(props: SubfieldSelectProps) {
  const { ariaLabel, value, options, onChange, placeholder = 'Select…', disabled = false, disabledReason } = props
  // Undefined when no option has this value. The label then falls back to the placeholder in the
  // secondary colour, while the button still receives the value itself.
  const chosen = options.find((option) => option.value === value)
  const shown = chosen?.label ?? placeholder
  return (
    <ChoiceButton
      label={ariaLabel}
      {...{ shown, value, options, onChange }}
      menu={{ matchAnchorWidth: true }}
      {...(disabled && (heldBack(disabledReason) ?? { disabled: true }))}
      boxClassName={cx('w-full', props.className)}
      className={cx(FIELD_CLASS, 'min-h-9')}
      textClassName={cx('gap-2 px-3.25', chosen && !disabled ? 'text-primary' : 'text-secondary')}
    >
      <span className="grow truncate">{shown}</span>
      <StripIcon icon={ChevronDown} size={14} className="shrink-0 text-secondary" />
    </ChoiceButton>
  )
}
