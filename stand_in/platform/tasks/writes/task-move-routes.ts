/*
 * Moves tasks between lists, statuses and positions, one at a time or in bulk, and puts bulk moves
 * back. The handlers first check access and the target, then let `relocate` change list and
 * status, and last settle the position, mostly through `placeTasks`. A bulk move answers with each
 * task's former place in the shape that a restore request takes, so the caller can send it back.
 */
import { z } from 'zod'
import { TASK_BULK_MAX } from '../../../../src/bridge/tasks/task-bulk'
import { type Answer, type Caller, json, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { canSee, findPlace, hasRole, ISSUE_NOT_FOUND, NOT_ALLOWED, NOT_FOUND, TASKS, withTask } from '../task-access'
import type { List, StoredTask } from '../task-model'
import { taskStore } from '../task-store'
import { changeTask } from './task-changes'
import { type Anchor, familyOf, moveToList, placeTasks } from './task-order'

const optionalId = z.string().optional()
const moveSchema = z.object({
  ids: z.string().array().max(TASK_BULK_MAX),
  target: z.object({ listId: optionalId, status: optionalId }),
  beforeId: optionalId,
  afterId: optionalId,
})
const restoreSchema = z.object({
  restore: z
    .object({ id: z.string(), listId: z.string(), status: z.string(), position: z.number() })
    .array()
    .max(TASK_BULK_MAX),
})
const reorderSchema = z.object({
  listId: z.string(),
  status: optionalId,
  beforeId: optionalId,
  afterId: optionalId,
  aboveId: optionalId,
  belowId: optionalId,
})

const INVALID_LIST = refuse(400, 'invalid_list')
const INVALID_STATUS = refuse(400, 'invalid_status')

/** Moves of tasks: to another list, to another status, among their neighbours, and back. */
export function taskMoveRoutes(state: PlatformState): ProductRoute[] {
  // Null covers a list that is missing, hidden or closed to changes by this caller, so callers get
  // one answer for all three.
  function openList(caller: Caller, listId: string): List | null {
    const store = taskStore(state, caller.workspace)
    const list = findPlace(store, 'list', listId)
    return list && canSee(caller, list, store) && hasRole(caller, list, 'member') ? list : null
  }

  function relocate(caller: Caller, task: StoredTask, list: List, status: string | undefined) {
    // The list comes first: `moveToList` gives each task of the family a status that the new list
    // has, and the wanted status then replaces it for the task itself, not for its subtasks. The
    // history also finds the label only once the task is in the list that has it.
    moveToList(state, caller, familyOf(taskStore(state, caller.workspace), task), list)
    if (status !== undefined) changeTask(state, caller, task, { status })
  }

  /** All of them or none. */
  function move(caller: Caller, { ids, target, ...anchor }: z.infer<typeof moveSchema>): Answer {
    const store = taskStore(state, caller.workspace)
    const tasks = ids.flatMap((id) => store.tasks.get(id) ?? []).filter(({ list }) => canSee(caller, list, store))
    // Unknown and hidden tasks have dropped out by now, so a shorter array means that at least one
    // id can't be used.
    if (tasks.length < ids.length) return NOT_FOUND
    if (tasks.some(({ list }) => !hasRole(caller, list, 'member'))) return NOT_ALLOWED
    if (tasks.some(({ parentId }) => parentId !== null)) return refuse(400, 'subtask_not_movable')
    // Undefined means that every task stays in its own list, while null means that a list was
    // named but can't be used. The two must stay apart in the checks below.
    const list = target.listId === undefined ? undefined : openList(caller, target.listId)
    if (list === null) return INVALID_LIST
    if (tasks.some((task) => !hasStatus(list ?? task.list, target.status))) return INVALID_STATUS

    // Taken before the first write and in the same order as `tasks`, because the answer pairs both
    // by index.
    const previous = tasks.map(positionOf)
    for (const task of tasks) relocate(caller, task, list ?? task.list, target.status)
    const anchorTask = store.tasks.get(anchor.beforeId ?? anchor.afterId ?? '')
    // An anchor counts only if it has the target status. For a move to "done" beside a task that
    // is still "open", the anchor is dropped and the tasks go last. Without a target status any
    // anchor is passed on.
    const isInTarget = target.status === undefined || anchorTask?.status === target.status
    placeTasks(store, tasks, isInTarget ? anchor : {})
    return json({
      moved: tasks.map((task, at) => ({ id: task.id, previous: previous[at], current: positionOf(task) })),
    })
  }

  /** Puts back what it can. */
  function restore(caller: Caller, { restore: entries }: z.infer<typeof restoreSchema>): Answer {
    const moved = []
    const notPutBackIds = []
    for (const { id, listId, status, position } of entries) {
      const task = taskStore(state, caller.workspace).tasks.get(id)
      const list = openList(caller, listId)
      // The caller needs access to the list where the task is now as well as to the one it returns
      // to.
      if (!task || !openList(caller, task.list.id) || !list || !hasStatus(list, status)) {
        notPutBackIds.push(id)
        continue
      }
      const previous = positionOf(task)
      relocate(caller, task, list, status)
      // Sets the former number itself, since `placeTasks` would work out a new one from the
      // present neighbours.
      task.position = position
      moved.push({ id, previous, current: positionOf(task) })
    }
    // One failed entry turns the answer into a refusal, but the entries that worked stay put back.
    // The ids tell which ones didn't.
    return notPutBackIds.length > 0 ? refuse(409, 'bulk_move_partial', { notPutBackIds }) : json({ moved })
  }

  return [
    {
      method: 'POST',
      path: `${TASKS}/bulk-move`,
      answer: withBody(z.union([moveSchema, restoreSchema]), ({ body, ...caller }) =>
        'restore' in body ? restore(caller, body) : move(caller, body),
      ),
    },
    {
      method: 'POST',
      path: `${TASKS}/:id/reorder`,
      answer: withBody(reorderSchema, ({ body, params, ...caller }) =>
        withTask(state, caller, { id: params.id, needs: 'member' }, (task, store) => {
          const { listId, status, beforeId, afterId, aboveId, belowId } = body
          if (task.parentId !== null) return refuse(409, 'placement_blocked')
          // The caller ordered a list that the task has since left, so its neighbours no longer
          // apply.
          if (task.list.id !== listId) return refuse(409, 'stale_order')
          if (!hasStatus(task.list, status)) return INVALID_STATUS
          const above = afterId ?? aboveId
          // Passes on one neighbour only, because `placeTasks` would prefer `beforeId` if it got
          // both. With `afterId` x and `beforeId` y, the task lands right after x. Without any
          // neighbour it goes last.
          const anchor: Anchor = above ? { afterId: above } : { beforeId: beforeId ?? belowId }
          relocate(caller, task, task.list, status)
          placeTasks(store, [task], anchor)
          return json({ ok: true })
        }),
      ),
    },
    {
      method: 'POST',
      path: `${TASKS}/:id/move`,
      answer: withBody(z.object({ listId: z.string() }), ({ body, params, ...caller }) =>
        withTask(state, caller, { id: params.id, needs: 'member', missing: ISSUE_NOT_FOUND }, (task, store) => {
          const list = openList(caller, body.listId)
          if (!list) return INVALID_LIST
          // Returns before the parent is cleared, so a subtask sent to the list it is already in
          // stays a subtask.
          if (list === task.list) return json({ listId: list.id })
          task.parentId = null // A subtask lives in its parent's list, so it leaves its parent.
          // Without a wanted status the task keeps its own if the new list has it, or else takes
          // the first of the same category.
          relocate(caller, task, list, undefined)
          placeTasks(store, [task], {})
          return json({ listId: list.id })
        }),
      ),
    },
  ]
}

/**
 * No status asked for is always fine, as the task then needs no particular one.
 */
function hasStatus({ statuses }: List, status: string | undefined): boolean {
  return status === undefined || statuses.some(({ key }) => key === status)
}

/**
 * A new object with plain values, so a position noted earlier doesn't change along with the task.
 */
function positionOf({ list, status, position }: StoredTask) {
  return { listId: list.id, status, position }
}
