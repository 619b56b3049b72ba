/*
 * Lists what waits for the person: first the agents' items, then the tasks grouped by when they
 * are due. The view picks the rows, the filters narrow them, and the actions and answers in `work`
 * say how each row stands. Both kinds of row report a click through `onOpen`, and the entry that
 * comes back as `opened` marks the current one. The empty state has to hold back while tasks are
 * pending, the refresh has failed or further pages may still bring rows.
 */
import { type ReactNode, useCallback, useId, useState } from 'react'
import type { InboxRow } from '../../bridge/inbox/inbox-list'
import type { InboxTaskEntry } from '../../bridge/inbox/inbox-tasks'
import { AimedRows } from '../shared/controls/aimed-rows'
import { cx } from '../shared/cx'
import { InboxWorkspaceChoice } from '../shared/workspace/inbox-workspace-choice'
import type { WorkspaceSwitch } from '../shared/workspace/use-workspace-switch'
import type { InboxAnswers } from './answers/use-inbox-answers'
import { type InboxData, type InboxView, inboxViewRows, rowKey, viewProject } from './data/inbox-data'
import { filterRows, filterTasks, hasFilters, type InboxFilters } from './data/inbox-filters'
import type { InboxHandle } from './data/use-inbox'
import type { InboxActions } from './data/use-inbox-actions'
import { INBOX_COPY, INBOX_EMPTY_NEEDS_YOU, INBOX_TASK_COPY } from './inbox-copy'
import { whoOf } from './rows/inbox-faces'
import { InboxItemRow } from './rows/inbox-item-row'
import { InboxEmpty, InboxFailed, InboxLoadMore } from './rows/list-states'
import { ROWS_CLASS } from './rows/row-parts'
import { InboxTaskRow } from './tasks/inbox-task-row'
import { TASK_BUCKET_LABELS, TASK_BUCKETS, taskBucketOf } from './tasks/task-text'
import type { InboxTasks } from './tasks/use-inbox-tasks'
import { ChevronIcon } from './views/inbox-views-list'
import { VIEW_LABELS } from './views/views-copy'

/** What the side panel shows. An item's key is its `rowKey`. */
export type OpenedEntry =
  { readonly kind: 'item'; readonly key: string } | { readonly kind: 'task'; readonly id: string }

/** What the page's lists and panels work with. */
export type InboxWork = {
  readonly inbox: InboxHandle
  readonly actions: InboxActions
  readonly answers: InboxAnswers
  readonly tasks: InboxTasks
  readonly filters: InboxFilters
  readonly change: WorkspaceSwitch
  readonly personName: string
  /**
   * The day that a task's `dueDay` is held against when it is put in a bucket.
   */
  readonly today: string
  readonly now: number
  /**
   * Null while the panel is closed. It holds an item or a task, so two rows are never current at
   * once.
   */
  readonly opened: OpenedEntry | null
  readonly onOpen: (entry: OpenedEntry) => void
}

/** False for a row that stays on screen only to show what became of it. */
export function stillWaits({ actions, answers }: InboxWork, row: InboxRow): boolean {
  const action = actions.decisionAction(row)
  // A closed action that has a link still counts as waiting.
  const isDecided = action?.status === 'decided' || (action?.status === 'closed' && !action.link)
  // A row without an answer view isn't closed, so it waits unless its decision says otherwise.
  return !isDecided && !answers.viewOf(row)?.closed
}

/**
 * A project's view shows that project's tasks, and "needs-you" shows them all.
 */
export const viewShowsTasks = (view: InboxView) => view === 'needs-you' || viewProject(view) !== null

type Props = { readonly work: InboxWork; readonly data: InboxData; readonly refreshFailed: boolean }

/** The agents' items, then the person's tasks by when they are due. */
export function InboxWorkView({ work, data, refreshFailed }: Props) {
  const { inbox, actions, answers, tasks, filters, personName, now, opened, onOpen } = work
  // The same function between renders as long as `onOpen` is, so a render alone gives the rows no
  // new handler.
  const openItem = useCallback((row: InboxRow) => onOpen({ kind: 'item', key: rowKey(row) }), [onOpen])
  const rows = filterRows(inboxViewRows(inbox.view, data), filters)

  const showsTasks = viewShowsTasks(inbox.view) && filters.segment !== 'agents'
  const projectId = viewProject(inbox.view)
  // In a project's view a task without a project never matches. Outside one `projectId` is null
  // and nothing is dropped.
  const taskRows = filterTasks(showsTasks ? tasks.rows : [], filters).filter(
    ({ project }) => projectId === null || project?.id === projectId,
  )
  // Loading and failed lists put up their own message, which an empty state beside it would
  // contradict.
  const areTasksPending = showsTasks && (tasks.list.status === 'loading' || tasks.list.status === 'failed')
  // With a further page, zero rows may only mean that the filter found none so far, so "Load more"
  // shows without the empty words. The person's own tasks don't come from these pages, so the
  // cursor doesn't matter for them.
  const isWhole = data.nextCursor === null || filters.segment === 'mine'
  const isEmpty = rows.length === 0 && taskRows.length === 0 && !areTasksPending && !refreshFailed && isWhole

  // The section shows every filtered row but counts only those that still wait: with two rows, one
  // of them decided, the heading says 1.
  return (
    <AimedRows>
      {rows.length > 0 && (
        <InboxSection label={VIEW_LABELS['needs-you']} count={rows.filter((row) => stillWaits(work, row)).length}>
          {rows.map((row) => (
            <InboxItemRow
              key={rowKey(row)}
              {...{ row, personName, now }}
              avatars={data.avatars}
              action={actions.decisionAction(row)}
              answer={answers.viewOf(row)}
              current={opened?.kind === 'item' && opened.key === rowKey(row)}
              onDecide={actions.decide}
              onOpen={openItem}
            />
          ))}
        </InboxSection>
      )}
      {showsTasks && <TaskSections work={work} rows={taskRows} />}
      {isEmpty && <InboxEmpty {...emptyWords(filters)} />}
      {filters.segment !== 'mine' && data.nextCursor !== null && (
        <InboxLoadMore busy={inbox.loadingMore} failed={inbox.loadMoreFailed} onLoadMore={inbox.loadMore} />
      )}
    </AimedRows>
  )
}

/**
 * The rows come in filtered, while the state of the list comes from `work`. Each status handled in
 * the switch returns, so the code below it can rely on `list.data`.
 */
function TaskSections({ work, rows }: { readonly work: InboxWork; readonly rows: readonly InboxTaskEntry[] }) {
  const { tasks, change, personName, today, opened, onOpen } = work
  const { list } = tasks
  switch (list.status) {
    case 'hidden':
      return null
    case 'loading':
      return (
        <p role="status" className="text-muted">
          {INBOX_COPY.loading}
        </p>
      )
    case 'failed':
      return (
        <InboxFailed
          title={INBOX_TASK_COPY.failed}
          reason={list.reason}
          retrying={tasks.reloading}
          onRetry={tasks.reload}
        />
      )
    // Tasks can't be read before a workspace is chosen, so the choice takes the place of the list.
    case 'needs-workspace':
      return <InboxWorkspaceChoice change={change} />
  }

  const { avatars, truncated, totalCount } = list.data
  // The note gives the number of tasks that were read, not of those left by the filters. It is
  // dropped when no row is shown.
  return (
    <>
      {truncated && rows.length > 0 && (
        <p className="text-muted type-caption">{INBOX_TASK_COPY.truncated(list.data.tasks.length, totalCount)}</p>
      )}
      {TASK_BUCKETS.map((bucket) => {
        // Buckets follow the order of `TASK_BUCKETS`, and within one the tasks keep the order in
        // which they came.
        const due = rows.filter(({ dueDay }) => taskBucketOf(dueDay, today) === bucket)
        // An empty bucket gets no heading. If it fills again later, its section is a new one and
        // starts unfolded.
        if (due.length === 0) return null
        return (
          <InboxSection
            key={bucket}
            label={TASK_BUCKET_LABELS[bucket]}
            count={due.length}
            critical={bucket === 'overdue'}
          >
            {due.map((task) => (
              <InboxTaskRow
                key={task.id}
                {...{ task, today }}
                mark={tasks.markOf(task)}
                who={whoOf(task.assignee, avatars, personName)}
                current={opened?.kind === 'task' && opened.id === task.id}
                onToggle={tasks.toggle}
                onOpen={({ id }) => onOpen({ kind: 'task', id })}
              />
            ))}
          </InboxSection>
        )
      })}
    </>
  )
}

type SectionProps = {
  readonly label: string
  readonly count: number
  readonly critical?: boolean
  readonly children: ReactNode
}

/**
 * Each section folds on its own and forgets it when it is unmounted. The count stays in the
 * heading, so a folded section still tells how much it holds.
 */
function InboxSection({ label, count, critical = false, children }: SectionProps) {
  // Ties the section's name to its heading, with an id that differs for each section on the page.
  const headingId = useId()
  const [open, setOpen] = useState(true)
  return (
    <section aria-labelledby={headingId}>
      <h3 id={headingId}>
        <button
          type="button"
          aria-expanded={open}
          onClick={() => setOpen(!open)}
          className={cx(
            'flex min-h-8 items-center gap-2 rounded-control pr-2 type-heading',
            critical && 'text-destructive',
          )}
        >
          <span className="me-1 grid w-6 place-items-center text-muted">
            <ChevronIcon open={open} />
          </span>
          {label} <span className="text-muted tabular-nums type-caption">{count}</span>
        </button>
      </h3>
      {open && (
        <ul aria-label={label} className={ROWS_CLASS}>
          {children}
        </ul>
      )}
    </section>
  )
}

/**
 * Chooses the words by segment first. Further filters matter only under "all", so tasks narrowed
 * to none by "Urgent" still get the words for an empty task list.
 */
function emptyWords(filters: InboxFilters) {
  const { segment } = filters
  if (segment === 'all' && hasFilters(filters)) return { title: INBOX_COPY.emptyFiltered }
  if (segment === 'mine') return { title: INBOX_COPY.emptyMine, sentence: INBOX_TASK_COPY.empty }
  return { title: segment === 'agents' ? INBOX_COPY.emptyAgents : INBOX_COPY.emptyAll, sentence: INBOX_EMPTY_NEEDS_YOU }
}
