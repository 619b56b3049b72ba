/*
 * Shows the Overview of a space or folder in the web app's page, or a message with a link to the
 * web when the answer isn't marked as redesigned. One read may take two requests: a GET, then a
 * POST if the cards it brought aren't saved yet. The page is keyed by the shown read, so each
 * newly shown one starts it afresh. When the page reports changed lists, the tree is refreshed
 * through a context.
 */
import { useContext } from 'react'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { type OverviewRead, overviewOf } from '../../../web_parts/tasks/overview/overview-read'
import type { OverviewPlace } from '../../../web_parts/tasks/overview/use-overview-cards'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { useRefreshOnWebChange } from '../../shared/web/web-signals'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { OpenOnWeb, TasksMessage } from '../common/tasks-states'
import type { TasksAnswer } from '../common/use-tasks-read'
import { RefreshTreeContext } from '../structure/use-structure-run'
import { TASK_PAGES_COPY } from './task-pages-copy'
import { PageSkeleton, TaskWebPageStates } from './task-web-page-states'
import { answerOf, askTaskPage, useTaskPageRead } from './use-task-page-read'

const WebOverview = lazyComponent(
  async () => (await import('../../../web_parts/tasks/overview/web-overview')).WebOverview,
)
const WORDS = {
  failedTitle: TASK_PAGES_COPY.overviewFailedTitle,
  notAvailableTitle: TASK_PAGES_COPY.overviewNotAvailableTitle,
  notAvailable: TASK_PAGES_COPY.overviewNotAvailable,
}

type OverviewAreaProps = {
  readonly userId: string
  /** Of a space or a folder. */
  readonly scope: TaskScope
  readonly folderName: string | null
}

export function TaskOverviewArea({ userId, scope, folderName }: OverviewAreaProps) {
  const workspaceKey = useInboxScope(userId).key
  // The context may hold no function, so the call further down is optional and then does nothing.
  const refreshTree = useContext(RefreshTreeContext)
  const { spaceId, folderId } = scope
  // A null folder stays in the name, so a space's own Overview and that of a folder in it never
  // share a read.
  const read = useTaskPageRead({
    userId,
    parts: ['overview', spaceId, folderId],
    read: () => readOverview(scope),
  })
  useRefreshOnWebChange(read.refresh)
  // The page takes a tagged place instead of a nullable folder: space 5 with folder null gives
  // kind "space", with folder 8 it gives kind "folder" and both ids.
  const place: OverviewPlace = folderId === null ? { kind: 'space', spaceId } : { kind: 'folder', spaceId, folderId }
  return (
    <TaskWebPageStates name="overview" read={read} words={WORDS} skeleton={<OverviewSkeleton />}>
      {(overview, shownRead) =>
        overview.redesign ? (
          <WebOverview
            key={shownRead}
            scope={place}
            cards={overview.cards}
            data={overview.data}
            canCreateList={overview.canCreateList}
            folderName={folderName}
            workspaceId={workspaceKey ?? spaceId}
            onListsChanged={() => refreshTree?.()}
            fallback={<OverviewSkeleton />}
          />
        ) : (
          <TasksMessage title={TASK_PAGES_COPY.overviewOnWebTitle} text={TASK_PAGES_COPY.overviewOnWeb}>
            <OpenOnWeb />
          </TasksMessage>
        )
      }
    </TaskWebPageStates>
  )
}

/** A new Overview has only starting cards, without ids. The server is asked to keep them before the page gets them. */
async function readOverview({ spaceId, folderId }: TaskScope): Promise<TasksAnswer<OverviewRead>> {
  // A folder is addressed by its own id alone. Space 5 with folder 8 reads
  // /api/folders/8/overview, and without a folder /api/spaces/5/overview.
  const path = folderId === null ? `/api/spaces/${spaceId}/overview` : `/api/folders/${folderId}/overview`
  const unreadable = 'The Overview answer could not be read'
  const first = answerOf(await askTaskPage('GET', path), overviewOf, unreadable)
  // Any other outcome, such as signed out or not found, goes to the caller as it is, and nothing
  // is posted.
  if (first.status !== 'ok') return first
  if (first.data.saved) return { status: 'ok', data: first.data.read }
  // This read can write. The POST has no body, and its answer has the same shape as the first, so
  // the same reader takes it and its data replaces the first.
  const second = answerOf(await askTaskPage('POST', `${path}/layout`), overviewOf, unreadable)
  if (second.status !== 'ok') return second
  // Showing these cards would hand the page cards without ids, so the read fails instead.
  if (!second.data.saved) throw new Error('The Overview’s starting cards were not saved')
  return { status: 'ok', data: second.data.read }
}

function OverviewSkeleton() {
  return <PageSkeleton label={TASK_PAGES_COPY.loadingOverview} rowClass="h-32" />
}
