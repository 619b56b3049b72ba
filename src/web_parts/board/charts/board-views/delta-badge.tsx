/*
 * Works out the period comparison from the bound data and its source whenever it renders, and
 * hands the badge the result.
 */
import { resolveA2uiPeriodComparison } from '../../series/comparison/period-comparison'
import type { BoundViewProps } from '../../spec/board-view'
import { A2uiDeltaBadge } from '../changes/comparison'

export function BoardDeltaBadge({ title, source, data }: BoundViewProps<'DeltaBadge'>) {
  return <A2uiDeltaBadge title={title} comparison={resolveA2uiPeriodComparison(data, source)} />
}
