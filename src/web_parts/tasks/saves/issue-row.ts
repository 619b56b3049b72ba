import { z } from 'zod'
import { TASK_PRIORITIES } from '../../../bridge/tasks/task'
import { DEFAULT_ISSUE_PRIORITY } from '../../kit/task-edits'
import { sentRecord } from '../sent-records'

const text = z.string()
const idOrNone = text.nullable().catch(null)
/** Moments with their time zone. */
const momentOrNone = text.nullable().catch(null)

/** A task as the task pages read and hold it. What a page can do without may be missing. */
export const issueRowSchema = z.object({
  id: text,
  merchantId: text.catch(''),
  /** The short reference that people quote. */
  key: text.catch(''),
  title: text,
  description: text.nullable().catch(null),
  /** A status key of its list. */
  status: text,
  priority: z.enum(TASK_PRIORITIES).catch(DEFAULT_ISSUE_PRIORITY),
  projectId: idOrNone,
  /** One of the two, or neither. */
  assigneeUserId: idOrNone,
  assigneeAgentId: idOrNone,
  /** "manual" for a task that somebody added. */
  originKind: text.catch('manual'),
  metadata: sentRecord.catch({}),
  startedAt: momentOrNone,
  createdAt: text.catch(''),
  updatedAt: text.catch(''),
  dueDate: momentOrNone,
  plannedStartAt: momentOrNone,
  timeEstimateMs: z.number().nullable().catch(null),
  listId: idOrNone,
  /** Stored values by field id. */
  customFieldsJson: sentRecord.catch({}),
  position: z.number().catch(0),
  parentIssueId: idOrNone,
})
export type IssueRow = Readonly<z.infer<typeof issueRowSchema>>
