/*
 * Turns a filled-in form into a task on the server. One POST creates the task and yields its id;
 * the other values then follow as requests that need that id, awaited in turn: extra fields,
 * description, repeat rule, attachments, followers. A failure of the first request ends the work
 * and is returned as text. A later failure becomes an error toast, and the next request still goes
 * out.
 */
import type { TaskPriority } from '../../../../bridge/tasks/task'
import type { RepeatRule } from '../../../../bridge/tasks/task-detail'
import { beginWork } from '../../../../renderer/shared/unsent/begin-work'
import { copyLostText } from '../../../kit/overlays/copy-lost-text'
import type { useToast } from '../../../kit/overlays/toasts'
import { describeFailure, describeWriteFailure } from '../../../runtime/failures/describe-failure'
import { RequestFailure } from '../../../runtime/failures/request-failure'
import { changeOk } from '../../../runtime/relay/request-ok'
import { webFetch } from '../../../runtime/relay/web-fetch'
import { issueRowSchema } from '../../saves/issue-row'
import { sendTaskPatch, type TaskPatch } from '../../saves/task-patch'

export type NewTaskForm = {
  readonly title: string
  readonly description: string
  readonly status: string
  /** One of the two, or neither. */
  readonly assigneeUserId: string | null
  readonly assigneeAgentId: string | null
  readonly dueDay: string | null
  readonly priority: TaskPriority
  readonly recurrenceRule: RepeatRule | null
  readonly attachments: readonly File[]
  readonly followers: readonly string[]
}

const CREATE_COPY = {
  created: 'Task created',
  failed: 'Couldn’t create the task.',
  maybe: 'We couldn’t reach Vemra, so the task may or may not have been created. Look for it before you try again.',
  extraFields: 'The task was created, but its extra fields weren’t saved.',
  description: 'The task was created, but its description wasn’t saved.',
  repeat: 'The task was created, but it doesn’t repeat yet.',
  attachment: (name: string) => `The task was created, but its attachment “${name}” wasn’t uploaded.`,
  follower: 'The task was created, but its follower wasn’t added.',
  onWeb: 'Add it in the task itself.',
}

/**
 * Creates a task, then adds what the first request can't carry, one request after the other. Those failures are told in
 * toasts. Answers why there is no task, or null.
 */
export async function createTask(
  listId: string,
  form: NewTaskForm,
  showToast: ReturnType<typeof useToast>['showToast'],
): Promise<string | null> {
  // Taken before the first await, so the requests below share one workspace id, and `isOver` can
  // hold back the later ones.
  const begun = beginWork()
  const { title, status, dueDay, priority, assigneeUserId, assigneeAgentId, recurrenceRule } = form
  let taskId: string
  try {
    // Midnight UTC is appended as text. No Date object is built, so the local time zone can't
    // shift the day. A null or empty day stays falsy, and the spread below then leaves the key
    // out.
    const dueDate = dueDay && `${dueDay}T00:00:00.000Z`
    const body = { title: title.trim(), status, ...(dueDate && { dueDate }) }
    const path = `/api/lists/${encodeURIComponent(listId)}/tasks`
    const response = await changeOk('POST', path, begun.workspaceId, body)
    // The reply is parsed inside the try, so one without a usable id ends in the same catch as a
    // failed request.
    taskId = issueRowSchema.pick({ id: true }).parse(await response.json()).id
  } catch (error) {
    return describeWriteFailure(CREATE_COPY.failed, CREATE_COPY.maybe, error, { context: 'add_task.create' })
  }

  // Sends one follow-up and turns its failure into a toast, not a throw, so the caller goes on to
  // the next. `send` is a function because nothing may start once the begun work is over. With
  // `lostText` the toast also gets an action made from that text.
  async function add(context: string, failed: string, send: () => Promise<Response>, lostText?: string) {
    if (begun.isOver()) return
    try {
      const response = await send()
      // A response can arrive and still carry an error status, so that case is thrown to join the
      // failures caught below.
      if (!response.ok) throw await RequestFailure.fromResponse(response)
    } catch (error) {
      const message = describeFailure(failed, error, { context, overrides: { unexpected: CREATE_COPY.onWeb } })
      showToast({ message, tone: 'error', ...(lostText && { action: copyLostText(lostText, showToast) }) })
    }
  }
  const save = (failed: string, patch: TaskPatch, lostText?: string) =>
    add(
      'add_task.extra_fields',
      failed,
      () => sendTaskPatch(taskId, patch, { workspaceId: begun.workspaceId }),
      lostText,
    )

  // A priority of 'none' and null assignees add no key. With just those the object stays empty and
  // no patch is sent.
  const extra = {
    ...(priority !== 'none' && { priority }),
    ...(assigneeUserId && { assigneeUserId }),
    ...(assigneeAgentId && { assigneeAgentId }),
  }
  if (Object.keys(extra).length > 0) await save(CREATE_COPY.extraFields, extra)
  // The app refuses a save with one of these as a whole, so each goes alone.
  const description = form.description.trim()
  if (description) await save(CREATE_COPY.description, { description }, description)
  if (recurrenceRule) await save(CREATE_COPY.repeat, { recurrenceRule })

  const path = `/api/issues/${encodeURIComponent(taskId)}`
  for (const file of form.attachments) {
    const body = new FormData()
    body.append('file', file)
    const upload = () => webFetch(`${path}/attachments`, { method: 'POST', body }, begun.workspaceId)
    await add('add_task.upload', CREATE_COPY.attachment(file.name), upload)
  }
  for (const userId of form.followers) {
    const follow = () => changeOk('POST', `${path}/followers`, begun.workspaceId, { userId })
    await add('add_task.follower', CREATE_COPY.follower, follow)
  }
  // Reached once the task exists and the follow-ups have settled, whether or not some of them
  // failed. Null tells the caller that there is a task.
  showToast({ message: CREATE_COPY.created, tone: 'success' })
  return null
}
