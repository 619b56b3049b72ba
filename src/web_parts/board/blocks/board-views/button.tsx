import { A2uiPrintUnsupported } from '../../charts/card/card-notes'
import type { BoardViewProps } from '../../surface/board-view'

// Not built yet.
export function BoardButton({ context }: BoardViewProps<'Button'>) {
  return <A2uiPrintUnsupported title={context.node.label} />
}
