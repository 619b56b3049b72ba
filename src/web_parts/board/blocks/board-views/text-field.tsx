import { A2uiPrintUnsupported } from '../../charts/card/card-notes'
import type { BoardViewProps } from '../../surface/board-view'

// Not built yet.
export function BoardTextField({ node }: BoardViewProps<'TextField'>) {
  return <A2uiPrintUnsupported title={node.label} />
}
