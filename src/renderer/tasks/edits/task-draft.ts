import type { Task } from '../../../bridge/tasks/task'
import type { NeighbourPlace, TaskChange } from '../../../bridge/tasks/task-change'

const DRAFT_FIELDS = [
  'title',
  'status',
  'assignee',
  'dueDay',
  'startDay',
  'priority',
  'timelineColor',
  'estimateMs',
] as const

/** A pending change of one task. What is absent is unchanged. One with a `place` is saved through `tasks.place`. */
export type TaskDraft = Partial<Pick<Task, (typeof DRAFT_FIELDS)[number]>> & { readonly place?: NeighbourPlace }

/** By task id. */
export type TaskDrafts = ReadonlyMap<string, TaskDraft>

/** A new place of a card in its column. */
export type CardMove = { readonly taskId: string; readonly place: NeighbourPlace }

export function applyDraft(task: Task, draft: TaskDraft | undefined): Task {
  return draft ? { ...task, ...fieldsHeld(draft, draft) } : task
}

/** What `tasks.update` takes for this draft. */
export function changeOf(draft: TaskDraft): TaskChange {
  const { status, assignee, ...sameNames } = fieldsHeld(draft, draft)
  return {
    ...sameNames,
    ...(status && { status: status.key }),
    ...(assignee?.agent && { assigneeAgentId: assignee.id }),
    ...(assignee !== undefined && !assignee?.agent && { assigneeId: assignee?.id ?? null }),
  }
}

/** What stays laid over the view after a save, until a later read is shown: the server's values, not the draft's. */
export function savedValues(draft: TaskDraft, saved: Task | null): TaskDraft {
  const { timelineColor, ...values } = saved ? fieldsHeld(draft, saved) : {}
  return { ...values, ...(timelineColor && { timelineColor }), ...(draft.place && { place: draft.place }) }
}

/** The fields that the draft holds, with the values of `source`. */
function fieldsHeld(draft: TaskDraft, source: TaskDraft): Omit<TaskDraft, 'place'> {
  const held = DRAFT_FIELDS.filter((field) => draft[field] !== undefined)
  return Object.fromEntries(held.map((field) => [field, source[field]]))
}
