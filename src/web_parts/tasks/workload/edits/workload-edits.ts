// What the person has changed in the planner, laid over the tasks of its last read.
import { addDays } from '../../../../renderer/shared/dates/day-text'
import { daysBetween, daysSinceMonday } from '../../../../renderer/shared/tasks/days'
import { type StatusColumns, statusCategoryFor } from '../../../field-cells/status-vocabulary'
import { type IssueRow, issueRowSchema } from '../../saves/issue-row'
import type { TaskPatch } from '../../saves/task-patch'
import type { CellDropData } from '../board/drop-cells'
import type { WorkloadAssignee, WorkloadTask } from '../model/workload-task'
import { WORKLOAD_REDESIGN_COPY } from '../workload-copy'

const LAST_WORKDAY = 4
const midnight = (day: string) => `${day}T00:00:00.000Z`

/** By task id. */
export type WorkloadEdits = ReadonlyMap<string, TaskPatch>
export type EditContext = {
  readonly personName: (userId: string) => string | null
  readonly agentName: (agentId: string) => string | null
  readonly statusColumns: (listId: string) => StatusColumns
}

/** The task as the saves of the task pages take it. */
export function cardTaskOf({ assignee: { kind, id }, ...task }: WorkloadTask): IssueRow {
  return issueRowSchema.parse({
    ...task,
    assigneeUserId: kind === 'human' ? id : null,
    assigneeAgentId: kind === 'agent' ? id : null,
  })
}

export function drawnTask(task: WorkloadTask, edit: TaskPatch | undefined, context: EditContext): WorkloadTask {
  if (!edit) return task
  const { status = task.status, priority = task.priority } = edit
  const { plannedStartAt = task.plannedStartAt, dueDate = task.dueDate } = edit
  const isMoved = status !== task.status
  return {
    ...{ ...task, status, priority, plannedStartAt, dueDate },
    statusCategory: isMoved ? statusCategoryFor(status, context.statusColumns(task.listId)) : task.statusCategory,
    assignee: assigneeOf(task.assignee, edit, context),
  }
}

function assigneeOf(now: WorkloadAssignee, edit: TaskPatch, { personName, agentName }: EditContext): WorkloadAssignee {
  const { assigneeUserId: userId, assigneeAgentId: agentId } = edit
  if (userId === undefined && agentId === undefined) return now
  const assigned = (kind: 'human' | 'agent', id: string, label: string): WorkloadAssignee =>
    now.kind === kind && now.id === id ? now : { kind, id, label, role: null }
  if (agentId) return assigned('agent', agentId, agentName(agentId) ?? 'Agent')
  if (userId) return assigned('human', userId, personName(userId) ?? 'Teammate')
  // Only one of the two was named, and it was not the one that the task has.
  if (now.kind === 'agent' && agentId === undefined) return now
  if (now.kind === 'human' && userId === undefined) return now
  return { kind: 'unassigned', id: null, label: WORKLOAD_REDESIGN_COPY.unassigned, role: null }
}

export function withTaskEdit(edits: WorkloadEdits, taskId: string, change: TaskPatch): WorkloadEdits {
  return new Map(edits).set(taskId, { ...edits.get(taskId), ...change })
}

/** A new read has every change whose save had ended. Reads that were out by then have been dropped. */
export function settleTaskEdits(edits: WorkloadEdits, savingIds: ReadonlyMap<string, number>): WorkloadEdits {
  return new Map([...edits].filter(([taskId]) => savingIds.has(taskId)))
}

/**
 * What a drop changes. In another week the task keeps its weekday, but is never due on a weekend, and its start moves by
 * as many days.
 */
export function moveForDrop(task: IssueRow, cell: CellDropData, fromWeek: string): TaskPatch {
  const assignee = { assigneeUserId: cell.userId, assigneeAgentId: null }
  const oldDay = task.dueDate?.slice(0, 10)
  if (oldDay && cell.weekStart === fromWeek) return assignee
  const day = addDays(cell.weekStart, oldDay ? Math.min(daysSinceMonday(oldDay), LAST_WORKDAY) : 0)
  return { ...assignee, dueDate: midnight(day), ...(oldDay && startMovedBy(task, daysBetween(oldDay, day))) }
}

function startMovedBy({ plannedStartAt }: IssueRow, days: number): TaskPatch {
  if (plannedStartAt === null) return {}
  const start = new Date(plannedStartAt)
  if (Number.isNaN(start.getTime())) return {}
  start.setUTCDate(start.getUTCDate() + days)
  return { plannedStartAt: start.toISOString() }
}
