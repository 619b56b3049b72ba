/*
 * Turns stored tasks and lists into the JSON that the API sends to one caller. A writer first
 * indexes the workspace's tasks by parent, so subtask counts and nested levels come from that
 * index without scanning the store again. What depends on the caller, such as edit rights or
 * whether a list's folder shows, is decided by the roles in `task-access.ts`. A task's custom
 * fields leave the writer as stored, and a separate step reshapes links for the views that want
 * records.
 */
import type { Caller } from '../route'
import type { PlatformState } from '../state'
import { presetAvatar } from '../web_app/resizer-routes'
import { hasRole } from './task-access'
import { type List, type StoredTask, statusOf } from './task-model'
import { taskPictureUrl } from './task-pictures'
import { taskStore } from './task-store'

export type TaskWriter = ReturnType<typeof createTaskWriter>

/** Writes tasks as the API sends them to this caller. Make one for each answer, after any change. */
export function createTaskWriter(state: PlatformState, caller: Caller) {
  // Filled once, when the writer is made. A task that is added or gets another parent after that
  // isn't seen here, while other changes to a task are, since the index holds the stored records
  // themselves.
  const children = new Map<string, StoredTask[]>()
  for (const task of taskStore(state, caller.workspace).tasks.values()) {
    if (task.parentId === null) continue
    const siblings = children.get(task.parentId) ?? []
    siblings.push(task)
    children.set(task.parentId, siblings)
  }
  const subtasksOf = (task: StoredTask) => children.get(task.id)?.toSorted(byPosition) ?? []

  function json(task: StoredTask) {
    const subtasks = subtasksOf(task)
    const canEdit = hasRole(caller, task.list, 'member')
    return {
      id: task.id,
      key: task.key,
      title: task.title,
      listId: task.list.id,
      parentId: task.parentId,
      status: statusOf(task),
      priority: task.priority,
      canEdit,
      canDelete: canEdit,
      assignee: assigneeJson(state, task),
      dueDate: task.dueDay && `${task.dueDay}T00:00:00.000Z`,
      startDate: task.startDay && `${task.startDay}T00:00:00.000Z`,
      estimateMs: task.estimateMs,
      subtasks: { count: subtasks.length, done: subtasks.filter((sub) => statusOf(sub).category === 'done').length },
      pictures: {
        total: task.pictureIds.length,
        images: task.pictureIds.map((id) => ({ id, url: taskPictureUrl(state, id) })),
      },
      position: task.position,
      customFields: task.fields,
      milestone: task.milestone,
      timelineColor: task.timelineColor,
    }
  }

  /** Every level under these tasks, by parent id. */
  function subtasksByParentId(tasks: readonly StoredTask[]): Record<string, ReturnType<typeof json>[]> {
    // Goes down depth first. With B under A and C under B, the result is A: [B] and B: [C]; C has
    // no subtasks, so it gets no key, and the recursion ends there.
    const levels = tasks.flatMap((task) => {
      const subtasks = subtasksOf(task)
      return subtasks.length > 0 ? [[task.id, subtasks.map(json)], ...Object.entries(subtasksByParentId(subtasks))] : []
    })
    return Object.fromEntries(levels)
  }

  return { json, subtasksOf, subtasksByParentId }
}

/** The values as the tables and boards get them, with each link as a record. The other views get them as stored. */
export function customFieldsJson({ list, fields }: Pick<StoredTask, 'list' | 'fields'>): Record<string, unknown> {
  // The type stands on the list's field, not beside the value, so a value whose field the list
  // doesn't have stays as it is.
  const isLink = (id: string) => list.fields.some((field) => field.id === id && field.type === 'url')
  return Object.fromEntries(
    Object.entries(fields).map(([id, value]) => [id, typeof value === 'string' && isLink(id) ? { url: value } : value]),
  )
}

export function listJson(caller: Caller, list: List) {
  const { folder } = list
  // Somebody who was added only to the list may have no role in its folder. Both folder values are
  // then null, so the folder's name doesn't reach them.
  const showsFolder = !folder.folderless && hasRole(caller, folder, 'viewer')
  return {
    id: list.id,
    name: list.name,
    folderId: showsFolder ? folder.id : null,
    folderName: showsFolder ? folder.name : null,
    statuses: list.statuses,
    canAdd: hasRole(caller, list, 'member'),
  }
}

export function byPosition(one: StoredTask, other: StoredTask): number {
  return one.position - other.position
}

function assigneeJson({ company }: PlatformState, { assignee }: StoredTask) {
  if (!assignee) return null
  const isAgent = assignee.type === 'agent'
  // The manager is looked up among the agents too. An id that matches nobody still gives an
  // assignee, with an empty name.
  const assignees = isAgent ? [company.manager, ...company.agents] : company.people
  const name = assignees.find(({ id }) => id === assignee.id)?.name ?? ''
  return { ...assignee, name, avatarUrl: isAgent ? presetAvatar(name) : null }
}
