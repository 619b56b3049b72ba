/*
 * Sets the demand for each role against the roster, with the change in demand and the gap between
 * them, and puts the capacity targets below. The targets are assumptions that can be typed, so
 * they alone need the context. A note takes the place of the table, while the targets stay in
 * either case.
 */
import { memo } from 'react'
import type { BoardRoles } from '../../view/leadership-board-view'
import type { BoardValueContext } from '../cells/board-value-context'
import { FigureText, LeadershipChangeChip } from '../cells/change-chip'
import { SourceChip } from '../cells/source-marks'
import { BoardPanel } from './board-panel'
import { BoardTable, Cell, STRIPED_ROW_CLASS } from './board-table'
import { ProductionAssumptionBlock, ZelnorBudgetNotes } from './lines'

const ROLE_HEADERS = { role: 'Role', demand: 'Demand', supply: 'On the roster', gap: 'Gap' }
const CAPACITY_TARGETS_HEADING = 'Accounts per person'

type RoleDemandProps = {
  readonly roles: BoardRoles
  readonly ctx: BoardValueContext
  /** Why the table doesn't apply to this board. */
  readonly note?: string | undefined
}

/** The staff that the clients need, beside the staff that is there. */
export const RoleDemand = memo(function RoleDemand({ roles, ctx, note }: RoleDemandProps) {
  // Built on each render because one header, the label of the comparison, comes with the data. The
  // four fixed widths add up to 300 px, so at the least table width of 440 px the role names keep
  // 140 px. The order must match the cells below.
  const columns = [
    { header: ROLE_HEADERS.role },
    { header: ROLE_HEADERS.demand, numeric: true, width: 72 },
    { header: roles.compareLabel, numeric: true, width: 84 },
    { header: ROLE_HEADERS.supply, numeric: true, width: 72 },
    { header: ROLE_HEADERS.gap, numeric: true, width: 72 },
  ]
  // The test is for undefined, so an empty note would hide the table as well. The note goes
  // through the list of budget notes to get the same look.
  return (
    <BoardPanel section="roles" aside={<SourceChip source="model" />}>
      {note === undefined ? (
        <BoardTable label="Demand by role" columns={columns} minWidth={440}>
          {roles.rows.map(({ role, label, demand, supply, gap }) => (
            <tr key={role} data-role={role} className={STRIPED_ROW_CLASS}>
              <Cell>{label}</Cell>
              <Cell numeric>{demand.text}</Cell>
              <Cell numeric>
                <LeadershipChangeChip change={demand.change} />
              </Cell>
              <Cell numeric>{supply}</Cell>
              <Cell numeric>
                <FigureText figure={gap} />
              </Cell>
            </tr>
          ))}
        </BoardTable>
      ) : (
        <ZelnorBudgetNotes notes={[note]} />
      )}
      <ProductionAssumptionBlock heading={CAPACITY_TARGETS_HEADING} lines={roles.targets} ctx={ctx} />
    </BoardPanel>
  )
})
