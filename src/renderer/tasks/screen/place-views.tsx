import { useCallback, useState } from 'react'
import type { Task } from '../../../bridge/tasks/task'
import type { TaskScope, TaskViewName } from '../../../bridge/tasks/task-view'
import { useToday } from '../../shared/dates/local-day'
import type { TaskWork } from '../data/use-task-work'
import { useViewActions } from '../data/use-view-actions'
import { TaskViewArea } from './task-view-area'
import { TasksTools } from './tasks-tools'

type PlaceViewsProps = {
  readonly scope: TaskScope
  readonly tab: TaskViewName
  readonly work: TaskWork
  readonly onOpen: (scope: TaskScope) => void
  /** Shows a note. */
  readonly say: (text: string) => void
}

/** The content of a view tab: the tools row, the view, and what opens over them. */
export function PlaceViews({ scope, tab, work, onOpen, say }: PlaceViewsProps) {
  const today = useToday()
  const [openTaskId, setOpenTaskId] = useState<string | null>(null)
  const [, setAddingAnchor] = useState<HTMLElement | null>(null)
  const [, setMoving] = useState<{ readonly task: Task; readonly anchor: HTMLElement } | null>(null)
  const onMove = useCallback((task: Task, anchor: HTMLElement) => setMoving({ task, anchor }), [])
  const actions = useViewActions(work, scope.spaceId, { onMove, say })

  return (
    <>
      <TasksTools people={work.data?.members ?? []} onAddTask={setAddingAnchor} />
      <TaskViewArea
        read={work.read}
        tab={tab}
        filter={{ active: false, onClear: () => {} }}
        today={today}
        openTaskId={openTaskId}
        onOpenTask={setOpenTaskId}
        onOpenScope={onOpen}
        actions={actions}
        quickAdd={work.adding}
        more={work.more}
        overlay={work.overlay}
      />
    </>
  )
}
