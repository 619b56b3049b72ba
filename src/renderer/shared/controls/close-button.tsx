import { CallIcon } from '../icons/call-icon'
import { IconButton } from './icon-button'

const CLOSE_COPY = { close: 'Close' }

type CloseButtonProps = { label?: string; disabled?: boolean; onClose: () => void; className?: string }

/** The close button at the top right of a dismissible element. */
export function CloseButton({ label = CLOSE_COPY.close, disabled, onClose, className }: CloseButtonProps) {
  return (
    <IconButton label={label} disabled={disabled} onClick={onClose} className={className}>
      <CallIcon name="x" className="size-4" />
    </IconButton>
  )
}
