import { DAY_MS } from '../../../src/bridge/time/time-units'
import { stableId } from '../company/stable-id'
import type { Caller } from '../route'
import type { PlatformState } from '../state'
import { canSee, hasRole, isActive, visibleLists } from '../tasks/task-access'
import { addTask, type List } from '../tasks/task-model'
import { taskStore } from '../tasks/task-store'
import type { Found } from './call-scripts'
import type { RecordedCall } from './create-call-history'
import { speakersOf } from './write-transcript'

/** Who took a to-do on, and by when. A guest of the call is no member. */
export function ownerAndDueOf(call: RecordedCall, { owner = 0, dueInDays }: Found) {
  const speakers = speakersOf(call)
  const ownerName = speakers[owner % speakers.length] ?? null
  return {
    ownerName,
    member: call.team.find(({ name }) => name === ownerName),
    dueDate: dueInDays === undefined ? null : new Date(call.startedAt + dueInDays * DAY_MS).toISOString().slice(0, 10),
  }
}

/** The lists in which the caller may add tasks, in the order of the tree. */
export function writableLists(state: PlatformState, caller: Caller): List[] {
  const store = taskStore(state, caller.workspace)
  return store.spaces
    .filter((space) => isActive(space) && canSee(caller, space, store))
    .flatMap((space) => visibleLists(caller, store, space))
    .filter((list) => hasRole(caller, list, 'member'))
}

export function locationsOf(lists: readonly List[]) {
  const folders = [...new Set(lists.map(({ folder }) => folder))]
  return [...new Set(folders.map(({ space }) => space))].map((space) => ({
    spaceId: space.id,
    spaceName: space.name,
    folders: folders
      .filter((folder) => folder.space === space)
      .map((folder) => ({
        folderId: folder.id,
        folderName: folder.folderless ? 'Other lists' : folder.name,
        lists: lists.filter((list) => list.folder === folder).map(({ id, name }) => ({ listId: id, listName: name })),
      })),
  }))
}

/** Without a `list`, as after an approval, the task goes to the first list of the call's client, or else to any. */
export function addTodoTask(state: PlatformState, caller: Caller, call: RecordedCall, todo: Found, list?: List) {
  const lists = list ? [list] : writableLists(state, caller)
  const target = lists.find(({ folder }) => folder.name === call.client?.name) ?? lists[0]
  if (!target) return
  const { member, dueDate } = ownerAndDueOf(call, todo)
  addTask(taskStore(state, caller.workspace), {
    id: stableId('task', `${call.id} ${todo.text}`),
    title: todo.text,
    list: target,
    dueDay: dueDate,
    assignee: member ? { type: 'user', id: member.id } : null,
  })
}
