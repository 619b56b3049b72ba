/*
 * Shows the recurring tasks under a header that stays in place while the states below it change.
 * The data comes from one GET, and the page is mounted anew for each shown read. Reload requests
 * reread without condition, but web changes do so only if a change was already under way when the
 * area mounted.
 */
import { useState } from 'react'
import { isTaskPageChanging } from '../../../web_parts/runtime/relay/task-page-family'
import { recurringOf } from '../../../web_parts/tasks/recurring/recurring-read'
import { ScreenHeader } from '../../shared/controls/screen-header'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { useRefreshOnWebChange, useReloadOnWebRequest } from '../../shared/web/web-signals'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { TASK_PAGES_COPY } from './task-pages-copy'
import { PageSkeleton, TaskWebPageStates } from './task-web-page-states'
import { answerOf, askTaskPage, neverNotFound, useTaskPageRead } from './use-task-page-read'

const WebRecurring = lazyComponent(
  async () => (await import('../../../web_parts/tasks/recurring/web-recurring')).WebRecurring,
)
const WORDS = {
  failedTitle: TASK_PAGES_COPY.recurringFailedTitle,
  notAvailableTitle: TASK_PAGES_COPY.recurringNotAvailableTitle,
  notAvailable: TASK_PAGES_COPY.recurringNotAvailable,
}

/** The page that opens from the column, in place of a space, folder or list. */
export function TaskRecurringArea({ userId }: { readonly userId: string }) {
  const workspaceKey = useInboxScope(userId).key
  // The name holds no place. useTaskPageRead puts the workspace's key in front, so each workspace
  // still has a read of its own.
  const read = useTaskPageRead({ userId, parts: ['recurring'], read: readRecurring })
  useReloadOnWebRequest(read.refresh)
  // The page knows its own changes. One that was on its way before it opened may have missed the first read.
  const [isBehind] = useState(isTaskPageChanging)
  // The function is passed to useState uncalled, so it is asked for the first render and its
  // answer then stands until the area unmounts. With false, web changes are passed over here. With
  // true, each one rereads, not just the first.
  useRefreshOnWebChange(() => isBehind && read.refresh())
  return (
    <>
      <ScreenHeader title={TASK_PAGES_COPY.recurring} />
      <div className="flex min-h-0 flex-1 flex-col border-border border-t">
        <TaskWebPageStates name="recurring" read={read} words={WORDS} skeleton={<RecurringSkeleton />}>
          {(recurring, shownRead) => (
            <WebRecurring
              key={shownRead}
              {...recurring}
              workspaceId={workspaceKey ?? 'workspace'}
              fallback={<RecurringSkeleton />}
            />
          )}
        </TaskWebPageStates>
      </div>
    </>
  )
}

async function readRecurring() {
  const answer = await askTaskPage('GET', '/api/recurring-tasks')
  // The request names no place, so a plain 404 is turned into unavailable. A 404 whose body has
  // the error "not_available" still shows the not-available words.
  return neverNotFound(answerOf(answer, recurringOf, 'The Recurring tasks answer could not be read'))
}

function RecurringSkeleton() {
  return <PageSkeleton label={TASK_PAGES_COPY.loadingRecurring} rowClass="h-17" />
}
