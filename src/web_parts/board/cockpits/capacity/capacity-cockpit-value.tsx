/*
 * Builds the value panel in two forms: one with all four figures and a choice of grouping, and one
 * with revenue alone for readers without salaries. The full form keeps the grouping and the margin
 * order as state, derives rows, totals and the targets of clicks from the view, and passes them to
 * the shared table. A click on a row is looked up by its key and handed on as a focus.
 */
import { useCallback, useMemo, useState } from 'react'
import { SegmentedRadio } from '../../../../renderer/shared/controls/segmented-radio'
import { foundationButtonClassName } from '../../../kit/controls/foundation-button'
import { CockpitPanel } from '../../leadership/controls/cockpit-panel'
import { EditTip, inertProps } from '../../leadership/controls/read-only-controls'
import type { ValueRowFocus } from '../role-performance/focus-target'
import { CapacityCockpitChip } from '../shared/capacity-cockpit-chip'
import {
  CAPACITY_COCKPIT_ACTUAL,
  CAPACITY_COCKPIT_ACTUAL_WHY,
  CAPACITY_COCKPIT_DERIVED,
  CAPACITY_COCKPIT_DERIVED_WHY,
  CAPACITY_COCKPIT_GROUPINGS,
  CAPACITY_COCKPIT_MARGIN,
  CAPACITY_COCKPIT_NO_MARGIN_TIP,
  CAPACITY_COCKPIT_REVENUE_NOT_ATTRIBUTED,
  CAPACITY_COCKPIT_REVENUE_ONLY_NOTE,
  GROUPING_LABEL,
  headerOf,
  marginButtonName,
  marginButtonText,
  marginButtonTip,
  marginUnavailableName,
  VALUE_PANEL,
} from './capacity-cockpit-copy'
import { CapacityCockpitTable } from './capacity-cockpit-table'
import type { CapacityCockpitView } from './capacity-cockpit-view'
import {
  ALL_FIGURES,
  type CockpitGrouping,
  type CockpitValueRow,
  cockpitValueRows,
  cockpitValueTotals,
  type MarginOrder,
  REVENUE_ONLY,
  revenueOnlyRows,
  sortByMargin,
  valueRowFocuses,
} from './value-rows'

interface CapacityCockpitValueProps {
  readonly view: CapacityCockpitView
  readonly onOpen?: (focus: ValueRowFocus) => void
}

/** Revenue, labour, profit and margin by client, role or person. */
export function CapacityCockpitValue({ view, onOpen }: CapacityCockpitValueProps) {
  // Grouping and order are kept apart, so an order chosen under Client is still there after a
  // visit to Role or Person, where the margin button can't change it.
  const [grouping, setGrouping] = useState<CockpitGrouping>('client')
  const [order, setOrder] = useState<MarginOrder>('desc')
  // Roles and people have null margins, so for them the sort falls through to labour and the order
  // makes no difference.
  const rows = useMemo(() => sortByMargin(cockpitValueRows(view, grouping), order), [view, grouping, order])
  const totals = useMemo(() => cockpitValueTotals(view, grouping), [view, grouping])
  const focuses = useMemo(() => valueRowFocuses(view), [view])
  // The key holds the row's place in the view, not its place after sorting, so 'person:1' leads to
  // person '2' wherever the row stands in the table. A key without a focus is ignored.
  const openRow = useCallback(
    ({ key }: CockpitValueRow) => {
      const focus = focuses.get(key)
      if (focus) onOpen?.(focus)
    },
    [focuses, onOpen],
  )
  const head = (
    <>
      {grouping === 'client' ? (
        <ActualChip />
      ) : (
        <>
          <CapacityCockpitChip label={CAPACITY_COCKPIT_DERIVED} why={CAPACITY_COCKPIT_DERIVED_WHY} tone="derived" />
          <CapacityCockpitChip label={CAPACITY_COCKPIT_REVENUE_NOT_ATTRIBUTED} tone="derived" />
        </>
      )}
      <span className="grow" />
      <SegmentedRadio
        label={GROUPING_LABEL}
        options={CAPACITY_COCKPIT_GROUPINGS}
        value={grouping}
        onChange={setGrouping}
      />
      <MarginButton grouping={grouping} order={order} onChange={setOrder} />
    </>
  )
  // The map of focuses covers roles and people but no clients, so client rows get no handler and
  // their names stay plain text.
  return (
    <CockpitPanel title={VALUE_PANEL} region="value" aside={head} headingGrows={false}>
      <CapacityCockpitTable
        nameHeader={headerOf(grouping)}
        rows={rows}
        figures={ALL_FIGURES}
        totals={totals}
        onOpenRow={onOpen && grouping !== 'client' ? openRow : undefined}
      />
    </CockpitPanel>
  )
}

function ActualChip() {
  return <CapacityCockpitChip label={CAPACITY_COCKPIT_ACTUAL} why={CAPACITY_COCKPIT_ACTUAL_WHY} />
}

interface MarginButtonProps {
  readonly grouping: CockpitGrouping
  readonly order: MarginOrder
  readonly onChange: (order: MarginOrder) => void
}

/** It keeps its place where there is no margin to sort by, and says why. */
function MarginButton({ grouping, order, onChange }: MarginButtonProps) {
  // Both forms of the button share this look, so it doesn't jump when the grouping changes.
  const look = foundationButtonClassName({ size: 'sm' })
  if (grouping !== 'client') {
    return (
      <EditTip tip={CAPACITY_COCKPIT_NO_MARGIN_TIP}>
        <button
          type="button"
          aria-label={marginUnavailableName(grouping)}
          className={look}
          {...inertProps(CAPACITY_COCKPIT_NO_MARGIN_TIP)}
        >
          {CAPACITY_COCKPIT_MARGIN}
        </button>
      </EditTip>
    )
  }
  return (
    <button
      type="button"
      aria-label={marginButtonName(order)}
      data-tip={marginButtonTip(order)}
      onClick={() => onChange(order === 'desc' ? 'asc' : 'desc')}
      className={look}
    >
      {marginButtonText(order)}
    </button>
  )
}

/** For readers who don't see salaries. */
export function CapacityCockpitRevenueOnly({ view }: { readonly view: CapacityCockpitView }) {
  // The clients stay in the order of the view; there is no margin here to sort by.
  const rows = useMemo(() => revenueOnlyRows(view), [view])
  // The view's tiles may still carry labour, profit and margin, so revenue is picked out by itself
  // and the others are set to null before anything reaches the table.
  const totals = useMemo(() => ({ revenue: view.tiles.revenue, labor: null, profit: null, margin: null }), [view])
  return (
    <CockpitPanel title={VALUE_PANEL} region="value" aside={<ActualChip />} headingGrows={false}>
      <p className="text-muted type-caption">{CAPACITY_COCKPIT_REVENUE_ONLY_NOTE}</p>
      <CapacityCockpitTable nameHeader={headerOf('client')} rows={rows} figures={REVENUE_ONLY} totals={totals} />
    </CockpitPanel>
  )
}
