/*
 * Looks up the insights under the node's own id and passes the entry on with the title.
 */
import { ownEntry } from '../../contract/surface-spec'
import type { BoardViewProps } from '../../spec/board-view'
import { A2uiInsights } from '../nodes/insights'

export function BoardInsights({ node, context }: BoardViewProps<'Insights'>) {
  return <A2uiInsights title={node.title} entry={ownEntry(context.bound.insights, node.id)} />
}
