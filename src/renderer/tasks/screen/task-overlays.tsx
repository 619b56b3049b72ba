// What opens over a view: the task panel, the add panel and the move picker.

import { useCallback, useEffect, useRef, useState } from 'react'
import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { Task } from '../../../bridge/tasks/task'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { restoreFocus } from '../../shared/focus/restore-focus'
import { AddTaskPanel } from '../add/add-task-panel'
import { movedTo, TaskMovePicker } from '../add/task-move-picker'
import { taskAddedTo } from '../common/task-labels'
import type { TaskWork } from '../data/use-task-work'
import { OpenTaskPanel } from '../panel/open-task-panel'
import { scopeKey } from './placed-scope'

/** Where the add panel opens, and what a view presets in it. */
export type Adding = {
  readonly anchor: HTMLElement
  readonly listId?: string
  readonly statusKey?: string
  readonly startDay?: string
  readonly dueDay?: string
}
/** The task of a link that has just led to the place. */
export type LinkedTask = { readonly id: string | null; readonly onOpened: () => void }
type Moving = { readonly task: Task; readonly anchor: HTMLElement }

/** Another place closes them all. `setOpenTaskId`, `setAdding` and `onMove` keep their identity. */
export function useTaskOverlays(scope: TaskScope, { id: linkedId, onOpened }: LinkedTask) {
  const [openTaskId, setOpenTaskId] = useState<string | null>(null)
  const [adding, setAdding] = useState<Adding | null>(null)
  const [moving, setMoving] = useState<Moving | null>(null)
  const holdsName = useRef(false)
  /** A second press on the same button, for the same list, closes the panel, unless a name has been typed. */
  const toggle = useCallback((preset: Adding) => {
    const isSame = (now: Adding | null) => now?.anchor === preset.anchor && now.listId === preset.listId
    setAdding((now) => (isSame(now) ? (holdsName.current ? now : null) : preset))
  }, [])
  const [place, setPlace] = useState(scopeKey(scope))
  if (place !== scopeKey(scope)) {
    setPlace(scopeKey(scope))
    setOpenTaskId(null)
    setAdding(null)
    setMoving(null)
  }
  useEffect(() => {
    if (linkedId === null) return
    setOpenTaskId(linkedId)
    onOpened()
  }, [linkedId, onOpened])
  return {
    ...{ openTaskId, setOpenTaskId, adding, setAdding, moving, setMoving },
    toggleAdding: toggle,
    onHoldName: useCallback((isHeld: boolean) => {
      holdsName.current = isHeld
    }, []),
    onMove: useCallback((task: Task, anchor: HTMLElement) => setMoving({ task, anchor }), []),
  }
}

type TaskOverlaysProps = {
  readonly overlays: ReturnType<typeof useTaskOverlays>
  readonly userId: string
  readonly spaces: SpaceTree
  readonly scope: TaskScope
  readonly today: string
  readonly work: TaskWork
  readonly onOpen: (scope: TaskScope) => void
  /** Shows a note. */
  readonly say: (text: string) => void
  readonly sayFailure: (text: string) => void
}

export function TaskOverlays({ overlays, userId, spaces, scope, today, work, onOpen, ...notes }: TaskOverlaysProps) {
  const { say, sayFailure } = notes
  const { openTaskId, setOpenTaskId, adding, setAdding, moving, setMoving } = overlays
  // While a new place loads, the data is still that of the place before.
  const lists = work.data && scopeKey(work.data.scope) === scopeKey(scope) ? work.data.lists : []

  useFocusFallback(openTaskId !== null)
  useFocusFallback(moving !== null)

  function onMoved({ id }: Task, listName: string) {
    const settle = work.hidden.hide([id])
    settle([id])
    work.drop([id])
    work.reload()
    say(movedTo(listName))
  }
  function onMoveFailed(message: string) {
    work.reload() // A move that wasn't confirmed may have been made.
    sayFailure(message)
  }

  return (
    <>
      {openTaskId !== null && (
        <OpenTaskPanel
          userId={userId}
          taskId={openTaskId}
          work={work}
          spaces={spaces}
          spaceId={scope.spaceId}
          today={today}
          onOpenTask={setOpenTaskId}
          onOpenPlace={onOpen}
          onMove={overlays.onMove}
          onClose={() => setOpenTaskId(null)}
          say={say}
        />
      )}
      {adding && (
        <AddTaskPanel
          userId={userId}
          anchor={adding.anchor}
          place={{ listId: adding.listId ?? scope.listId, statusKey: adding.statusKey ?? null }}
          scopeListIds={lists.map(({ id }) => id)}
          today={today}
          assignee={null}
          startDay={adding.startDay}
          dueDay={adding.dueDay}
          onAdded={(task, listName) => {
            work.adding.onAdded(task, listName)
            say(taskAddedTo(listName))
          }}
          onUnconfirmed={work.adding.onUnconfirmed}
          onHold={overlays.onHoldName}
          // An add that ends late must not close a panel that was opened since.
          onClose={() => setAdding((now) => (now === adding ? null : now))}
        />
      )}
      {moving && (
        <TaskMovePicker
          key={moving.task.id}
          anchor={moving.anchor}
          taskId={moving.task.id}
          listId={moving.task.listId}
          onMoved={(listName) => onMoved(moving.task, listName)}
          onFailed={onMoveFailed}
          onClose={() => setMoving((now) => (now === moving ? null : now))}
        />
      )}
    </>
  )
}

/** An overlay gives the focus back to what opened it. After a delete or a move that row is gone, and the view takes it. */
function useFocusFallback(isOpen: boolean) {
  useEffect(() => {
    if (!isOpen) return undefined
    return () => restoreFocus(() => document.querySelector<HTMLElement>('[data-view-area]'))
  }, [isOpen])
}
