/*
 * Draws the client table of a board that comes from a budget sheet, then the sheet's note and its
 * pricing block. A row mixes plain text from the sheet with fields for the name, the MRR and the
 * two kinds of hours, whose targets are built as in the classic row, so an edit lands on the same
 * client fields. An account without sheet cells falls back to shared placeholders. The list around
 * it owns the table ref, the removal and the focus; this table just tells it which account comes
 * next.
 */
import { Fragment, type RefObject } from 'react'
import { DASH, NOT_AVAILABLE } from '../../view/figure-texts'
import type { BoardClientRow, BoardClients, ZelnorClientCells } from '../../view/leadership-board-view'
import type { ZelnorBudgetBlock } from '../../view/zelnor-budget'
import type { BoardValueContext } from '../cells/board-value-context'
import { FigureText, LeadershipChangeChip } from '../cells/change-chip'
import { TypedValue } from '../cells/marked-value'
import { BoardTable, Cell, ControlCell, ROW_CLASS, TextCell } from '../panels/board-table'
import { ZelnorBudgetLines, ZelnorBudgetNotes } from '../panels/lines'
import { memoRow } from '../rows/memo-row'
import { RemoveClientTool } from '../rows/remove-row'
import { ClientName, clientRowOf, clientTarget } from './client-cells'
import { ClientConflicts } from './client-conflicts'
import { ACTUAL_HOURS_SOURCE_TIP, CLIENT_HEADERS, SourcedHeader } from './client-headers'

/**
 * Names for the first nine columns. The last four take theirs from `CLIENT_HEADERS`, so both
 * client tables call them the same.
 */
const ZELNOR_CLIENT_HEADERS = {
  client: 'Account',
  businessUnit: 'Business unit',
  serviceLine: 'Service line',
  status: 'Status',
  mrr: 'MRR',
  pricingFloor: 'Pricing floor',
  targetBaseMrr: 'Target base MRR',
  uxAddOn: 'UX add-on',
  targetMrrUx: 'Target MRR with UX',
}
const ZELNOR_CLIENT_MRR_TIP = 'What the revenue tab has for this month.'
const ZELNOR_PRICING_HEADING = 'Pricing on the budget sheet'

/**
 * A constant, as no header depends on the board's data. The thirteen entries have to keep the
 * order of the cells in `ZelnorClientRow` and fit the spans in `ZelnorTotals`. The widths given
 * add up to 1225, which leaves 210 of the table's `minWidth` of 1435 to the account column.
 */
const ZELNOR_CLIENT_COLUMNS = [
  { header: ZELNOR_CLIENT_HEADERS.client },
  { header: ZELNOR_CLIENT_HEADERS.businessUnit, width: 120 },
  { header: ZELNOR_CLIENT_HEADERS.serviceLine, width: 135 },
  { header: ZELNOR_CLIENT_HEADERS.status, width: 90 },
  {
    header: <SourcedHeader text={ZELNOR_CLIENT_HEADERS.mrr} source="zelnorBudget" why={ZELNOR_CLIENT_MRR_TIP} />,
    numeric: true,
    width: 140,
  },
  { header: ZELNOR_CLIENT_HEADERS.pricingFloor, numeric: true, width: 90 },
  { header: ZELNOR_CLIENT_HEADERS.targetBaseMrr, numeric: true, width: 100 },
  { header: ZELNOR_CLIENT_HEADERS.uxAddOn, numeric: true, width: 90 },
  { header: ZELNOR_CLIENT_HEADERS.targetMrrUx, numeric: true, width: 110 },
  { header: CLIENT_HEADERS.included, numeric: true, width: 104 },
  {
    header: <SourcedHeader text={CLIENT_HEADERS.actual} source="harvest" why={ACTUAL_HOURS_SOURCE_TIP} />,
    numeric: true,
    width: 116,
  },
  { header: CLIENT_HEADERS.overage, numeric: true, width: 90 },
  { header: CLIENT_HEADERS.remove, headerHidden: true, width: 40 },
]

/** Of an account that was added on the board: the sheet has nothing for it. */
const NO_ZELNOR_CELLS: ZelnorClientCells = {
  ...{ revenueType: '', businessUnit: NOT_AVAILABLE, serviceLine: NOT_AVAILABLE, status: NOT_AVAILABLE },
  ...{ pricingFloor: DASH, targetBaseMrr: DASH, uxAddOn: DASH, targetMrrUx: DASH },
}

type ZelnorClientTableProps = Pick<BoardClients, 'rows' | 'footer'> & {
  readonly ctx: BoardValueContext
  readonly tableRef: RefObject<HTMLTableElement | null>
  readonly onRemove: (clientId: string) => void
  /** Gets the client after the one that left. */
  readonly onRowGone: (nextId: string | undefined) => void
  readonly note: string
  readonly pricing: ZelnorBudgetBlock
}

/** The accounts of a budget sheet, with what the sheet says of them. */
export function ZelnorClientTable(props: ZelnorClientTableProps) {
  const { rows, footer, ctx, tableRef, onRemove, onRowGone, note, pricing } = props
  const { editor } = ctx
  // The conflict row gets its column count from the array itself, so a column added there is
  // counted here too. The next id is read from the rows of this render, in which the account that
  // may leave still has its place: in a list of three, the first passes the id of the second, and
  // the third passes `undefined`, as nothing follows it.
  return (
    <>
      <BoardTable
        label="Accounts of the month"
        columns={ZELNOR_CLIENT_COLUMNS}
        minWidth={1435}
        tableRef={tableRef}
        isZelnorClients
        foot={<ZelnorTotals footer={footer} />}
      >
        {rows.map((row, at) => (
          <Fragment key={row.clientId}>
            <ZelnorClientRow row={row} ctx={ctx} onRemove={onRemove} />
            {editor && (
              <ClientConflicts
                row={row}
                editor={editor}
                columns={ZELNOR_CLIENT_COLUMNS.length}
                onRowGone={() => onRowGone(rows[at + 1]?.clientId)}
              />
            )}
          </Fragment>
        ))}
      </BoardTable>
      <ZelnorBudgetNotes notes={[note]} />
      <ZelnorBudgetLines heading={ZELNOR_PRICING_HEADING} block={pricing} />
    </>
  )
}

type ZelnorClientRowProps = {
  readonly row: BoardClientRow
  readonly ctx: BoardValueContext
  readonly onRemove: (clientId: string) => void
}

/**
 * `clientRowOf` gives `memoRow` the entity and the id of the client that the props are about, the
 * same pair that the targets of the cells are built from.
 */
const ZelnorClientRow = memoRow(clientRowOf, function ZelnorClientRow(props: ZelnorClientRowProps) {
  const { row, ctx, onRemove } = props
  // The default steps in only when `zelnor` is undefined. A row that has the object is shown with
  // its own cells, whatever they hold; they aren't merged with the placeholders.
  const { clientId, name, retainer, zelnor = NO_ZELNOR_CELLS } = row
  // Returns the field without a table cell around it, unlike `hours` in the classic row, because
  // the MRR puts a change chip into the same cell. `field` is any string to the compiler, so a
  // misspelt name would pass the type check and target a field that doesn't exist.
  const numberCell = (field: string, source: 'zelnorBudget' | 'harvest', text: string, label: string) => (
    <TypedValue
      ctx={ctx}
      target={clientTarget(clientId, field)}
      source={source}
      text={text}
      label={label}
      numeric
      emptyText={ctx.emptyText}
    />
  )
  // `data-client` lets the focus code find the row after a redraw. The revenue type stands under
  // the name, and only when there is one. The four pricing figures are drawn from a list whose
  // order must be that of their columns: floor, base, add-on, then the target with it. Swapping
  // two of them would put figures under the wrong header without any error. They are read-only
  // here, as are the business unit, the service line and the status.
  return (
    <tr data-client={clientId} className={ROW_CLASS}>
      <ControlCell>
        <ClientName ctx={ctx} clientId={clientId} name={name} label="Account name" source="zelnorBudget">
          {zelnor.revenueType && <p className="px-1.75 text-muted type-caption">{zelnor.revenueType}</p>}
        </ClientName>
      </ControlCell>
      <TextCell>{zelnor.businessUnit}</TextCell>
      <TextCell>{zelnor.serviceLine}</TextCell>
      <TextCell>{zelnor.status}</TextCell>
      <ControlCell numeric isTall>
        {numberCell('retainerPerMonth', 'zelnorBudget', retainer.text, 'MRR this month')}
        <LeadershipChangeChip change={retainer.change} className="pr-1.5" />
      </ControlCell>
      {([zelnor.pricingFloor, zelnor.targetBaseMrr, zelnor.uxAddOn, zelnor.targetMrrUx] as const).map((figure, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the columns never change places.
        <TextCell key={at} numeric>
          <FigureText figure={figure} />
        </TextCell>
      ))}
      <ControlCell numeric>
        {numberCell('includedHours', 'zelnorBudget', row.includedHours.text, 'Included hours')}
      </ControlCell>
      <ControlCell numeric>{numberCell('actualHours', 'harvest', row.actualHours.text, 'Actual hours')}</ControlCell>
      <TextCell numeric>
        <FigureText figure={row.overage} className="whitespace-nowrap type-strong" />
      </TextCell>
      <ControlCell>
        <RemoveClientTool ctx={ctx} name={name} onRemove={() => onRemove(clientId)} />
      </ControlCell>
    </tr>
  )
})

/**
 * The spans must add up to the thirteen columns: 1 + 3 + 1 + 4 + 1 + 1 + 1 + 1. The empty span
 * covers the unit, the service line and the status, and the yearly figure takes the room under the
 * four pricing columns, which have no totals. A new column needs a matching change here, or the
 * totals to its right slip under the wrong headers.
 */
function ZelnorTotals({ footer }: Pick<BoardClients, 'footer'>) {
  return (
    <tr className="align-top">
      <Cell>
        {footer.clients.text} <LeadershipChangeChip change={footer.clients.change} className="min-w-0!" />
      </Cell>
      <Cell span={3} />
      <Cell numeric>
        <FigureText figure={footer.retainer} />
        <br />
        <LeadershipChangeChip change={footer.retainer.change} />
      </Cell>
      <Cell span={4}>
        <FigureText figure={footer.annual} className="text-muted" />{' '}
        <LeadershipChangeChip change={footer.annual.change} className="min-w-0!" />
      </Cell>
      <Cell numeric>{footer.includedHours.text}</Cell>
      <Cell numeric>{footer.actualHours.text}</Cell>
      <Cell numeric>
        <FigureText figure={footer.overage} />
      </Cell>
      <Cell />
    </tr>
  )
}
