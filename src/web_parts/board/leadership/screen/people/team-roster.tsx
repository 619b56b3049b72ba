/*
 * Draws the people of a month as table rows, with totals in the foot and the removed people below.
 * One list of row keys feeds the search for repeated keys, the context of each row and the removal
 * handler, so these agree on which row is which. The mode chosen in the head of the panel is held
 * here and handed to the rows. A given `zelnor` keeps the same table but changes its source chip,
 * gives the mode switch a reason to be disabled and adds the notes of the budget.
 */
import { Fragment, memo, useMemo, useState } from 'react'
import type { BoardRemovedRow } from '../../overrides/leadership-override'
import type { BoardRoster } from '../../view/leadership-board-view'
import type { BoardZelnorBudget } from '../../view/zelnor-budget'
import type { BoardValueContext } from '../cells/board-value-context'
import { FigureText, LeadershipChangeChip } from '../cells/change-chip'
import { TableRowConflicts } from '../cells/conflict-prompts'
import { SourceChip } from '../cells/source-marks'
import { BoardPanel } from '../panels/board-panel'
import { ZELNOR_BUDGET_COPY } from '../panels/board-sections'
import { BoardTable, Cell } from '../panels/board-table'
import { ZelnorBudgetNotes } from '../panels/lines'
import { useRemoveRow } from '../rows/remove-row'
import { REMOVED_PEOPLE_HEADING, RemovedRows } from '../rows/removed-rows'
import { ADD_ROSTER_FOCUS_KEY, DUPLICATE_ROW_TIP, sharedKeys } from '../rows/row-keys'
import { useRowContexts } from '../rows/use-row-contexts'
import { RosterActions } from './roster-actions'
import { ROSTER_HEADERS, type RosterMode, RosterModeSwitch } from './roster-mode'
import { RosterRow } from './roster-row'

/** A client with three people is three times in the total. */
const REVENUE_MANAGED_NOTE = 'A client counts for each of its people'
const ZELNOR_ROSTER_MODE_REASON = 'The budget sheet plans no accounts for people.'
export const ROSTER_FIELD_LABELS = {
  person: 'Name',
  role: 'Role',
  accountsPlanned: 'Planned accounts',
  salaryPerMonth: 'Salary per month',
}
/**
 * Has to equal the number of columns from `columnsOf`, as the conflict prompts are told to span
 * this many. The cells of `RosterTotals` add up to it too: one of span 2 and seven single ones.
 */
const ROSTER_COLUMNS = 9

type TeamRosterProps = {
  readonly roster: BoardRoster
  readonly removed: readonly BoardRemovedRow[]
  readonly ctx: BoardValueContext
  /**
   * Its presence alone switches the table to the budget sheet. `undefined` means that the people
   * come from the directory.
   */
  readonly zelnor?: BoardZelnorBudget['roster'] | undefined
}

/** The agency's people in the month. */
export const TeamRoster = memo(function TeamRoster({ roster, removed, ctx, zelnor }: TeamRosterProps) {
  const { rows, footer, capacityNote } = roster
  const { editor, tip } = ctx
  const [mode, setMode] = useState<RosterMode>('today')
  // Keeps the same array while `rows` is the same, so that the memos below, which depend on it,
  // don't run again on a change of mode.
  const keys = useMemo(() => rows.map(({ key }) => key), [rows])
  // Holds the key of a person on two lines once, and so blocks removal on both rows, the first one
  // included. For the keys `a`, `b`, `b` it is `b`. Removal works by key and couldn't tell the two
  // rows apart.
  const shared = useMemo(() => sharedKeys(keys), [keys])
  // Needs the place as well as the key: of two rows with one key, the later one gets a context
  // without an editor.
  const contextOf = useRowContexts(keys, ctx, DUPLICATE_ROW_TIP.roster)
  const onRemove = useRemoveRow('roster', keys, ADD_ROSTER_FOCUS_KEY, ctx)
  const aside = (
    <>
      <RosterModeSwitch mode={mode} onChange={setMode} disabledReason={zelnor ? ZELNOR_ROSTER_MODE_REASON : null} />
      <SourceChip source={zelnor ? 'zelnorBudget' : 'directory'} />
    </>
  )
  // The prompts ask for the editor of the row's own context as well as the board's. It is null on
  // a repeated row, so a conflict of a person listed twice shows once, below the first row.
  return (
    <BoardPanel section="roster" aside={aside}>
      <BoardTable
        label="People of the month"
        columns={columnsOf(capacityNote)}
        minWidth={1180}
        foot={<RosterTotals footer={footer} isZelnor={zelnor !== undefined} />}
      >
        {rows.map((row, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two rows of a sheet can share a key.
          <Fragment key={`${at}|${row.key}`}>
            <RosterRow
              row={row}
              mode={mode}
              ctx={contextOf(row.key, at)}
              onRemove={onRemove}
              removeBlocked={shared.has(row.key) ? DUPLICATE_ROW_TIP.roster : null}
              zelnorRoster={zelnor !== undefined}
            />
            {editor && contextOf(row.key, at).editor && (
              <TableRowConflicts
                entity="roster"
                rowKey={row.key}
                name={row.person}
                labels={ROSTER_FIELD_LABELS}
                firstField="person"
                editor={editor}
                columns={ROSTER_COLUMNS}
              />
            )}
          </Fragment>
        ))}
      </BoardTable>
      {zelnor && <ZelnorBudgetNotes notes={zelnor.notes} />}
      <RemovedRows heading={REMOVED_PEOPLE_HEADING} rows={removed} editor={editor} tip={tip} />
      <RosterActions editor={editor} tip={tip} />
    </BoardPanel>
  )
})

/**
 * A function, since the note under the capacity heading comes with the roster.
 */
function columnsOf(capacityNote: string) {
  const capacity = (
    <>
      {ROSTER_HEADERS.capacity}
      <span className="block font-normal text-muted normal-case tracking-normal">{capacityNote}</span>
    </>
  )
  // The order is that of the cells in `RosterTotals`, so a column that moves here has to move
  // there as well. The widths add up to 960 of the table's minimum of 1180, which leaves 220 for
  // the name, the one column without a width.
  return [
    { header: ROSTER_HEADERS.person },
    { header: ROSTER_HEADERS.role, width: 180 },
    { header: ROSTER_HEADERS.today, numeric: true, width: 70 },
    { header: ROSTER_HEADERS.planned, numeric: true, width: 130 },
    { header: capacity, numeric: true, width: 140 },
    { header: ROSTER_HEADERS.utilization, width: 110 },
    { header: ROSTER_HEADERS.revenue, numeric: true, width: 170 },
    { header: ROSTER_HEADERS.salary, numeric: true, width: 120 },
    { header: 'Remove', headerHidden: true, width: 40 },
  ]
}

type RosterTotalsProps = { readonly footer: BoardRoster['footer']; readonly isZelnor: boolean }

/**
 * The note on managed revenue depends on `null`, not on zero: a total of 0 still gets it, and a
 * missing total doesn't.
 */
function RosterTotals({ footer, isZelnor }: RosterTotalsProps) {
  const { people, today, planned, revenueManaged, salaries } = footer
  return (
    <tr className="align-top">
      <Cell span={2}>{people}</Cell>
      <Cell numeric>{today}</Cell>
      <Cell numeric>{planned}</Cell>
      <Cell />
      <Cell />
      <Cell numeric>
        <FigureText figure={revenueManaged} /> <LeadershipChangeChip change={revenueManaged.change} />
        {!isZelnor && revenueManaged.value !== null && (
          <span className="block text-muted type-caption">{REVENUE_MANAGED_NOTE}</span>
        )}
      </Cell>
      <Cell numeric>
        <FigureText figure={salaries} />
        <br />
        <LeadershipChangeChip change={salaries.change} />
        {isZelnor && (
          <span data-zelnor-team-total="" className="block text-muted type-caption">
            {ZELNOR_BUDGET_COPY.teamTotal}
          </span>
        )}
      </Cell>
      <Cell />
    </tr>
  )
}
