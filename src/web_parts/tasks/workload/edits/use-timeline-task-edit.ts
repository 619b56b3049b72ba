import { useState } from 'react'
import { z } from 'zod'
import { TASK_PRIORITIES } from '../../../../bridge/tasks/task'
import { withSubject } from '../../../../renderer/shared/navigation/late-notes'
import { beginUndoableChange, retireLiveUndo } from '../../../../renderer/shared/undo-offers'
import { beginWork } from '../../../../renderer/shared/unsent/begin-work'
import { createTurns } from '../../../../renderer/shared/unsent/create-turns'
import { useIsMounted } from '../../../../renderer/shared/use-is-mounted'
import { useLatest } from '../../../../renderer/shared/use-latest'
import { networkFailure } from '../../../../renderer/shared/web/web-response'
import { webRefresh } from '../../../../renderer/shared/web/web-signals'
import { useToast } from '../../../kit/overlays/toasts'
import { TASK_EDIT_FAILURE_COPY, TASK_EDIT_MAYBE_SAVED } from '../../../kit/task-edits'
import { describeWriteFailure, failureKind, reportFailure } from '../../../runtime/failures/describe-failure'
import { RequestFailure } from '../../../runtime/failures/request-failure'
import type { IssueRow } from '../../saves/issue-row'
import { createPendingPatches } from '../../saves/pending-patches'
import { changesTo, sendTaskPatch, type TaskPatch, valuesNamedIn } from '../../saves/task-patch'
import { TIMELINE_TASK_EDIT_COPY } from '../workload-copy'
import { useUndoToast } from './use-undo-toast'

/** Longer than main waits for an answer, so that the next save never overtakes this one. */
const TIMELINE_TASK_SAVE_TIMEOUT_MS = 20_000
const FAILURE = { context: 'timeline.task_edit' }

/** Saves of one task go out one after another, also those of a planner that was left meanwhile. */
const enqueueSave = createTurns()

type TaskEditArgs = {
  /** The task as it is shown at this moment. */
  readonly liveTask: (taskId: string) => IssueRow | null
  readonly applyRow: (taskId: string, change: TaskPatch) => void
  readonly canEdit: (taskId: string) => boolean
  readonly onSaveStart: (taskId: string) => void
  readonly onSaveSettled: (taskId: string) => void
}

/** "gone": the task isn't shown, or the server no longer has it. */
export type EditOutcome = 'saved' | 'unchanged' | 'gone' | 'forbidden' | 'failed'
export type EditTask = (taskId: string, edit: TaskPatch, undoMessage?: string) => Promise<EditOutcome>

/** Edits of tasks that show at once, are saved behind, and go back with a message if they fail. The newest can be undone. */
export function useTimelineTaskEdit(args: TaskEditArgs): EditTask {
  const latest = useLatest(args)
  const isMounted = useIsMounted()
  const { showToast } = useToast()
  const undoToast = useUndoToast()

  const [editTask] = useState((): EditTask => {
    const patches = createPendingPatches()

    async function save(task: IssueRow, wanted: TaskPatch, undoMessage: string | null, expect?: TaskPatch) {
      const { id } = task
      const change = changesTo(task, wanted)
      if (!change) return 'unchanged'
      retireLiveUndo()
      const isNewest = beginUndoableChange()
      const begun = beginWork()
      const pending = patches.begin(task, change)
      latest.current.applyRow(id, change)
      latest.current.onSaveStart(id)
      try {
        const stored = await enqueueSave(id, async () =>
          begun.isOver() ? null : sendEdit(id, change, expect, begun.workspaceId),
        )
        if (!stored) return 'failed'
        const { before, row } = pending.succeed(stored)
        latest.current.applyRow(id, valuesNamedIn(stored, row))
        if (undoMessage !== null && isNewest()) {
          // The task may be out of sight by then, in a far week or without a date.
          const undo = () => save(latest.current.liveTask(id) ?? row, before, null, valuesNamedIn(change, row))
          undoToast.show({ message: undoMessage, onUndo: () => void undo() })
        }
        return 'saved'
      } catch (error) {
        const shown = latest.current.liveTask(id)
        const back = pending.fail()
        const isTakenBack = !shown || changesTo(shown, back) !== null
        latest.current.applyRow(id, back)
        if (isTakenBack) tell(error, task.title)
        else reportFailure(error, FAILURE) // A later edit has changed the same.
        webRefresh() // Somebody else may have changed the task, or this edit may have arrived.
        return failureKind(error) === 'not_found' ? 'gone' : 'failed'
      } finally {
        latest.current.onSaveSettled(id)
      }
    }

    function tell(error: unknown, title: string) {
      const options = { ...FAILURE, overrides: TASK_EDIT_FAILURE_COPY }
      const reason = describeWriteFailure('', TASK_EDIT_MAYBE_SAVED, error, options)
      showToast({ message: isMounted.current ? reason : withSubject(reason, title), tone: 'error' })
    }

    return async (taskId, edit, undoMessage = TIMELINE_TASK_EDIT_COPY.saved) => {
      const { liveTask, canEdit } = latest.current
      const task = liveTask(taskId)
      if (!task) return 'gone'
      return canEdit(taskId) ? save(task, edit, undoMessage) : 'forbidden'
    }
  })
  return editTask
}

/** Answers what the server has stored, as far as it says so. */
async function sendEdit(taskId: string, change: TaskPatch, expect: TaskPatch | undefined, workspaceId: string) {
  const signal = AbortSignal.timeout(TIMELINE_TASK_SAVE_TIMEOUT_MS)
  try {
    const response = await sendTaskPatch(taskId, change, {
      signal,
      workspaceId,
      hasBegun: true,
      ...(expect && { expect }),
    })
    if (!response.ok) throw await RequestFailure.fromResponse(response)
    return readSavedTask(await response.json().catch(() => null))
  } catch (error) {
    throw signal.aborted ? networkFailure() : error
  }
}

const momentOrNone = z.string().nullable()
const savedTaskSchema = z
  .object({
    status: z.object({ key: z.string() }),
    priority: z.enum(TASK_PRIORITIES),
    assignee: z.object({ type: z.enum(['user', 'agent']), id: z.string() }).nullable(),
    startDate: momentOrNone,
    dueDate: momentOrNone,
    estimateMs: z.number().nullable(),
  })
  .transform(
    ({ status, priority, assignee, startDate, dueDate, estimateMs }): TaskPatch => ({
      ...{ status: status.key, priority, dueDate, plannedStartAt: startDate, timeEstimateMs: estimateMs },
      assigneeUserId: assignee?.type === 'user' ? assignee.id : null,
      assigneeAgentId: assignee?.type === 'agent' ? assignee.id : null,
    }),
  )

function readSavedTask(answer: unknown): TaskPatch {
  return savedTaskSchema.safeParse(answer).data ?? {}
}
