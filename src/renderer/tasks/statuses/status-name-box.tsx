/*
 * Draws a one-line box for naming a status, while `useInlineName` holds the text and decides when
 * it is saved or dropped. Renaming saves when the box is left; naming a new status doesn't, so
 * that mode has an Add button that finishes with a save.
 */
import { STATUS_NAME_MAX } from '../../../bridge/tasks/task-bulk'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { INLINE_FIELD_CLASS } from '../views/task-title-input'
import { useInlineName } from '../views/use-inline-name'
import { STATUS_EDIT_COPY } from './status-copy'

type StatusNameBoxProps = {
  readonly initial: string
  readonly label: string
  /** It names a new status, which leaving the box doesn't add. */
  readonly adding?: boolean
  readonly onSave: (name: string) => void
  readonly onClose: (byKey: boolean) => void
}

export function StatusNameBox({ label, adding = false, ...options }: StatusNameBoxProps) {
  // `initial`, `onSave` and `onClose` pass through `options` untouched. `finish` is the hook's own
  // way to end, so the button and the input share one path to those callbacks.
  const { name, finish, inputProps } = useInlineName({ ...options, savesOnLeaving: !adding })
  return (
    <div className="flex min-w-0 items-center gap-1.5">
      <input
        {...inputProps}
        aria-label={label}
        placeholder={adding ? STATUS_EDIT_COPY.newStatusPlaceholder : undefined}
        maxLength={STATUS_NAME_MAX}
        className={cx(INLINE_FIELD_CLASS, 'w-52')}
      />
      {adding && (
        <Button
          variant="secondary"
          size="small"
          disabled={name === ''}
          onMouseDown={(event) => event.preventDefault()} // Leaving the box would discard the name first.
          onClick={() => finish({ save: true, byKey: false })}
        >
          {STATUS_EDIT_COPY.add}
        </Button>
      )}
    </div>
  )
}
