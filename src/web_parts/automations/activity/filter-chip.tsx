import { ChevronDown } from 'lucide-react'
import { useRef, useState } from 'react'
import { CHOICE_PILL_CLASS } from '../../../renderer/shared/controls/chips'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { Menu, MenuItem } from '../../kit/overlays/menu'
import { ButtonUnderText } from '../builder/button-under-text'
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
  const anchorRef = useRef<HTMLButtonElement>(null)
  const [open, setOpen] = useState(false)
  const isSet = value !== defaultValue
  const chosen = isSet ? options.find((option) => option.value === value) : undefined
  return (
    <>
      <ButtonUnderText
        ref={anchorRef}
        label={label}
        value={chosen?.label ?? ''}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
        className={cx(CHOICE_PILL_CLASS, isSet && 'tone-green border-transparent')}
        textClassName={cx('gap-1.5 px-2.5 type-caption', isSet ? 'text-accent' : 'text-secondary')}
      >
        {chosen?.label ?? label}
        <StripIcon icon={ChevronDown} size={12} />
      </ButtonUnderText>
      <Menu anchorRef={anchorRef} open={open} onClose={() => setOpen(false)} ariaLabel={label} hugContent="narrow">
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
