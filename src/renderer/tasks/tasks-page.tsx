/*
 * Joins the spaces tree, the stored place and the open page of the tasks area into one screen. The
 * stored place is checked against the tree to give a scope, a placed row, a tab and a view, and
 * these decide what usePlaceRead reads. The archive, the recurring page and a place exclude one
 * another, and setPlace is the way back out of the archive. Tree changes and task work need each
 * other's functions, so part of the wiring is done with arrows that look up a later variable only
 * when they are called.
 */
import { useCallback, useMemo, useState } from 'react'
import type { AuthUser } from '../../bridge/account/auth-state'
import type { TaskScope } from '../../bridge/tasks/task-view'
import { InAreaColumn } from '../shared/layout/area-column'
import { useButtonOffer } from '../shared/undo-offers'
import { WebLocationProvider } from '../shared/web/web-location'
import { webRefresh } from '../shared/web/web-signals'
import { type InboxScope, useInboxScope } from '../shared/workspace/use-inbox-scope'
import { TasksNote } from './common/tasks-note'
import { SayFailureContext } from './common/use-say-if-gone'
import { useTaskWork } from './data/use-task-work'
import { useUndoKey } from './data/use-undo-offers'
import { NoPlace } from './screen/no-place'
import { PlaceScreen } from './screen/place-screen'
import { placeOf, placeOfList, scopeOf, shownScope, spaceScope } from './screen/placed-scope'
import { hasTab, isViewTab, type TasksPlace, useTasksPlace } from './screen/tasks-place'
import { usePlaceRead } from './screen/use-place-read'
import { useSpacesTree } from './screen/use-spaces-tree'
import { ShareDialog } from './share/share-dialog'
import { ArchivedSpacesPage } from './structure/archived-spaces-page'
import { CreateSpaceDialog, useCanCreateSpaces } from './structure/create-space-dialog'
import { STRUCTURE_COPY } from './structure/structure-copy'
import { RefreshTreeContext } from './structure/use-structure-run'
import { SpacesColumn } from './tree/spaces-column'
import { createTreeDrop, TreeDropContext } from './tree/task-drop'
import { type SharePlace, shareOf } from './tree/tree-model'
import { useTreeChanges } from './tree/use-tree-changes'
import { TaskRecurringArea } from './web/task-recurring-area'
import { useTaskWebLocation } from './web/use-task-web-location'

/** The tasks area of the window. Nothing of one workspace, not even an open dialog, lives on into the next. */
export function TasksPage({ user }: { user: AuthUser }) {
  const readScope = useInboxScope(user.id)
  // Another key makes React drop the old TasksScreen and mount a new one, so all the useState
  // values in it start again.
  return <TasksScreen key={readScope.key} userId={user.id} readScope={readScope} />
}

function TasksScreen({ userId, readScope }: { userId: string; readScope: InboxScope }) {
  const [place, changePlace] = useTasksPlace(userId)
  // Kept apart from the stored place: opening the archive leaves that place as it was, and
  // setPlace closes the archive again.
  const [archivedOpen, setArchivedOpen] = useState(false)
  const [isCreatingSpace, setCreatingSpace] = useState(false)
  const [sharing, setSharing] = useState<SharePlace | null>(null)
  // The function itself is passed, not its result, so it runs on mount and the context value stays
  // the same object afterwards.
  const [treeDrop] = useState(createTreeDrop)
  // Null means that this person may not create spaces. The column then leaves out its button.
  const onNewSpace = useCanCreateSpaces(readScope.key) ? () => setCreatingSpace(true) : null

  const tree = useSpacesTree(userId)
  // Null until the tree is ready. The scope and the placed row are then null too, so NoPlace
  // stands where a place would.
  const spaces = tree.state.status === 'ready' ? tree.state.data : null
  // What is shown can differ from what is stored, so code below uses this scope and not
  // place.scope.
  const scope = useMemo(() => spaces && shownScope(spaces, place.scope), [spaces, place.scope])
  const placed = spaces && placeOf(spaces, scope)
  /** The stored place may be in another company, whose views aren't among those that are read here. */
  const viewId = scope?.spaceId === place.scope?.spaceId ? place.viewId : null
  // A tab that the shown scope doesn't have gives way to the list. While the tree is still loading
  // the scope is null, so the tab is 'list' whatever was stored.
  const tab = scope && hasTab(scope, place.tab, viewId) ? place.tab : 'list'
  // The archive wins over the recurring page, which wins over a place. With place.recurring and
  // archivedOpen both true, recurringOpen and placeOpen are both false and the archive alone is
  // shown.
  const recurringOpen = place.recurring && !archivedOpen
  const placeOpen = !archivedOpen && !recurringOpen

  const setPlace = useCallback(
    (next: Partial<TasksPlace>) => {
      setArchivedOpen(false)
      // The spread comes last so that a caller can overrule the default: { tab, viewId: null }
      // leaves the recurring page, while { scope, recurring: true } opens it.
      changePlace({ recurring: false, ...next })
    },
    [changePlace],
  )
  // The view is cleared along with the scope, so a view of the former place isn't asked for in the
  // next. SpacesTree builds its rows from this function, so it must stay the same between renders,
  // which it does as long as changePlace does.
  const open = useCallback((next: TaskScope) => setPlace({ scope: next, viewId: null }), [setPlace])
  const [linkedTaskId, setLinkedTaskId] = useState<string | null>(null)
  // A new object only when the id changes. Whoever opens the task calls onOpened, which sets the
  // id back to null so that the same link can open it again.
  const linkedTask = useMemo(() => ({ id: linkedTaskId, onOpened: () => setLinkedTaskId(null) }), [linkedTaskId])
  const location = useTaskWebLocation({
    ...{ scope: placeOpen ? scope : null, tab, viewId, setPlace },
    openTask: setLinkedTaskId,
    knows: useCallback(
      (target: TaskScope) =>
        spaces !== null && (placeOf(spaces, target) ?? placeOfList(spaces, target.listId)) !== null,
      [spaces],
    ),
    refreshTree: tree.refresh,
    // The arrow is needed: say is declared further down, and naming it directly here would throw
    // while rendering. It may be called only once the render has got past that declaration.
    say: (text) => say(text),
  })
  const { boardView } = location

  // A board isn't read before the filters of its saved view are known.
  const view = isViewTab(tab) && placeOpen && boardView !== 'unread' ? tab : null
  // The reader takes null for filters that aren't known yet. The view is null as well in that
  // case.
  const openBoardView = boardView === 'unread' ? null : boardView
  const { read: viewRead, controls } = usePlaceRead(userId, placed && scopeOf(placed), view, openBoardView)
  const { changes, note, closeNote, openWhenRead, say, sayFailure, refreshTree } = useTreeChanges({
    share: setSharing,
    spaces,
    scope: placeOpen ? scope : null,
    open,
    refreshTree: tree.retry, // Which says so if it fails: what was just made may not be shown yet.
    // Work is declared after this hook because it needs sayFailure from it. This arrow and the
    // next one read it when called, so useTreeChanges must not call either of them during the
    // render.
    refreshView: () => work.reload(),
    offerChange: (...offer) => work.undo.offerChange(...offer),
  })
  // The page that stands in place of a view reads again on this signal.
  const work = useTaskWork(readScope, view ? viewRead : { ...viewRead, refresh: webRefresh }, sayFailure)
  // The offer of a task change comes before that of the page: PlaceScreen gets pageUndo only when
  // this one is missing.
  const { toast, closeToast, offer: undo } = work.undo
  useUndoKey(undo)
  /** Of the page that is open in place of a view. */
  const pageUndo = useButtonOffer()

  return (
    <RefreshTreeContext value={refreshTree}>
      <TreeDropContext value={treeDrop}>
        <SayFailureContext value={sayFailure}>
          <InAreaColumn>
            <SpacesColumn
              userId={userId}
              tree={tree}
              scope={scope}
              onOpen={open}
              changes={changes}
              onNewSpace={onNewSpace}
              recurring={{ open: recurringOpen, onOpen: () => setPlace({ scope, recurring: true }) }}
              archivedOpen={archivedOpen}
              onArchived={() => setArchivedOpen(true)}
            />
          </InAreaColumn>

          {archivedOpen && (
            // A space that is archived from the column beside it must show up here.
            <ArchivedSpacesPage
              spaceCount={spaces?.length ?? 0}
              onRestored={(id, text) => openWhenRead(spaceScope(id), text)}
            />
          )}
          <WebLocationProvider {...location}>
            {recurringOpen && <TaskRecurringArea userId={userId} />}
            {placeOpen && placed && (
              <PlaceScreen
                userId={userId}
                spaces={spaces}
                placed={placed}
                tab={tab}
                work={work}
                controls={controls}
                undo={undo ?? pageUndo}
                onOpen={open}
                onTab={(tab) => setPlace({ tab, viewId: null })}
                onShare={() => setSharing(shareOf(placed))}
                location={location}
                linkedTask={linkedTask}
                say={say}
                sayFailure={sayFailure}
              />
            )}
          </WebLocationProvider>
          {placeOpen && !placed && (
            <NoPlace tree={tree} canPickWorkspace={readScope.canPickWorkspace} onNewSpace={onNewSpace} />
          )}

          {isCreatingSpace && (
            <CreateSpaceDialog
              onClose={() => setCreatingSpace(false)}
              onCreated={(id) => openWhenRead(spaceScope(id), STRUCTURE_COPY.spaceCreated)}
            />
          )}
          {sharing && <ShareDialog {...sharing} onClose={() => setSharing(null)} />}
          {note && (
            <TasksNote
              key={`note-${note.id}`}
              text={note.text}
              undo={null}
              isError={note.isError}
              onClose={closeNote}
            />
          )}
          {toast && <TasksNote key={`undo-${toast.id}`} text={toast.message} undo={toast} onClose={closeToast} />}
        </SayFailureContext>
      </TreeDropContext>
    </RefreshTreeContext>
  )
}
