/*
 * Shows one of the library's special panes under its breadcrumbs and heading. The pane is worked
 * out from the last node of the path and passed to a web part. When that part reports that it
 * needs a newer app, a message with the node's web link replaces it, while the breadcrumbs and
 * heading stay.
 */
import { useState } from 'react'
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { nodeIcon } from '../../shared/cortex/cortex-icons'
import { CORTEX_WEB_PARTS } from '../cortex-web-parts'
import type { CortexBrowse } from '../library/cortex-browse'
import { OpenOnWeb, WebLoadFailed } from '../library/messages'
import { Crumbs, crumbsTo, PageHead } from '../library/page-head'
import { paneOf } from '../tree/tree-nodes'
import { PaneSkeleton, ReaderMessage } from './body/reader-pieces'
import { DOCUMENT_COPY } from './document-copy'

type Props = {
  browse: CortexBrowse
  path: readonly CortexTreeNode[]
  workspaceId: string
  canManageMemory: boolean
}

/** The agents' memory or the brand kit. The pane is the last node of the path. */
export function CortexPaneView({ browse, path, workspaceId, canManageMemory }: Props) {
  const { WebCortexPane } = CORTEX_WEB_PARTS
  const [needsNewer, setNeedsNewer] = useState(false)
  // An empty path gives undefined here, and a node that is no pane has none to show; both render
  // nothing. A pane also proves that the node exists, which the lines below rely on.
  const node = path.at(-1)
  const pane = node && paneOf(node)
  if (!pane) return null
  // The node's key mounts a new web part for another pane, so a failure in one isn't carried into
  // the next.
  return (
    <>
      <Crumbs items={crumbsTo(browse, path)} />
      <PageHead icon={nodeIcon(node)} title={node.name} />
      {!needsNewer ? (
        <WebLoadFailed key={node.key} message={DOCUMENT_COPY.paneFailed} event="cortex.pane_failed">
          <WebCortexPane
            {...{ pane, canManageMemory, workspaceId }}
            onNeedsNewer={() => setNeedsNewer(true)}
            fallback={<PaneSkeleton />}
          />
        </WebLoadFailed>
      ) : (
        <ReaderMessage title={DOCUMENT_COPY.paneNeedsNewer}>
          <OpenOnWeb href={node.webLink} />
        </ReaderMessage>
      )}
    </>
  )
}
