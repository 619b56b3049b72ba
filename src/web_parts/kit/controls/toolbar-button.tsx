import type { LucideIcon } from 'lucide-react'
import { IconButton } from '../../../renderer/shared/controls/icon-button'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'

type ToolbarButtonProps = {
  readonly label: string
  readonly icon: LucideIcon
  readonly onClick: () => void
  readonly disabled?: boolean
  readonly className?: string
}

/** An icon button that keeps the focus when it becomes disabled, as "Next" does on the last page. */
export function ToolbarButton({ icon, onClick, disabled = false, ...rest }: ToolbarButtonProps) {
  return (
    <IconButton {...rest} aria-disabled={disabled || undefined} onClick={disabled ? undefined : onClick}>
      <StripIcon icon={icon} size={16} />
    </IconButton>
  )
}
