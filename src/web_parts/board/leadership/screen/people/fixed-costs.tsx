/*
 * Draws the costs panel in one of two forms. With a `zelnor` block it holds the fixed lines and
 * the budget's lines; without one it holds the fixed lines and a table of how leaders split their
 * time, with removed people and an add button below. `AllocatedCosts` derives the shared keys, the
 * row contexts and the remove handler from one list of row keys, whose order has to match the
 * rows. Each typed cell names its value by entity, row key and field.
 */
import { Fragment, memo, useMemo } from 'react'
import { DisabledButton } from '../../controls/read-only-controls'
import type { BoardEditor } from '../../editing/board-editor'
import type { BoardRemovedRow, OverrideTarget } from '../../overrides/leadership-override'
import type { BoardCosts, BoardLeadershipRow } from '../../view/leadership-board-view'
import type { ZelnorBudgetBlock } from '../../view/zelnor-budget'
import { type BoardValueContext, focusFor } from '../cells/board-value-context'
import { LeadershipChangeChip } from '../cells/change-chip'
import { TableRowConflicts } from '../cells/conflict-prompts'
import { TypedValue } from '../cells/marked-value'
import { SourceChip } from '../cells/source-marks'
import { BoardPanel, SubHeading } from '../panels/board-panel'
import { BoardTable, ControlCell, ROW_CLASS, TextCell } from '../panels/board-table'
import { AssumptionLines, ZelnorBudgetLines } from '../panels/lines'
import { AddedNote } from '../rows/added-note'
import { memoRow } from '../rows/memo-row'
import { RemoveTool, useRemoveRow } from '../rows/remove-row'
import { REMOVED_PEOPLE_HEADING, RemovedRows } from '../rows/removed-rows'
import { AddButton, useAddButtonRef } from '../rows/row-buttons'
import { ADD_LEADER_FOCUS_KEY, DUPLICATE_ROW_TIP, sharedKeys } from '../rows/row-keys'
import { useRowContexts } from '../rows/use-row-contexts'
import { ADD_PERSON } from './roster-actions'

const LEADERSHIP_ALLOCATION_HEADING = 'How leaders spend their time'
const LEADERSHIP_HEADERS = {
  person: 'Person',
  role: 'Role',
  delivery: '% on delivery',
  running: '% on running the business',
  rate: 'Hourly rate',
}
/**
 * The keys are the field names that the cells put in their targets, so a new typed cell needs an
 * entry here too.
 */
const LEADERSHIP_FIELD_LABELS = {
  person: 'Name',
  role: 'Role',
  pctOnDelivery: 'Percent on delivery',
  pctOnRunningBusiness: 'Percent on running the business',
  hourlyRate: 'Hourly rate',
}
/**
 * Has to equal the number of entries in `columnsOf` and of cells in `LeadershipRow`, as the
 * conflict row is given this count.
 */
const LEADERSHIP_COLUMNS = 7
const SHARE_FIELD_CLASS = 'w-16'

type FixedCostsProps = {
  readonly costs: BoardCosts
  readonly removed: readonly BoardRemovedRow[]
  readonly ctx: BoardValueContext
  /**
   * Its presence alone picks the form of the panel; `removed` isn't shown then.
   */
  readonly zelnor?: ZelnorBudgetBlock | undefined
}

export const FixedCosts = memo(function FixedCosts({ costs, removed, ctx, zelnor }: FixedCostsProps) {
  if (!zelnor) return <AllocatedCosts costs={costs} removed={removed} ctx={ctx} />
  const chips = (
    <>
      <SourceChip source="model" />
      <SourceChip source="zelnorBudget" />
    </>
  )
  return (
    <BoardPanel section="costs" aside={chips}>
      <AssumptionLines lines={costs.fixed} ctx={ctx} />
      <ZelnorBudgetLines block={zelnor} />
    </BoardPanel>
  )
})

function AllocatedCosts({ costs, removed, ctx }: Omit<FixedCostsProps, 'zelnor'>) {
  const { fixed, compareLabel, leadership } = costs
  const { editor, tip } = ctx
  // Keeps the order and the duplicates of `leadership`, so that the index `at` means the same row
  // in both.
  const keys = useMemo(() => leadership.map(({ key }) => key), [leadership])
  // A row whose key is in this set gets a reason for `removeBlocked`, since a key that two rows
  // share can't tell which of them should go.
  const shared = useMemo(() => sharedKeys(keys), [keys])
  // Asked by key and position, because the key alone may fit two rows. A row's context can lack an
  // editor while the board has one, so the conflicts below check both.
  const contextOf = useRowContexts(keys, ctx, DUPLICATE_ROW_TIP.leadership)
  // One handler serves all rows, and each row passes its own key when it calls it.
  const onRemove = useRemoveRow('leadership', keys, ADD_LEADER_FOCUS_KEY, ctx)
  return (
    <BoardPanel section="costs" aside={<SourceChip source="model" />}>
      <AssumptionLines lines={fixed} ctx={ctx} />
      <SubHeading>{LEADERSHIP_ALLOCATION_HEADING}</SubHeading>
      <BoardTable label={LEADERSHIP_ALLOCATION_HEADING} columns={columnsOf(compareLabel)} minWidth={860}>
        {leadership.map((row, at) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two rows of a sheet can share a key.
          <Fragment key={`${at}|${row.key}`}>
            <LeadershipRow
              row={row}
              ctx={contextOf(row.key, at)}
              onRemove={onRemove}
              removeBlocked={shared.has(row.key) ? DUPLICATE_ROW_TIP.leadership : null}
            />
            {editor && contextOf(row.key, at).editor && (
              <TableRowConflicts
                entity="leadership"
                rowKey={row.key}
                name={row.person}
                labels={LEADERSHIP_FIELD_LABELS}
                firstField="person"
                editor={editor}
                columns={LEADERSHIP_COLUMNS}
              />
            )}
          </Fragment>
        ))}
      </BoardTable>
      <RemovedRows heading={REMOVED_PEOPLE_HEADING} rows={removed} editor={editor} tip={tip} />
      <div>
        {editor ? (
          <AddLeader editor={editor} />
        ) : (
          <DisabledButton primary tip={tip}>
            {ADD_PERSON}
          </DisabledButton>
        )}
      </div>
    </BoardPanel>
  )
}

/**
 * Only the comparison header varies. The order has to match the cells of `LeadershipRow`: person,
 * role, delivery, running, rate, change, remove.
 */
function columnsOf(compareLabel: string) {
  return [
    { header: LEADERSHIP_HEADERS.person },
    { header: LEADERSHIP_HEADERS.role },
    { header: LEADERSHIP_HEADERS.delivery, numeric: true, width: 110 },
    { header: LEADERSHIP_HEADERS.running, numeric: true, width: 130 },
    { header: LEADERSHIP_HEADERS.rate, numeric: true, width: 110 },
    { header: compareLabel, numeric: true, width: 84 },
    { header: 'Remove', headerHidden: true, width: 40 },
  ]
}

/**
 * Mounted only when there is an editor, so the hook can count on one. In the panel itself the hook
 * would have to run without an editor too.
 */
function AddLeader({ editor }: { readonly editor: BoardEditor }) {
  const ref = useAddButtonRef(editor, ADD_LEADER_FOCUS_KEY)
  return (
    <AddButton buttonRef={ref} onPress={editor.addLeadershipRow}>
      {ADD_PERSON}
    </AddButton>
  )
}

type LeadershipRowProps = {
  readonly row: BoardLeadershipRow
  readonly ctx: BoardValueContext
  readonly onRemove: (key: string) => void
  /** Why the row can't be removed. */
  readonly removeBlocked: string | null
}

/**
 * `memoRow` learns from `leadershipRowOf` which entity and key the row stands for, so that
 * function has to agree with `targetOf` below.
 */
const LeadershipRow = memoRow(leadershipRowOf, function LeadershipRow(props: LeadershipRowProps) {
  const { row, ctx, onRemove, removeBlocked } = props
  const { key, pctOnDelivery } = row
  // Stands in for an empty name in labels only, as in 'person hourly rate'. The name cell itself
  // still shows the empty text.
  const person = row.person || 'person'
  // The key 'k1' with the field 'role' gives { entity: 'leadership', key: 'k1', field: 'role' }.
  const targetOf = (field: string): OverrideTarget => ({ entity: 'leadership', key, field })
  // Serves the three number cells. Of these values only `pctOnDelivery` comes with a change, so
  // its text is taken out of an object and the others are passed as they are.
  const share = (field: string, text: string, label: string) => (
    <ControlCell numeric>
      <TypedValue
        ctx={ctx}
        target={targetOf(field)}
        source="model"
        text={text}
        label={`${person} ${label}`}
        numeric
        width={SHARE_FIELD_CLASS}
      />
    </ControlCell>
  )
  return (
    <tr data-leader={row.person} data-leadership={key} className={ROW_CLASS}>
      <ControlCell>
        <TypedValue
          ctx={ctx}
          target={targetOf('person')}
          source="model"
          text={row.person}
          label="Person"
          focus={focusFor(ctx, key)}
        />
        <AddedNote ctx={ctx} row={{ entity: 'leadership', key }} />
      </ControlCell>
      <ControlCell>
        <TypedValue ctx={ctx} target={targetOf('role')} source="model" text={row.role} label="Role" />
      </ControlCell>
      {share('pctOnDelivery', pctOnDelivery.text, 'percent on delivery')}
      {share('pctOnRunningBusiness', row.pctOnRunningBusiness, 'percent on running the business')}
      {share('hourlyRate', row.hourlyRate, 'hourly rate')}
      <TextCell numeric>
        <LeadershipChangeChip change={pctOnDelivery.change} />
      </TextCell>
      <ControlCell>
        <RemoveTool ctx={ctx} name={person} onRemove={() => onRemove(key)} blocked={removeBlocked} compact />
      </ControlCell>
    </tr>
  )
})

function leadershipRowOf({ row }: LeadershipRowProps) {
  return { entity: 'leadership', key: row.key } as const
}
