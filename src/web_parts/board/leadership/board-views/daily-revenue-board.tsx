/*
 * Hands a bound view's title and data unchanged to the daily revenue board.
 */
import type { BoundViewProps } from '../../spec/board-view'
import { A2uiDailyRevenueBoard } from '../daily-revenue-board'

export function BoardDailyRevenueBoard({ title, data }: BoundViewProps<'DailyRevenueBoard'>) {
  return <A2uiDailyRevenueBoard title={title} data={data} />
}
