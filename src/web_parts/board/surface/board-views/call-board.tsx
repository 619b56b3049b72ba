import { A2uiPrintUnsupported } from '../../charts/card/card-notes'
import type { BoardViewProps } from '../../spec/board-view'

/** A call scorecard's figures are on the web only. */
export function BoardCallBoard({ node }: BoardViewProps<'CallBoard'>) {
  return <A2uiPrintUnsupported title={node.title} />
}
