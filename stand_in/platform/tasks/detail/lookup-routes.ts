/*
 * Answers the small reads around tasks: where one can add, who is on a list, search, change marks
 * and list names. Each route narrows its result to what the caller may see, through `withPlace` or
 * through the visibility and role helpers. The routes that take several ids skip those they can't
 * find or show, so one bad id doesn't spoil the answer.
 */
import { createHash } from 'node:crypto'
import { type Caller, json, type ProductRequest, type ProductRoute } from '../../route'
import type { PlatformState } from '../../state'
import { canSee, hasRole, peopleOf, TASKS, visibleLists, withPlace } from '../task-access'
import type { List, WorkspaceTasks } from '../task-model'
import { taskStore } from '../task-store'

/** The small reads of the pickers, the search and the polls. */
export function lookupRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'GET',
      path: `${TASKS}/addable-lists`,
      answer: (request) => json({ spaces: addableSpaces(request, taskStore(state, request.workspace)) }),
    },
    {
      method: 'GET',
      path: `${TASKS}/lists/:id/people`,
      answer: (request) =>
        withPlace(state, request, { kind: 'list', id: request.params.id }, (list) =>
          json({ members: peopleOf(state, request.workspace, list) }),
        ),
    },
    {
      method: 'GET',
      path: `${TASKS}/spaces/:id/search`,
      answer: (request) =>
        withPlace(state, request, { kind: 'space', id: request.params.id }, (space, store) => {
          // Holds the list objects themselves, so the filter below compares by identity.
          const lists = new Set(visibleLists(request, store, space))
          // Each word must occur somewhere in the key or title, in any order and whatever its
          // case: "hall echo" finds "Echo in the main hall".
          const words = (request.query.get('q') ?? '').toLowerCase().split(/\s+/)
          const found = [...store.tasks.values()]
            .filter(({ list }) => lists.has(list))
            .filter(({ key, title }) => words.every((word) => `${key} ${title}`.toLowerCase().includes(word)))
            .slice(0, Number(request.query.get('limit')))
          return json({
            tasks: found.map(({ id, key, title, list, parentId }) => ({
              id,
              key,
              title,
              listId: list.id,
              parentIssueId: parentId,
            })),
            listNamesByTaskId: Object.fromEntries(found.map(({ id, list }) => [id, list.name])),
          })
        }),
    },
    {
      method: 'GET',
      path: `${TASKS}/list-changes`,
      answer(request) {
        const store = taskStore(state, request.workspace)
        const ids = idsOf(request)
        // Unknown and hidden lists are left out of `marks`, and the caller isn't told which of the
        // two it was.
        const lists = store.lists.filter((list) => ids.includes(list.id) && canSee(request, list, store))
        return json({ marks: Object.fromEntries(lists.map((list) => [list.id, markOf(store, list)])) })
      },
    },
    {
      method: 'GET',
      path: `${TASKS}/list-memberships`,
      answer(request) {
        const store = taskStore(state, request.workspace)
        const isVisible = (list: List) => canSee(request, list, store)
        // `flatMap` with an empty array drops the ids that have no task.
        const tasks = idsOf(request).flatMap((id) => store.tasks.get(id) ?? [])
        // A task whose home list is hidden is left out altogether. For the others, the home list
        // comes first and the rest are filtered too, so the name of a hidden list is never sent.
        const memberships = tasks
          .filter(({ list }) => isVisible(list))
          .map(({ id, list: home, otherLists }) => [
            id,
            [home, ...otherLists].filter(isVisible).map((list) => ({ name: list.name, isHome: list === home })),
          ])
        return json({ listsByTaskId: Object.fromEntries(memberships) })
      },
    },
  ]
}

function idsOf({ query }: ProductRequest): string[] {
  return (query.get('ids') ?? '').split(',')
}

/**
 * Groups the lists where the caller is a member by folder, and the folders by space.
 */
export function addableSpaces(caller: Caller, store: WorkspaceTasks) {
  return store.spaces.flatMap((space) => {
    const addable = visibleLists(caller, store, space).filter((list) => hasRole(caller, list, 'member'))
    // The Set keeps one entry per folder object, in the order in which its first addable list
    // appears.
    const folders = [...new Set(addable.map(({ folder }) => folder))].map((folder) => {
      const lists = addable.filter((list) => list.folder === folder)
      // Somebody may be a member of a list without being a viewer of its folder. The folder is
      // then still sent to hold the list, but its name is blanked.
      const parentHidden = !hasRole(caller, folder, 'viewer')
      return {
        id: folder.id,
        name: parentHidden ? '' : folder.name,
        folderless: folder.folderless,
        parentHidden,
        lists: lists.map(({ id, name, statuses }) => ({ id, name, statuses })),
      }
    })
    // A space with nothing to add to is dropped, not sent empty.
    return folders.length > 0 ? [{ id: space.id, name: space.name, folders }] : []
  })
}

/** A hash of what the list holds, so that it moves with every write, whichever domain makes it. */
function markOf(store: WorkspaceTasks, list: List): string {
  // Covers the list's own name, statuses and fields; its tasks are fed in below, one by one.
  const hash = createHash('sha256').update(JSON.stringify([list.name, list.statuses, list.fields]))
  for (const task of store.tasks.values()) {
    if (task.list !== list) continue
    // List objects are swapped for null and ids. Otherwise whole lists, with their folders and
    // spaces, would go into the hash, and an edit to another list would move this mark.
    hash.update(JSON.stringify({ ...task, list: null, otherLists: task.otherLists.map(({ id }) => id) }))
  }
  // Sixteen hex digits are 64 bits of the hash, enough to tell one state of a list from the next.
  return hash.digest('hex').slice(0, 16)
}
