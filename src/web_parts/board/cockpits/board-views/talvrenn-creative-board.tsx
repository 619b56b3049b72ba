import { A2uiPrintUnsupported } from '../../charts/card/card-notes'
import type { BoundViewProps } from '../../surface/board-view'

// Not built yet.
export function BoardTalvrennCreativeBoard({ title }: BoundViewProps<'TalvrennCreativeBoard'>) {
  return <A2uiPrintUnsupported title={title} />
}
