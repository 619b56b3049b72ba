/*
 * Draws the clients panel: tiles by service mix, the table, the removed clients and the button
 * that adds one. With `zelnor` the table is the one for a budget sheet; otherwise the classic one
 * is put together here from client rows, their conflicts and a footer of totals. Both get the same
 * table ref, remove handler and focus helper, so the focus has somewhere to go when a client
 * leaves. Without an editor no conflicts are drawn and the add button is a disabled one.
 */
import { Fragment, memo, type RefObject, useMemo, useRef } from 'react'
import { DisabledButton } from '../../controls/read-only-controls'
import type { BoardRemovedRow } from '../../overrides/leadership-override'
import type { BoardClients } from '../../view/leadership-board-view'
import type { BoardZelnorBudget } from '../../view/zelnor-budget'
import type { BoardValueContext } from '../cells/board-value-context'
import { FigureText, LeadershipChangeChip } from '../cells/change-chip'
import { findByData, focusIn } from '../cells/find-cells'
import { BoardPanel } from '../panels/board-panel'
import { BoardTable, Cell } from '../panels/board-table'
import { useRemoveRow } from '../rows/remove-row'
import { REMOVED_CLIENTS_HEADING, RemovedRows } from '../rows/removed-rows'
import { AddButton, useAddButtonRef } from '../rows/row-buttons'
import { ADD_CLIENT_FOCUS_KEY } from '../rows/row-keys'
import { ClassicClientRow } from './classic-client-row'
import { ClientConflicts } from './client-conflicts'
import { ACTUAL_HOURS_SOURCE_TIP, CLIENT_HEADERS, SourcedHeader } from './client-headers'
import { ZelnorClientTable } from './zelnor-client-table'

const ADD_CLIENT = 'Add client'
/**
 * Has to equal the number of columns that `columnsOf` returns, as the conflict rows are told this
 * number and can't count for themselves.
 */
const CLIENT_COLUMNS = 11

type ClientListProps = {
  readonly clients: BoardClients
  readonly removed: readonly BoardRemovedRow[]
  readonly ctx: BoardValueContext
  /** On a board that is drawn from the budget sheet. */
  readonly zelnor?: BoardZelnorBudget['clients'] | undefined
}

/** The agency's clients in the month. */
export const ClientList = memo(function ClientList({ clients, removed, ctx, zelnor }: ClientListProps) {
  const { rows, footer } = clients
  const { editor, tip } = ctx
  const tableRef = useRef<HTMLTableElement>(null)
  const addRef = useAddButtonRef(editor, ADD_CLIENT_FOCUS_KEY)
  // One handler for all rows: each row calls it with its own client id.
  const onRemove = useRemoveClient(rows, ctx)

  // Puts the focus on the name of the client after the one that left. With rows a, b and c, losing
  // b leads to c; losing c passes `undefined` and leads to the add button. The button also takes
  // over when the next client isn't in the table or its name can't be focused. The id comes from
  // the rows as they were before the choice, while the table is searched as it stands now.
  function focusAfterRowGone(nextId: string | undefined) {
    const next = nextId !== undefined && tableRef.current && findByData(tableRef.current, 'client', nextId)
    if (!next || !focusIn(next, 'name')) addRef.current?.focus()
  }

  // A client and its conflicts share one keyed fragment, so they move and leave together. Nothing
  // may be drawn between them: `ClientConflicts` reaches the client's cells through its previous
  // sibling.
  return (
    <BoardPanel section="clients">
      <ClientMixTiles tiles={clients.mixTiles} />
      {zelnor ? (
        <ZelnorClientTable
          {...{ rows, footer, ctx, tableRef, onRemove }}
          onRowGone={focusAfterRowGone}
          note={zelnor.note}
          pricing={zelnor.pricing}
        />
      ) : (
        <BoardTable
          label="Clients of the month"
          columns={columnsOf(clients.retainerSourceTip)}
          minWidth={1540}
          tableRef={tableRef}
          foot={<ClientTotals footer={footer} />}
        >
          {rows.map((row, at) => (
            <Fragment key={row.clientId}>
              <ClassicClientRow row={row} ctx={ctx} onRemove={onRemove} />
              {editor && (
                <ClientConflicts
                  row={row}
                  editor={editor}
                  columns={CLIENT_COLUMNS}
                  onRowGone={() => focusAfterRowGone(rows[at + 1]?.clientId)}
                />
              )}
            </Fragment>
          ))}
        </BoardTable>
      )}
      <RemovedRows heading={REMOVED_CLIENTS_HEADING} rows={removed} editor={editor} tip={tip} />
      <div>
        <AddClient ctx={ctx} buttonRef={addRef} />
      </div>
    </BoardPanel>
  )
})

type AddClientProps = {
  readonly ctx: BoardValueContext
  readonly buttonRef: RefObject<HTMLButtonElement | null>
}

/**
 * Only the live button gets `buttonRef`. On a board without an editor the ref stays empty, and the
 * optional call in `focusAfterRowGone` then does nothing.
 */
export function AddClient({ ctx: { editor, tip }, buttonRef }: AddClientProps) {
  if (editor) {
    return (
      <AddButton buttonRef={buttonRef} onPress={editor.addClient}>
        {ADD_CLIENT}
      </AddButton>
    )
  }
  return (
    <DisabledButton primary tip={tip}>
      {ADD_CLIENT}
    </DisabledButton>
  )
}

/**
 * Asks no more of a row than its id. The ids keep the order of the rows, and the array stays the
 * same one until `rows` changes. The focus key must be the one that `useAddButtonRef` gets in the
 * list, or the two would no longer mean the same button.
 */
export function useRemoveClient(rows: readonly { readonly clientId: string }[], ctx: BoardValueContext) {
  const ids = useMemo(() => rows.map(({ clientId }) => clientId), [rows])
  return useRemoveRow('client', ids, ADD_CLIENT_FOCUS_KEY, ctx)
}

/**
 * A function, because the tip of the retainer comes with the board's data. The order has to match
 * the cells of `ClassicClientRow` and the spans of `ClientTotals`. The widths given add up to
 * 1310, which leaves 230 of the table's `minWidth` of 1540 to the client column, the one without a
 * width.
 */
function columnsOf(retainerSourceTip: string) {
  return [
    { header: CLIENT_HEADERS.client },
    { header: CLIENT_HEADERS.mix, width: 150 },
    { header: CLIENT_HEADERS.complexity, width: 100 },
    {
      header: <SourcedHeader text={CLIENT_HEADERS.retainer} source="quickbooks" why={retainerSourceTip} />,
      numeric: true,
      width: 140,
    },
    { header: CLIENT_HEADERS.accountManager, width: 190 },
    { header: CLIENT_HEADERS.croStrategist, width: 190 },
    { header: CLIENT_HEADERS.retentionStrategist, width: 190 },
    { header: CLIENT_HEADERS.included, numeric: true, width: 104 },
    {
      header: <SourcedHeader text={CLIENT_HEADERS.actual} source="harvest" why={ACTUAL_HOURS_SOURCE_TIP} />,
      numeric: true,
      width: 116,
    },
    { header: CLIENT_HEADERS.overage, numeric: true, width: 90 },
    { header: CLIENT_HEADERS.remove, headerHidden: true, width: 40 },
  ]
}

/**
 * The spans must add up to the columns of the table: 3 + 1 + 3 + 1 + 1 + 1 + 1 = 11. The yearly
 * figure stands under the three columns of people, which have no total of their own.
 */
function ClientTotals({ footer }: Pick<BoardClients, 'footer'>) {
  return (
    <tr className="align-top">
      <Cell span={3}>
        {footer.clients.text} <LeadershipChangeChip change={footer.clients.change} className="min-w-0!" />
      </Cell>
      <Cell numeric>
        <FigureText figure={footer.retainer} />
        <br />
        <LeadershipChangeChip change={footer.retainer.change} />
      </Cell>
      <Cell span={3}>
        <FigureText figure={footer.annual} />{' '}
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

/**
 * The mix is the key, so it may occur only once among the tiles. They stack in a narrow container
 * and stand three abreast in a wide one; `min-w-0` lets a tile get narrower than its content.
 */
function ClientMixTiles({ tiles }: { readonly tiles: BoardClients['mixTiles'] }) {
  return (
    <div className="grid gap-3 @2xl:grid-cols-3">
      {tiles.map(({ mix, label, mrr, accounts, average }) => (
        <div key={mix} data-mix={mix} className="min-w-0 rounded-card border border-border p-3">
          <p className="text-secondary type-caption">{label}</p>
          <p className="flex flex-wrap items-baseline gap-x-2">
            <FigureText figure={mrr} className="font-semibold type-page" />
            <LeadershipChangeChip change={mrr.change} className="min-w-0!" />
          </p>
          <p className="text-secondary type-caption">{accounts}</p>
          <p className="text-secondary type-caption">{average}</p>
        </div>
      ))}
    </div>
  )
}
