import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { TaskBriefArea } from '../brief/task-brief-area'
import { copyWebLink } from '../common/task-web-links'
import type { UndoOffer } from '../common/tasks-note'
import type { TaskWork } from '../data/use-task-work'
import { PlaceViews } from './place-views'
import { ownPlace, type PlacedScope, scopeOf } from './placed-scope'
import { TasksHeader } from './tasks-header'
import { isViewTab, type TabName } from './tasks-place'
import { TasksTabs } from './tasks-tabs'
import type { PlaceControls } from './use-place-read'

type PlaceScreenProps = {
  readonly userId: string
  readonly spaces: SpaceTree
  readonly placed: PlacedScope
  readonly tab: TabName
  readonly work: TaskWork
  readonly controls: PlaceControls
  readonly undo: UndoOffer | null
  readonly onOpen: (scope: TaskScope) => void
  readonly onTab: (tab: TabName) => void
  readonly onShare: () => void
  /** Shows a note. */
  readonly say: (text: string) => void
}

/** An open space, folder or list: its header, its tabs, and the current tab's content. */
export function PlaceScreen({ placed, tab, undo, onTab, onShare, ...views }: PlaceScreenProps) {
  const { onOpen, say } = views
  const copyLink = () => void copyWebLink({ kind: ownPlace(placed).kind, ...scopeOf(placed), view: tab }, say)
  return (
    <>
      <TasksHeader placed={placed} undo={undo} onOpen={onOpen} onCopyLink={copyLink} onShare={onShare} />
      <TasksTabs tab={tab} onTab={onTab} />
      {isViewTab(tab) ? (
        <PlaceViews {...views} scope={scopeOf(placed)} tab={tab} />
      ) : (
        <TaskBriefArea userId={views.userId} scope={scopeOf(placed)} />
      )}
    </>
  )
}
