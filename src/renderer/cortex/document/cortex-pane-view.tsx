import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { nodeIcon } from '../../shared/cortex/cortex-icons'
import { CORTEX_COPY } from '../cortex-copy'
import type { CortexBrowse } from '../library/cortex-browse'
import { Message, OpenOnWeb } from '../library/messages'
import { Crumbs, crumbsTo, PageHead } from '../library/page-head'

/** The agents' memory or the brand kit. The pane is the last node of the path. */
export function CortexPaneView({ browse, path }: { browse: CortexBrowse; path: readonly CortexTreeNode[] }) {
  const node = path.at(-1)
  if (!node) return null
  return (
    <>
      <Crumbs items={crumbsTo(browse, path)} />
      <PageHead icon={nodeIcon(node)} title={node.name} />
      <Message title={CORTEX_COPY.onWebTitle}>
        <OpenOnWeb href={node.webLink} />
      </Message>
    </>
  )
}
