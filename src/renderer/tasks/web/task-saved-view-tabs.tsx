import type { TaskScope } from '../../../bridge/tasks/task-view'
import type { ReportViews } from '../../../web_parts/tasks/views/web-view-tabs'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { useInboxScope } from '../../shared/workspace/use-inbox-scope'
import { TaskWebPartFailed } from './task-web-page-states'
import { webPathOf } from './web-place'

const WebViewTabs = lazyComponent(
  async () => (await import('../../../web_parts/tasks/views/web-view-tabs')).WebViewTabs,
)

type SavedViewTabsProps = {
  readonly userId: string
  readonly scope: TaskScope
  readonly onViews: ReportViews
}

/** The saved views of the place's space, at the end of the row of tabs. If they can't be shown, the row stays as it is. */
export function TaskSavedViewTabs({ userId, scope, onViews }: SavedViewTabsProps) {
  const workspaceKey = useInboxScope(userId).key
  const hrefOf = (viewType: string, viewId: string | null) =>
    webPathOf(scope, viewType) + (viewId === null ? '' : `?viewId=${viewId}`)
  return (
    <TaskWebPartFailed quiet name="saved-view-tabs" onFailed={() => onViews([], false, null)}>
      <WebViewTabs
        spaceId={scope.spaceId}
        workspaceId={workspaceKey ?? scope.spaceId}
        hrefOf={hrefOf}
        onViews={onViews}
      />
    </TaskWebPartFailed>
  )
}
