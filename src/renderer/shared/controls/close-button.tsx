import { CallIcon } from '../icons/call-icon'
import { IconButton } from './icon-button'

const CLOSE_COPY = { close: 'Close' }

type CloseButtonProps = {
  label?: string
  busy?: boolean
  disabled?: boolean
  disabledReason?: string
  onClose: () => void
  className?: string
}

/** The close button at the top right of a dismissible element. */
export function CloseButton({ label = CLOSE_COPY.close, onClose, ...rest }: CloseButtonProps) {
  return (
    <IconButton label={label} onClick={onClose} {...rest}>
      <CallIcon name="x" className="size-4" />
    </IconButton>
  )
}
