import { ChevronDown } from 'lucide-react'
import { useRef, useState } from 'react'
import { CHOICE_PILL_CLASS } from '../../../renderer/shared/controls/chips'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { Menu, MenuItem } from '../../kit/overlays/menu'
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
      <button
        ref={anchorRef}
        type="button"
        aria-label={label}
        aria-description={chosen?.label}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
        className={cx(CHOICE_PILL_CLASS, isSet && 'tone-green border-transparent')}
      >
        <span aria-hidden>{chosen?.label ?? label}</span>
        <StripIcon icon={ChevronDown} size={12} />
      </button>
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
