/*
 * Draws the capacity cockpit: a heading with its dates, and under it three tabs for value, role
 * performance and the sales plan. The state comes in as a prop, either ready with a view or
 * unavailable with a title and a message, and the heading, the day of the salaries and the value
 * panel are worked out from it. The tabs own which panel is open. A click on a row of the value
 * table comes back to them through a callback, and they switch to role performance and hand it
 * that row's focus.
 */
import { ChartColumn, TriangleAlert } from 'lucide-react'
import { type ReactNode, useCallback, useId, useState } from 'react'
import { FoundationEmptyState } from '../../../kit/controls/foundation-surfaces'
import { Tabs } from '../../../kit/controls/tabs'
import { makeIcon } from '../../../kit/icons/make-icon'
import { CockpitShell } from '../../leadership/screen/cockpit/cockpit-shell'
import { cockpitHeadOf } from '../../leadership/screen/cockpit/cockpit-titles'
import type { RolePerformanceOpening, ValueRowFocus } from '../role-performance/focus-target'
import { CapacityCockpitRolePerformance } from '../role-performance/role-performance-panel'
import { CapacityCockpitChip } from '../shared/capacity-cockpit-chip'
import { formatCompactUsd, formatMargin } from '../shared/cockpit-figures'
import { CockpitTile } from '../shared/cockpit-tile'
import {
  CAPACITY_COCKPIT_COLUMNS,
  COCKPIT_V6_TABS,
  COCKPIT_V6_TABS_LABEL,
  type CockpitV6Tab,
  capacityCockpitSourceLine,
  SALES_PLAN_NOTE,
  SALES_PLAN_TITLE,
} from './capacity-cockpit-copy'
import { CapacityCockpitRevenueOnly, CapacityCockpitValue } from './capacity-cockpit-value'
import type { CapacityCockpitState, CapacityCockpitView } from './capacity-cockpit-view'

const ChartIcon = makeIcon(ChartColumn)
const WarningIcon = makeIcon(TriangleAlert)

interface CapacityCockpitBoardProps {
  readonly title: string
  readonly tag: string | null
  readonly cockpit: CapacityCockpitState
}

/** An agency's book over some days: what each client, role and person brings in and costs. */
export function CapacityCockpitBoard({ title, tag, cockpit }: CapacityCockpitBoardProps) {
  // An unavailable cockpit has no view, so there is no range, the heading goes without its line,
  // and role performance gets no day.
  const range = cockpit.status === 'ready' ? cockpit.view.range : null
  const showsSalaries = cockpit.status === 'ready' && cockpit.view.salaries === 'shown'
  return (
    <div data-cockpit-status={cockpit.status} className="grid min-w-0 gap-6">
      <CapacityCockpitHead
        {...cockpitHeadOf(title, tag)}
        line={range && capacityCockpitSourceLine(range.startDate, range.endDate)}
      />
      <CockpitShell>
        <CapacityCockpitTabs
          value={(onOpen) => <CapacityCockpitBody cockpit={cockpit} onOpen={onOpen} />}
          valueDay={range && showsSalaries ? range.endDate.slice(0, 10) : null}
        />
      </CockpitShell>
    </div>
  )
}

interface CapacityCockpitHeadProps {
  readonly title: string
  readonly tag: string | null
  readonly line: string | null
}

function CapacityCockpitHead({ title, tag, line }: CapacityCockpitHeadProps) {
  return (
    <header>
      <div className="flex flex-wrap items-center gap-2">
        <h1 className="type-page">{title}</h1>
        {tag !== null && <CapacityCockpitChip label={tag} />}
      </div>
      {line !== null && <p className="mt-1 text-muted type-caption">{line}</p>}
    </header>
  )
}

/**
 * The value panel comes as a function, not as finished markup, because the callback that opens a
 * row is made inside the tabs, where their state lives.
 */
interface CapacityCockpitTabsProps {
  readonly value: (onOpen: (focus: ValueRowFocus) => void) => ReactNode
  /** The day of the salaries in the value table. */
  readonly valueDay: string | null
}

type TabsState = {
  readonly tab: CockpitV6Tab
  /** From then on role performance stays mounted, and isn't read again. */
  readonly wasOpened: boolean
  /**
   * Null when role performance was reached by its tab, so that no row is singled out.
   */
  readonly opening: RolePerformanceOpening | null
  /** Every opening has a new number, also the second one of a row. */
  readonly seq: number
}

/**
 * Tab, opening and counter share one state object, so a click on a row changes them in a single
 * update and no render sees a new tab with an old opening.
 */
function CapacityCockpitTabs({ value, valueDay }: CapacityCockpitTabsProps) {
  const id = useId()
  const [state, setState] = useState<TabsState>({ tab: 'value', wasOpened: false, opening: null, seq: 0 })
  // Takes the plain string from the tab bar and looks it up among the known tabs, which also gives
  // it its type. An unknown id, or the tab that is open already, changes nothing. Another tab
  // drops the opening, so coming back to role performance later doesn't single out the old row
  // again.
  function choose(chosen: string) {
    const tab = COCKPIT_V6_TABS.find((known) => known.value === chosen)?.value
    if (!tab || tab === state.tab) return
    // The spread keeps seq, so numbering goes on after a change of tab: openings 1 and 2 are
    // followed by 3, not by another 1.
    setState({ ...state, tab, opening: null, wasOpened: state.wasOpened || tab === 'rolePerformance' })
  }
  // The updater reads the latest seq, so the callback needs no dependencies and stays the same
  // function, which keeps the memoised row handler and columns below it stable. The first click
  // takes seq from 0 to 1; a second click on the same row gives 2, and so a new opening with an
  // equal focus.
  const open = useCallback((focus: ValueRowFocus) => {
    setState(({ seq }) => {
      const next = seq + 1
      return { tab: 'rolePerformance', wasOpened: true, opening: { focus, seq: next }, seq: next }
    })
  }, [])
  // While wasOpened is false the role performance entry is false, which React draws as nothing, so
  // its component doesn't mount before the first opening.
  const panels: Readonly<Record<CockpitV6Tab, ReactNode>> = {
    value: value(open),
    rolePerformance: state.wasOpened && <CapacityCockpitRolePerformance opening={state.opening} valueDay={valueDay} />,
    salesPlan: <FoundationEmptyState icon={<ChartIcon />} title={SALES_PLAN_TITLE} description={SALES_PLAN_NOTE} />,
  }
  return (
    <Tabs
      ariaLabel={COCKPIT_V6_TABS_LABEL}
      tabs={COCKPIT_V6_TABS.map((tab) => ({ id: tab.value, label: tab.label, panel: panels[tab.value] }))}
      activeId={state.tab}
      onTabChange={choose}
      tabDomId={(tab) => `${id}-tab-${tab}`}
      panelDomId={(tab) => `${id}-panel-${tab}`}
    />
  )
}

interface CapacityCockpitBodyProps {
  readonly cockpit: CapacityCockpitState
  readonly onOpen: (focus: ValueRowFocus) => void
}

function CapacityCockpitBody({ cockpit, onOpen }: CapacityCockpitBodyProps) {
  // Replaces the content of the value panel alone; the heading and the tab bar stay. Returning
  // here also narrows the type, so the view can be read below.
  if (cockpit.status === 'unavailable') {
    return <FoundationEmptyState icon={<WarningIcon />} title={cockpit.title} description={cockpit.message} />
  }
  const { view } = cockpit
  return (
    <div className="grid gap-6">
      <CapacityCockpitTiles view={view} />
      {view.salaries === 'shown' ? (
        <CapacityCockpitValue view={view} onOpen={onOpen} />
      ) : (
        <CapacityCockpitRevenueOnly view={view} />
      )}
    </div>
  )
}

/**
 * With salaries hidden the list ends after revenue, so the other tiles are left out and not shown
 * blank. Each key is also the index into the column labels, and "as const" keeps it a literal type
 * that fits there.
 */
function capacityCockpitTilesOf({ tiles, salaries }: CapacityCockpitView) {
  const revenue = { key: 'revenue', text: formatCompactUsd(tiles.revenue) } as const
  if (salaries === 'hidden') return [revenue]
  return [
    revenue,
    { key: 'labor', text: formatCompactUsd(tiles.labor) },
    { key: 'profit', text: formatCompactUsd(tiles.profit) },
    { key: 'margin', text: formatMargin(tiles.margin) },
  ] as const
}

function CapacityCockpitTiles({ view }: { readonly view: CapacityCockpitView }) {
  return (
    <div className="@container">
      <div className="grid @3xl:grid-cols-4 @lg:grid-cols-2 gap-3">
        {capacityCockpitTilesOf(view).map(({ key, text }) => (
          <CockpitTile key={key} id={key} label={CAPACITY_COCKPIT_COLUMNS[key]} figure={text} />
        ))}
      </div>
    </div>
  )
}
