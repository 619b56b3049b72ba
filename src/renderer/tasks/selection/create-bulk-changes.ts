/*
 * Sets one value on the selected tasks with a single bulk request. Each action only builds a
 * patch, a draft and a success text; the shared change step shows the drafts, sends the patch and
 * settles the drafts by the ids that the server reports as updated. Those tasks are stored with
 * their draft applied, the view is read again, and an undo is offered that sends the server's
 * previous values back.
 */
import type { Task, TaskPerson, TaskPriority, TaskStatus } from '../../../bridge/tasks/task'
import { type BulkPatch, TASK_BULK_MAX } from '../../../bridge/tasks/task-bulk'
import { shortDay } from '../../shared/tasks/days'
import { PRIORITY_LABELS } from '../../shared/tasks/priority-labels'
import { beginUndoableChange } from '../../shared/undo-offers'
import { NOT_KNOWN } from '../../shared/writes/settle'
import { logged, mayBeDone } from '../edits/save-failure'
import { applyDraft, savedValues, type TaskDraft, type TaskDrafts } from '../edits/task-draft'
import { bulkUpdateFailure } from './bulk-failure'
import type { BulkDeps } from './bulk-options'
import { SELECTION_COPY } from './selection-copy'

type Change = {
  readonly patch: BulkPatch
  /** What to show for one task meanwhile. */
  readonly draftOf: (task: Task) => TaskDraft
  readonly success: (count: number) => string
}
/**
 * What the server had before and after the change. The undo sends `previous` as the patch and
 * `current` as the value it expects to find.
 */
type Updated = readonly { readonly id: string; readonly previous: BulkPatch; readonly current: BulkPatch }[]

const idsOf = (entries: readonly { readonly id: string }[]) => new Set(entries.map(({ id }) => id))

/** Sets one value on all selected tasks in one request, and offers to undo it. */
export function createBulkChanges({ now, onUnavailable }: BulkDeps) {
  // Sends nothing for an empty selection or one over the limit; a batch isn't split. `tasks` stays
  // as it was at the start, so that the answer is matched against what was sent, while later steps
  // call `now()` again.
  async function change({ patch, draftOf, success }: Change) {
    const { selected: tasks, work, say } = now()
    if (tasks.length === 0) return
    if (tasks.length > TASK_BULK_MAX) return say(SELECTION_COPY.tooMany)

    const drafts: TaskDrafts = new Map(tasks.map((task) => [task.id, draftOf(task)]))
    // Begun before the request, not after the answer; the check it returns goes to `offerChange`
    // along with the undo.
    const isNewest = beginUndoableChange()
    const settle = work.edits.showChanges(drafts)
    const updates = tasks.map(({ id }) => ({ id, patch }))
    const answer = await vemra.tasks.bulkUpdate({ updates }).catch(logged('tasks.bulk_update_failed'))
    if (answer.status !== 'ok') {
      // An empty set settles every draft as not saved.
      settle(new Set())
      if (answer.status === 'not-available') onUnavailable()
      // The request may have been carried out although no good answer came, so only a new read can
      // show the values.
      if (mayBeDone(answer)) now().work.reload()
      return say(bulkUpdateFailure(answer))
    }

    const { updated, failed } = answer
    const updatedIds = idsOf(updated)
    // The tasks as they were before the change: the undo takes the old values from them.
    const before = tasks.filter(({ id }) => updatedIds.has(id))
    settle(updatedIds)
    showStored(before.map((task) => applyDraft(task, drafts.get(task.id))))

    // 'invalid' is read as a missing status only when the patch sets one. With 5 selected, 3
    // updated and 2 failed, 1 of them as invalid, the message is the success text for 3, then
    // "Couldn’t change 2.", then the sentence about one List.
    const withoutStatus = patch.status ? failed.filter(({ reason }) => reason === 'invalid').length : 0
    const tail = withoutStatus > 0 ? ` ${SELECTION_COPY.statusMissing(withoutStatus)}` : ''
    if (updated.length === 0) return say(SELECTION_COPY.noneChanged(tasks.length) + tail)
    const done = success(updated.length)
    const message = (failed.length > 0 ? SELECTION_COPY.someNotChanged(done, failed.length) : done) + tail
    const undoIt = () => void undo(updated, before, drafts)
    now().work.undo.offerChange({ message, toast: true, undo: undoIt }, isNewest)
  }

  /** The server puts back only the tasks that nobody has changed since. */
  async function undo(updated: Updated, before: readonly Task[], drafts: TaskDrafts) {
    const { work, say } = now()
    const oldValues = new Map(before.map((task) => [task.id, savedValues(drafts.get(task.id) ?? {}, task)]))
    const settle = work.edits.showChanges(oldValues)
    const updates = updated.map(({ id, previous, current }) => ({ id, patch: previous, expected: current }))
    const answer = await vemra.tasks.bulkUpdate({ updates, undo: true }).catch(logged('tasks.bulk_undo_failed'))

    // After a failed answer the set is empty: no old value is kept and nothing is stored.
    const putBack = idsOf(answer.status === 'ok' ? answer.updated : [])
    settle(putBack)
    showStored(before.filter(({ id }) => putBack.has(id)))
    if (answer.status === 'not-available') say(SELECTION_COPY.needsNewer)
    else if (answer.status !== 'ok') say(mayBeDone(answer) ? NOT_KNOWN : SELECTION_COPY.undoFailed(updated.length))
    else if (answer.failed.length > 0) say(SELECTION_COPY.undoConflict(answer.failed.length))
  }

  // Even without tasks, as after a failed undo, the view is read again.
  function showStored(tasks: readonly Task[]) {
    const { work } = now()
    for (const task of tasks) work.onStored(task)
    work.reload()
  }

  // Finds the entry with the same key in the task's own list, as its other fields may differ
  // between lists. Without such a list or key, the draft shows the status that was picked.
  function statusIn({ listId }: Task, status: TaskStatus): TaskStatus {
    const list = now().work.data?.lists.find(({ id }) => id === listId)
    return list?.statuses.find(({ key }) => key === status.key) ?? status
  }

  return {
    // Both ids are in the patch, so that picking a person also clears an agent, and picking nobody
    // clears both.
    assign: (assignee: TaskPerson | null) =>
      change({
        patch: { assigneeUserId: assignee?.id ?? null, assigneeAgentId: null },
        draftOf: () => ({ assignee }),
        success: assignee ? (count) => SELECTION_COPY.assigned(assignee.name, count) : SELECTION_COPY.unassigned,
      }),
    setStatus: (status: TaskStatus) =>
      change({
        patch: { status: status.key },
        draftOf: (task) => ({ status: statusIn(task, status) }),
        success: (count) => SELECTION_COPY.statusSet(status.label, count),
      }),
    setPriority: (priority: TaskPriority) =>
      change({
        patch: { priority },
        draftOf: () => ({ priority }),
        success: (count) =>
          priority === 'none'
            ? SELECTION_COPY.clearedPriority(count)
            : SELECTION_COPY.setPriority(PRIORITY_LABELS[priority], count),
      }),
    // The day is sent as midnight UTC, while the draft keeps the plain day. Null passes through
    // `&&` as null and clears the date.
    setDueDay: (dueDay: string | null) =>
      change({
        patch: { dueDate: dueDay && `${dueDay}T00:00:00.000Z` },
        draftOf: () => ({ dueDay }),
        success: dueDay ? (count) => SELECTION_COPY.setDueDate(shortDay(dueDay), count) : SELECTION_COPY.clearedDueDate,
      }),
  }
}
