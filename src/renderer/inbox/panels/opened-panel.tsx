/*
 * Picks the side panel for whatever is opened and feeds it from the current lists. An opened task
 * or item is stored only as an id or key and looked up again with each render, so the panel
 * follows changes in the list and disappears when its entry leaves. Items go to `InboxItemPanel`;
 * tasks are drawn by the panel below, whose done state comes from a separate mark.
 */
import { useId } from 'react'
import type { InboxTaskEntry } from '../../../bridge/inbox/inbox-tasks'
import { Button } from '../../shared/controls/button'
import { Pill } from '../../shared/controls/pill'
import { PRIORITY_LABELS } from '../../shared/tasks/priority-labels'
import { type InboxData, rowKey } from '../data/inbox-data'
import { INBOX_COPY, INBOX_TASK_COPY } from '../inbox-copy'
import type { InboxWork } from '../inbox-work-view'
import { avatarOf, type Who, whoOf } from '../rows/inbox-faces'
import { Check } from '../rows/inbox-item-row'
import { DoneMark } from '../tasks/inbox-task-row'
import type { TaskMark } from '../tasks/task-marks'
import { formatTaskDue, taskTitle } from '../tasks/task-text'
import { InboxItemPanel } from './inbox-item-panel'
import { MetaRows, PanelFrame, PersonLine } from './panel-frame'

const TASK_PANEL_COPY = { status: 'Status', priority: 'Priority', due: 'Due' }

type Props = { readonly work: InboxWork; readonly data: InboxData | null; readonly onClose: () => void }

/** The panel of the opened item or task, for as long as that is listed. */
export function OpenedPanel({ work, data, onClose }: Props) {
  const { opened, tasks, actions, answers, personName, today, now } = work
  if (opened?.kind === 'task') {
    const task = tasks.rows.find(({ id }) => id === opened.id)
    // The task list must also be ready, because the assignee's photo is looked up in its data.
    if (!task || tasks.list.status !== 'ready') return null
    const who = whoOf(task.assignee, tasks.list.data.avatars, personName)
    return <InboxTaskPanel {...{ task, today, who, onClose }} mark={tasks.markOf(task)} onToggle={tasks.toggle} />
  }

  // Items are matched by `rowKey`, the form in which the opened one is stored, and not by their
  // plain id.
  const row = opened && data?.rows.find((candidate) => rowKey(candidate) === opened.key)
  if (!row || !data) return null
  return (
    <InboxItemPanel
      {...{ row, now, personName, answers, onClose }}
      avatar={avatarOf(data.avatars, row.avatarKey)}
      who={whoOf(row.assignee, data.avatars, personName)}
      action={actions.decisionAction(row)}
      onDecide={(verb) => actions.decide(row, verb)}
    />
  )
}

type TaskPanelProps = {
  readonly task: InboxTaskEntry
  /**
   * The title mark, the button's text and its busy state all follow this, not the task's own
   * fields.
   */
  readonly mark: TaskMark
  readonly today: string
  readonly who: Who | null
  /**
   * `isDone` is the state before the click, not the wanted one: a task shown as done passes true
   * and is to be reopened.
   */
  readonly onToggle: (task: InboxTaskEntry, isDone: boolean) => void
  readonly onClose: () => void
}

function InboxTaskPanel({ task, mark, today, who, onToggle, onClose }: TaskPanelProps) {
  const headingId = useId()
  const title = taskTitle(task)
  // The last line names the project, or the list when there is no project. With neither,
  // `MetaRows` puts a dash there.
  const { status, priority, project, list } = task
  // A task the person can't edit keeps its button, disabled with the reason.
  const footer = (
    <Button
      size="form"
      aria-label={INBOX_TASK_COPY.changeLabel(mark.done, title)}
      busy={mark.busy}
      disabledReason={task.canEdit ? null : INBOX_TASK_COPY.viewOnlyReason}
      onClick={() => onToggle(task, mark.done)}
    >
      <Check />
      {mark.done ? INBOX_TASK_COPY.reopen : INBOX_TASK_COPY.done}
    </Button>
  )
  return (
    <PanelFrame {...{ headingId, title, footer, onClose }} lead={<DoneMark done={mark.done} />}>
      <MetaRows
        lines={[
          { label: TASK_PANEL_COPY.status, value: status && <Pill tone={status.tone}>{status.label}</Pill> },
          { label: INBOX_COPY.assignee, value: who && <PersonLine who={who} /> },
          { label: TASK_PANEL_COPY.priority, value: priority && PRIORITY_LABELS[priority] },
          { label: TASK_PANEL_COPY.due, value: formatTaskDue(task.dueDay, today) },
          { label: INBOX_TASK_COPY.project, value: project?.name ?? list?.name.trim() },
        ]}
      />
    </PanelFrame>
  )
}
