import { Button, type ButtonProps } from './button'

type IconButtonProps = Omit<ButtonProps, 'variant' | 'size' | 'aria-label'> & {
  /** What it does: its name for screen readers and its tooltip. */
  label: string
  size?: 'icon' | 'icon-small'
}

/** A tool that stands for itself by its picture. `aria-pressed` and `aria-expanded` show as chosen. */
export function IconButton({ label, size = 'icon', ...rest }: IconButtonProps) {
  return <Button variant="quiet" size={size} aria-label={label} data-tip={label} {...rest} />
}
