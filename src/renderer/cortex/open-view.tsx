/*
 * Picks the one view that fits the open target. The choice runs from targets that need no tree
 * node, which are home, a document and all clients together, to those that are looked up at the
 * end of the path. Home also carries the knowledge graph, a lazy component inside a boundary of
 * its own with its own failure message.
 */
import type { CortexTreeNode } from '../../bridge/cortex/cortex-tree'
import { lazyComponent } from '../shared/layout/lazy-component'
import { useKeptPages } from '../shared/reads/kept-pages'
import { CORTEX_COPY } from './cortex-copy'
import { CortexPaneView } from './document/cortex-pane-view'
import { DocumentView } from './document/document-view'
import { ContainerView } from './library/container-view'
import type { CortexBrowse, CortexOpenTarget } from './library/cortex-browse'
import { ClientsView, HomeView } from './library/home-view'
import { Message, WebLoadFailed } from './library/messages'
import { Crumbs, HOME_CRUMB } from './library/page-head'
import { CLIENTS_KEY, paneOf } from './tree/tree-nodes'
import { type CortexPins, useCortexView } from './tree/use-marks'

const CortexGraphView = lazyComponent(async () => (await import('./graph/cortex-graph-view')).CortexGraphView)

type OpenViewProps = {
  browse: CortexBrowse
  target: CortexOpenTarget
  /** From the top of the tree down to the target. Empty when the tree doesn't hold it. */
  path: readonly CortexTreeNode[]
  stars: CortexPins
  userId: string
  canManageMemory: boolean
}

/** The view of whatever is open. */
export function OpenView({ browse, target, path, stars, userId, canManageMemory }: OpenViewProps) {
  const node = path.at(-1)
  if (target.kind === 'home') return <Home browse={browse} userId={userId} />
  if (target.kind === 'document') return <DocumentView browse={browse} slug={target.slug} path={path} stars={stars} />
  // CLIENTS_KEY belongs to no node, so its path is empty; tested after the `!node` check, this
  // view would show as a place that is gone.
  if (target.key === CLIENTS_KEY) return <ClientsView browse={browse} />
  if (!node) {
    return (
      <>
        <Crumbs items={[HOME_CRUMB(browse)]} />
        <Message alert icon="folder" title={CORTEX_COPY.placeGone} text={CORTEX_COPY.placeGoneText} />
      </>
    )
  }
  // The node's kind decides: 'memory' and 'brand-kit' go on to the pane, other kinds to the
  // container.
  if (!paneOf(node)) return <ContainerView browse={browse} path={path} />
  return <CortexPaneView {...{ browse, path, canManageMemory }} workspaceId={browse.places.workspaceId} />
}

function Home({ browse, userId }: { browse: CortexBrowse; userId: string }) {
  const [view, chooseView] = useCortexView(userId)
  const workspaces = useKeptPages()?.workspaces
  // Undefined until the workspaces are ready, or when none is chosen; the graph then takes the
  // general wording.
  const chosenName = workspaces?.status === 'ready' ? workspaces.chosen?.name : undefined
  const graph = (
    <WebLoadFailed message={CORTEX_COPY.graphFailed} event="cortex.graph_failed">
      <CortexGraphView
        nodes={browse.nodes}
        workspace={chosenName ?? CORTEX_COPY.yourWorkspace}
        onOpenLibrary={() => chooseView('library')}
        onOpenKey={browse.openKey}
        onOpenNode={browse.openNode}
      />
    </WebLoadFailed>
  )
  return <HomeView browse={browse} view={view} onChoose={chooseView} graph={graph} />
}
