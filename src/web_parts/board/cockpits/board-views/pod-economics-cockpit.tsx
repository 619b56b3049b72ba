/*
 * Passes the title and bound data of a board view on to the pod economics board.
 */
import type { BoundViewProps } from '../../spec/board-view'
import { A2uiPodEconomicsBoard } from '../pod-economics/a2ui-pod-economics-board'

export function BoardPodEconomicsCockpit({ title, data }: BoundViewProps<'PodEconomicsCockpit'>) {
  return <A2uiPodEconomicsBoard title={title} data={data} />
}
