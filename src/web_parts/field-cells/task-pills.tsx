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

export function XeluStatusPill({ task, onCommit, ...props }: XeluStatusPillProps) {
  const part = (name: string) => `task-row-status-${name}-${task.id}`
  return (
    <SharedStatusPicker
      {...props}
      value={task.status}
      onChange={onCommit}
      readOnly={useRowReadOnly()}
      listId={task.listId}
      ids={{ trigger: part('trigger'), panel: part('menu'), option: (key) => `${part('option')}-${key}` }}
      footerIds={{ create: part('new'), input: part('new-input'), save: part('new-save'), edit: part('edit') }}
    />
  )
}

type XeluPriorityPillProps = {
  readonly task: { readonly id: string; readonly priority: TaskPriority }
  readonly onCommit: (priority: TaskPriority) => void
}

export function XeluPriorityPill({ task, onCommit }: XeluPriorityPillProps) {
  const part = (name: string) => `task-row-priority-${name}-${task.id}`
  return (
    <SharedPriorityPicker
      value={task.priority}
      onChange={onCommit}
      readOnly={useRowReadOnly()}
      ids={{ trigger: part('trigger'), panel: part('menu'), option: (key) => `${part('option')}-${key}` }}
    />
  )
}
