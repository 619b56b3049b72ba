/*
 * Draws a promo tracker from an unknown value. What can be read holds either a board or a message,
 * and both stand under the same theme and brand band. A board becomes a column of widgets: the
 * header, the figures, the main table, and then its views in their own order. Everything goes down
 * through props, and no state is kept.
 */
import { type ReactNode, useMemo } from 'react'
import { boardThemeProps, shownBrand } from '../../charts/board-theme-props'
import { DashboardBrandBand } from '../../overview/dashboard-brand-band'
import { DataNote } from '../../views/data-note'
import { PromoTrackerMainTable, PromoTrackerStatusChip, PromoTrackerViewTable } from './promo-tracker-tables'
import { type PromoBoard, type PromoTile, readPromoTrackerDraw } from './read-promo-tracker-draw'

const PROVISIONAL_TOOLTIP = 'These promotions aren’t confirmed yet. Their dates and figures can still change.'

type DesktopPromoTrackerBoardProps = {
  readonly draw: unknown
  /** Shown in place of a draw that can't be read. */
  readonly fallback: ReactNode
}

export function DesktopPromoTrackerBoard({ draw, fallback }: DesktopPromoTrackerBoardProps) {
  const read = useMemo(() => readPromoTrackerDraw(draw), [draw])
  // An unreadable draw has no theme either, so the fallback stands without the themed wrapper. A
  // failed tracker that could be read keeps it.
  if (!read) return fallback
  const { theme, brand, tracker } = read
  const ownBrand = shownBrand(theme, brand)
  return (
    <div {...boardThemeProps(theme, brand)} className="@container grid min-w-0 gap-6">
      {ownBrand && <DashboardBrandBand brand={ownBrand} />}
      {'board' in tracker ? (
        <PromoTrackerBoard board={tracker.board} />
      ) : (
        <PromoTrackerBoardFailed message={tracker.message} />
      )}
    </div>
  )
}

function PromoTrackerBoardFailed({ message }: { readonly message: string }) {
  return <DataNote title="Promo tracker" message={message} />
}

function PromoTrackerBoard({ board }: { readonly board: PromoBoard }) {
  // Each kind is both the React key and the case that `Widget` picks. Views `a` and `b` give five
  // widgets. The ids must differ from each other and from the three fixed names: a view called
  // `table` would repeat a key and draw the main table again.
  const kinds = ['header', 'kpis', 'table', ...board.views.map(({ id }) => id)]
  return kinds.map((kind) => <Widget key={kind} widget={{ kind }} board={board} />)
}

type WidgetProps = {
  /** One of the three fixed parts, or the id of a view. */
  readonly widget: { readonly kind: string }
  readonly board: PromoBoard
}

function Widget({ widget, board }: WidgetProps) {
  switch (widget.kind) {
    case 'header':
      return <Header board={board} />
    case 'kpis':
      // The totals are drawn even without tiles, but the second group needs at least one, so that
      // its label never names an empty list.
      return (
        <div className="grid gap-4">
          <KpiTiles label="Tracker totals" tiles={board.kpis} />
          {board.gmvByType.length > 0 && <KpiTiles label="GMV by type" tiles={board.gmvByType} />}
        </div>
      )
    case 'table':
      return <PromoTrackerMainTable table={board.table} />
    default: {
      // An id that no view has gives undefined, which React draws as nothing.
      const view = board.views.find(({ id }) => id === widget.kind)
      return view && <PromoTrackerViewTable view={view} />
    }
  }
}

function Header({ board }: { readonly board: PromoBoard }) {
  // The count is compared with zero below because a bare 0 before `&&` would be printed as text.
  const { header, provisionalCount, kind } = board
  return (
    <div className="flex flex-wrap items-center gap-2 text-secondary">
      <p>{header}</p>
      {provisionalCount > 0 && (
        <PromoTrackerStatusChip status={`${provisionalCount} Provisional`} tooltip={PROVISIONAL_TOOLTIP} />
      )}
      {kind === 'sample' && <span className="tone-amber rounded-tick px-1.5 py-0.5 type-caption">Test data</span>}
    </div>
  )
}

type KpiTilesProps = { readonly label: string; readonly tiles: readonly PromoTile[] }

/**
 * The label names the whole group for screen readers, hence the other name, `term`, for the label
 * of a tile. Ids of tiles must be unique within one group, where they serve as keys.
 */
function KpiTiles({ label, tiles }: KpiTilesProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset is for controls.
    <div role="group" aria-label={label}>
      <dl className="grid grid-cols-2 gap-3.5 @2xl:grid-cols-3 @4xl:grid-cols-5">
        {tiles.map(({ id, label: term, value }) => (
          <div key={id} className="grid min-w-0 gap-1 rounded-card border border-border bg-surface p-4 shadow-card">
            <dt className="text-muted type-caption">{term}</dt>
            <dd className="truncate text-primary type-page tabular-nums" data-tip-cut="">
              {value}
            </dd>
          </div>
        ))}
      </dl>
    </div>
  )
}
