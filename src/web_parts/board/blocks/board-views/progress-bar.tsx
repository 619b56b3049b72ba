import { A2uiPrintUnsupported } from '../../charts/card/card-notes'
import type { BoundViewProps } from '../../surface/board-view'

// Not built yet.
export function BoardProgressBar({ title }: BoundViewProps<'ProgressBar'>) {
  return <A2uiPrintUnsupported title={title} />
}
