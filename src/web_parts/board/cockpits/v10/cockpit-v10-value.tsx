/*
 * Draws the value tab from one served view: tiles with totals, a table of clients and the channel
 * peaks. The view's variant goes through one test, which decides for tiles, columns and total row
 * alike whether salary figures appear. Each client passes through one cell function, used by the
 * wide table and by the narrow cards, so both say the same. Sums, profit and margin are shown as
 * served and aren't computed here.
 */
import { Plug } from 'lucide-react'
import { type ReactNode, useMemo } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { Table } from '../../../data-table/table'
import type { TableColumn } from '../../../data-table/table-model'
import { FoundationEmptyState } from '../../../kit/controls/foundation-surfaces'
import { makeIcon } from '../../../kit/icons/make-icon'
import { CockpitPanel } from '../../leadership/controls/cockpit-panel'
import type { ChannelPeaksSample } from '../channel-peaks'
import { CapacityCockpitChip } from '../shared/capacity-cockpit-chip'
import { CockpitMoneyCell, MarginCell, MutedMark, NotConnectedCell } from '../shared/cockpit-cells'
import { formatCompactUsd, formatMargin } from '../shared/cockpit-figures'
import { CockpitTile } from '../shared/cockpit-tile'
import { CockpitV10ChannelPeaks } from './channel-peaks-card'
import {
  COCKPIT_V10_COLUMNS,
  COCKPIT_V10_DECISION_TIP,
  COCKPIT_V10_LABOR_BONUS_TIP,
  COCKPIT_V10_NOT_CONNECTED,
  COCKPIT_V10_PEAKS_HEADING,
  COCKPIT_V10_PEAKS_NOTE,
  COCKPIT_V10_PERIOD_TIP,
  COCKPIT_V10_TILE_LABELS,
  COCKPIT_V10_TOTAL,
  COCKPIT_V10_VALUE_HEADING,
  type CockpitV10Column,
  cockpitV10PeriodText,
  PEAKS_CLIENT_LABEL,
} from './cockpit-v10-copy'
import type { CockpitV10Client, CockpitV10ValueView } from './cockpit-v10-served'

const PlugIcon = makeIcon(Plug)
const TABLE_MAX_HEIGHT_PX = 560

/**
 * The order is that of the columns. "client" has to stay first: the table has a sticky lead
 * column, and the cards skip the first key because the name is their heading.
 */
const REVENUE_COLUMNS = ['client', 'strategist', 'retainerRevenue', 'bonusRevenue'] as const
const SALARY_COLUMNS = [
  ...REVENUE_COLUMNS,
  ...(['laborSalary', 'laborBonus', 'profit', 'margin', 'decision2027'] as const),
] as const
const LEFT_ALIGNED: ReadonlySet<CockpitV10Column> = new Set(['client', 'strategist', 'decision2027'] as const)
/** Of what would be cut off at the usual width. */
const WIDTHS: Partial<Readonly<Record<CockpitV10Column, string>>> = {
  client: '170px',
  strategist: '130px',
  laborBonus: '130px',
}

interface CockpitV10ValueProps {
  readonly view: CockpitV10ValueView
  readonly channelPeaks: ChannelPeaksSample | null
}

export function CockpitV10Value({ view, channelPeaks }: CockpitV10ValueProps) {
  const { range } = view
  return (
    <div data-variant={view.variant} className="grid min-w-0 gap-6">
      <CockpitV10Tiles view={view} />
      <CockpitPanel
        title={COCKPIT_V10_VALUE_HEADING}
        region="value"
        headingGrows={false}
        aside={
          range && (
            <CapacityCockpitChip
              label={cockpitV10PeriodText(range.startDate, range.endDate)}
              why={COCKPIT_V10_PERIOD_TIP}
            />
          )
        }
      >
        <CockpitV10Table view={view} />
      </CockpitPanel>
      {channelPeaks ? (
        <CockpitV10ChannelPeaks sample={channelPeaks} clientLabel={PEAKS_CLIENT_LABEL} />
      ) : (
        <CockpitV10ChannelPeaksNotConnected />
      )}
    </div>
  )
}

/**
 * Only this exact word brings salaries. Any other variant falls back to revenue, so a new one has
 * to be added here before its salary figures show.
 */
const hasSalaries = ({ variant }: CockpitV10ValueView) => variant === 'internal-salaries'

/**
 * Gives two tiles, or five with salaries. A retainerRevenue of 12345 is rounded to 123 hundreds
 * and reads "$12.3K", 950 reads "$950", a margin of 36.8 reads "36.8%", and a null reads "-".
 */
function cockpitV10TilesOf(view: CockpitV10ValueView) {
  const { retainerRevenue, bonusRevenue, labor, profit, margin } = view.tiles
  const revenue = [
    { key: 'retainerRevenue', text: formatCompactUsd(retainerRevenue) },
    { key: 'bonusRevenue', text: formatCompactUsd(bonusRevenue) },
  ] as const
  if (!hasSalaries(view)) return revenue
  return [
    ...revenue,
    { key: 'labor', text: formatCompactUsd(labor) },
    { key: 'profit', text: formatCompactUsd(profit) },
    { key: 'margin', text: formatMargin(margin) },
  ] as const
}

function CockpitV10Tiles({ view }: { readonly view: CockpitV10ValueView }) {
  const tiles = cockpitV10TilesOf(view)
  // Five columns are only for five tiles; two tiles keep to two columns, where five would leave
  // three empty. The breakpoints follow the width of the container, not of the window.
  return (
    <div className="@container">
      <div className={cx('grid @lg:grid-cols-2 gap-3', tiles.length > 2 && '@3xl:grid-cols-5')}>
        {tiles.map(({ key, text }) => (
          <CockpitTile key={key} id={key} label={COCKPIT_V10_TILE_LABELS[key]} figure={text} />
        ))}
      </div>
    </div>
  )
}

type ClientRow = { readonly id: string; readonly client: CockpitV10Client }

/** A table where there is room for one, and else a card for each client. */
function CockpitV10Table({ view }: { readonly view: CockpitV10ValueView }) {
  const keys: readonly CockpitV10Column[] = hasSalaries(view) ? SALARY_COLUMNS : REVENUE_COLUMNS
  // The id comes from the place in the list, so two clients with the same name still get different
  // ones.
  const rows = useMemo(() => view.clients.map((client, place) => ({ id: `client:${place}`, client })), [view])
  // keys is one of two lists made once for the module, so the columns are built again only when
  // salaries come or go.
  const columns = useMemo(
    () =>
      keys.map(
        (key): TableColumn<ClientRow> => ({
          ...{ key, header: COCKPIT_V10_COLUMNS[key], align: LEFT_ALIGNED.has(key) ? 'left' : 'right' },
          cell: ({ client }) => cockpitV10CellOf(key, client),
          ...(WIDTHS[key] && { width: WIDTHS[key] }),
        }),
      ),
    [keys],
  )
  // The total row is made from the figures of the tiles and not added up from the clients, so it
  // agrees with what stands above the table.
  const summaryRow = useMemo(() => {
    return { label: COCKPIT_V10_TOTAL, cells: cockpitV10TotalsOf(view), className: 'font-semibold' }
  }, [view])
  const label = COCKPIT_V10_COLUMNS.client
  // Both forms are rendered, and CSS displays one of them by the width of the container. The other
  // has display none, so a screen reader doesn't read the clients twice.
  return (
    <div className="@container">
      <div className="@2xl:block hidden overflow-hidden rounded-card border border-border">
        <Table
          ariaLabel={label}
          data={rows}
          columns={columns}
          getRowId={({ id }) => id}
          minColumnWidth={96}
          maxHeight={TABLE_MAX_HEIGHT_PX}
          trailingFiller={false}
          stickyLeadColumn
          readOnly
          summaryRow={summaryRow}
        />
      </div>
      <ul aria-label={label} className="@2xl:hidden grid gap-2">
        {rows.map(({ id, client }) => (
          <li key={id} data-client-card={client.name} className="rounded-card border border-border bg-surface p-3">
            <div className="type-strong">{client.name}</div>
            <dl className="mt-2 grid grid-cols-2 gap-x-4 gap-y-2">
              {keys.slice(1).map((key) => (
                <div key={key}>
                  <dt className="text-muted type-caption">{COCKPIT_V10_COLUMNS[key]}</dt>
                  <dd>{cockpitV10CellOf(key, client)}</dd>
                </div>
              ))}
            </dl>
          </li>
        ))}
      </ul>
    </div>
  )
}

function cockpitV10CellOf(key: CockpitV10Column, client: CockpitV10Client): ReactNode {
  const { name, strategist, retainerRevenue, bonusRevenue, laborSalary, profit, margin, decision2027 } = client
  if (key === 'client') return <span className="type-strong">{name}</span>
  if (key === 'strategist') return strategist ?? <MutedMark />
  if (key === 'retainerRevenue') return <CockpitMoneyCell value={retainerRevenue} />
  if (key === 'bonusRevenue') return <CockpitMoneyCell value={bonusRevenue} />
  // This stands before the salary check, so the note shows for a client without salary figures as
  // well.
  if (key === 'laborBonus') return <NotConnectedCell why={COCKPIT_V10_LABOR_BONUS_TIP} />
  // Undefined leaves the cells of the salary, profit, margin and decision blank. Null passes on,
  // and CockpitMoneyCell gives it the "-" of a missing figure.
  if (laborSalary === undefined) return null
  if (key === 'laborSalary') return <CockpitMoneyCell value={laborSalary} />
  if (key === 'profit') return <CockpitMoneyCell value={profit} />
  if (key === 'margin') return <MarginCell margin={margin} />
  // Only decision2027 is left by now. A null, undefined or empty decision draws nothing, not even
  // a mark.
  return decision2027 && <DecisionCell decision={decision2027} />
}

function cockpitV10TotalsOf(view: CockpitV10ValueView): Partial<Record<CockpitV10Column, ReactNode>> {
  // The tiles are the totals, with labor standing in the column of the salaries. Strategist and
  // decision have no total and are left out, hence the Partial.
  const { retainerRevenue, bonusRevenue, labor, profit, margin } = view.tiles
  const revenue = {
    retainerRevenue: <CockpitMoneyCell value={retainerRevenue} />,
    bonusRevenue: <CockpitMoneyCell value={bonusRevenue} />,
  }
  if (!hasSalaries(view)) return revenue
  return {
    ...revenue,
    laborSalary: <CockpitMoneyCell value={labor} />,
    laborBonus: <NotConnectedCell why={COCKPIT_V10_LABOR_BONUS_TIP} />,
    profit: <CockpitMoneyCell value={profit} />,
    margin: <MarginCell margin={margin} />,
  }
}

/** The colour of each decision. People may write another one in the sheet. */
const COCKPIT_V10_DECISIONS: Readonly<Record<string, string>> = {
  Keep: 'bg-success',
  Reprice: 'bg-warning',
  'Let go': 'bg-destructive',
}

function DecisionCell({ decision }: { readonly decision: string }) {
  // The words have to match exactly, so "keep" gets the neutral dot and "Keep" the green of
  // success. hasOwn keeps a written word such as "constructor" from finding an inherited value
  // instead of a class.
  const dot = Object.hasOwn(COCKPIT_V10_DECISIONS, decision) ? COCKPIT_V10_DECISIONS[decision] : 'bg-edge'
  return (
    <span data-decision={decision} data-tip={COCKPIT_V10_DECISION_TIP} className="flex items-center gap-2">
      <span aria-hidden className={cx('size-2 rounded-full', dot)} />
      {decision}
    </span>
  )
}

/**
 * Null stands both for peaks that weren't served and for ones that couldn't be read, so this panel
 * shows for either.
 */
function CockpitV10ChannelPeaksNotConnected() {
  return (
    <CockpitPanel
      title={COCKPIT_V10_PEAKS_HEADING}
      region="channel-peaks"
      headingGrows={false}
      aside={<CapacityCockpitChip label={PEAKS_CLIENT_LABEL} />}
    >
      <FoundationEmptyState
        icon={<PlugIcon />}
        title={COCKPIT_V10_NOT_CONNECTED}
        description={COCKPIT_V10_PEAKS_NOTE}
        surface="embedded"
      />
    </CockpitPanel>
  )
}
