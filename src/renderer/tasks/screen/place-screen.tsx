/*
 * Lays out an open place: the header, the row of tabs and the content of the current tab. The
 * scope, the place and the role are worked out here from `placed` and handed down. The view tabs
 * share one component, which receives the remaining props whole, while each other tab has its own
 * area and gets just what it needs. The task work comes from the parent, so the tabs here act on
 * the same undo state.
 */
import { useContext } from 'react'
import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { TaskBriefArea } from '../brief/task-brief-area'
import { copyWebLink } from '../common/task-web-links'
import type { UndoOffer } from '../common/tasks-note'
import type { TaskWork } from '../data/use-task-work'
import { RefreshTreeContext } from '../structure/use-structure-run'
import { canEdit } from '../tree/tree-model'
import type { SayNote } from '../tree/use-tree-changes'
import { TaskAutomate } from '../web/task-automate'
import { TaskFormsArea } from '../web/task-forms-area'
import { TaskOverviewArea } from '../web/task-overview-area'
import { TaskSavedViewTabs } from '../web/task-saved-view-tabs'
import { TaskTableArea } from '../web/task-table-area'
import { TaskWorkloadArea } from '../web/task-workload-area'
import type { TaskWebLocation } from '../web/use-task-web-location'
import { PlaceViews } from './place-views'
import { ownPlace, type PlacedScope, scopeOf } from './placed-scope'
import type { LinkedTask } from './task-overlays'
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
  readonly location: TaskWebLocation
  readonly linkedTask: LinkedTask
  readonly say: SayNote
  /** The same for a failure, which stays until it has been seen. */
  readonly sayFailure: SayNote
}

/** An open space, folder or list: its header, its tabs, and the current tab's content. */
export function PlaceScreen({ placed, tab, undo, onTab, onShare, location, ...views }: PlaceScreenProps) {
  // These stay in `views` as well, because `PlaceViews` needs them from the spread. Moving one
  // into the parameter list above would take it away from the view tabs.
  const { onOpen, say, sayFailure, userId, work } = views
  // The workload and table areas get the hidden ids from the shared work, so they go by the same
  // set as the rest of the screen.
  const { hiddenIds, offerChange } = work.undo
  const scope = scopeOf(placed)
  const place = ownPlace(placed)
  // A folder's role goes before the space's, also for a list inside that folder. A list with no
  // placed folder falls back to the space. It decides whether list icons can be edited.
  const { role } = placed.folder ?? placed.space
  // Can be missing, hence the optional call once an icon is saved: the tree is then simply not
  // refreshed from here.
  const refreshTree = useContext(RefreshTreeContext)
  // The current tab goes into the link along with the scope. Nothing waits for the copy; `say` is
  // passed on for its note.
  const copyLink = () => void copyWebLink({ kind: place.kind, ...scope, view: tab }, say)
  // The keys decide what survives a move. `TaskAutomate` is keyed by place, so it starts afresh
  // for each one. The saved view tabs are keyed by space, so they keep their state between the
  // lists and folders of one space. The forms tab has content only when a list is open.
  return (
    <>
      <TasksHeader
        placed={placed}
        undo={undo}
        onOpen={onOpen}
        onCopyLink={copyLink}
        onShare={onShare}
        automate={
          <TaskAutomate
            key={place.id}
            {...{ userId, scope }}
            placeName={place.name}
            placeData={views.controls.placeData ?? views.spaces}
          />
        }
        listIcon={placed.space.listIcons ? { canEdit: canEdit(role), onSaved: () => refreshTree?.() } : null}
      />
      <TasksTabs scope={scope} tab={tab} onTab={onTab} savedViewOpen={location.savedViewOpen}>
        <TaskSavedViewTabs key={scope.spaceId} userId={userId} scope={scope} onViews={location.onViews} />
      </TasksTabs>
      {isViewTab(tab) && <PlaceViews {...views} scope={scope} tab={tab} />}
      {tab === 'brief' && <TaskBriefArea userId={userId} scope={scope} />}
      {tab === 'forms' && placed.list && (
        <TaskFormsArea userId={userId} listId={placed.list.id} listName={placed.list.name} />
      )}
      {tab === 'workload' && <TaskWorkloadArea {...{ userId, scope, hiddenIds }} weekStart={location.weekStart} />}
      {tab === 'overview' && (
        <TaskOverviewArea userId={userId} scope={scope} folderName={placed.folder?.name ?? null} />
      )}
      {tab === 'table' && <TaskTableArea {...{ userId, scope, hiddenIds, offerChange, say, sayFailure }} />}
    </>
  )
}
