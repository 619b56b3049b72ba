/*
 * Pages through the changes of a task, newest first, and says of each whether it was undone and
 * whether the caller may undo it. Changes are stored oldest first, so a page is a slice that is
 * reversed before it is sent.
 */
import { json, type ProductRoute } from '../../route'
import type { PlatformState } from '../../state'
import { hasRole, ISSUE_NOT_FOUND, TASKS, withTask } from '../task-access'
import type { Change, StoredTask } from '../task-model'
import { whyNotUndoable } from '../writes/task-changes'

const PAGE_SIZE = 20

/** The cursor counts the changes that lie before a page. */
export function historyRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'GET',
      path: `${TASKS}/:id/changes`,
      answer: (request) =>
        withTask(state, request, { id: request.params.id, missing: ISSUE_NOT_FOUND }, (task) => {
          // With 45 changes and no cursor, `end` is 45 and `start` 25, so `nextBefore` is 25. The
          // next page covers 5 to 24, and the last 0 to 4 with `nextBefore` null.
          const end = Number(request.query.get('before') ?? task.changes.length)
          const start = Math.max(0, end - PAGE_SIZE)
          const canEdit = hasRole(request, task.list, 'member')
          const entries = task.changes.slice(start, end).map((change) => entryJson(task, change, canEdit))
          return json({ entries: entries.reverse(), nextBefore: start > 0 ? start : null })
        }),
    },
  ]
}

function entryJson(task: StoredTask, change: Change, canEdit: boolean) {
  const { id, text, actorName, origin } = change
  // An undo carries the id of the change it reverts. The whole history is searched, since the undo
  // may lie on another page.
  const undo = task.changes.find(({ undoes }) => undoes === id)
  return {
    id,
    field: { name: text.field },
    before: { text: text.before },
    after: { text: text.after },
    actorName,
    origin,
    createdAt: new Date(change.at).toISOString(),
    isUndo: change.undoes !== null,
    undoneBy: undo ? { changeId: undo.id, actorName: undo.actorName } : null,
    canUndo: canEdit && whyNotUndoable(task, change) === null,
  }
}
