import { ChevronDown } from 'lucide-react'
import { useRef, useState } from 'react'
import { heldBack } from '../../../renderer/shared/controls/held-back'
import { cx } from '../../../renderer/shared/cx'
import { FIELD_CLASS } from '../../../renderer/shared/fields/field-class'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { Menu, MenuItem } from '../../kit/overlays/menu'
import type { Choice } from '../catalogue/automation-fields'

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
      <button
        ref={anchorRef}
        type="button"
        aria-label={ariaLabel}
        aria-description={chosen?.label ?? placeholder}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
        {...held}
        className={cx(FIELD_CLASS, 'flex min-h-9 w-full min-w-0 items-center gap-2 text-start', props.className)}
      >
        <span aria-hidden data-tip-cut className={cx('grow truncate', !chosen && 'text-muted')}>
          {chosen?.label ?? placeholder}
        </span>
        <StripIcon icon={ChevronDown} size={14} className="shrink-0 text-secondary" />
      </button>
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
