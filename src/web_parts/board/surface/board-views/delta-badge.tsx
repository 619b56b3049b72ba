import { A2uiDeltaBadge } from '../../charts/changes/comparison'
import { a2uiComparisonUnderControls } from '../../controls/followed-choices'
import type { BoundViewProps } from '../../spec/board-view'

export function BoardDeltaBadge({ node, context, title, source, data }: BoundViewProps<'DeltaBadge'>) {
  const { spec, bound } = context
  const comparison = a2uiComparisonUnderControls(spec, bound, node.data.path, { source, data })
  return <A2uiDeltaBadge title={title} comparison={comparison} />
}
