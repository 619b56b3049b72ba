import { Button, type ButtonProps } from './button'

type IconButtonProps = Omit<ButtonProps, 'variant' | 'size' | 'aria-label'> & {
  /** The accessible name and the tooltip. */
  label: string
  size?: 'icon' | 'icon-small'
}

/** A button with only an icon. `aria-pressed` and `aria-expanded` show as selected. */
export function IconButton({ label, size = 'icon', ...rest }: IconButtonProps) {
  return <Button variant="quiet" size={size} aria-label={label} data-tip={label} {...rest} />
}
