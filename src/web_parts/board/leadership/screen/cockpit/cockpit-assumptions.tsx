/*
 * Renders two panels of the cockpit: the assumptions a user can type over, and a table that keeps
 * one row for each role's KPIs. CockpitAssumptions receives finished texts from the cockpit view
 * and hands ctx on to the typed lines and to three blocks of board lines, so it does no arithmetic
 * and holds no state. CockpitKpiPanel needs only the roster: the people are first reduced to the
 * roles they hold, and those roles then become rows whose figures are all the same no-figure text.
 */
import { CockpitPanel } from '../../controls/cockpit-panel'
import { DisabledButton } from '../../controls/read-only-controls'
import { ROSTER_ROLES, type RosterRole } from '../../model/agency-input'
import type { BoardLine } from '../../view/board-figures'
import { COCKPIT_NO_FIGURE } from '../../view/cockpit-view'
import type { CockpitView } from '../../view/cockpit-view-schema'
import type { BoardRosterRow } from '../../view/leadership-board-view'
import { BOARD_ROSTER_ROLE_LABEL } from '../../view/role-labels'
import type { BoardValueContext } from '../cells/board-value-context'
import { BoardTable, Cell, STRIPED_ROW_CLASS } from '../panels/board-table'
import { LINE_CLASS, LINE_LABEL_CLASS, ProductionAssumptionBlock, TypedLine } from '../panels/lines'
import { PRODUCTION_DEFAULTS_HEADING, PRODUCTION_RATES_HEADING } from '../people/production-hours'

const COCKPIT_ASSUMPTIONS_HEADING = 'Assumptions'
const COCKPIT_FIXED_COSTS_HEADING = 'Fixed costs'
const COCKPIT_KPI_PANEL_HEADING = 'KPIs by role'
const KPI_PENDING_CHIP = 'Pending'
const LINK_DOC_LABEL = 'Link the KPI document'
const LINK_DOC_HOVER = 'Roles have no KPI document yet.'

/**
 * The three lists of lines come beside the view because CockpitBoard takes them from the board's
 * production and cost figures, not from the cockpit view.
 */
type CockpitAssumptionsProps = {
  readonly view: CockpitView
  readonly ctx: BoardValueContext
  readonly rates: readonly BoardLine[]
  readonly defaults: readonly BoardLine[]
  readonly fixed: readonly BoardLine[]
}

export function CockpitAssumptions({ view, ctx, rates, defaults, fixed }: CockpitAssumptionsProps) {
  // The admin value and fees are plain text without ctx, so unlike the lines above them they can't
  // be typed over here. In the list, key is passed twice because React keeps the key prop to
  // itself and TypedLine would not receive it.
  const { assumptions, admin } = view
  return (
    <CockpitPanel title={COCKPIT_ASSUMPTIONS_HEADING} headingId="cockpit-assumptions-heading">
      <div className="grid min-w-0 gap-4">
        <div>
          {assumptions.map(({ key, label, text, notSet }) => (
            <TypedLine
              key={key}
              assumption={key}
              label={label}
              text={text}
              ctx={ctx}
              before={
                notSet && (
                  <span data-not-set={key} className="rounded-tick bg-subtle px-1.5 text-secondary type-caption">
                    not set
                  </span>
                )
              }
            />
          ))}
          <div data-line="adminValue" className={`${LINE_CLASS} type-strong`}>
            <span className={LINE_LABEL_CLASS}>Admin value / mo</span>
            <span className="pr-1.5 tabular-nums">{admin.value.text}</span>
          </div>
          <div data-line="adminFees" className={LINE_CLASS}>
            <span className={LINE_LABEL_CLASS}>Admin fees / mo</span>
            <span className="pr-1.5 tabular-nums">{admin.fees.text}</span>
          </div>
        </div>
        <ProductionAssumptionBlock heading={PRODUCTION_RATES_HEADING} lines={rates} ctx={ctx} />
        <ProductionAssumptionBlock heading={PRODUCTION_DEFAULTS_HEADING} lines={defaults} ctx={ctx} />
        <ProductionAssumptionBlock heading={COCKPIT_FIXED_COSTS_HEADING} lines={fixed} ctx={ctx} />
      </div>
    </CockpitPanel>
  )
}

/**
 * Cells meet their headers by position, so a column added or moved here needs the same change in
 * the rows of CockpitKpiPanel.
 */
const HEADERS = [
  { header: 'Role' },
  { header: 'KPI' },
  { header: 'Target' },
  { header: 'Current' },
  { header: 'Next level' },
]

/** Holds the place of the roles' KPIs, which nothing gives yet. */
export function CockpitKpiPanel({ roster }: { readonly roster: readonly BoardRosterRow[] }) {
  // Neither the chip nor the button depends on the roster, so both show even when the table has no
  // rows.
  const aside = (
    <>
      <span className="rounded-tick bg-subtle px-1.5 py-0.5 text-secondary type-caption">{KPI_PENDING_CHIP}</span>
      <DisabledButton tip={LINK_DOC_HOVER}>{LINK_DOC_LABEL}</DisabledButton>
    </>
  )
  return (
    <CockpitPanel title={COCKPIT_KPI_PANEL_HEADING} headingId="cockpit-kpi-heading" aside={aside}>
      <BoardTable label="KPIs of each role" columns={HEADERS} minWidth={560}>
        {kpiPlaceholderRows(cockpitRolesOfRoster(roster)).map(({ key, role, kpi, target, current, nextLevel }) => (
          <tr key={key} data-kpi-role={key} className={STRIPED_ROW_CLASS}>
            <Cell>{role}</Cell>
            <Cell className="text-secondary">{kpi}</Cell>
            <Cell>{target}</Cell>
            <Cell>{current}</Cell>
            <Cell>{nextLevel}</Cell>
          </tr>
        ))}
      </BoardTable>
    </CockpitPanel>
  )
}

/**
 * Filtering the fixed role list, instead of collecting roles from the people, gives each role once
 * and in the list's order. Three people who share one role make one row, and an empty roster makes
 * none.
 */
function cockpitRolesOfRoster(roster: readonly BoardRosterRow[]): readonly RosterRole[] {
  return ROSTER_ROLES.filter((role) => roster.some((row) => row.role === role))
}

function kpiPlaceholderRows(roles: readonly RosterRole[]) {
  // The three figures are spread into each row after its role and KPI text, so the names here must
  // stay those that CockpitKpiPanel destructures.
  const noFigures = { target: COCKPIT_NO_FIGURE, current: COCKPIT_NO_FIGURE, nextLevel: COCKPIT_NO_FIGURE }
  return roles.map((key) => ({ key, role: BOARD_ROSTER_ROLE_LABEL[key], kpi: 'Not defined yet', ...noFigures }))
}
