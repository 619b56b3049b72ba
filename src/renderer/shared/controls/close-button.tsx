import { CallIcon } from '../icons/call-icon'
import { IconButton } from './icon-button'

const CLOSE_COPY = { close: 'Close' }

/** The close button at the top right of a dismissible element. */
export function CloseButton({ onClose, className }: { onClose: () => void; className?: string }) {
  return (
    <IconButton label={CLOSE_COPY.close} onClick={onClose} className={className}>
      <CallIcon name="x" className="size-4" />
    </IconButton>
  )
}
