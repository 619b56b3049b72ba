// The server lists open tasks only, so a task shows as done through its mark, until a later read drops it.
import { type InboxTaskEntry, type InboxTaskResult, taskOrderKey } from '../../../bridge/inbox/inbox-tasks'
import { failReasonOf, INBOX_REASONS } from '../../shared/reads/inbox-reasons'
import { unanswered } from '../../shared/writes/settle'
import { INBOX_COPY, INBOX_TASK_COPY } from '../inbox-copy'

export type TaskMark = { readonly done: boolean; readonly busy: boolean; readonly message: string | null }

export type KeptMark = {
  readonly mark: TaskMark
  /** How many reads had started when main answered. Null while the change is on its way. */
  readonly until: number | null
  /** The same after the read that the answer asked for, so that a message outlasts that one. */
  readonly messageUntil: number | null
  /** As it was when pressed. */
  readonly task: InboxTaskEntry
}
/** By task id. */
export type KeptMarks = ReadonlyMap<string, KeptMark>

export const UNMARKED: TaskMark = { done: false, busy: false, message: null }

export function taskChangeOutcome(verb: 'done' | 'reopen', wasDone: boolean, answer: InboxTaskResult | 'thrown') {
  if (answer === 'thrown' || unanswered(answer)) {
    return { mark: { done: wasDone, busy: false, message: INBOX_TASK_COPY.updateUnknown }, readAgain: true }
  }
  const mark: TaskMark =
    answer.status === 'ok'
      ? { ...UNMARKED, done: verb === 'done' }
      : { done: wasDone, busy: false, message: `${INBOX_TASK_COPY.updateFailed} ${reasonOf(answer)}` }
  return { mark, readAgain: answer.status === 'not-found' }
}

function reasonOf(answer: InboxTaskResult): string {
  switch (answer.status) {
    case 'forbidden':
      return INBOX_TASK_COPY.viewOnlyReason
    case 'conflict':
      return answer.message ?? INBOX_TASK_COPY[answer.code === 'no_done_status' ? 'noDoneStatus' : 'noOpenStatus']
    case 'not-found':
      return INBOX_COPY.gone
    default:
      return INBOX_REASONS[failReasonOf(answer)]
  }
}

const isKept = ({ until }: KeptMark, shownRead: number) => until === null || shownRead <= until

export function taskMarkOf(marks: KeptMarks, task: InboxTaskEntry, shownRead: number): TaskMark {
  const kept = marks.get(task.id)
  if (!kept) return UNMARKED
  if (isKept(kept, shownRead)) return kept.mark
  const showsMessage = kept.messageUntil !== null && shownRead <= kept.messageUntil
  return showsMessage ? { ...UNMARKED, message: kept.mark.message } : UNMARKED
}

/** The listed tasks, with those that the person has just changed back in their places. */
export function tasksWithMarks(tasks: readonly InboxTaskEntry[], marks: KeptMarks, shownRead: number) {
  let rows = tasks
  for (const kept of marks.values()) {
    const { task } = kept
    if (!isKept(kept, shownRead) || tasks.some(({ id }) => id === task.id)) continue
    const next = rows.findIndex((row) => taskOrderKey(row) > taskOrderKey(task))
    rows = rows.toSpliced(next < 0 ? rows.length : next, 0, task)
  }
  return rows
}
