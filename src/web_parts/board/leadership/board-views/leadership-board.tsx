/*
 * Draws a bound node as the leadership board, with its data path turned into the `source` key and
 * a missing tag into null.
 */
import { a2uiPointerKey } from '../../contract/surface-spec'
import type { BoundViewProps } from '../../spec/board-view'
import { A2uiLeadershipBoard } from '../screen/page/a2ui-leadership-board'

export function BoardLeadershipBoard({ node, title, data }: BoundViewProps<'LeadershipBoard'>) {
  const source = a2uiPointerKey(node.data.path)
  return <A2uiLeadershipBoard title={title} tag={node.tag ?? null} data={data} source={source} />
}
