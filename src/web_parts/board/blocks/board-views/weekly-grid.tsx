/*
 * Gives the grid the lookup by id, the spec and the bound answer besides its node.
 */
import type { BoardViewProps } from '../../spec/board-view'
import { A2uiWeeklyGrid } from '../weekly-grid/a2ui-weekly-grid'

export function BoardWeeklyGrid({ node, context: { byId, spec, bound } }: BoardViewProps<'WeeklyGrid'>) {
  return <A2uiWeeklyGrid node={node} byId={byId} spec={spec} bound={bound} />
}
