/*
 * Gives a list its functions to change, move and add tasks. Each one notes the work it belongs to,
 * shows the change in the caller's rows, adjusts the caller's counts by status and only then waits
 * for the server. A failure undoes just that change, because others may have been made in the
 * meantime. Changes of fields go out in turn for each task and share one record of pending
 * patches, while moves are undone from a snapshot of the list. Completing a blocked task is
 * confirmed before anything shows.
 */
import { useMemo, useRef, useState } from 'react'
import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import { withSubject } from '../../../renderer/shared/navigation/late-notes'
import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { createTurns } from '../../../renderer/shared/unsent/create-turns'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { useLatest } from '../../../renderer/shared/use-latest'
import type { StatusColumns } from '../../field-cells/status-vocabulary'
import { copyLostText } from '../../kit/overlays/copy-lost-text'
import type { useToast } from '../../kit/overlays/toasts'
import { DEFAULT_ISSUE_PRIORITY, TASK_EDIT_FAILURE_COPY, TASK_EDIT_MAYBE_SAVED } from '../../kit/task-edits'
import { describeWriteFailure, reportFailure } from '../../runtime/failures/describe-failure'
import { describeWriteOutcome } from '../../runtime/failures/describe-write-outcome'
import { codeFrom, RequestFailure } from '../../runtime/failures/request-failure'
import { changeOk } from '../../runtime/relay/request-ok'
import { whileTaskPageChanges } from '../../runtime/relay/task-page-family'
import { useBlockedCompletionConfirm } from './blocked-completion'
import { type IssueRow, issueRowSchema } from './issue-row'
import { changesList, withOwnListChanges } from './own-list-changes'
import { createPendingPatches } from './pending-patches'
import { type MoveAnchor, restoreMovedTasks, withMovedRow } from './row-moves'
import { applyTaskPatch, sendTaskPatch, type TaskPatch } from './task-patch'

const MOVE_COPY = {
  blocked: 'The task can’t be placed there.',
  failed: "Couldn't move the task.",
  maybe: "We couldn't reach Vemra, so the task may or may not have been moved.",
}
const ADD_COPY = {
  failed: "Couldn't add the task.",
  maybe: "We couldn't reach Vemra, so the task may or may not have been added. Look for it before you try again.",
  unconfirmed: "The task was probably added, but we couldn't confirm it. Look for it before you try again.",
}
/**
 * Refusals that get a message of their own in `moveFailure`.
 */
const PLACEMENT_REFUSED = new Set(['placement_blocked', 'subtask_not_movable'])

/** How many tasks of each status there are more, or fewer. */
type CountDelta = Readonly<Record<string, number>>

type ListMutationsInput = {
  readonly tasks: readonly IssueRow[]
  readonly listId: string
  readonly statusColumns: StatusColumns
  readonly setTasks: (change: (rows: readonly IssueRow[]) => readonly IssueRow[]) => void
  readonly showToast: ReturnType<typeof useToast>['showToast']
  /** Names the view in the history of the task. */
  readonly changeOrigin?: string

  // For a view that shows how many tasks each status has.
  readonly applyStatusCountDelta?: (delta: CountDelta) => void
  /**
   * Called once before a change of the counts, and paired with `endCountMutation` when the request
   * has settled, whatever its outcome.
   */
  readonly beginCountMutation?: () => void
  readonly endCountMutation?: () => void
  /** The counts are to be read again. */
  readonly markCountsUnaccountable?: () => void
  /**
   * Takes the place of `applyStatusCountDelta` for the next occurrence of a repeating task. Only
   * one of the two is called.
   */
  readonly countTaskAdded?: (row: IssueRow) => void
}

/**
 * When both are given, `aboveId` sets the place on screen, and both are sent.
 */
type FlatPlace = { readonly aboveId?: string; readonly belowId?: string }
type MoveOptions = {
  /** Places the task among its neighbours on screen, whatever their status. */
  readonly flat?: FlatPlace
  /** Called once nothing stops the move. */
  readonly onProceed?: () => void
}
type RowDropTarget =
  { readonly kind: 'append'; readonly status?: string } | { readonly kind: 'before' | 'after'; readonly rowId: string }

/** Ids of rows that the server doesn't have yet. */
let optimisticRows = 0

/** Changes, moves and adds rows of a list of tasks: each shows at once, and is taken back with a message if it fails. */
export function useXeluListMutations(input: ListMutationsInput) {
  // The functions below read the input through this at the moment they need it. So they can stay
  // the same from render to render and still see the current rows, also after an await.
  const latest = useLatest(input)
  const confirmCompletion = useBlockedCompletionConfirm()
  const isMounted = useIsMounted()
  // One record for as long as the hook is mounted. A new one at each render would forget which
  // saves are still out.
  const [patches] = useState(createPendingPatches)
  const [inTurn] = useState(createTurns)
  // The statuses that have an add on its way.
  const adding = useRef(new Set<string>())

  return useMemo(() => {
    const rowOf = (taskId: string) => latest.current.tasks.find(({ id }) => id === taskId)
    const sayFailure = (message: string, lostText?: string) =>
      latest.current.showToast({
        message,
        tone: 'error',
        ...(lostText && { action: copyLostText(lostText, latest.current.showToast) }),
      })

    /** Counts a task out of one status and into another until the returned function says how that went. */
    function countMove(from: string | null, to: string) {
      const { applyStatusCountDelta, beginCountMutation } = latest.current
      // Null means that there is nothing to count, and so nothing to take back or to end.
      if (from === to) return null
      beginCountMutation?.()
      // From "open" to "done" gives open -1 and done +1. A new task comes from no status, so it
      // only adds 1 to its own.
      applyStatusCountDelta?.({ ...(from !== null && { [from]: -1 }), [to]: 1 })
      return {
        takeBack: () => latest.current.applyStatusCountDelta?.({ ...(from !== null && { [from]: 1 }), [to]: -1 }),
        end: () => latest.current.endCountMutation?.(),
      }
    }

    /** True at once when nobody has to be asked. */
    function mayComplete(row: IssueRow, nextStatus: string) {
      const { statusColumns } = latest.current
      return confirmCompletion({ candidates: [row], nextStatus, statusColumns })
    }

    /** False when nothing was saved. `typedText` is what the person would have to type again then. */
    async function patchTask(taskId: string, patch: TaskPatch, typedText?: string): Promise<boolean> {
      // Comes before any wait, so that the save belongs to the workspace of the press.
      const begun = beginWork()
      const found = rowOf(taskId)
      if (!found) return false
      if (patch.status !== undefined) {
        const answer = mayComplete(found, patch.status)
        // Awaits only a real question. Without one, the row changes in the same step as the press.
        if (answer !== true && !(await answer)) return false
      }
      // The row may have changed or left the list while the question was open, so it is read again
      // before anything builds on it.
      const row = rowOf(taskId)
      if (!row || begun.isOver()) return false

      // A patch without a status compares the status with itself, so nothing is counted.
      const counted = countMove(row.status, patch.status ?? row.status)
      // Has to come before `show`: if no other save of this row is out, the row as it is now
      // becomes the one that failures go back to.
      const save = patches.begin(row, patch)
      const show = (change: TaskPatch) =>
        latest.current.setTasks((rows) => rows.map((one) => (one.id === taskId ? applyTaskPatch(one, change) : one)))
      show(patch)
      try {
        const { changeOrigin: origin = 'list' } = latest.current
        const { workspaceId } = begun
        // Saves of one task run one after the other, so an earlier value can't arrive last and
        // overwrite a later one.
        const saving = inTurn(taskId, async () => {
          if (begun.isOver()) return false
          // Anything else leaves at once, also right before a quit.
          const own = changesList(row, patch) ? await withOwnListChanges(row, patch, workspaceId) : patch
          // Checked again, because reading the stored list took time.
          if (begun.isOver()) return false
          const response = await sendTaskPatch(taskId, own, { origin, workspaceId })
          // `sendTaskPatch` answers a refusal like any response. Throwing it brings it to the same
          // undo as a lost connection.
          if (!response.ok) throw await RequestFailure.fromResponse(response)
          return true
        })
        const isSent = await whileTaskPageChanges(saving) // Also while it waits for its turn, or for a list to be read.
        // The row stays as it is shown: an open menu of tags works out the next change from it.
        if (isSent) save.succeed()
        return isSent
      } catch (error) {
        // Values that another pending save also names go to what that save leaves, not to the old
        // ones. If title "A" fails while "B" is pending, the row keeps "B".
        show(save.fail())
        counted?.takeBack()
        const options = { context: 'list.inline_edit', overrides: TASK_EDIT_FAILURE_COPY }
        const reason = describeWriteFailure('', TASK_EDIT_MAYBE_SAVED, error, options)
        // The row that it is about may be out of sight by now.
        if (!begun.isOver()) sayFailure(isMounted.current ? reason : withSubject(reason, row.title), typedText)
        return false
      } finally {
        counted?.end()
      }
    }

    async function reorderTask(movedId: string, anchor: MoveAnchor, status: string, options: MoveOptions = {}) {
      const { flat, onProceed } = options
      const begun = beginWork()
      const found = rowOf(movedId)
      // A task that isn't in the list is neither asked about nor counted, but its move is still
      // sent.
      if (found && !(await mayComplete(found, status))) return
      if (begun.isOver()) return
      onProceed?.()

      // Taken after the question and before the row moves, so that it holds the places to go back
      // to.
      const { tasks: snapshot, listId } = latest.current
      const moved = rowOf(movedId)
      const counted = moved ? countMove(moved.status, status) : null
      latest.current.setTasks((rows) => withMovedRow(rows, movedId, anchor, status))
      // Makes `beforeId` or `afterId` from the kind. An append spreads `false`, which adds
      // nothing.
      const place = anchor.kind !== 'append' && { [`${anchor.kind}Id`]: anchor.targetTaskId }
      // A flat move sends no status, since `onXeluRowReorder` passes the one that the task has.
      const body = flat ? { listId, placement: 'flat', ...flat } : { listId, status, ...place }
      try {
        const path = `/api/issues/${encodeURIComponent(movedId)}/reorder`
        const response = await changeOk('POST', path, begun.workspaceId, body)
        // The move has been accepted by now. A body that can't be read must not reach the catch
        // below, which would put the row back.
        const answer: unknown = await response.json().catch(() => null)
        if (flat) takePositions(answer)
        else if (counted) takeNextOccurrence(answer, listId)
      } catch (error) {
        // Read before the row is restored, which would give it its old status again.
        const isWhereItWent = rowOf(movedId)?.status === status
        latest.current.setTasks((rows) => restoreMovedTasks(rows, snapshot, new Set([movedId])))
        // The opposite step fits only if the task still has the status that this move gave it. If
        // it was changed again meanwhile, the view is told to read its counts anew.
        if (counted && isWhereItWent) counted.takeBack()
        else if (counted) latest.current.markCountsUnaccountable?.()
        if (!begun.isOver()) sayFailure(moveFailure(error))
      } finally {
        counted?.end()
      }
    }

    function takePositions(answer: unknown) {
      const read = positionsSchema.safeParse(answer)
      // The move stands even if its answer can't be used. The rows just keep the positions they
      // had.
      if (!read.success) return reportFailure(read.error, { context: 'list.reorder.saved_places' })
      const positions = new Map(read.data.positions.map(({ id, position }) => [id, position]))
      latest.current.setTasks((rows) =>
        rows.map((row) => {
          const position = positions.get(row.id) ?? row.position
          // Keeps the same object for a row whose position hasn't changed.
          return position === row.position ? row : { ...row, position }
        }),
      )
    }

    /** A repeating task that was completed has a successor. */
    function takeNextOccurrence(answer: unknown, listId: string) {
      const read = occurrenceSchema.safeParse(answer)
      if (!read.success) return reportFailure(read.error, { context: 'list.reorder.next_occurrence' })
      const next = read.data.nextOccurrence
      // A successor in another list, a subtask or a row that is shown already adds nothing here.
      if (!next || next.listId !== listId || next.parentIssueId !== null || rowOf(next.id)) return
      const { countTaskAdded, applyStatusCountDelta } = latest.current
      if (countTaskAdded) countTaskAdded(next)
      else applyStatusCountDelta?.({ [next.status]: 1 })
      // Looks once more inside the update, where the rows are the ones that will really be
      // changed.
      latest.current.setTasks((rows) => (rows.some(({ id }) => id === next.id) ? rows : [...rows, next]))
    }

    /** Turns a drop of a row into a move. */
    function onXeluRowReorder(movedId: string, target: RowDropTarget, options: MoveOptions = {}) {
      const { aboveId, belowId } = options.flat ?? {}
      // A flat move ignores `target`. Below the neighbour `aboveId` means "after" it; with
      // `belowId` alone it is "before" that one. The status stays, so there is no question and no
      // count.
      if (options.flat) {
        const moved = rowOf(movedId)
        const anchor = aboveId ?? belowId
        if (!moved || anchor === undefined) return
        const kind = aboveId === undefined ? 'before' : 'after'
        return void reorderTask(movedId, { kind, targetTaskId: anchor }, moved.status, options)
      }
      if (target.kind === 'append') {
        // Without a status there is no telling where the end is, so nothing happens.
        if (target.status !== undefined) void reorderTask(movedId, { kind: 'append' }, target.status, options)
        return
      }
      // A row dropped on itself stays. Otherwise it takes the status of the row it was dropped on,
      // so a drop can also complete a task.
      const row = target.rowId === movedId ? undefined : rowOf(target.rowId)
      if (row) void reorderTask(movedId, { kind: target.kind, targetTaskId: row.id }, row.status, options)
    }

    /** False when nothing was added. */
    async function createTask(status: string, typedTitle: string): Promise<boolean> {
      const title = typedTitle.trim()
      // One add at a time for each status: a second press before the answer would make the task
      // twice.
      if (title === '' || adding.current.has(status)) return false
      adding.current.add(status)
      const begun = beginWork()
      const { listId } = latest.current
      // Shared by all lists of the page, so no two placeholders get the same id.
      optimisticRows += 1
      const placeholder = optimisticCreateRow(`optimistic-${optimisticRows}`, listId, status, title)
      const counted = countMove(null, status)
      latest.current.setTasks((rows) => [...rows, placeholder])
      try {
        const path = `/api/lists/${encodeURIComponent(listId)}/tasks`
        const response = await changeOk('POST', path, begun.workspaceId, { title, status })
        const created = issueRowSchema.safeParse(await response.json().catch(() => null)).data
        // The request went through, but its answer is no task. The placeholder leaves as after a
        // failure, with the response's status passed on for choosing the message.
        if (!created) throw new RequestFailure(response.status, null)
        latest.current.setTasks((rows) => {
          const shown = rows.map((row) => (row.id === placeholder.id ? created : row))
          // The created task may have reached the list by another way already. Rows a, b,
          // placeholder with an answer of a become a, b, a, and then a, b.
          return shown.filter((row, at) => row.id !== created.id || shown.findIndex(({ id }) => id === row.id) === at)
        })
        return true
      } catch (error) {
        // Removes the placeholder alone, so that other changes made since then stay.
        latest.current.setTasks((rows) => rows.filter(({ id }) => id !== placeholder.id))
        counted?.takeBack()
        const { failed, maybe, unconfirmed } = ADD_COPY
        const message = describeWriteOutcome(failed, maybe, unconfirmed, error, { context: 'list.task_add' })
        if (!begun.isOver()) sayFailure(message)
        return false
      } finally {
        counted?.end()
        // Frees the status after a failure too, or it would take no more adds while the list is
        // mounted.
        adding.current.delete(status)
      }
    }

    return { patchTask, reorderTask, onXeluRowReorder, createTask }
  }, [latest, confirmCompletion, isMounted, patches, inTurn])
}

const positionsSchema = z.object({ positions: readableList(z.object({ id: z.string(), position: z.number() })) })
/**
 * Null and a missing member both mean that no successor was made.
 */
const occurrenceSchema = z.object({ nextOccurrence: issueRowSchema.nullish() })

function moveFailure(error: unknown): string {
  const context = 'list.reorder'
  const code = error instanceof RequestFailure ? codeFrom(error.body) : null
  // Everything but a known refusal, also an error without a response, gets the general wording for
  // failed writes.
  if (code === null || !PLACEMENT_REFUSED.has(code)) {
    return describeWriteFailure(MOVE_COPY.failed, MOVE_COPY.maybe, error, { context })
  }
  reportFailure(error, { context })
  return MOVE_COPY.blocked
}

/** Stands for a task until the server has added it. */
function optimisticCreateRow(id: string, listId: string, status: string, title: string): IssueRow {
  const now = new Date().toISOString()
  const priority = DEFAULT_ISSUE_PRIORITY
  // Parsing fills in the rest, such as no parent and position 0, so that the placeholder can be
  // shown like any row.
  return issueRowSchema.parse({ id, listId, status, title, priority, createdAt: now, updatedAt: now })
}
