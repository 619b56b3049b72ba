/*
 * Lays out the cockpit: a head with the facing and month controls, tabs for value and people, and
 * a line of sources. Where the address is in use, picks of a facing and a month are written to it;
 * elsewhere the facing is fixed and the month lives in the board's own state. The month feeds only
 * the people tab and its picker, while the value tab draws what was served. The facing decides
 * which tabs and head controls exist, and it changes when new served data comes in, not at the
 * press.
 */
import { Calendar, ChevronDown, TriangleAlert } from 'lucide-react'
import { type ReactNode, useId, useRef, useState } from 'react'
import { SegmentedRadio } from '../../../../renderer/shared/controls/segmented-radio'
import { foundationButtonClassName } from '../../../kit/controls/foundation-button'
import { FoundationEmptyState } from '../../../kit/controls/foundation-surfaces'
import { Tabs } from '../../../kit/controls/tabs'
import { makeIcon } from '../../../kit/icons/make-icon'
import { Menu, MenuItem } from '../../../kit/overlays/menu'
import { useInstantSearchParams } from '../../../runtime/navigation/use-instant-search-params'
import { cockpitHeadOf } from '../../leadership/screen/cockpit/cockpit-titles'
import { CockpitV10People } from '../people/cockpit-people'
import { monthKeyLabel } from '../people/people-copy'
import { CapacityCockpitChip } from '../shared/capacity-cockpit-chip'
import { type CockpitFacing, INTERNAL_FACING } from '../shared/read-cockpit'
import { type CockpitV10MonthState, useCockpitV10MonthParam, useLocalCockpitV10Month } from './cockpit-months'
import {
  COCKPIT_FACING_PARAM,
  COCKPIT_V10_FACING_LABEL,
  COCKPIT_V10_FACINGS,
  COCKPIT_V10_NOT_CONNECTED,
  COCKPIT_V10_SOURCES,
  COCKPIT_V10_SOURCES_LABEL,
  COCKPIT_V10_TABS_LABEL,
  type CockpitV10Tab,
  cockpitV10TabsFor,
  MONTH_PICKER_LABEL,
  MONTH_PICKER_SCOPE,
  MONTH_PICKER_TIP,
} from './cockpit-v10-copy'
import type { CockpitV10Served } from './cockpit-v10-served'
import { CockpitV10Value } from './cockpit-v10-value'

/**
 * Made once, outside the components: a component type created during a render would be new each
 * time, and React would mount it afresh.
 */
const WarningIcon = makeIcon(TriangleAlert)
const CalendarIcon = makeIcon(Calendar)
const DownIcon = makeIcon(ChevronDown)

export type CockpitV10FacingState = {
  /** For whom the payload was served. */
  readonly facing: CockpitFacing
  readonly cockpit: CockpitV10Served
  /** Null where it can't be changed. */
  readonly choose: ((facing: CockpitFacing) => void) | null
}

interface CockpitV10EntryProps {
  readonly title: string
  readonly served: CockpitV10Served
  /** Something answers a changed address. */
  readonly saved: boolean
}

/**
 * The two cases are separate components because hooks can't be called conditionally, so those that
 * use the address run only where a change to it is answered. Without that, a null choose turns the
 * switch into a plain chip.
 */
export function CockpitV10Entry({ title, served, saved }: CockpitV10EntryProps) {
  if (saved) return <SavedCockpitV10 title={title} served={served} />
  return <CockpitV10Board title={title} state={{ facing: served.facing, cockpit: served, choose: null }} />
}

function SavedCockpitV10({ title, served }: Omit<CockpitV10EntryProps, 'saved'>) {
  const state = useCockpitV10Facing(served)
  const month = useCockpitV10MonthParam()
  return <CockpitV10Board title={title} state={state} month={month} />
}

/** The facing that shows stays the served one until the page brings another. */
function useCockpitV10Facing(served: CockpitV10Served): CockpitV10FacingState {
  const { updateSearchParams } = useInstantSearchParams()
  function choose(facing: CockpitFacing) {
    if (facing === served.facing) return
    updateSearchParams((params) => {
      // The default facing has no parameter: "internal" leaves the address without one, and
      // "client" gives facing=client.
      if (facing === INTERNAL_FACING) params.delete(COCKPIT_FACING_PARAM)
      else params.set(COCKPIT_FACING_PARAM, facing)
    })
  }
  return { facing: served.facing, cockpit: served, choose }
}

interface CockpitV10BoardProps {
  readonly title: string
  readonly state: CockpitV10FacingState
  readonly month?: CockpitV10MonthState
}

/** What each client brings in, and how the agency's people did. */
function CockpitV10Board({ title, state, month }: CockpitV10BoardProps) {
  // Called even when a month is handed in, since hooks must run in the same order on each render.
  // Its pick then stays null and isn't used.
  const localMonth = useLocalCockpitV10Month()
  const shownMonth = month ?? localMonth
  return (
    <div data-facing={state.facing} className="grid min-w-0 gap-6">
      <CockpitV10Head title={cockpitHeadOf(title, null).title} state={state} month={shownMonth} />
      <div className="min-w-0">
        <CockpitV10Tabs
          facing={state.facing}
          value={<ValueBody cockpit={state.cockpit} />}
          people={<CockpitV10People month={shownMonth.month} />}
        />
      </div>
      <CockpitV10Sources />
    </div>
  )
}

type CockpitV10HeadProps = Required<CockpitV10BoardProps>

function CockpitV10Head({ title, state, month }: CockpitV10HeadProps) {
  // The month belongs to the people tab, which only the internal facing has, so the picker comes
  // and goes with that facing. The pick itself is kept outside the head and isn't lost when the
  // picker goes.
  return (
    <header className="flex flex-wrap items-center gap-3">
      <h1 className="grow type-page">{title}</h1>
      <FacingSwitch state={state} />
      {state.facing === INTERNAL_FACING && (
        <span className="flex items-center gap-2">
          <span className="text-muted type-caption">{MONTH_PICKER_SCOPE}</span>
          <CockpitV10MonthPicker state={month} />
        </span>
      )}
    </header>
  )
}

function FacingSwitch({ state: { facing, choose } }: { readonly state: CockpitV10FacingState }) {
  if (!choose) {
    // A facing that isn't in the list shows as its raw word instead of an empty chip.
    const label = COCKPIT_V10_FACINGS.find(({ value }) => value === facing)?.label ?? facing
    return <CapacityCockpitChip label={label} />
  }
  return (
    <SegmentedRadio label={COCKPIT_V10_FACING_LABEL} options={COCKPIT_V10_FACINGS} value={facing} onChange={choose} />
  )
}

function CockpitV10MonthPicker({ state }: { readonly state: CockpitV10MonthState }) {
  const { month, options, choose } = state
  const buttonRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const label = monthKeyLabel(month)
  // aria-label replaces the visible text for a screen reader, so it has to repeat the month.
  return (
    <>
      <button
        ref={buttonRef}
        type="button"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        aria-label={`${MONTH_PICKER_LABEL}: ${label}`}
        data-tip={MONTH_PICKER_TIP}
        onClick={() => setIsOpen(!isOpen)}
        className={foundationButtonClassName({ size: 'sm' })}
      >
        <CalendarIcon size={14} />
        {label}
        <DownIcon size={14} />
      </button>
      <Menu
        anchorRef={buttonRef}
        open={isOpen}
        onClose={() => setIsOpen(false)}
        align="end"
        ariaLabel={MONTH_PICKER_LABEL}
        hugContent="narrow"
      >
        {options.map((option) => (
          <MenuItem
            key={option}
            role="menuitemradio"
            checked={option === month}
            showLeadingCheck
            onSelect={() => choose(option)}
          >
            {monthKeyLabel(option)}
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}

interface CockpitV10TabsProps {
  readonly facing: CockpitFacing
  readonly value: ReactNode
  readonly people: ReactNode
}

/** The choice stays while a facing has no such tab, and comes back with it. */
function CockpitV10Tabs({ facing, value, people }: CockpitV10TabsProps) {
  const id = useId()
  const [chosen, setChosen] = useState<CockpitV10Tab>('value')
  // It turns true once and never goes back while the tabs are mounted.
  const [wasPeopleOpened, setWasPeopleOpened] = useState(false)
  const tabs = cockpitV10TabsFor(facing)
  // Until the people tab is first opened its panel is false, which React draws as nothing, so
  // CockpitV10People isn't mounted and runs none of its hooks. Afterwards the content is handed
  // over on each render, also while the other tab is active.
  const panels: Readonly<Record<CockpitV10Tab, ReactNode>> = { value, people: wasPeopleOpened && people }
  function choose(tab: string) {
    // The tab arrives as a plain string; all but "people" count as the value tab, which each
    // facing has.
    setChosen(tab === 'people' ? 'people' : 'value')
    if (tab === 'people') setWasPeopleOpened(true)
  }
  // For example, people chosen under "internal" gives "value" as the activeId under "client",
  // without touching chosen.
  return (
    <Tabs
      ariaLabel={COCKPIT_V10_TABS_LABEL}
      tabs={tabs.map((tab) => ({ id: tab.value, label: tab.label, panel: panels[tab.value] }))}
      activeId={tabs.some((tab) => tab.value === chosen) ? chosen : 'value'}
      onTabChange={choose}
      tabDomId={(tab) => `${id}-tab-${tab}`}
      panelDomId={(tab) => `${id}-panel-${tab}`}
    />
  )
}

function ValueBody({ cockpit }: { readonly cockpit: CockpitV10Served }) {
  // The default turns an undefined channelPeaks into null, the one empty value that
  // CockpitV10Value takes. When the state isn't ready, the served title and message stand alone,
  // and peaks aren't drawn even if some were served.
  const { state, channelPeaks = null } = cockpit
  if (state.status === 'ready') return <CockpitV10Value view={state.view} channelPeaks={channelPeaks} />
  return <FoundationEmptyState icon={<WarningIcon />} title={state.title} description={state.message} />
}

function CockpitV10Sources() {
  // The list is fixed in the copy and isn't part of the served data.
  return (
    <div className="flex flex-wrap items-center gap-2 text-muted type-caption">
      {COCKPIT_V10_SOURCES_LABEL}
      {COCKPIT_V10_SOURCES.map(({ name, connected }) =>
        connected ? (
          <CapacityCockpitChip key={name} label={name} />
        ) : (
          <span key={name} data-source={name} className="flex items-center gap-1">
            <CapacityCockpitChip label={name} tone="derived" />
            {COCKPIT_V10_NOT_CONNECTED}
          </span>
        ),
      )}
    </div>
  )
}
