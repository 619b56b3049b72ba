/*
 * Turns a stored task into the flat row that the web app's pages read, with the assignee split
 * into a user id and an agent id, at most one of them set. Tasks store no creation or update time,
 * so both are read from the first and last change in their history.
 */
import type { Caller } from '../../route'
import type { PlatformState } from '../../state'
import { customFieldsJson } from '../task-json'
import type { StoredTask } from '../task-model'

/**
 * A null day passes through as null; a set day becomes its midnight in UTC.
 */
const momentOf = (day: string | null) => day && `${day}T00:00:00.000Z`

/** A task as the web app's pages read it (`IssueRow`). */
export function issueRowJson({ startedAt }: PlatformState, { workspace }: Caller, task: StoredTask) {
  // A task without changes passes undefined, so the default applies and both times are the
  // platform's start.
  const at = (moment = startedAt) => new Date(moment).toISOString()
  return {
    id: task.id,
    merchantId: workspace.id,
    key: task.key,
    title: task.title,
    description: task.description || null,
    status: task.status,
    priority: task.priority,
    projectId: null,
    assigneeUserId: task.assignee?.type === 'user' ? task.assignee.id : null,
    assigneeAgentId: task.assignee?.type === 'agent' ? task.assignee.id : null,
    originKind: 'manual',
    metadata: {},
    startedAt: null,
    createdAt: at(task.changes[0]?.at),
    updatedAt: at(task.changes.at(-1)?.at),
    dueDate: momentOf(task.dueDay),
    plannedStartAt: momentOf(task.startDay),
    timeEstimateMs: task.estimateMs,
    listId: task.list.id,
    customFieldsJson: customFieldsJson(task),
    position: task.position,
    parentIssueId: task.parentId,
  }
}
