/*
 * Keeps the extras of tasks in memory, one record per task id, and gives routes a checked way to
 * reach them. `withExtras` lets `withTask` find the task and test the caller's access first. Only
 * then does it look up the extras and run the route's own answer.
 */
import type { Answer, ProductRequest } from '../../route'
import { defineStore, type PlatformState } from '../../state'
import { seedExtras } from '../seed/seed-extras'
import { ISSUE_NOT_FOUND, withTask } from '../task-access'
import type { StoredTask, WorkspaceTasks } from '../task-model'
import type { ExtrasStore, TaskExtras } from './extras-model'

export const extrasStore = defineStore((state): ExtrasStore => {
  const byTask = new Map<string, TaskExtras>()
  function of({ id }: StoredTask) {
    // The first call for a task stores its empty record, so later calls get the same object and
    // changes made in place last.
    const extras = byTask.get(id) ?? noExtras()
    byTask.set(id, extras)
    return extras
  }
  const store = { of, links: new Map() }
  // Seeding writes through the store itself, so `of` and `links` must exist by now.
  seedExtras(state, store)
  return store
})

/** Runs `answer` on the task in the route's `:id`. Anybody who sees it may "read"; only its list's members "change". */
export function withExtras(
  state: PlatformState,
  request: ProductRequest,
  access: 'read' | 'change',
  answer: (extras: TaskExtras, task: StoredTask, store: WorkspaceTasks) => Answer,
): Answer {
  const needs = access === 'change' ? 'member' : undefined
  return withTask(state, request, { id: request.params.id, needs, missing: ISSUE_NOT_FOUND }, (task, store) =>
    answer(extrasStore(state).of(task), task, store),
  )
}

/**
 * Builds new arrays and a new Set for each task; one shared constant would mix the comments of all
 * tasks.
 */
function noExtras(): TaskExtras {
  return {
    comments: [],
    reactions: [],
    pinnedId: null,
    attachments: [],
    followers: new Set(),
    shares: [],
    repeat: null,
  }
}
