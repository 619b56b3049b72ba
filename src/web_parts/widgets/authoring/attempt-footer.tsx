import type { ReactNode } from 'react'
import { Button } from '../../../renderer/shared/controls/button'
import { FormError } from '../../../renderer/shared/fields/form-error'
import { OutOfCreditsAwareMessage } from '../../runtime/failures/out-of-credits'
import { WIDGET_AUTHORING_INSERT_LABEL, WIDGET_AUTHORING_INSERTING_LABEL } from '../widget-copy'

type AttemptFooterProps = {
  readonly pending: boolean
  readonly error: string | null
  /** There is nothing to send yet. */
  readonly disabled: boolean
  readonly onStart: () => void
  /** "Insert" unless given. */
  readonly label?: string
  /** Stands beside the button. */
  readonly children?: ReactNode
}

/** The end of each tab: why the last attempt failed, and the button that starts the next. */
export function AttemptFooter({ pending, error, disabled, onStart, label, children }: AttemptFooterProps) {
  return (
    <>
      {error && (
        <FormError>
          <OutOfCreditsAwareMessage message={error} />
        </FormError>
      )}
      <div className="flex items-center justify-end gap-3">
        {children}
        <Button size="bar" busy={pending} disabled={disabled} onClick={onStart}>
          {label ?? (pending ? WIDGET_AUTHORING_INSERTING_LABEL : WIDGET_AUTHORING_INSERT_LABEL)}
        </Button>
      </div>
    </>
  )
}
