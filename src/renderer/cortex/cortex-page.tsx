/*
 * Puts the knowledge base together: it reads the tree, keeps track of what is open, and hands both
 * to the column and to the open view. What is open is a target, from which the path and the key of
 * the view are worked out. Opening anything goes through one function that first notes where the
 * last list was scrolled. A search is drawn beside the open view, which stays mounted but hidden.
 * Scroll positions are also kept for the next visit, separately for each workspace.
 */
import { memo, type ReactNode, type RefObject, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { AuthUser } from '../../bridge/account/auth-state'
import type { CortexTreeNode } from '../../bridge/cortex/cortex-tree'
import { useCortexTree } from '../shared/cortex/use-cortex-tree'
import { useNow } from '../shared/dates/use-now'
import { CortexIcon } from '../shared/icons/cortex-icon'
import { InAreaColumn } from '../shared/layout/area-column'
import { type CallsHome, openCallsAt } from '../shared/navigation/kept-calls-home'
import { useNavigate } from '../shared/navigation/navigation'
import { OutOfSight } from '../shared/overlays/out-of-sight'
import { createKeptSlot } from '../shared/reads/create-kept-slot'
import { useKeptPages, useKeptStore } from '../shared/reads/kept-pages'
import { RefreshFailedNote } from '../shared/states/refresh-failed-note'
import { useRefreshOnWebChange } from '../shared/web/web-signals'
import { useInboxScope } from '../shared/workspace/use-inbox-scope'
import { workspaceToRead } from '../shared/workspace/use-workspaces'
import { WorkspaceQuestion } from '../shared/workspace/workspace-question'
import { AddDialog } from './add/add-dialog'
import { addSeed, destinationTree } from './add/destinations'
import { CortexColumn } from './column/cortex-column'
import { CORTEX_COPY } from './cortex-copy'
import type { CortexBrowse, CortexOpenTarget } from './library/cortex-browse'
import { NotReady } from './library/messages'
import { OpenView } from './open-view'
import { SearchView } from './search/search-view'
import {
  documents,
  isClient,
  nodesOfKeys,
  paneOf,
  pathTo,
  pathToDocument,
  pinnedRows,
  recentDocuments,
  trailText,
} from './tree/tree-nodes'
import { useMarks } from './tree/use-marks'
import { useCortexLocation } from './use-cortex-location'

/**
 * One shared array, because a new one at each render would make everything remembered below run
 * again while the tree isn't ready.
 */
const NO_NODES: readonly CortexTreeNode[] = []

/** How far the open view was scrolled when somebody went to another area, and the last list. */
const keptPlaces = () => createKeptSlot<{ scrollTop: number; lastList: { viewKey: string; scrollTop: number } }>()

/** The knowledge base area. Another workspace starts afresh. */
export function CortexPage({ user }: { user: Pick<AuthUser, 'id'> }) {
  const kept = useKeptPages()
  const workspace = kept && workspaceToRead(kept.workspaces)
  // The key throws away the open place, the scroll positions and an open dialog together when the
  // workspace changes.
  return <KnowledgeBase key={workspace} userId={user.id} workspace={workspace} />
}

function KnowledgeBase({ userId, workspace }: { userId: string; workspace: string | null }) {
  const { state, refreshFailed, retry: refresh, remove } = useCortexTree()
  const { target, query, isSearching, filter, setQuery, setFilter, ...location } = useCortexLocation()
  const pins = useMarks('pins', userId, workspace)
  const stars = useMarks('stars', userId, workspace)
  const [isAdding, setIsAdding] = useState(false)
  const kept = useKeptPages()
  const navigate = useNavigate()
  const scope = useInboxScope(userId)
  const now = useNow()
  useRefreshOnWebChange(refresh)

  // Whatever walks the whole tree is remembered, so that a keystroke in the search field doesn't.
  const nodes = state.status === 'ready' ? state.tree.nodes : NO_NODES
  const allDocuments = useMemo(() => documents(nodes), [nodes])
  const recent = useMemo(() => recentDocuments(allDocuments), [allDocuments])
  const starred = useMemo(() => nodesOfKeys(allDocuments, stars.ids), [allDocuments, stars.ids])
  // Looks through the whole tree, as places can be pinned and not only documents.
  const pinned = useMemo(() => pinnedRows(nodes, pins.ids), [nodes, pins.ids])
  // Keyed by the node objects of `pinned`, so only those same objects find their trail; any other
  // gets an empty one.
  const trails = useMemo(
    () => new Map(pinned.map((node) => [node, trailText(pathTo(nodes, node.key))])),
    [nodes, pinned],
  )
  // One possible destination anywhere in the tree is enough for the add button.
  const canAdd = useMemo(() => destinationTree(nodes).length > 0, [nodes])
  // Runs from the outermost place to what is open, so the last entry is the open node and the one
  // before it its parent. Home has an empty path. A document can lie in several places, and
  // `copyPlace` tells which of them was opened.
  const path = useMemo(() => {
    if (target.kind === 'home') return []
    if (target.kind === 'node') return pathTo(nodes, target.key)
    return pathToDocument(nodes, target.slug, target.copyPlace ?? null)
  }, [nodes, target])

  const viewRef = useRef<HTMLDivElement>(null)
  // Targets are new objects each time, so they are compared as text. A `copyPlace` that is
  // undefined drops out of the JSON, so opening a document by slug alone gives the same key either
  // way.
  const viewKey = JSON.stringify(target)
  /** Where the last list stood, for whoever comes back to it from one of its documents. */
  const lastList = useRef({ viewKey, scrollTop: 0 })
  useLayoutEffect(() => {
    // Somebody who goes from a folder at 300 to a document and back has the folder at 300 again.
    // Any other view has a different key and a new element, which begins at 0.
    if (viewRef.current && viewKey === lastList.current.viewKey) viewRef.current.scrollTop = lastList.current.scrollTop
  }, [viewKey])
  const { store: places } = useKeptStore(keptPlaces)
  // Once for each visit to the area: whatever is opened after that begins at its top.
  useLayoutEffect(() => {
    // Null while the tree isn't ready; then there is nothing to scroll, but the last list is still
    // taken over.
    const view = viewRef.current
    const left = places?.read(workspace ?? '')
    // Taken over as well, so that the way back from a document still works after a visit to
    // another area.
    if (left) lastList.current = left.lastList
    queueMicrotask(() => {
      if (view && left) view.scrollTop = left.scrollTop // By now pictures have their height, and nothing is painted yet.
    })
    // Has to be a layout effect's cleanup: React runs it while the element is still attached to
    // the ref. An ordinary effect's would come too late, find null and keep 0.
    return () =>
      places?.keep(workspace ?? '', { scrollTop: viewRef.current?.scrollTop ?? 0, lastList: lastList.current })
  }, [places, workspace])

  function open(next: CortexOpenTarget) {
    // Documents don't count as lists, so going from one document to the next leaves the list they
    // came from in place. This is noted before the location changes, while the element still shows
    // the old view.
    if (target.kind !== 'document') lastList.current = { viewKey, scrollTop: viewRef.current?.scrollTop ?? 0 }
    location.open(next)
  }
  const openHome = () => open({ kind: 'home' })
  const openKey = (key: string) => open({ kind: 'node', key })
  const openDocument = (slug: string) => open({ kind: 'document', slug })

  /** Links and web pages aren't opened here: they are anchors. */
  function openNode(node: CortexTreeNode) {
    // Anything with a pane of its own is opened by key like a container, whatever else it says it
    // opens.
    if (node.opens === 'container' || paneOf(node)) return openKey(node.key)
    const { slug, copyPlace } = node
    // Passes the copy's place along, so the crumbs lead through the folder it was pressed in.
    // Without a slug nothing happens.
    if (node.opens === 'document' && slug) return open({ kind: 'document', slug, copyPlace })
    if (node.opens !== 'calls') return
    // The calls area is told whose calls to show before the move there.
    openCallsAt(kept, callsHomeOf(pathTo(nodes, node.key)))
    navigate('calls')
  }

  /** What is open has just been deleted. */
  function openParent() {
    // `path` belongs to this render, so it still holds the parent after the removal. With
    // Company/Old open, Old is taken out of the tree and Company opens; without a parent, home
    // does.
    const gone = path.at(-1)
    if (gone) remove(gone)
    const parent = path.at(-2)
    return parent ? openKey(parent.key) : openHome()
  }

  // What the views share: the tree, the pins, and the ways to open things. The workspace id is
  // empty as long as the scope has no key.
  const browse: CortexBrowse = {
    nodes,
    now,
    pins,
    pinned,
    truncated: state.status === 'ready' && state.tree.truncated,
    places: { workspaceId: scope.key ?? '', onChanged: refresh, onFolderDeleted: openParent },
    openHome,
    openNode,
    openKey,
    openDocument,
  }
  // Null while the dialog is closed, which keeps it unmounted. It is worked out from the open
  // path, so adding starts from where somebody is.
  const seed = isAdding ? addSeed(path, nodes) : null

  return (
    <>
      <InAreaColumn>
        <CortexColumn
          {...{ state, query, filter, recent, starred, pinned, pins }}
          currentKey={!isSearching && target.kind === 'node' ? target.key : null}
          openSlug={!isSearching && target.kind === 'document' ? target.slug : null}
          trailOf={(node) => trails.get(node) ?? ''}
          onQuery={setQuery}
          onFilter={setFilter}
          onOpenKey={openKey}
          onOpenDocument={openNode}
          onAdd={canAdd ? () => setIsAdding(true) : null}
        />
      </InAreaColumn>
      {state.status === 'ready' ? (
        <>
          {/* Each view starts at its top, with fresh state. A search only hides it, with what is being typed there. */}
          <View key={viewKey} ref={viewRef} isHidden={isSearching}>
            <OpenView
              browse={browse}
              target={target}
              path={path}
              stars={stars}
              userId={userId}
              canManageMemory={state.canManageMemory}
            />
          </View>
          {isSearching && (
            <View>
              <SearchView browse={browse} query={query} />
            </View>
          )}
        </>
      ) : (
        <View>
          <NotReady
            state={state}
            onRetry={refresh}
            workspace={<WorkspaceQuestion icon={<CortexIcon name="brain" />} shows={CORTEX_COPY.needsWorkspace} />}
          />
        </View>
      )}
      {refreshFailed && (
        <div className="border-border border-t px-4 py-2 sm:px-8">
          <RefreshFailedNote text={CORTEX_COPY.refreshFailed} onRetry={refresh} />
        </div>
      )}
      {seed && (
        <AddDialog
          seed={seed}
          nodes={nodes}
          onClose={() => setIsAdding(false)}
          onChanged={refresh}
          onDocumentCreated={openDocument}
          onAdded={(slug) => slug !== null && openDocument(slug)}
          onFolderCreated={(parent) => openKey(parent.key)}
        />
      )}
    </>
  )
}

/**
 * Only the open view passes a ref, so the scrolling of search results is neither noted nor kept.
 */
type ViewProps = { ref?: RefObject<HTMLDivElement | null>; isHidden?: boolean; children: ReactNode }

/** It doesn't render while it is hidden, so that a keystroke in the search field is no work for it. */
const View = memo(
  function View({ ref, isHidden = false, children }: ViewProps) {
    // Rendering is skipped only if the view was hidden before and still is. The render that hides
    // it goes through, and so does the one that shows it again, with the newest props.
    return (
      <OutOfSight value={isHidden}>
        <div
          ref={ref}
          hidden={isHidden}
          className="@container relative min-h-0 flex-1 overflow-y-auto bg-page [scrollbar-gutter:stable]"
        >
          <div className="flex min-h-full flex-col px-(--page-margin) pb-8 [--page-margin:1rem] sm:[--page-margin:2rem]">
            {children}
          </div>
        </div>
      </OutOfSight>
    )
  },
  (before, after) => before.isHidden === true && after.isHidden === true,
)

/** A calls node under a client stands for that client's calls, any other for the team's. */
function callsHomeOf(path: readonly CortexTreeNode[]): CallsHome {
  // The innermost client on the path wins. If it has no `agencyClientId`, the team's calls are
  // opened instead.
  const client = path.findLast(isClient)
  return client?.agencyClientId
    ? { view: 'client', clientId: client.agencyClientId, name: client.name }
    : { view: 'team' }
}
