/*
 * Shows the memory or the brand kit of one workspace, inside the providers that both need. The
 * workspace id goes to the query provider, not to the panes.
 */
import { WebPartRoot } from '../kit/web-part-root'
import { WorkspaceQueryProvider } from '../runtime/query/workspace-query-provider'
import { onPaneNeedsNewer } from '../runtime/relay/pane-family'
import { useNeedsNewer } from '../runtime/relay/use-needs-newer'
import { CortexBrandKitPane } from './brand-kit/cortex-brand-kit-pane'
import { CortexMemoryPane } from './memory/cortex-memory-pane'

type Props = {
  readonly pane: 'memory' | 'brand-kit'
  /**
   * Reaches the memory pane only.
   */
  readonly canManageMemory: boolean
  readonly workspaceId: string
  readonly onNeedsNewer: () => void
}

/** The nodes of the knowledge base that aren't documents. */
export function WebCortexPane({ pane, canManageMemory, workspaceId, onNeedsNewer }: Props) {
  // Called before the choice of pane, so `onNeedsNewer` is wired up for either one.
  useNeedsNewer(onPaneNeedsNewer, onNeedsNewer)
  return (
    <WorkspaceQueryProvider workspaceId={workspaceId}>
      <WebPartRoot data-testid={`web-cortex-pane-${pane}`}>
        {pane === 'memory' ? <CortexMemoryPane canManageMemory={canManageMemory} /> : <CortexBrandKitPane />}
      </WebPartRoot>
    </WorkspaceQueryProvider>
  )
}
