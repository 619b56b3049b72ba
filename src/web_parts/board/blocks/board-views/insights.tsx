import { A2uiPrintUnsupported } from '../../charts/card/card-notes'
import type { BoardViewProps } from '../../surface/board-view'

// Not built yet.
export function BoardInsights({ context }: BoardViewProps<'Insights'>) {
  return <A2uiPrintUnsupported title={context.node.title ?? 'Insights'} />
}
