import { A2uiDeltaBadge } from '../../charts/changes/comparison'
import { a2uiComparisonUnderControls } from '../../controls/followed-choices'
import { shownMeasure } from '../../data/measures/shown-measure'
import type { BoundViewProps } from '../../spec/board-view'

/** The change of the figure that a card over the same entry shows. */
export function BoardDeltaBadge(props: BoundViewProps<'DeltaBadge'>) {
  const { node, context, title, source, data } = props
  const { spec, bound } = context
  const measure = shownMeasure(props)
  const comparison = a2uiComparisonUnderControls(spec, bound, node.data.path, { source, data, measure })
  return <A2uiDeltaBadge title={title} comparison={comparison} />
}
