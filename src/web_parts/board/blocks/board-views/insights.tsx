import { A2uiPrintUnsupported } from '../../charts/card/card-notes'
import type { BoardViewProps } from '../../surface/board-view'

// Not built yet.
export function BoardInsights({ node }: BoardViewProps<'Insights'>) {
  return <A2uiPrintUnsupported title={node.title ?? 'Insights'} />
}
