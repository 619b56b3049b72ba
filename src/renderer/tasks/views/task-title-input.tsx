import { TASK_TITLE_MAX } from '../../../bridge/tasks/task-change'
import { cx } from '../../shared/cx'
import { ROW_COPY } from './row-copy'
import { useInlineName } from './use-inline-name'

/** An input that fits inside a row or a head. The caller sets its width. */
export const INLINE_FIELD_CLASS =
  'h-7 min-w-0 rounded-control border border-border bg-surface px-2 text-primary outline-hidden placeholder:text-muted focus:border-primary focus:ring-1 focus:ring-primary aria-invalid:border-destructive aria-invalid:focus:ring-destructive'

type TaskTitleInputProps = {
  readonly title: string
  readonly onSave: (title: string) => void
  /** After a key, the owner puts the focus back on the title. */
  readonly onClose: (byKey: boolean) => void
  readonly className?: string
}

/** Renames a task where it stands. */
export function TaskTitleInput({ title, className, ...owner }: TaskTitleInputProps) {
  const { inputProps } = useInlineName({ ...owner, initial: title, savesOnLeaving: true })
  return (
    <input
      {...inputProps}
      aria-label={ROW_COPY.taskName}
      maxLength={TASK_TITLE_MAX}
      className={cx(INLINE_FIELD_CLASS, className)}
    />
  )
}
