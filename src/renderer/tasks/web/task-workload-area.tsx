/*
 * Shows the workload of a place for one week. The read takes hidden tasks out of the answer and
 * corrects the undated count before the data reaches the page. Unlike a page keyed by its read,
 * this one is keyed by place, so it keeps its state while weeks and rereads pass through it. An
 * answer without a workload shows a message about lists instead.
 */
import type { TaskScope } from '../../../bridge/tasks/task-view'
import type { SentRecord } from '../../../web_parts/tasks/sent-records'
import { readWorkload, type WorkloadRead } from '../../../web_parts/tasks/workload/workload-read'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { useRefreshOnWebChange } from '../../shared/web/web-signals'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { TasksMessage } from '../common/tasks-states'
import { scopeKey } from '../screen/placed-scope'
import { TASK_PAGES_COPY } from './task-pages-copy'
import { PageSkeleton, TaskWebPageStates } from './task-web-page-states'
import { answerOf, askTaskPage, useTaskPageRead } from './use-task-page-read'
import { placeQueryOf } from './web-place'

const WebWorkload = lazyComponent(
  async () => (await import('../../../web_parts/tasks/workload/web-workload')).WebWorkload,
)
const WORDS = {
  failedTitle: TASK_PAGES_COPY.workloadFailedTitle,
  notAvailableTitle: TASK_PAGES_COPY.workloadNotAvailableTitle,
  notAvailable: TASK_PAGES_COPY.workloadNotAvailable,
}

type WorkloadAreaProps = {
  readonly userId: string
  readonly scope: TaskScope
  /** Null for the week that the server begins with. */
  readonly weekStart: string | null
  /** Deleted tasks, also while that can still be undone. They are left out. */
  readonly hiddenIds: ReadonlySet<string>
}

/** The Workload tab. The page stays while its place is open, and takes new weeks and changes as they are read. */
export function TaskWorkloadArea({ userId, scope, weekStart, hiddenIds }: WorkloadAreaProps) {
  const workspaceKey = useInboxScope(userId).key
  const { spaceId, folderId, listId } = scope
  // The week is left out, so going to another week starts a new read while the last week's data
  // stands. Another place shares nothing with it.
  const place = ['workload', spaceId, folderId, listId]
  // Hidden tasks are dropped inside `read`, so a task that is brought back is missing from the
  // data until the next read. Passing the ids here makes a change of them start one.
  const read = useTaskPageRead({
    userId,
    parts: [...place, weekStart],
    place,
    hiddenIds,
    read: async () => {
      const answer = await askTaskPage('GET', workloadPath(scope, weekStart))
      return answerOf(
        answer,
        (body) => withoutTasks(readWorkload(body), hiddenIds),
        'The Workload answer could not be read',
      )
    },
  })
  useRefreshOnWebChange(read.refresh)
  return (
    <TaskWebPageStates name="workload" read={read} words={WORDS} skeleton={<WorkloadSkeleton />} takesNewReads>
      {(workload) =>
        workload.workload ? (
          <WebWorkload
            key={scopeKey(scope)}
            scope={scope}
            read={workload}
            workspaceId={workspaceKey ?? spaceId}
            userId={userId}
            fallback={<WorkloadSkeleton />}
          />
        ) : (
          <TasksMessage title={TASK_PAGES_COPY.workloadNoListsTitle} text={TASK_PAGES_COPY.workloadNoLists} />
        )
      }
    </TaskWebPageStates>
  )
}

/**
 * Null passes through, so that answerOf still throws for an unreadable body. A read without a
 * workload has nothing to filter.
 */
function withoutTasks(read: WorkloadRead | null, hiddenIds: ReadonlySet<string>): WorkloadRead | null {
  if (!read?.workload) return read
  const { tasks, undatedTasks, undatedCount } = read.workload
  // Hidden ids are strings, so the sent id is made one too: a number 7 would never match "7" in
  // the set.
  const shown = (sent: readonly SentRecord[]) => sent.filter(({ id }) => !hiddenIds.has(String(id)))
  const undated = undatedTasks ?? []
  // The count may cover more undated tasks than were sent, so only the hidden ones among those
  // sent are taken off. With a count of 40, 25 sent and 2 of them hidden, it is 40 - 25 + 23 = 38.
  // A count that is zero or missing stays as it is.
  const workload = {
    ...read.workload,
    tasks: shown(tasks),
    undatedTasks: shown(undated),
    undatedCount: undatedCount && undatedCount - undated.length + shown(undated).length,
  }
  // The filtered workload goes into a copy, and the read that came in is left unchanged.
  return { ...read, workload }
}

function workloadPath(scope: TaskScope, weekStart: string | null): string {
  const query = placeQueryOf(scope)
  // Without a week the parameter is left out altogether, not sent empty.
  if (weekStart) query.set('weekStart', weekStart)
  return `/api/views/workload?${query}`
}

function WorkloadSkeleton() {
  return <PageSkeleton label={TASK_PAGES_COPY.loadingWorkload} rowClass="h-20" />
}
