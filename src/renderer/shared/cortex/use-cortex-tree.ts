import type { CortexTree, CortexTreeNode, CortexTreeRead } from '../../../bridge/cortex/cortex-tree'
import { createKeptReads, type KeptReads, readyVerdict } from '../reads/create-kept-reads'
import { type KeptPages, useKeptStore } from '../reads/kept-pages'
import { type RefusedArea, refusedArea } from '../reads/refused-area'
import { useKeptRead } from '../reads/use-kept-read'

export type CortexTreeReady = {
  readonly status: 'ready'
  readonly tree: CortexTree
  readonly webLink: string | null
  readonly workspaceId: string
  readonly canManageMemory: boolean
}
export type CortexTreeState = CortexTreeReady | RefusedArea

const KEY = 'tree'
const keptTrees = () => createKeptReads<CortexTreeState>()

/**
 * The knowledge base of the workspace. `retry` reads it again while the old tree stays on screen. `remove` also takes out
 * of that what has just been deleted.
 */
export function useCortexTree() {
  const { store, workspace } = useKeptStore(keptTrees)
  const read = useKeptRead<CortexTreeState>({
    store,
    workspace,
    key: KEY,
    read: () => readTree(store, workspace ?? ''),
    rejected: { status: 'failed' },
    verdict: readyVerdict,
  })
  function remove(node: CortexTreeNode) {
    const kept = store?.read(workspace ?? '', KEY)
    if (kept?.status !== 'ready') return
    store?.keep(workspace ?? '', KEY, { ...kept, tree: { ...kept.tree, nodes: without(kept.tree.nodes, node) } })
    read.retry()
  }
  return { ...read, remove }
}

/** A document's other places have the same key. */
function without(nodes: readonly CortexTreeNode[], gone: CortexTreeNode): CortexTreeNode[] {
  return nodes.flatMap((node) => {
    if (node.key === gone.key && JSON.stringify(node.copyPlace) === JSON.stringify(gone.copyPlace)) return []
    const children = without(node.children, gone)
    const isEmptied = node.children.length > 0 && children.length === 0
    return { ...node, children, count: isEmptied ? 0 : node.count }
  })
}

export function prefetchCortex(kept: KeptPages, workspace: string) {
  const store = kept.of(keptTrees)
  return store.ask(workspace, KEY, () => readTree(store, workspace), readyVerdict)
}

/** An unchanged tree keeps its identity, so that nothing derived from it starts over, such as the graph's layout. */
async function readTree(store: KeptReads<CortexTreeState> | null, workspace: string): Promise<CortexTreeState> {
  const fresh = cortexTreeStateOf(await vemra.cortex.tree())
  const kept = store?.read(workspace, KEY)
  return kept && JSON.stringify(kept) === JSON.stringify(fresh) ? kept : fresh
}

export function cortexTreeStateOf(answer: CortexTreeRead): CortexTreeState {
  return answer.status === 'ok' ? { ...answer, status: 'ready' } : refusedArea(answer)
}
