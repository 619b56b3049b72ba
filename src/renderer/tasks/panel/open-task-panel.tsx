import { type ReactNode, useContext, useEffect, useEffectEvent, useId } from 'react'
import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { Task } from '../../../bridge/tasks/task'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { Drawer } from '../../shared/overlays/drawer'
import { holdsFocus } from '../../shared/overlays/overlay-stack'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { UNSENT_TEXT_ATTRIBUTE } from '../../shared/unsent/unsent-text'
import { copyWebLink, openOnWeb } from '../common/task-web-links'
import { TASKS_COPY } from '../common/tasks-copy'
import { FailureSubjectContext, SayFailureContext } from '../common/use-say-if-gone'
import type { TaskWork } from '../data/use-task-work'
import { useListChanges } from '../lists/use-list-changes'
import { placeOfList } from '../screen/placed-scope'
import { PanelDetailNote, PanelSheet } from './panel-frame'
import { TaskPanel } from './task-panel'
import { useOpenTask } from './use-open-task'
import type { TaskDetailRead } from './use-task-detail'

const LOADING = 'Loading the task…'
const TASK_PANEL = { 'data-task-panel': '' }
const BONE_WIDTHS = ['w-20', 'w-32', 'w-28', 'w-16']

type OpenTaskPanelProps = {
  readonly userId: string
  readonly taskId: string
  /** The view's read, edit queue and undo. The view needn't hold the task. */
  readonly work: TaskWork
  /** For the trail. With no spaces there is none. */
  readonly spaces: SpaceTree
  /** For the task's link, when the tree doesn't say. */
  readonly spaceId: string
  readonly today: string
  readonly onOpenTask: (taskId: string) => void
  readonly onOpenPlace: (scope: TaskScope) => void
  readonly onMove: (task: Task, anchor: HTMLElement) => void
  readonly onClose: () => void
  /** Shows a note. */
  readonly say: (text: string) => void
  /** What the drawer holds until the task is read, for a screen that already knows something of it. */
  readonly renderUnread?: (titleId: string, detail: TaskDetailRead) => ReactNode
}

/** Whether somebody is in the open task panel, or has typed something there that isn't saved yet. */
export function isTaskPanelInUse(): boolean {
  const panel = document.querySelector<HTMLElement>('[data-task-panel]')
  if (!panel) return false
  // A press on another row leaves the focus in the list, so the pointer counts, too.
  if (holdsFocus(panel) || panel.matches(':hover')) return true
  const boxes = panel.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>(
    'textarea:not([data-saved]), input:not([data-saved], [type=checkbox], [type=radio], [type=date], [type=file])',
  )
  const typed = [...boxes].some(({ value, readOnly }) => !readOnly && value.trim() !== '')
  return typed || panel.querySelector(`[${UNSENT_TEXT_ATTRIBUTE}]`) !== null
}

/** The task panel in its drawer, joined to the screen that opened it. */
export function OpenTaskPanel(props: OpenTaskPanelProps) {
  const { userId, taskId, work, spaces, spaceId, today, onOpenPlace, onMove, onClose, say } = props
  const titleId = useId()
  const { task, parents, detail, remember } = useOpenTask(taskId, work)
  const { data, edits, undo } = work

  const isDeleted = [taskId, ...parents.map(({ id }) => id)].some((id) => undo.hiddenIds.has(id))
  const close = useEffectEvent(onClose)
  useEffect(() => {
    if (isDeleted) close()
  }, [isDeleted])

  const listId = task?.listId ?? null
  // The view's own lists are followed by the view.
  const isFollowed = data?.lists.some(({ id }) => id === listId) ?? false
  useListChanges(listId === null || isFollowed ? null : [listId], detail.refresh)
  const readList = detail.state.status === 'ready' ? detail.state.detail.list : null
  const placed = placeOfList(spaces, listId)
  const webTarget = { kind: 'task', spaceId: placed?.space.id ?? spaceId, listId, taskId } as const

  const sayFailure = useContext(SayFailureContext) ?? say
  return (
    <SayFailureContext value={sayFailure}>
      <Drawer labelledBy={titleId} width="task" attributes={TASK_PANEL} onRequestClose={onClose}>
        {task ? (
          <FailureSubjectContext value={task.title}>
            <TaskPanel
              {...{ titleId, userId, task, detail, parents, placed, today, onOpenPlace, onMove, onClose }}
              list={data?.lists.find(({ id }) => id === listId) ?? readList}
              people={data?.members ?? []}
              failure={edits.failures.get(taskId) ?? null}
              onChange={(draft) => edits.save(taskId, draft)}
              onRetry={() => edits.retry(taskId)}
              onDismiss={() => edits.dismiss(taskId)}
              onDelete={undo.deleteTask}
              onCopyLink={() => void copyWebLink(webTarget, say)}
              onOpenOnWeb={() => void openOnWeb(webTarget, say)}
              onOpenTask={(next) => {
                remember(next)
                props.onOpenTask(next.id)
              }}
              onUndone={work.reload}
              onSaved={work.reload}
            />
          </FailureSubjectContext>
        ) : (
          (props.renderUnread?.(titleId, detail) ?? (
            <PanelSheet titleId={titleId} title={TASKS_COPY.task} contentKey={taskId} onClose={onClose}>
              {detail.state.status === 'loading' && <PanelSkeleton />}
              <PanelDetailNote state={detail.state} onRetry={detail.refresh} />
            </PanelSheet>
          ))
        )}
      </Drawer>
    </SayFailureContext>
  )
}

/** In the places of the title and the four rows. */
function PanelSkeleton() {
  return (
    <div className="grid gap-5">
      <SkeletonStatus>{LOADING}</SkeletonStatus>
      <Bone className="mt-2 mb-11 h-5 w-3/4" />
      {BONE_WIDTHS.map((width) => (
        <div key={width} className="flex gap-16">
          <Bone className="h-3.5 w-20" />
          <Bone className={`h-3.5 ${width}`} />
        </div>
      ))}
    </div>
  )
}
