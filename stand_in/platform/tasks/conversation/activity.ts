/*
 * Turns a task's stored changes into the events that its history shows. activityOf splits each
 * change into the values it set, through valuesSetBy, and puts the same actor, time and id prefix
 * on each of them.
 */
import type { PlatformState } from '../../state'
import type { Change, StoredTask, TaskValues } from '../task-model'

const FIELD_KEYS = {
  title: 'title',
  status: 'status',
  priority: 'priority',
  dueDay: 'dueDate',
  startDay: 'plannedStartAt',
  estimateMs: 'timeEstimateMs',
} as const

/** The task's history as activity events, one for each field of a change, newest first. */
export function activityOf(state: PlatformState, task: StoredTask) {
  const events = task.changes.flatMap((change) =>
    valuesSetBy(change).map((value, index) => ({
      ...value,
      ...actorOf(state, change),
      id: `${change.id}-${index}`,
      createdAt: new Date(change.at).toISOString(),
    })),
  )
  // Needs the changes oldest first. Values within a change are reversed too: a title and a status
  // set together come out as status, then title.
  return events.reverse()
}

/**
 * Undefined means that the change left a field alone, while null means that it was cleared and
 * still makes an event. A cleared assignee is reported as assigneeUserId with null.
 */
function valuesSetBy({ values, text }: Change) {
  const after: TaskValues = values?.after ?? {}
  const { assignee, fields } = after
  const plain = Object.entries(FIELD_KEYS).map(([key, field]) => ({ field, to: Reflect.get(after, key) }))
  return [
    ...plain.filter(({ to }) => to !== undefined),
    ...(assignee === undefined
      ? []
      : [{ field: assignee?.type === 'agent' ? 'assigneeAgentId' : 'assigneeUserId', to: assignee?.id ?? null }]),
    ...(fields ? [{ field: 'customField', fieldLabel: text.field, to: text.after }] : []),
  ]
}

function actorOf({ company }: PlatformState, { origin, actorName: actorLabel }: Change) {
  // A change stores only the actor's name, so the id is undefined when nobody has that name now.
  const idAmong = (all: readonly { id: string; name: string }[]) => all.find(({ name }) => name === actorLabel)?.id
  if (origin === 'automation') return { actorKind: 'system', actorLabel }
  if (origin === 'agent') return { actorKind: 'agent', actorAgentId: idAmong(company.agents), actorLabel }
  return { actorKind: 'user', actorUserId: idAmong(company.people), actorLabel }
}
