/*
 * Turns a mouse drag on a mark into new days for one or more tasks. `press` starts the gesture and
 * keeps its progress in `drag`, `preview` applies that progress to a task for display, and a
 * release hands the resulting changes to `onDrop`. `useTimelineReschedule` supplies a handler of
 * that kind, which saves the changes and offers to undo them. Nothing is saved while the drag is
 * going on.
 */
import { type MouseEvent, useCallback, useState } from 'react'
import type { Task } from '../../../../../bridge/tasks/task'
import { useLatest } from '../../../../shared/use-latest'
import type { TaskEdits } from '../../../data/use-task-edits'
import type { TaskUndo } from '../../../data/use-task-undo'
import { datesSetMessage } from '../timeline-copy'
import { DRAG_SLOP_PX, useMouseGesture } from '../use-mouse-gesture'
import { changedDates, type DragMode, dateChange, movedDates, type TimelineDateChange } from './task-dates'

export type TimelineDrag = ReturnType<typeof useTimelineDrag>
export type Reschedule = (changes: readonly TimelineDateChange[]) => void

type DragOptions = {
  /**
   * The pixels of travel that make up one day.
   */
  readonly ppd: number
  /** Those whose rows are drawn. */
  readonly tasks: readonly Task[]
  readonly picked: ReadonlySet<string>
  readonly disabled: boolean
  readonly onDrop: Reschedule
}
/** Several tasks are only ever dragged in the mode "move". */
type Drag = { readonly ids: ReadonlySet<string>; readonly mode: DragMode; readonly days: number }

/** Moves and stretches bars by whole days. `press` keeps its identity, and only a new day renders. */
export function useTimelineDrag(options: DragOptions) {
  // Lets `press` read current options without depending on them, which would give it a new
  // identity.
  const latest = useLatest(options)
  const [drag, setDrag] = useState<Drag | null>(null)
  const follow = useMouseGesture()

  const press = useCallback(
    (event: MouseEvent, task: Task, mode: DragMode) => {
      const { tasks, picked, disabled } = latest.current
      if (disabled || event.button !== 0 || event.shiftKey || !task.canEdit) return
      // Stretching, or dragging a task that isn't picked, affects that task alone.
      const takesPicked = mode === 'move' && picked.has(task.id)
      // Picked tasks that can't be edited stay where they are while the others move.
      const moving = takesPicked ? tasks.filter(({ id, canEdit }) => canEdit && picked.has(id)) : [task]
      const ids = new Set(moving.map(({ id }) => id))
      let moved = false
      let days = 0

      follow(event, {
        onMove({ clientX }) {
          const travel = clientX - event.clientX
          moved ||= Math.abs(travel) >= DRAG_SLOP_PX
          if (!moved) return false
          // The scale is read at each move. At 40 px a day, a travel of 50 px gives 1 day and 60
          // px gives 2.
          days = Math.round(travel / latest.current.ppd)
          const next = { ids, mode, days }
          // Returning the same object makes React skip the render. The ids and the mode can't
          // differ within a gesture.
          setDrag((now) => (now?.days === next.days ? now : next))
          return true
        },
        onEnd(release) {
          // Comes before the check, so that a drag without a release also takes its preview away.
          setDrag(null)
          if (!release) return
          // Uses the tasks as they are at the release, so days changed during the drag are the
          // ones that get shifted. Tasks no longer among them drop out.
          const changes = latest.current.tasks
            .filter(({ id }) => ids.has(id))
            .map((dragged) => dateChange(dragged, movedDates(dragged, mode, days)))
            .filter(({ before, after }) => Object.keys(changedDates(before, after)).length > 0)
          // Dropping on the original day leaves no changes, and then there is nothing to save or
          // undo.
          if (changes.length > 0) latest.current.onDrop(changes)
        },
      })
    },
    [follow, latest],
  )
  const preview = useCallback(
    (task: Task): Task => (drag?.ids.has(task.id) ? { ...task, ...movedDates(task, drag.mode, drag.days) } : task),
    [drag],
  )
  return { press, preview, dragging: drag !== null }
}

/** Saves new dates quietly, with one undo offer for all of them. */
export function useTimelineReschedule(save: TaskEdits['save'], offerChange: TaskUndo['offerChange']): Reschedule {
  return useCallback(
    (changes) => {
      if (changes.length === 0) return
      // Sends only the days that differ, so a stretched end doesn't write the start too.
      for (const { task, before, after } of changes) save(task.id, changedDates(before, after), true)
      offerChange({
        message: datesSetMessage(changes.map(({ after }) => after)),
        undo() {
          // The swapped arguments pick the same fields with their old values: if the due day went
          // from the 10th to the 12th, this sends the 10th.
          for (const { task, before, after } of changes) save(task.id, changedDates(after, before), true)
        },
      })
    },
    [save, offerChange],
  )
}
