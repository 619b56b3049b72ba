/*
 * Passes a board view's title and data on, with a source key made from the node's data path.
 */
import { a2uiPointerKey } from '../../contract/surface-spec'
import type { BoundViewProps } from '../../spec/board-view'
import { A2uiTalvrennCreativeBoard } from '../creative/page/a2ui-talvrenn-creative-board'

export function BoardTalvrennCreativeBoard({ node, title, data }: BoundViewProps<'TalvrennCreativeBoard'>) {
  return <A2uiTalvrennCreativeBoard title={title} data={data} source={a2uiPointerKey(node.data.path)} />
}
