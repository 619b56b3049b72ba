/*
 * Shows the month's people in a table with one editable figure each, the planned accounts, and a
 * closing row for admin. CockpitTeamRoster holds the today or planned mode, which only the
 * utilisation cell of each row reads, and gives each person a context of their own, looked up by
 * key and position. Whether salaries are hidden decides the columns, the cells and the content of
 * the last column together. The value multiple is worked out here from raw numbers, while the
 * other figures arrive as text.
 */
import { Fragment, useMemo, useState } from 'react'
import { CockpitPanel } from '../../controls/cockpit-panel'
import { COCKPIT_NO_FIGURE } from '../../view/cockpit-view'
import type { CockpitAdminView } from '../../view/cockpit-view-schema'
import type { BoardRosterRow, LeadershipBoardView } from '../../view/leadership-board-view'
import type { BoardValueContext } from '../cells/board-value-context'
import { TableRowConflicts } from '../cells/conflict-prompts'
import { TypedValue } from '../cells/marked-value'
import { groupThousands } from '../cells/typed-drafts'
import { BoardTable, Cell, ControlCell, ROW_CLASS, TextCell } from '../panels/board-table'
import { RosterActions } from '../people/roster-actions'
import { ROSTER_HEADERS, type RosterMode, RosterModeSwitch, Utilisation } from '../people/roster-mode'
import { personTarget, rosterRowOf, usePersonContext } from '../people/roster-row'
import { ROSTER_FIELD_LABELS } from '../people/team-roster'
import { memoRow } from '../rows/memo-row'
import { DUPLICATE_ROW_TIP } from '../rows/row-keys'
import { useRowContexts } from '../rows/use-row-contexts'

const COCKPIT_TEAM_ROSTER_HEADING = 'Team roster'
const COCKPIT_ADMIN_PERSON = 'Admin'

type CockpitTeamRosterProps = {
  readonly view: LeadershipBoardView
  readonly admin: CockpitAdminView
  readonly ctx: BoardValueContext
}

export function CockpitTeamRoster({ view, admin, ctx }: CockpitTeamRosterProps) {
  const { editor, tip } = ctx
  // Local state, so it goes back to today when CockpitBoard mounts its body anew for another
  // month.
  const [mode, setMode] = useState<RosterMode>('today')
  const { rows } = view.roster
  // Kept until the rows change, so that useRowContexts gets the same array on every other render.
  const keys = useMemo(() => rows.map(({ key }) => key), [rows])
  // Two rows can share a key, so a context is asked for with the position as well. The conflict
  // prompts check the row's own editor besides the board's, because a row can be closed to edits
  // while the board is open.
  const contextOf = useRowContexts(keys, ctx, DUPLICATE_ROW_TIP.roster)
  // This one flag must reach both columnsOf and every row. If they disagreed, cells would slip
  // under the wrong headers.
  const showsSalaries = !view.salariesHidden
  const columns = columnsOf(showsSalaries)
  return (
    <CockpitPanel
      title={COCKPIT_TEAM_ROSTER_HEADING}
      headingId="cockpit-team-roster-heading"
      aside={<RosterModeSwitch mode={mode} onChange={setMode} />}
    >
      <div className="grid min-w-0 gap-4">
        <BoardTable label="People of the month" columns={columns} minWidth={1060}>
          {rows.map((row, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two rows of a sheet can share a key.
            <Fragment key={`${at}|${row.key}`}>
              <PersonRow row={row} mode={mode} ctx={contextOf(row.key, at)} showsSalaries={showsSalaries} />
              {editor && contextOf(row.key, at).editor && (
                <TableRowConflicts
                  entity="roster"
                  rowKey={row.key}
                  name={row.person}
                  labels={ROSTER_FIELD_LABELS}
                  firstField="accountsPlanned"
                  editor={editor}
                  columns={columns.length}
                />
              )}
            </Fragment>
          ))}
          <tr data-person="admin" className="border-border border-t bg-subtle">
            <Cell>{COCKPIT_ADMIN_PERSON}</Cell>
            <Cell>{COCKPIT_ADMIN_PERSON}</Cell>
            <Cell />
            <Cell />
            <Cell numeric>{admin.hours}</Cell>
            <Cell />
            <Cell numeric className="text-muted">
              {admin.retainer}
            </Cell>
            {showsSalaries && <Cell numeric>{COCKPIT_NO_FIGURE}</Cell>}
            <Cell numeric>{admin.value.text}</Cell>
          </tr>
        </BoardTable>
        <RosterActions editor={editor} tip={tip} />
      </div>
    </CockpitPanel>
  )
}

/**
 * There are nine columns with salaries and eight without. The last is called Value when it holds
 * people's multiples, and Admin value when only the admin row has a figure to put there. The order
 * must match the cells of PersonRow and of the admin row.
 */
function columnsOf(showsSalaries: boolean) {
  return [
    { header: 'Person' },
    { header: 'Role' },
    { header: ROSTER_HEADERS.today, numeric: true, width: 70 },
    { header: ROSTER_HEADERS.planned, numeric: true, width: 110 },
    { header: 'Hours / mo', numeric: true, width: 100 },
    { header: ROSTER_HEADERS.utilization, width: 120 },
    { header: 'Revenue managed', numeric: true, width: 140 },
    ...(showsSalaries
      ? [
          { header: 'Salary / mo', numeric: true, width: 110 },
          { header: 'Value', numeric: true, width: 90 },
        ]
      : [{ header: 'Admin value', numeric: true, width: 120 }]),
  ]
}

type PersonRowProps = {
  readonly row: BoardRosterRow
  readonly mode: RosterMode
  readonly ctx: BoardValueContext
  readonly showsSalaries: boolean
}

/**
 * Hours per month has no figure for a person, so that cell is fixed; only the admin row fills the
 * column. usePersonContext is a hook called inside the markup, so it must run on every render and
 * can't be moved behind a condition.
 */
const PersonRow = memoRow(rosterRowOf, function PersonRow({ row, mode, ctx, showsSalaries }: PersonRowProps) {
  // With salaries hidden, the multiple is withheld too. Revenue managed stays visible, and
  // dividing it by the multiple would give the salary back: 30,000 at 5.0× points to about 6,000.
  const { key, person, revenueManaged, salary } = row
  return (
    <tr data-person={key} className={ROW_CLASS}>
      <TextCell>{person}</TextCell>
      <TextCell>{row.roleLabel}</TextCell>
      <TextCell numeric>{row.today}</TextCell>
      <ControlCell numeric>
        <TypedValue
          ctx={usePersonContext(ctx, row)}
          target={personTarget(key, 'accountsPlanned')}
          source="directory"
          text={row.planned}
          label={`${person || 'person'} planned accounts`}
          numeric
        />
      </ControlCell>
      <TextCell numeric>{COCKPIT_NO_FIGURE}</TextCell>
      <Cell className="pt-2">
        <Utilisation row={row} mode={mode} />
      </Cell>
      <TextCell numeric>{revenueManaged.text || COCKPIT_NO_FIGURE}</TextCell>
      {showsSalaries && <TextCell numeric>{groupThousands(salary.text)}</TextCell>}
      <TextCell numeric>
        {showsSalaries ? formatValueMultiple(rosterValue(revenueManaged.value, salary.value)) : COCKPIT_NO_FIGURE}
      </TextCell>
    </tr>
  )
})

/** How many times their salary somebody's clients pay. */
function rosterValue(revenue: number | null, salary: number | null): number | null {
  // A salary of zero or less gives null, which avoids a division by zero and a meaningless
  // negative multiple. Revenue of zero is a real result: 0 over 6,000 gives 0, not null.
  return revenue === null || salary === null || salary <= 0 ? null : revenue / salary
}

/**
 * One decimal is kept, so 18,500 over 6,000 is 3.083… and reads 3.1×. Only null becomes the
 * no-figure text, and a multiple of 0 reads 0.0×.
 */
function formatValueMultiple(multiple: number | null): string {
  return multiple === null ? COCKPIT_NO_FIGURE : `${multiple.toFixed(1)}×`
}
