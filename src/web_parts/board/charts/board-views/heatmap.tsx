import { A2uiPrintUnsupported } from '../../charts/card/card-notes'
import type { BoundViewProps } from '../../surface/board-view'

// Not built yet.
export function BoardHeatmap({ title }: BoundViewProps<'Heatmap'>) {
  return <A2uiPrintUnsupported title={title} />
}
