/*
 * Hands a board node's title, data and `limit` on to the findings view.
 */
import type { BoundViewProps } from '../../spec/board-view'
import { FindingsView } from '../findings/findings-view'

export function BoardFindingsList({ node, title, data }: BoundViewProps<'FindingsList'>) {
  return <FindingsView title={title} data={data} limit={node.limit} />
}
