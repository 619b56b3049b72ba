import { ChevronDown } from 'lucide-react'
import { useRef, useState } from 'react'
import { heldBack } from '../../../renderer/shared/controls/held-back'
import { cx } from '../../../renderer/shared/cx'
import { FIELD_CLASS } from '../../../renderer/shared/fields/field-class'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { Menu, MenuItem } from '../../kit/overlays/menu'
import type { Choice } from '../catalogue/automation-fields'
import { ButtonUnderText } from './button-under-text'

type SubfieldSelectProps = {
  readonly ariaLabel: string
  readonly value: string
  readonly options: readonly Choice[]
  readonly onChange: (value: string) => void
  readonly placeholder?: string
  readonly className?: string
  readonly disabled?: boolean
  readonly disabledReason?: string
}

/** A choice among a few. A value that isn't offered stays until the person chooses another. */
export function SubfieldSelect(props: SubfieldSelectProps) {
  const { ariaLabel, value, options, onChange, placeholder = 'Select…', disabled = false, disabledReason } = props
  const anchorRef = useRef<HTMLButtonElement>(null)
  const [open, setOpen] = useState(false)
  const chosen = options.find((option) => option.value === value)
  const held = disabled ? (heldBack(disabledReason) ?? { disabled: true }) : null

  return (
    <>
      <ButtonUnderText
        ref={anchorRef}
        label={ariaLabel}
        value={chosen?.label ?? placeholder}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
        {...held}
        boxClassName={cx('w-full', props.className)}
        className={cx(FIELD_CLASS, 'min-h-9')}
        textClassName={cx('gap-2 px-3.25', chosen && !disabled ? 'text-primary' : 'text-secondary')}
      >
        <span className="grow truncate">{chosen?.label ?? placeholder}</span>
        <StripIcon icon={ChevronDown} size={14} className="shrink-0 text-secondary" />
      </ButtonUnderText>
      <Menu anchorRef={anchorRef} open={open} onClose={() => setOpen(false)} ariaLabel={ariaLabel} matchAnchorWidth>
        {options.map((option) => (
          <MenuItem
            key={option.value}
            role="menuitemradio"
            checked={option.value === value}
            showLeadingCheck
            onSelect={() => onChange(option.value)}
          >
            {option.label}
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}
