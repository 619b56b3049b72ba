/*
 * Serves the writes on single tasks: adding to a list or below a parent, patching, placing,
 * undoing and deleting. Each handler first has withPlace or withTask find the list or task for a
 * caller who needs member rights. Bodies with field values then pass through valuesOfPatch and
 * refusalOf, and the store is touched only once neither has led to a refusal. A patch answers with
 * a changeId, which the undo route later looks up in the task's changes. Answers are built after
 * the write, so they show the task as it now stands.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { type Caller, json, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { issueRowJson } from '../pages/issue-row-json'
import { TASKS, withPlace, withTask } from '../task-access'
import { createTaskWriter } from '../task-json'
import { addTask, type List, type StoredTask } from '../task-model'
import { taskStore } from '../task-store'
import { changeTask, recordChange, whyNotUndoable } from './task-changes'
import { familyOf, placeTasks } from './task-order'
import { patchSchema, refusalOf, titleSchema, valuesOfPatch } from './task-rules'

/**
 * Extending replaces the optional title of patchSchema with a required one. The schema stays
 * strict, so isMilestone is taken on an add but refused in an update.
 */
const newTaskSchema = patchSchema.extend({ title: titleSchema, isMilestone: z.boolean().optional() })
/** An add of the web app's pages. */
const wireTaskSchema = patchSchema
  .pick({ status: true, plannedStartAt: true, dueDate: true })
  .extend({ title: titleSchema, assignToMe: z.boolean().optional() })
/**
 * One route both patches and places, so the anchors sit beside the patch's own keys and are split
 * off in the handler.
 */
const updateSchema = patchSchema.extend({ beforeId: z.string().optional(), afterId: z.string().optional() })

const NOT_UNDONE = {
  not_undoable: 'That change can’t be undone.',
  already_undone: 'That change was already undone.',
  changed_since: 'That field has changed again since, so the change wasn’t undone.',
}

/** Adding, changing, placing and deleting one task, and undo. */
export function taskRoutes(state: PlatformState): ProductRoute[] {
  const taskJson = (caller: Caller, task: StoredTask) => createTaskWriter(state, caller).json(task)

  function add(
    caller: Caller,
    list: List,
    parentId: string | null,
    body: z.infer<typeof newTaskSchema>,
    answer = (task: StoredTask): object => ({ task: taskJson(caller, task) }),
  ) {
    // The milestone flag isn't one of the patch's values, so it is taken out before valuesOfPatch
    // reads the rest.
    const { isMilestone: milestone = false, ...patch } = body
    const values = valuesOfPatch(patch, list)
    // There is no stored task yet. The null days mean that a start date is compared only with a
    // due date from the same body.
    const refusal = refusalOf(state, caller, { list, startDay: null, dueDay: null }, values)
    if (refusal) return refusal
    const given = { ...values, id: randomUUID(), title: body.title, list, parentId, milestone }
    const task = addTask(taskStore(state, caller.workspace), given)
    recordChange(state, caller, task, { text: { field: 'Created', before: null, after: task.title } })
    return json(answer(task), 201)
  }

  return [
    {
      method: 'POST',
      path: `${TASKS}/lists/:id/tasks`,
      answer: withBody(newTaskSchema, (request) =>
        withPlace(state, request, { kind: 'list', id: request.params.id, needs: 'member' }, (list) =>
          add(request, list, null, request.body),
        ),
      ),
    },
    {
      method: 'POST',
      path: `${TASKS}/lists/:id/tasks-wire`,
      answer: withBody(wireTaskSchema, ({ body: { assignToMe, ...patch }, params, ...caller }) =>
        withPlace(state, caller, { kind: 'list', id: params.id, needs: 'member' }, (list) => {
          // The flag becomes an ordinary assignee id, so the caller passes the same check in
          // refusalOf as any other person.
          const body = assignToMe ? { ...patch, assigneeUserId: caller.person.id } : patch
          return add(caller, list, null, body, (task) => issueRowJson(state, caller, task))
        }),
      ),
    },
    {
      method: 'POST',
      path: `${TASKS}/:id/subtasks`,
      answer: withBody(newTaskSchema, (request) =>
        withTask(state, request, { id: request.params.id, needs: 'member' }, (parent) =>
          add(request, parent.list, parent.id, request.body),
        ),
      ),
    },
    {
      method: 'PATCH',
      path: `${TASKS}/:id`,
      answer: withBody(updateSchema, (request) =>
        withTask(state, request, { id: request.params.id, needs: 'member' }, (task, store) => {
          const { beforeId, afterId, ...patch } = request.body
          const anchorId = beforeId ?? afterId
          // An anchor makes this a placement: the handler returns before the patch is read, and
          // changeId is null because changeTask never ran.
          if (anchorId !== undefined) {
            if (task.parentId !== null) return refuse(400, 'subtask_not_movable')
            if (!store.tasks.has(anchorId)) return refuse(409, 'anchor_not_found')
            placeTasks(store, [task], { beforeId, afterId })
            return json({ task: taskJson(request, task), changeId: null })
          }
          const values = valuesOfPatch(patch, task.list)
          const refusal = refusalOf(state, request, task, values)
          if (refusal) return refusal
          // changeTask may give back no change, in which case there is nothing to undo and
          // changeId is null.
          const changeId = changeTask(state, request, task, values)?.id ?? null
          return json({ task: taskJson(request, task), changeId })
        }),
      ),
    },
    {
      method: 'POST',
      path: `${TASKS}/:id/changes/:changeId/undo`,
      answer: (request) =>
        withTask(state, request, { id: request.params.id, needs: 'member' }, (task) => {
          // The search covers this task's changes only, so the id of another task's change ends in
          // a 404.
          const change = task.changes.find(({ id }) => id === request.params.changeId)
          if (!change) return refuse(404, 'not_found')
          const before = change.values?.before ?? {}
          // Old values are checked against today's rules, since a status that the task once had
          // may have left the list. A refusal is truthy and becomes the key 'not_undoable', while
          // null stays null and lets the undo go on.
          const why = whyNotUndoable(task, change) ?? (refusalOf(state, request, task, before) && 'not_undoable')
          if (why) return refuse(409, why, { message: NOT_UNDONE[why] })
          changeTask(state, request, task, before, change.id)
          return json({ task: taskJson(request, task) })
        }),
    },
    {
      method: 'DELETE',
      path: `${TASKS}/:id`,
      answer: (request) =>
        withTask(state, request, { id: request.params.id, needs: 'member' }, (task, store) => {
          // Subtasks go with their parent, or their parentId would name a task that the store no
          // longer has.
          for (const { id } of familyOf(store, task)) store.tasks.delete(id)
          return json({ ok: true })
        }),
    },
  ]
}
