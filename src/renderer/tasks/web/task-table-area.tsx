/*
 * Shows the tasks of a place as a table. One GET, named by the ids of the place, passes through
 * the shared page states and then through TableStatuses, which hands the table the read to show
 * and whether it is outdated. TableStatuses is keyed by the shown read, so it and the table inside
 * start afresh with each one.
 */
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { tableOf } from '../../../web_parts/tasks/table/table-read'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { useRefreshOnWebChange, webRefresh } from '../../shared/web/web-signals'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import type { StatusEditsOptions } from '../statuses/use-status-edits'
import { TableStatuses } from './table-statuses'
import { TASK_PAGES_COPY } from './task-pages-copy'
import { PageSkeleton, TaskWebPageStates } from './task-web-page-states'
import { answerOf, askTaskPage, useTaskPageRead } from './use-task-page-read'
import { placeQueryOf } from './web-place'

const WebTable = lazyComponent(async () => (await import('../../../web_parts/tasks/table/web-table')).WebTable)
const WORDS = {
  failedTitle: TASK_PAGES_COPY.tableFailedTitle,
  notAvailableTitle: TASK_PAGES_COPY.tableNotAvailableTitle,
  notAvailable: TASK_PAGES_COPY.tableNotAvailable,
}

/**
 * These three functions are gathered as `notes` and passed on with a refresh as the edits of
 * TableStatuses.
 */
type TableAreaProps = Pick<StatusEditsOptions, 'say' | 'sayFailure' | 'offerChange'> & {
  readonly userId: string
  readonly scope: TaskScope
  /** Deleted tasks, also while that can still be undone. They are left out. */
  readonly hiddenIds: ReadonlySet<string>
}

/** The Table of a place. Only saved views lead here: it has no tab of its own. */
export function TaskTableArea({ userId, scope, hiddenIds, ...notes }: TableAreaProps) {
  const workspaceKey = useInboxScope(userId).key
  const { spaceId, folderId, listId } = scope
  // The hidden ids are not given to this read, because the answer isn't filtered here. They go to
  // the table as a prop, so hiding a task or bringing it back needs no request.
  const read = useTaskPageRead({
    userId,
    parts: ['table', spaceId, folderId, listId],
    // A successful body that tableOf gives null for makes this throw, while other statuses come
    // back as states to show.
    read: async () => {
      const answer = await askTaskPage('GET', `/api/views/table?${placeQueryOf(scope)}`)
      return answerOf(answer, tableOf, 'The Table answer could not be read')
    },
  })
  // Web changes reread this table alone. The edits below are given the shared webRefresh instead
  // of this read's own refresh.
  useRefreshOnWebChange(read.refresh)
  return (
    <TaskWebPageStates name="table" read={read} words={WORDS} skeleton={<TableSkeleton />}>
      {(table, shownRead) => (
        <TableStatuses key={shownRead} read={table} edits={{ refresh: webRefresh, ...notes }}>
          {(shown, isOutdated) => (
            <WebTable
              scope={scope}
              read={shown}
              workspaceId={workspaceKey ?? spaceId}
              userId={userId}
              hiddenIds={hiddenIds}
              isOutdated={isOutdated}
              fallback={<TableSkeleton />}
            />
          )}
        </TableStatuses>
      )}
    </TaskWebPageStates>
  )
}

function TableSkeleton() {
  return <PageSkeleton label={TASK_PAGES_COPY.loadingTable} rowClass="h-9" />
}
