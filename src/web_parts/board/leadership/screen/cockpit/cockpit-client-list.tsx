/*
 * Shows the month's clients as an editable table, with revenue chips per service above it and the
 * removed clients and add button below. CockpitClientList owns the one piece of local state,
 * whether rows are sorted by verdict, and passes the rows in their shown order to the table and to
 * the remove handler. Each client row writes through ctx, using targets built from the client's id
 * and a field name, so the new value has to come back through the view. The admin row and the
 * totals row are display only and never take part in the sorting.
 */
import { createContext, Fragment, memo, type ReactNode, useContext, useMemo, useState } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { CockpitPanel } from '../../controls/cockpit-panel'
import { CopiedValue, disabledProps } from '../../controls/read-only-controls'
import { COCKPIT_SERVICES, type CockpitService, formatServices, VERDICTS } from '../../model/cockpit-services'
import type { BoardRemovedRow } from '../../overrides/leadership-override'
import { COCKPIT_NO_FIGURE } from '../../view/cockpit-view'
import type {
  CockpitAdminView,
  CockpitClientView,
  CockpitTotalsView,
  CockpitView,
} from '../../view/cockpit-view-schema'
import { NOT_AVAILABLE } from '../../view/figure-texts'
import type { BoardValueContext } from '../cells/board-value-context'
import { PickedTargetValue, TypedValue } from '../cells/marked-value'
import type { SourceKind } from '../cells/source-marks'
import { groupThousands } from '../cells/typed-drafts'
import { CLIENT_COMPLEXITY_OPTIONS } from '../clients/classic-client-row'
import { ClientName, clientRowOf, clientTarget } from '../clients/client-cells'
import { ClientConflicts } from '../clients/client-conflicts'
import { AddClient, useRemoveClient } from '../clients/client-list'
import { ClientStrategistCell } from '../clients/client-strategist-cell'
import { BoardTable, Cell, ControlCell, ROW_CLASS, TextCell } from '../panels/board-table'
import { memoRow } from '../rows/memo-row'
import { RemoveClientTool } from '../rows/remove-row'
import { REMOVED_CLIENTS_HEADING, RemovedRows } from '../rows/removed-rows'
import { useAddButtonRef } from '../rows/row-buttons'
import { ADD_CLIENT_FOCUS_KEY } from '../rows/row-keys'

const COCKPIT_CLIENTS_HEADING = 'Clients'
const COCKPIT_PRICING_CHIP = 'Monthly retainers'
const COCKPIT_SORT_BY_VERDICT = 'Sort by verdict'
const COCKPIT_ADMIN_OVERHEAD_CHIP = 'Overhead'
const COCKPIT_CLIENT_HEADERS = {
  client: 'Client',
  services: 'Services',
  retainer: 'Retainer / mo',
  included: 'Included hrs',
  hours: 'Actual hrs',
  perHour: '$ / hour',
  margin: 'Margin',
  verdict: '2027 verdict',
  lead: 'Account lead',
  complexity: 'Complexity',
}
/**
 * All rows have to fill these eleven columns. The admin row does so with eight single cells and a
 * span of three, the totals row with seven and a span of four. The length is also handed to
 * ClientConflicts, but the two spans are written by hand and must be changed along with this list.
 */
const COLUMNS = [
  { header: COCKPIT_CLIENT_HEADERS.client },
  { header: COCKPIT_CLIENT_HEADERS.services, width: 216 },
  { header: COCKPIT_CLIENT_HEADERS.retainer, numeric: true, width: 120 },
  { header: COCKPIT_CLIENT_HEADERS.included, numeric: true, width: 100 },
  { header: COCKPIT_CLIENT_HEADERS.hours, numeric: true, width: 110 },
  { header: COCKPIT_CLIENT_HEADERS.perHour, numeric: true, width: 80 },
  { header: COCKPIT_CLIENT_HEADERS.margin, numeric: true, width: 90 },
  { header: COCKPIT_CLIENT_HEADERS.verdict, width: 120 },
  { header: COCKPIT_CLIENT_HEADERS.lead, width: 170 },
  { header: COCKPIT_CLIENT_HEADERS.complexity, width: 104 },
  { header: 'Remove', headerHidden: true, width: 40 },
]

/**
 * Value and label are the same text, so the verdict that is stored is also the one shown, coloured
 * and ranked.
 */
const VERDICT_OPTIONS = VERDICTS.map((verdict) => ({ value: verdict, label: verdict }))
/**
 * The keys must match the verdict texts exactly. A verdict that isn't listed gets no tone class,
 * because the lookup gives undefined and cx adds nothing for it.
 */
const VERDICT_TONE = new Map([
  ['Keep', 'tone-green'],
  ['Reprice', 'tone-amber'],
  ['Let go', 'tone-red'],
])
/** What asks for action comes first, and a verdict in other words last. */
const VERDICT_SORT_ORDER = ['Let go', 'Reprice', 'Keep']

/** Why clients have no hours, where the whole board has none. */
export const HarvestNoteContext = createContext<string | undefined>(undefined)

type CockpitClientListProps = {
  readonly view: CockpitView
  readonly removed: readonly BoardRemovedRow[]
  readonly ctx: BoardValueContext
}

/**
 * memo skips a render while view, removed and ctx keep their identity, so callers should not
 * rebuild these objects needlessly. A change of HarvestNoteContext still reaches the hours cells,
 * since React updates the readers of a context even below a memoised component.
 */
export const CockpitClientList = memo(function CockpitClientList({ view, removed, ctx }: CockpitClientListProps) {
  const { editor, tip } = ctx
  // The choice lives only as long as this component. CockpitBoard keys its body by month, so
  // another month starts unsorted again.
  const [isSorted, setSorted] = useState(false)
  // Unsorted, this is the view's own array. Sorted, the copy is kept until the view's rows change,
  // so other renders don't hand useRemoveClient a new array. An edited verdict arrives with new
  // rows and can move its client at once.
  const rows = useMemo(() => (isSorted ? sortedByVerdict(view.rows) : view.rows), [isSorted, view.rows])
  // One ref serves two uses: AddClient attaches it to its button, and ClientConflicts focuses that
  // button when a row is gone, so that keyboard focus isn't lost with the row.
  const addRef = useAddButtonRef(editor, ADD_CLIENT_FOCUS_KEY)
  // This takes the sorted rows, not view.rows, so the handler works with the order the user sees.
  const onRemove = useRemoveClient(rows, ctx)
  const aside = (
    <>
      <span className="text-secondary">{view.accountsText}</span>
      <span className="rounded-tick bg-subtle px-1.5 py-0.5 text-secondary type-caption">{COCKPIT_PRICING_CHIP}</span>
    </>
  )
  return (
    <CockpitPanel
      title={COCKPIT_CLIENTS_HEADING}
      headingId="cockpit-clients-heading"
      headingGrows={false}
      aside={aside}
    >
      <div className="grid min-w-0 gap-4">
        <ul aria-label="Revenue by service" className="grid gap-3 @md:grid-cols-2 @4xl:grid-cols-4">
          {view.serviceChips.map(({ service, amount, accounts }) => (
            <li key={service} data-service={service} className="rounded-card border border-border p-3">
              <p className="text-secondary type-caption">{service}</p>
              <p className="tabular-nums type-page">{amount}</p>
              <p className="text-secondary type-caption">{accounts}</p>
            </li>
          ))}
        </ul>
        <BoardTable
          label="Clients of the month"
          columns={COLUMNS}
          minWidth={1380}
          foot={<CockpitTotalsRow totals={view.totals} />}
        >
          {rows.map((row) => (
            <Fragment key={row.clientId}>
              <CockpitClientRow row={row} ctx={ctx} onRemove={onRemove} />
              {editor && (
                <ClientConflicts
                  row={row}
                  editor={editor}
                  columns={COLUMNS.length}
                  onRowGone={() => addRef.current?.focus()}
                />
              )}
            </Fragment>
          ))}
          <CockpitAdminRow admin={view.admin} />
        </BoardTable>
        <RemovedRows heading={REMOVED_CLIENTS_HEADING} rows={removed} editor={editor} tip={tip} />
        <div className="flex flex-wrap items-center gap-2">
          <AddClient ctx={ctx} buttonRef={addRef} />
          <button
            type="button"
            aria-pressed={isSorted}
            onClick={() => setSorted(!isSorted)}
            className="min-h-8 rounded-control px-3 text-secondary type-strong hover:bg-hover chosen:bg-selected chosen:text-primary any-pointer-coarse:min-h-11"
          >
            {COCKPIT_SORT_BY_VERDICT}
          </button>
        </div>
      </div>
    </CockpitPanel>
  )
})

function sortedByVerdict(rows: readonly CockpitClientView[]): readonly CockpitClientView[] {
  // The rank is the place in VERDICT_SORT_ORDER: "Let go" is 0, "Reprice" 1 and "Keep" 2. indexOf
  // gives -1 for any other text, which would sort first, so it is replaced by the list's length,
  // 3.
  const rank = ({ verdict }: CockpitClientView) => {
    const at = VERDICT_SORT_ORDER.indexOf(verdict)
    return at < 0 ? VERDICT_SORT_ORDER.length : at
  }
  // toSorted returns a new array and leaves the view's rows as they were, which is what lets the
  // toggle restore the original order. The sort is stable, so clients with equal verdicts keep
  // their order among themselves: Keep, Let go, Reprice, Let go becomes the two Let go rows in
  // their old order, then Reprice, then Keep.
  return rows.toSorted((one, other) => rank(one) - rank(other))
}

type RowProps = { readonly row: CockpitClientView; readonly ctx: BoardValueContext }

/**
 * onRemove takes the client's id, so one function can serve all rows instead of a new one for
 * each.
 */
type ClientRowProps = RowProps & { readonly onRemove: (clientId: string) => void }

/**
 * The verdict and complexity pickers receive both the shown text and a computed value. For
 * complexity the computed value is blank unless the text matches an option, so a placeholder text
 * is not offered as a choice, and Number turns the picked string into a number before it is
 * stored.
 */
const CockpitClientRow = memoRow(clientRowOf, function CockpitClientRow({ row, ctx, onRemove }: ClientRowProps) {
  const { clientId, name, perHour, verdict, complexity } = row
  // Builds the editable cell for the retainer, the included hours and the actual hours. The field
  // name decides where an edit is written and the source decides which origin is marked, so the
  // two must be given as a matching pair.
  const typed = (field: string, source: SourceKind, text: string, label: string) => (
    <TypedValue {...{ ctx, source, text, label }} target={clientTarget(clientId, field)} numeric grouped />
  )
  return (
    <tr data-client={clientId} className={ROW_CLASS}>
      <ControlCell>
        <ClientName ctx={ctx} clientId={clientId} name={name} label="Client name" source="client" showsRowConflict />
      </ControlCell>
      <ControlCell>
        <ServiceToggles row={row} ctx={ctx} />
      </ControlCell>
      <ControlCell numeric>{typed('retainerPerMonth', 'quickbooks', row.retainer, 'Retainer per month')}</ControlCell>
      <ControlCell numeric>{typed('includedHours', 'contract', row.includedHours, 'Included hours')}</ControlCell>
      <ControlCell numeric>
        <CockpitHoursCell text={row.hours} isEditable={ctx.editor !== null}>
          {typed('actualHours', 'harvest', row.hours, 'Actual hours')}
        </CockpitHoursCell>
      </ControlCell>
      <TextCell numeric>
        <span data-low={perHour.low ? '' : undefined} className={cx(perHour.low && 'text-destructive')}>
          {perHour.text}
        </span>
      </TextCell>
      <TextCell numeric>{row.margin.text}</TextCell>
      <ControlCell>
        <div data-verdict={verdict} className={cx('rounded-control', VERDICT_TONE.get(verdict))}>
          <PickedTargetValue
            ctx={ctx}
            target={clientTarget(clientId, 'verdict2027')}
            source="model"
            text={verdict}
            label={`2027 verdict for ${name}`}
            options={VERDICT_OPTIONS}
            computedValue={verdict}
          />
        </div>
      </ControlCell>
      <ControlCell>
        <ClientStrategistCell
          {...{ ctx, clientId }}
          field="accountManager"
          name={row.accountLead}
          label="Account lead"
          rosterRole="account_manager"
        />
      </ControlCell>
      <ControlCell>
        <PickedTargetValue
          ctx={ctx}
          target={clientTarget(clientId, 'complexity')}
          source="client"
          text={complexity}
          label={`Complexity for ${name}`}
          options={CLIENT_COMPLEXITY_OPTIONS}
          computedValue={CLIENT_COMPLEXITY_OPTIONS.some(({ value }) => value === complexity) ? complexity : ''}
          toValue={Number}
        />
      </ControlCell>
      <ControlCell>
        <RemoveClientTool ctx={ctx} name={name} onRemove={() => onRemove(clientId)} />
      </ControlCell>
    </tr>
  )
})

/** What a client buys. Its retainer counts in equal parts for each. */
function ServiceToggles({ row: { clientId, name, services }, ctx: { editor, tip } }: RowProps) {
  // The whole set of services is one field: each click commits the complete new list as text, not
  // just the service that changed. Without an editor the buttons are disabled and get the tip, and
  // since their class hides disabled buttons in copied content, CopiedValue supplies the list as
  // text.
  const target = clientTarget(clientId, 'services')
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for the fields of a form.
    <div
      role="group"
      aria-label={`Services for ${name}`}
      data-field="services"
      data-tip={editor ? undefined : tip}
      className="flex flex-wrap gap-1 py-0.5"
    >
      {COCKPIT_SERVICES.map((service) => (
        <button
          key={service}
          type="button"
          aria-pressed={services.includes(service)}
          onClick={() => editor?.commit(target, formatServices(toggleService(services, service)))}
          className="min-h-6 rounded-full border border-border px-2 text-secondary type-caption usable:hover:bg-hover chosen:border-primary chosen:text-primary disabled:copied:hidden any-pointer-coarse:min-h-11"
          {...(editor ? {} : disabledProps(tip))}
        >
          {service}
        </button>
      ))}
      {!editor && <CopiedValue>{formatServices(services)}</CopiedValue>}
    </div>
  )
}

function toggleService(services: readonly CockpitService[], toggled: CockpitService): readonly CockpitService[] {
  // A service stays when exactly one of two things is true: it was chosen, or it is the one
  // toggled. With A and C chosen, toggling B gives A, B, C, and toggling A gives C. Filtering the
  // full list keeps its order whatever the order of clicks, and drops duplicates.
  return COCKPIT_SERVICES.filter((service) => services.includes(service) !== (service === toggled))
}

/**
 * text is only tested to see whether hours are missing; what is shown comes from children. The
 * caller sets isEditable from the presence of an editor.
 */
type CockpitHoursCellProps = {
  readonly text: string
  readonly isEditable: boolean
  /** The hours, typed in place. */
  readonly children: ReactNode
}

function CockpitHoursCell({ text, isEditable, children }: CockpitHoursCellProps) {
  const harvestNote = useContext(HarvestNoteContext)
  // The note needs both a missing figure and a reason from the context. A client with hours, or a
  // board whose context is undefined, gets none.
  const note = text === NOT_AVAILABLE && harvestNote && (
    <span className="block px-1.5 text-muted type-caption">{harvestNote}</span>
  )
  // A reader sees the note in place of the not-available text. An editor must keep the input, so
  // there the note goes below it and hours can still be typed.
  if (note && !isEditable) return note
  return (
    <>
      {children}
      {note}
    </>
  )
}

/**
 * The admin cost sits in the Margin column and the admin value in the verdict column. Neither
 * header describes them, so each has a tip and a hidden word for screen readers.
 */
function CockpitAdminRow({ admin }: { readonly admin: CockpitAdminView }) {
  // Without a cost, the tip and the hidden word are left out, so the no-figure text isn't
  // announced as a cost. The test compares texts, so the view has to use this same constant.
  const hasCost = admin.cost !== COCKPIT_NO_FIGURE
  return (
    <tr className="border-border border-t bg-subtle">
      <Cell>
        {admin.name}{' '}
        <span className="whitespace-nowrap rounded-tick border border-border px-1 text-secondary type-caption">
          {COCKPIT_ADMIN_OVERHEAD_CHIP}
        </span>
      </Cell>
      <Cell />
      <Cell numeric className="text-muted">
        {admin.retainer}
      </Cell>
      <Cell />
      <Cell numeric>{admin.hours}</Cell>
      <Cell />
      <Cell numeric>
        <span data-field="adminCost" data-tip={hasCost ? 'Cost' : undefined}>
          {hasCost && <span className="sr-only">Cost </span>}
          {admin.cost}
        </span>
      </Cell>
      <Cell>
        <span data-field="adminValue" data-tip="Value" className="tabular-nums">
          <span className="sr-only">Value </span>
          {admin.value.text}
        </span>
      </Cell>
      <Cell span={3} />
    </tr>
  )
}

/**
 * Included and actual hours are grouped here, while the other totals are shown just as the view
 * formatted them.
 */
function CockpitTotalsRow({ totals }: { readonly totals: CockpitTotalsView }) {
  return (
    <tr>
      <Cell>{totals.label}</Cell>
      <Cell />
      <Cell numeric>{totals.retainer}</Cell>
      <Cell numeric>{groupThousands(totals.includedHours)}</Cell>
      <Cell numeric>{groupThousands(totals.hours)}</Cell>
      <Cell numeric>{totals.perHour.text}</Cell>
      <Cell numeric>{totals.margin.text}</Cell>
      <Cell span={4} />
    </tr>
  )
}
