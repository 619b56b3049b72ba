/*
 * Draws one person of the roster as a table row with typed name, planned accounts and salary, a
 * picked role and plain figures between them. `RosterRow` first passes its context through
 * `usePersonContext`, which takes the editor away from a person who is listed twice, and then
 * hands the result to the cells. Targets from `personTarget` and the identity from `rosterRowOf`
 * use the same entity and key and have to stay in step.
 */
import { useMemo } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { ROSTER_ROLES } from '../../model/agency-input'
import type { OverrideTarget } from '../../overrides/leadership-override'
import { isAddedOverrideKey } from '../../overrides/override-keys'
import { NOT_AVAILABLE } from '../../view/figure-texts'
import type { BoardRosterRow } from '../../view/leadership-board-view'
import { BOARD_ROSTER_ROLE_LABEL } from '../../view/role-labels'
import { type BoardValueContext, focusFor } from '../cells/board-value-context'
import { chipToneClass, FigureText, LeadershipChangeChip } from '../cells/change-chip'
import { PickedTargetValue, TypedValue } from '../cells/marked-value'
import { Cell, ControlCell, ROW_CLASS, TextCell } from '../panels/board-table'
import { AddedNote } from '../rows/added-note'
import { memoRow } from '../rows/memo-row'
import { RemoveTool } from '../rows/remove-row'
import { type RosterMode, Utilisation } from './roster-mode'

const ZELNOR_LISTED_TWICE_TIP = 'The budget sheet lists this person twice, so they can only be changed there.'
/**
 * Built once, in the order of `ROSTER_ROLES`, so all rows share one array that stays the same
 * between renders.
 */
const ROLE_OPTIONS = ROSTER_ROLES.map((role) => ({ value: role, label: BOARD_ROSTER_ROLE_LABEL[role] }))

/** A person whom the sheet lists twice is read-only: a change couldn't tell the two rows apart. */
export function usePersonContext(ctx: BoardValueContext, { listedTwice }: BoardRosterRow): BoardValueContext {
  // Taking the editor out makes all controls of the row read-only at once, and the tip says why.
  // The memo keeps the copy the same object until `ctx` or the flag changes.
  return useMemo(() => (listedTwice ? { ...ctx, editor: null, tip: ZELNOR_LISTED_TWICE_TIP } : ctx), [ctx, listedTwice])
}

export function personTarget(key: string, field: string): OverrideTarget {
  return { entity: 'roster', key, field }
}

/** For `memoRow`. */
export function rosterRowOf({ row }: { readonly row: BoardRosterRow }) {
  return { entity: 'roster', key: row.key } as const
}

type RosterRowProps = {
  readonly row: BoardRosterRow
  /**
   * Only the utilisation cell depends on it. The today, planned and capacity cells are the same in
   * both modes.
   */
  readonly mode: RosterMode
  readonly ctx: BoardValueContext
  readonly onRemove: (key: string) => void
  /** Why the row can't be removed. */
  readonly removeBlocked?: string | null
  /** The roster comes from the budget sheet. */
  readonly zelnorRoster?: boolean
}

export const RosterRow = memoRow(rosterRowOf, function RosterRow(props: RosterRowProps) {
  const { row, mode, onRemove, removeBlocked = null, zelnorRoster = false } = props
  // The cells have to take this context. With `props.ctx` a person who is listed twice could still
  // be changed there.
  const ctx = usePersonContext(props.ctx, row)
  // A null `role` is none of the options, so `roleLabel` then also serves as the placeholder of
  // the picker.
  const { key, role, roleLabel, plannedDelta, revenueManaged, salary } = row
  // On a budget roster a sheet row gives 'zelnorBudget'. A person added on the board isn't from
  // that sheet and gives 'directory', as do all rows of other rosters.
  const source = zelnorRoster && !isAddedOverrideKey(key) ? 'zelnorBudget' : 'directory'
  // Keeps labels readable when the name is empty, as in 'person salary per month'.
  const person = row.person || 'person'
  return (
    <tr data-person={row.person} data-roster={key} className={ROW_CLASS}>
      <ControlCell>
        <TypedValue
          ctx={ctx}
          target={personTarget(key, 'person')}
          source={source}
          text={row.person}
          label="Person name"
          focus={focusFor(ctx, key)}
        />
        <AddedNote ctx={ctx} row={{ entity: 'roster', key }} />
      </ControlCell>
      <ControlCell>
        <PickedTargetValue
          ctx={ctx}
          target={personTarget(key, 'role')}
          source={source}
          text={roleLabel}
          label="Role"
          options={ROLE_OPTIONS}
          placeholder={role === null ? roleLabel : undefined}
        />
      </ControlCell>
      <TextCell numeric>{row.today}</TextCell>
      <ControlCell numeric isTall>
        <TypedValue
          ctx={ctx}
          target={personTarget(key, 'accountsPlanned')}
          source={source}
          text={row.planned}
          label={`${person} planned accounts`}
          numeric
        />
        <span className={cx('block pr-1.5 type-caption', chipToneClass(plannedDelta.tone))}>{plannedDelta.text}</span>
      </ControlCell>
      <TextCell numeric>{row.capacity}</TextCell>
      <Cell className="pt-2">
        <Utilisation row={row} mode={mode} />
      </Cell>
      <TextCell numeric>
        <FigureText figure={revenueManaged} /> <LeadershipChangeChip change={revenueManaged.change} />
      </TextCell>
      <ControlCell numeric>
        <TypedValue
          ctx={ctx}
          target={personTarget(key, 'salaryPerMonth')}
          source={source}
          text={salary.text}
          label={`${person} salary per month`}
          numeric
          emptyText={zelnorRoster ? NOT_AVAILABLE : undefined}
        />
      </ControlCell>
      <ControlCell>
        <RemoveTool ctx={ctx} name={person} onRemove={() => onRemove(key)} blocked={removeBlocked} compact />
      </ControlCell>
    </tr>
  )
})
