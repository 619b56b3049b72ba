import type { TaskSaveFailure } from './save-failure'
import type { TaskDraft } from './task-draft'

type DraftField = keyof TaskDraft

const FIELD_NAMES: Readonly<Record<DraftField, string>> = {
  title: 'name',
  status: 'status',
  assignee: 'assignee',
  dueDay: 'due date',
  startDay: 'start date',
  priority: 'priority',
  timelineColor: 'color',
  estimateMs: 'estimate',
  place: 'place',
}
const AND = new Intl.ListFormat('en')

export const fieldNames = (fields: readonly DraftField[]) => AND.format(fields.map((field) => FIELD_NAMES[field]))

/** One message for both failures of a task, which names their fields. Its retry sends them all. */
export function joinedFailure(earlier: TaskSaveFailure | undefined, failure: TaskSaveFailure): TaskSaveFailure {
  // A card's place is sent on its own.
  if (!earlier || earlier.draft.place || failure.draft.place) return failure
  const draft = { ...earlier.draft, ...failure.draft }
  const names = fieldNames(Object.keys(draft) as DraftField[]) // A draft has no other keys.
  const reason = failure.reason ?? failure.message
  return {
    draft,
    reason,
    message: `${names.charAt(0).toUpperCase()}${names.slice(1)}: ${reason}`,
    canRetry: earlier.canRetry || failure.canRetry,
  }
}
