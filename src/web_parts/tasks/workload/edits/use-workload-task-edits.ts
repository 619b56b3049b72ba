/*
 * Lays the person's unsaved and just saved changes over the tasks of the last read and hands the
 * result to the planner. An edit goes through useTimelineTaskEdit, which calls back here to apply
 * the change, count the running save and later apply the stored or the former values. The changes
 * are held twice, as state for drawing and in a ref for edits that follow before the next render.
 * A new read discards the changes of tasks that have no save running and keeps the others on top.
 */
import { useLayoutEffect, useMemo, useRef, useState } from 'react'
import { toDateInputValue } from '../../../../renderer/shared/dates/day-text'
import { withSubject } from '../../../../renderer/shared/navigation/late-notes'
import { shortDay } from '../../../../renderer/shared/tasks/days'
import { PANEL_COPY } from '../../../../renderer/shared/tasks/panel-copy'
import { useLatest } from '../../../../renderer/shared/use-latest'
import { useToast } from '../../../kit/overlays/toasts'
import type { IssueRow } from '../../saves/issue-row'
import { applyTaskPatch, type TaskPatch } from '../../saves/task-patch'
import type { CellDropData } from '../board/drop-cells'
import { dueThisWeekDay, mondayOf, pressDayYmd } from '../model/weeks'
import type { WorkloadTask } from '../model/workload-task'
import { dueToastText, moveToastText } from '../workload-copy'
import { type EditTask, useTimelineTaskEdit } from './use-timeline-task-edit'
import {
  cardTaskOf,
  drawnTask,
  type EditContext,
  moveForDrop,
  settleTaskEdits,
  type WorkloadEdits,
  withTaskEdit,
} from './workload-edits'

const NO_EDITS: WorkloadEdits = new Map()
const NONE_SAVING: ReadonlyMap<string, number> = new Map()

type WorkloadEditsInput = {
  /** Those of the last read, dated and undated. The same list until the next read. */
  readonly read: readonly WorkloadTask[]
  /** How many undated tasks there are, if the server says so. The read may hold fewer. */
  readonly undatedCount: number | undefined
  readonly editableIds: ReadonlySet<string>
  readonly todayYmd: string
  readonly context: EditContext
  /** A task now has a day in this week. */
  readonly onDated: (weekStart: string) => void
}

export type WorkloadTaskEdits = {
  /** Those with a date, as they are drawn. */
  readonly tasks: readonly WorkloadTask[]
  readonly undated: readonly WorkloadTask[]
  readonly undatedTotal: number
  /** With how many saves each. */
  readonly savingIds: ReadonlyMap<string, number>
  readonly editTask: EditTask
  readonly cardTask: (taskId: string) => IssueRow | null
  readonly move: (taskId: string, cell: CellDropData, fromWeek: string) => void
  readonly schedule: (taskId: string) => void
}

/** The planner's tasks with what the person does to them. A change shows until a read that has it. */
export function useWorkloadTaskEdits(input: WorkloadEditsInput): WorkloadTaskEdits {
  const { read, context } = input
  const latest = useLatest(input)
  const { showToast } = useToast()
  const [edits, setEdits] = useState(NO_EDITS)
  /** Ahead of the state, for an edit that comes right after another. */
  const newest = useRef(edits)
  const [savingIds, setSavingIds] = useState(NONE_SAVING)
  const [shownRead, setShownRead] = useState(read)
  // Setting state during render makes React render again before it shows anything, so a new read
  // isn't drawn with changes that it has already made obsolete.
  if (read !== shownRead) {
    setShownRead(read)
    setEdits(settleTaskEdits(edits, savingIds))
  }
  const byId = useMemo(() => new Map(read.map((task) => [task.id, task])), [read])
  const latestById = useLatest(byId)

  const countSave = (taskId: string, by: number) =>
    setSavingIds((now) => {
      // An entry exists just while its count is above zero, since settleTaskEdits asks whether the
      // id is there at all. Two quick edits count 1, 2, and the first to end leaves 1, so the
      // change outlives a read that comes between.
      const count = (now.get(taskId) ?? 0) + by
      return new Map([...now].filter(([id]) => id !== taskId).concat(count > 0 ? [[taskId, count]] : []))
    })
  // Carries over what the ref hasn't seen, namely the changes dropped when a new read was settled.
  // Without it liveTask would go on applying them.
  useLayoutEffect(() => {
    newest.current = edits
  }, [edits])
  const editTask = useTimelineTaskEdit({
    liveTask: (taskId) => cardTaskWith(latestById.current.get(taskId), newest.current.get(taskId)),
    applyRow(taskId, change) {
      // The ref has to change at once, because the next edit of the same task is compared with it.
      // The state gets the change through an updater, so that several in one batch add up.
      newest.current = withTaskEdit(newest.current, taskId, change)
      setEdits((now) => withTaskEdit(now, taskId, change))
    },
    canEdit: (taskId) => latest.current.editableIds.has(taskId),
    onSaveStart: (taskId) => countSave(taskId, 1),
    onSaveSettled: (taskId) => countSave(taskId, -1),
  })

  const drawn = useMemo(() => read.map((task) => drawnTask(task, edits.get(task.id), context)), [read, edits, context])
  const parts = useMemo(() => byDate(drawn), [drawn])
  // Counted in the read without edits, as the base for undatedTotal. If the server says 3, the
  // read holds none and one date has just been cleared, the total is 3 + 1 - 0 = 4, although the
  // read may list fewer tasks than the server counts.
  const undatedInRead = useMemo(() => byDate(read).undated.length, [read])

  const actions = useMemo(() => {
    // Reads the refs and not the rendered state, so that a drop right after another edit builds on
    // it, and the actions needn't be made anew with each change.
    const cardTaskNow = (taskId: string) => cardTaskWith(latestById.current.get(taskId), newest.current.get(taskId))
    return {
      move(taskId: string, cell: CellDropData, fromWeek: string) {
        const task = cardTaskNow(taskId)
        if (!task) return
        const edit = moveForDrop(task, cell, fromWeek)
        // A drop within the same week leaves the date out of the edit, so the message falls back
        // to the day that the task already has.
        const dueDay = (edit.dueDate ?? task.dueDate ?? cell.weekStart).slice(0, 10)
        void editTask(taskId, edit, moveToastText(cell.label, dueDay))
      },
      schedule(taskId: string) {
        const { todayYmd, onDated } = latest.current
        const day = dueThisWeekDay(pressDayYmd(todayYmd))
        const task = cardTaskNow(taskId)
        const startDay = toDateInputValue(task?.plannedStartAt)
        // Both are YYYY-MM-DD, so text order is day order. A start of 2026-03-09 is after any day
        // in the week of 2026-03-02, and the edit ends here with a message.
        if (task && startDay > day) {
          const message = withSubject(PANEL_COPY.dueBeforeStart(shortDay(startDay)), task.title)
          return void showToast({ message, tone: 'error' })
        }
        onDated(mondayOf(day))
        void editTask(taskId, { dueDate: `${day}T00:00:00.000Z` }, dueToastText(day))
      },
    }
  }, [editTask, latest, latestById, showToast])

  return {
    tasks: parts.dated,
    undated: parts.undated,
    undatedTotal: Math.max(0, (input.undatedCount ?? undatedInRead) + parts.undated.length - undatedInRead),
    savingIds,
    editTask,
    // Follows the rendered state, unlike the lookup in the actions, so a card shows the same
    // values as the planner drawn with it.
    cardTask: (taskId) => cardTaskWith(byId.get(taskId), edits.get(taskId)),
    ...actions,
  }
}

function cardTaskWith(task: WorkloadTask | undefined, edit: TaskPatch = {}): IssueRow | null {
  return task ? applyTaskPatch(cardTaskOf(task), edit) : null
}

/** Without what is nobody's to plan: cancelled work and that of agents has no place among the undated tasks. */
function byDate(tasks: readonly WorkloadTask[]) {
  // Applies to undated tasks alone: a cancelled task or one of an agent stays in the planner as
  // long as it has a date.
  const isPlanned = ({ assignee, statusCategory }: WorkloadTask) =>
    assignee.kind !== 'agent' && statusCategory !== 'cancelled'
  return {
    dated: tasks.filter(({ dueDate }) => dueDate !== null),
    undated: tasks.filter((task) => task.dueDate === null && isPlanned(task)),
  }
}
