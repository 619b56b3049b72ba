/*
 * Puts the whole cockpit page together: header and notices first, then the KPI tiles and sections
 * inside the shell. CockpitBoard decides what depends on the board's title and on whether the view
 * carries a cockpit view; without one, the page falls back to the plain client list. With one,
 * CockpitSections splits the board view among the panels and passes the same ctx to those that
 * show typed values. Nothing here holds state, so what users type or toggle lives in the panels,
 * below a key that changes with the month.
 */
import type { BoardMonth } from '../../months/board-month'
import type { CompareSection } from '../../months/use-compare-section'
import type { BoardRemovedRow } from '../../overrides/leadership-override'
import type { BoardKpiTile, LeadershipBoardView } from '../../view/leadership-board-view'
import type { BoardValueContext } from '../cells/board-value-context'
import { ClientList } from '../clients/client-list'
import { LeadershipKpiTiles } from '../compare/kpi-tiles'
import { BoardHeader } from '../header/board-header'
import { BoardNotices } from '../header/board-notices'
import { inPoints } from '../panels/in-points'
import { LeadershipRevenueTarget } from '../panels/revenue-target'
import { RoleDemand } from '../panels/role-demand'
import { ProductionHours } from '../people/production-hours'
import { CockpitAssumptions, CockpitKpiPanel } from './cockpit-assumptions'
import { CockpitClientList, HarvestNoteContext } from './cockpit-client-list'
import { CockpitShell } from './cockpit-shell'
import { CockpitTeamRoster } from './cockpit-team-roster'
import { cockpitHeadOf, LEADERSHIP_TEMPLATE_BOARD_TITLE } from './cockpit-titles'
import { COCKPIT_HARVEST_NOT_CONNECTED, CockpitHarvestChip, CockpitWaterfall } from './cockpit-waterfall'

const COCKPIT_TARGET_TODAY_LABEL = 'Margin today'

/**
 * The two comparisons are separate: compare goes to the KPI tiles and waterfallCompare to the
 * waterfall, while one disabled reason serves both. The removed clients and removed production
 * rows are likewise kept apart, each for its own section.
 */
type CockpitBoardProps = Pick<BoardMonth, 'pill' | 'note'> & {
  readonly title: string
  readonly tag: string | null
  /** Compared with the month that was chosen. */
  readonly view: LeadershipBoardView
  readonly compare: CompareSection
  readonly waterfallCompare: CompareSection
  /** Why the comparisons have to wait. */
  readonly compareDisabledReason: string | null
  readonly removed: readonly BoardRemovedRow[]
  readonly removedProduction: readonly BoardRemovedRow[]
  readonly ctx: BoardValueContext
}

/** The leadership board in its cockpit layout. */
export function CockpitBoard(props: CockpitBoardProps) {
  const { title, view, compare, compareDisabledReason, removed, ctx } = props
  const { cockpitView } = view
  // The exact title is the switch. A template board keeps its tiles as they are, and any other
  // title turns the margin tiles into points and asks for bare chips. cockpitHeadOf makes the same
  // comparison for the header, so the two must agree.
  const isTemplate = title === LEADERSHIP_TEMPLATE_BOARD_TITLE
  return (
    <>
      <BoardHeader {...cockpitHeadOf(title, props.tag)} pill={props.pill} note={props.note} />
      <BoardNotices view={view} />
      <CockpitShell>
        {/* What is typed while a month is on its way would be gone when it arrives. */}
        <div key={view.header.month} inert={props.pill.loading} className="grid min-w-0 gap-6">
          <LeadershipKpiTiles
            tiles={isTemplate ? view.kpis : view.kpis.map(cockpitTile)}
            compare={compare}
            compareDisabledReason={compareDisabledReason}
            bareChips={!isTemplate}
          />
          {cockpitView ? (
            <CockpitSections {...props} cockpit={cockpitView} />
          ) : (
            <ClientList clients={view.clients} removed={removed} ctx={ctx} />
          )}
        </div>
      </CockpitShell>
    </>
  )
}

/**
 * Only the two margin tiles are converted; every other tile is returned as the same object.
 */
function cockpitTile(tile: BoardKpiTile): BoardKpiTile {
  return tile.key === 'gross_margin' || tile.key === 'operating_margin' ? inPoints(tile) : tile
}

/**
 * NonNullable moves the null check to CockpitBoard, so the sections can read the cockpit view
 * without testing it again.
 */
type CockpitSectionsProps = CockpitBoardProps & { readonly cockpit: NonNullable<LeadershipBoardView['cockpitView']> }

function CockpitSections({ cockpit, ...props }: CockpitSectionsProps) {
  const { view, waterfallCompare, compareDisabledReason, removed, removedProduction, ctx } = props
  // The harvest value does two jobs: the chip shows it, and its absence puts the not-connected
  // note into the context that the client list's hours cells read. ProductionHours is told to
  // leave out its assumptions, since production.rates and production.defaults go to
  // CockpitAssumptions further down.
  const { harvest, target, production, roles, costs, roster } = view
  return (
    <>
      <CockpitHarvestChip harvest={harvest} />
      <HarvestNoteContext value={harvest ? undefined : COCKPIT_HARVEST_NOT_CONNECTED}>
        <CockpitClientList view={cockpit} removed={removed} ctx={ctx} />
      </HarvestNoteContext>
      <CockpitTeamRoster view={view} admin={cockpit.admin} ctx={ctx} />
      {cockpit.waterfall && (
        <CockpitWaterfall
          waterfall={cockpit.waterfall}
          compare={waterfallCompare}
          compareDisabledReason={compareDisabledReason}
        />
      )}
      <LeadershipRevenueTarget target={target} ctx={ctx} todayLabel={COCKPIT_TARGET_TODAY_LABEL} />
      <ProductionHours production={production} removed={removedProduction} ctx={ctx} withoutAssumptions />
      <RoleDemand roles={roles} ctx={ctx} />
      <CockpitAssumptions
        view={cockpit}
        ctx={ctx}
        rates={production.rates}
        defaults={production.defaults}
        fixed={costs.fixed}
      />
      <CockpitKpiPanel roster={roster.rows} />
    </>
  )
}
