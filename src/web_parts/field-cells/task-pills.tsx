/*
 * Fits the shared status and priority pickers into a task row. The value comes from the task and a
 * pick goes straight to `onCommit`; nothing is stored here, so the host must pass the changed task
 * back. Whether a pill can be used is asked of the row, not of the props.
 */
import type { TaskPriority } from '../../bridge/tasks/task'
import { useRowReadOnly } from './row-look'
import { SharedPriorityPicker } from './shared-priority-picker'
import type { StatusColumn } from './status-vocabulary'
import { SharedStatusPicker } from './statuses/shared-status-picker'

type XeluStatusPillProps = {
  readonly task: { readonly id: string; readonly status: string; readonly listId: string | null }
  readonly statusColumns: readonly StatusColumn[]
  readonly onCommit: (status: string) => void
  readonly onCreateStatus?: (name: string) => Promise<string | null | undefined>
  readonly onEditStatuses?: () => void
}

/**
 * The columns and the two optional callbacks travel in `props`. They are spread first, so the
 * props written after them win.
 */
export function XeluStatusPill({ task, onCommit, ...props }: XeluStatusPillProps) {
  const { id } = task
  return (
    <SharedStatusPicker
      {...props}
      // The server refuses a status that the list lacks.
      ownOnly
      value={task.status}
      onChange={onCommit}
      readOnly={useRowReadOnly()}
      listId={task.listId}
      ids={{
        trigger: `task-row-status-trigger-${id}`,
        panel: `task-row-status-menu-${id}`,
        // The task's id keeps the same option apart between rows: task 7 and the key `done` give
        // `task-row-status-option-7-done`.
        option: (key) => `task-row-status-option-${id}-${key}`,
      }}
      footerIds={{
        create: `task-row-status-new-${id}`,
        input: `task-row-status-new-input-${id}`,
        save: `task-row-status-new-save-${id}`,
        edit: `task-row-status-edit-${id}`,
      }}
    />
  )
}

type XeluPriorityPillProps = {
  readonly task: { readonly id: string; readonly priority: TaskPriority }
  readonly onCommit: (priority: TaskPriority) => void
}

export function XeluPriorityPill({ task, onCommit }: XeluPriorityPillProps) {
  const { id } = task
  return (
    <SharedPriorityPicker
      value={task.priority}
      onChange={onCommit}
      readOnly={useRowReadOnly()}
      ids={{
        trigger: `task-row-priority-trigger-${id}`,
        panel: `task-row-priority-menu-${id}`,
        option: (priority) => `task-row-priority-option-${id}-${priority}`,
      }}
    />
  )
}
