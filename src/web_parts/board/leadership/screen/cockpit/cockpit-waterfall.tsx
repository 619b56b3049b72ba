/*
 * Draws the cockpit's waterfall as a table whose cells arrive already worded in the view, so
 * nothing is calculated here. The compare section serves twice: it drives the bar in the panel's
 * aside, and it names the last column, which keeps the header in step with the choice. A separate
 * chip tells how the reading of hours went, with three outcomes: no harvest value at all, a month
 * that was read, or a reason why it wasn't.
 */
import { cx } from '../../../../../renderer/shared/cx'
import { monthLabel } from '../../../contract/board-days'
import { CockpitPanel } from '../../controls/cockpit-panel'
import type { CompareSection } from '../../months/use-compare-section'
import type { CockpitWaterfall as CockpitWaterfallView } from '../../view/cockpit-view-schema'
import type { BoardHarvestHours } from '../../view/leadership-board-view'
import { SourceChip } from '../cells/source-marks'
import { CompareBar } from '../compare/compare-bar'
import { BoardTable, Cell, STRIPED_ROW_CLASS } from '../panels/board-table'

const COCKPIT_WATERFALL_HEADING = 'From revenue to profit'
export const COCKPIT_HARVEST_NOT_CONNECTED = 'Harvest isn’t connected'
const COCKPIT_HARVEST_CHIP = 'Hours are read'
const COCKPIT_HARVEST_NOT_READ = 'Hours weren’t read.'

type CockpitWaterfallProps = {
  readonly waterfall: CockpitWaterfallView
  readonly compare: CompareSection
  readonly compareDisabledReason: string | null
}

export function CockpitWaterfall({ waterfall, compare, compareDisabledReason }: CockpitWaterfallProps) {
  // Built on each render because the last header follows the comparison. The order has to match
  // the five cells of a row below.
  const columns = [
    { header: 'Line' },
    { header: 'Accounts', numeric: true },
    { header: 'Monthly', numeric: true },
    { header: 'Share of revenue', numeric: true },
    { header: cockpitCompareHeader(compare), numeric: true },
  ]
  const aside = (
    <>
      <CompareBar section={compare} disabledReason={compareDisabledReason} />
      <SourceChip source="model" />
    </>
  )
  return (
    <CockpitPanel title={COCKPIT_WATERFALL_HEADING} headingId="cockpit-waterfall-heading" aside={aside}>
      <BoardTable label="Waterfall" columns={columns} minWidth={680}>
        {waterfall.rows.map(({ key, label, total, accounts, monthly, share, vs }) => (
          <tr key={key} data-waterfall-line={key} className={total ? 'bg-subtle type-strong' : STRIPED_ROW_CLASS}>
            <Cell>{label}</Cell>
            <Cell numeric>{accounts}</Cell>
            <Cell numeric>{monthly.text}</Cell>
            <Cell numeric>{share}</Cell>
            <Cell numeric className={cx(vs.kind === 'new' && 'text-muted')}>
              {vs.text}
            </Cell>
          </tr>
        ))}
      </BoardTable>
      {waterfall.note && <p className="mt-2 text-muted type-caption">{waterfall.note}</p>}
    </CockpitPanel>
  )
}

/** "vs Mar 2025". */
function cockpitCompareHeader({ caption, noun }: CompareSection): string {
  // An empty caption or noun counts as absent, hence `||` and not `??`. An empty caption with the
  // noun "Mar 2025" gives "vs Mar 2025"; with both empty the header is "vs last month".
  return caption || `vs ${noun || 'last month'}`
}

/** Whether the hours of the month could be read. */
export function CockpitHarvestChip({ harvest }: { readonly harvest: BoardHarvestHours | undefined }) {
  // An undefined harvest means "not connected" twice, in the attribute and in the text, so the two
  // fallbacks have to change together.
  return (
    <p
      data-harvest={harvest?.status ?? 'not-connected'}
      className="flex flex-wrap items-center gap-2 text-secondary type-caption"
    >
      <SourceChip source="harvest" />
      {harvest ? <HarvestState harvest={harvest} /> : COCKPIT_HARVEST_NOT_CONNECTED}
    </p>
  )
}

function HarvestState({ harvest }: { readonly harvest: BoardHarvestHours }) {
  // The check also narrows the type: past this line the harvest is one that carries a `reason`.
  if (harvest.status === 'read') return `${COCKPIT_HARVEST_CHIP} · ${monthLabel(harvest.month)}`
  return (
    <span>
      {COCKPIT_HARVEST_NOT_READ} <span className="text-muted">{harvest.reason}</span>
    </span>
  )
}
