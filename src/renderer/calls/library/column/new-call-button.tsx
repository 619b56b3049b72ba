import { Button } from '../../../shared/controls/button'
import { CallsMockIcon } from '../../../shared/icons/calls-mock-icon'
import { CALLS_COPY } from '../calls-copy'

/** Only the gallery shows it, always disabled: the platform can't start a call yet. */
export function NewCallButton() {
  return (
    <Button
      variant="secondary"
      size="bar"
      aria-label={CALLS_COPY.newCallLabel}
      disabledReason={CALLS_COPY.newCallUnavailable}
    >
      <CallsMockIcon name="plus" className="size-4" />
      <span aria-hidden="true">{CALLS_COPY.newCall}</span>
    </Button>
  )
}
