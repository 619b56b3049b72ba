/*
 * Joins a button whose value is drawn over it to a menu of radio items. It holds only whether the
 * menu is open: the chosen value comes from the owner, and a selection goes back through
 * `onChange`.
 */
import { type ComponentProps, useRef, useState } from 'react'
import { Menu, MenuItem } from '../../kit/overlays/menu'
import type { Choice } from '../catalogue/automation-fields'
import { ButtonUnderText } from './button-under-text'

type ChoiceButtonProps = Omit<ComponentProps<typeof ButtonUnderText>, 'value' | 'onChange'> & {
  /** What it says of its value, for screen readers. */
  readonly shown: string
  readonly value: string
  readonly options: readonly Choice[]
  readonly onChange: (value: string) => void
  /**
   * Spread after the menu's own props, so an entry here replaces the default, even `onClose`. The
   * remaining button props work likewise: an `onClick` from the caller would replace the one that
   * toggles the menu.
   */
  readonly menu: Partial<ComponentProps<typeof Menu>>
}

/** A button that opens a menu of choices. */
export function ChoiceButton({ label, shown, value, options, onChange, menu, ...button }: ChoiceButtonProps) {
  const anchorRef = useRef<HTMLButtonElement>(null)
  const [open, setOpen] = useState(false)
  return (
    <>
      <ButtonUnderText
        ref={anchorRef}
        label={label}
        value={shown}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
        {...button}
      />
      <Menu anchorRef={anchorRef} open={open} onClose={() => setOpen(false)} ariaLabel={label} {...menu}>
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
