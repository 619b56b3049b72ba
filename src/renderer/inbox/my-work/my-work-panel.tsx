// The tasks area's panel, opened from my work.

import { useEffect, useState } from 'react'
import { cutText } from '../../../bridge/cut-text'
import type { MyWorkTask } from '../../../bridge/inbox/my-work'
import type { Task } from '../../../bridge/tasks/task'
import { type FilterCondition, TASK_FILTER_LIMITS } from '../../../bridge/tasks/task-filter'
import { RetryButton } from '../../shared/controls/retry-button'
import { movedTo, TaskMovePicker } from '../../tasks/add/task-move-picker'
import { useTaskView } from '../../tasks/data/use-task-view'
import { type TaskWork, useTaskWork } from '../../tasks/data/use-task-work'
import { useListChanges } from '../../tasks/lists/use-list-changes'
import { OpenTaskPanel } from '../../tasks/panel/open-task-panel'
import { PanelSheet } from '../../tasks/panel/panel-frame'
import type { TaskDetailRead } from '../../tasks/panel/use-task-detail'
import { listScope } from '../../tasks/screen/placed-scope'
import { taskTitle } from '../tasks/task-text'
import { MY_WORK_COPY } from './my-work-copy'
import type { MyWorkHandle } from './use-my-work'

type Say = (text: string) => void

/** The read, the edit queue and the undo behind the panel. It outlives the panel, so closing that drops no save. */
export function useMyWorkTaskPanel(
  userId: string,
  opened: MyWorkTask | null,
  myWork: MyWorkHandle,
  say: Say,
): TaskWork {
  const isSubtask = opened !== null && opened.parentTaskId !== null
  // Conditions only match top-level tasks.
  const conditions = opened && !isSubtask ? myWorkPanelConditions(opened.title) : []
  const view = useTaskView(userId, opened && listScope(opened.spaceId, opened.listId), 'list', conditions, isSubtask)

  // Undos, deletes, moves and the panel's own saves end in a refresh of the view.
  function refresh() {
    view.refresh()
    myWork.reload()
  }
  const work = useTaskWork(myWork.scope, { ...view, refresh }, say)
  useListChanges(opened && [opened.listId], refresh)

  // Most saves of the edit queue only patch the view.
  const { stored } = work.overlay
  const { reload } = myWork
  useEffect(() => {
    if (stored.size > 0) reload()
  }, [stored, reload])
  return work
}

/** Narrows the task's list, so that the task is on the first page however long that list is. */
function myWorkPanelConditions(title: string): FilterCondition[] {
  const value = cutText(title.trim(), TASK_FILTER_LIMITS.text)
  return value === '' ? [] : [{ field: 'title', op: 'contains', value }]
}

type Props = {
  readonly userId: string
  readonly opened: MyWorkTask
  readonly work: TaskWork
  readonly today: string
  readonly say: Say
  readonly onClose: () => void
}

export function MyWorkPanel({ userId, opened, work, today, say, onClose }: Props) {
  // From the opened task, the panel can go on to its subtasks and parents.
  const [visit, setVisit] = useState({ fromId: opened.id, taskId: opened.id })
  if (visit.fromId !== opened.id) setVisit({ fromId: opened.id, taskId: opened.id })
  const [moving, setMoving] = useState<{ readonly task: Task; readonly anchor: HTMLElement } | null>(null)

  /** Also after a failure: a move that wasn't confirmed may have been made. */
  function afterMove(note: string) {
    work.reload()
    say(note)
  }

  return (
    <>
      <OpenTaskPanel
        {...{ userId, work, today, say, onClose }}
        taskId={visit.taskId}
        spaces={[]}
        spaceId={opened.spaceId}
        onOpenTask={(taskId) => setVisit({ fromId: opened.id, taskId })}
        onOpenPlace={() => {}} // Without spaces there is no trail to press.
        renderUnread={(titleId, detail) => <UnreadTask {...{ titleId, detail, opened, work, onClose }} />}
        onMove={(task, anchor) => setMoving({ task, anchor })}
      />
      {moving && (
        <TaskMovePicker
          key={moving.task.id}
          anchor={moving.anchor}
          taskId={moving.task.id}
          listId={moving.task.listId}
          onMoved={(listName) => afterMove(movedTo(listName))}
          onFailed={afterMove}
          onClose={() => setMoving((now) => (now === moving ? null : now))}
        />
      )}
    </>
  )
}

type UnreadProps = Pick<Props, 'opened' | 'work' | 'onClose'> & {
  readonly titleId: string
  readonly detail: TaskDetailRead
}

/** The row's title, while neither the list's read nor the task's own has brought the task. */
function UnreadTask({ titleId, detail, opened, work, onClose }: UnreadProps) {
  const title = taskTitle(opened)
  const { status } = detail.state
  function retry() {
    work.read.retry()
    detail.refresh()
  }

  return (
    <PanelSheet {...{ titleId, title, onClose }} contentKey={opened.id}>
      <p aria-hidden dir="auto" data-tip-cut className="truncate text-left type-page">
        {title}
      </p>
      {status === 'loading' ? (
        <p role="status" className="text-muted">
          {MY_WORK_COPY.panelLoading}
        </p>
      ) : (
        <div className="flex items-center justify-between gap-3">
          <p role="alert" className="text-secondary">
            {status === 'gone' ? MY_WORK_COPY.panelGone : MY_WORK_COPY.panelFailed}
          </p>
          <RetryButton busy={work.read.reading} onClick={retry} />
        </div>
      )}
    </PanelSheet>
  )
}
