/*
 * Joins all panels of the board into one page and holds what a reader can change: the assumptions,
 * the mode, the picked plan and whether the drawer is open. The view and the assumptions go into
 * one model, and most panels' figures are derived from that model or straight from the view, each
 * memoised on just what it reads. The chosen plan reaches the cards and the scenarios alone; the
 * other panels keep showing today. Parts that a linked sheet can't fill are listed in the view and
 * are replaced by a note or left out.
 */
import { type ReactNode, useCallback, useDeferredValue, useMemo, useRef, useState } from 'react'
import { SegmentedRadio } from '../../../../renderer/shared/controls/segmented-radio'
import { cx } from '../../../../renderer/shared/cx'
import { foundationButtonClassName } from '../../../kit/controls/foundation-button'
import { CockpitPanel } from '../../leadership/controls/cockpit-panel'
import { clientEconomics } from '../../leadership/pod-economics/client-economics'
import { POD_ECONOMICS_SHEET_COPY } from '../../leadership/pod-economics/pod-economics-sheet-copy'
import { rosterFooter, spareCapacity } from '../../leadership/pod-economics/roster-figures'
import { ASSUMPTIONS_ROOM_CLASS, AssumptionsDrawer } from './assumptions-drawer'
import { BrandByPerson } from './brand-by-person'
import { ClientEconomics } from './client-economics'
import { FixtureBanner, SourcesNote } from './cockpit-notes'
import { KpiRow, MarginWaterfall } from './margin-panels'
import { DEFAULT_PLANNED_SNAPSHOT, type PodEconomicsMode, plannedSnapshot } from './planned-snapshot'
import {
  agentRateNote,
  POD_ECONOMICS_ENTITIES,
  POD_ECONOMICS_ENTITY_COPY,
  POD_ECONOMICS_SECTIONS_COPY,
  POD_ECONOMICS_TITLE,
} from './pod-economics-copy'
import {
  type AssumptionKey,
  editedAssumptionKeys,
  marginWaterfall,
  podEconomicsKpis,
  podEconomicsModel,
  reseedAssumptions,
  revenueAtRisk,
  revenueTarget,
  scenarioRows,
} from './pod-economics-model'
import type { PodEconomicsAssumptions, PodEconomicsView } from './pod-economics-view'
import { RevenueAtRisk, RevenueTarget } from './revenue-panels'
import { ModeSwitch, Scenarios } from './scenarios'
import { SpareCapacity, TalentRoster } from './talent-panels'
import { UnitEconomics } from './unit-economics'

const COPY = POD_ECONOMICS_SECTIONS_COPY
const SHEET_COPY = POD_ECONOMICS_SHEET_COPY

interface PodEconomicsCockpitProps {
  readonly view: PodEconomicsView
  readonly title?: string | undefined
}

/** An agency's month, whose assumptions a reader can change to see what would follow. Nothing of that is sent or kept. */
export function PodEconomicsCockpit({ view, title }: PodEconomicsCockpitProps) {
  const { totals, sheetAgentRate, snapshots, people, brands, goneBrands } = view
  const [assumptions, changeAssumptions] = useAssumptions(view.assumptions)
  const [mode, setMode] = useState<PodEconomicsMode>('today')
  // Kept apart from the mode, so going back to today and then to planned finds the same plan
  // again.
  const [pick, setPick] = useState(DEFAULT_PLANNED_SNAPSHOT)
  const [isDrawerOpen, setIsDrawerOpen] = useState(false)
  const drawerButtonRef = useRef<HTMLButtonElement>(null)

  // Everything computed uses this deferred copy, while the drawer gets `assumptions` itself.
  // Giving the drawer the deferred one would make typing lag behind the figures.
  const counted = useDeferredValue(assumptions) // A typed digit shows at once, and the figures follow.
  const model = useMemo(() => podEconomicsModel(totals, sheetAgentRate, counted), [totals, sheetAgentRate, counted])
  // The result can be a plan other than `pick`: if no snapshot has that id, the first one that
  // isn't live is taken. It is null in today's mode, or when there is no plan at all.
  const planned = useMemo(() => plannedSnapshot(snapshots, mode, pick), [snapshots, mode, pick])
  const steps = useMemo(() => marginWaterfall(model), [model])
  const kpis = useMemo(() => podEconomicsKpis(totals, people, model, planned), [totals, people, model, planned])
  const economics = useMemo(
    () => clientEconomics({ brands, sheetAgentRate, assumptions: counted, model }),
    [brands, sheetAgentRate, counted, model],
  )
  const target = useMemo(() => revenueTarget(model, totals.activeCustomers), [model, totals.activeCustomers])
  const scenarios = useMemo(() => scenarioRows(snapshots, model), [snapshots, model])
  const footer = useMemo(() => rosterFooter(people, model), [people, model])
  const spare = useMemo(() => spareCapacity(people), [people])
  const risk = useMemo(() => revenueAtRisk(view.revenueAtRisk, totals), [view.revenueAtRisk, totals])
  // Names the parts that the sheet can't provide. Each is asked for below where its panel is
  // drawn.
  const gaps = useMemo(() => new Set(view.notFromSheet), [view.notFromSheet])
  // The fallback keeps a selected value defined when no snapshot is live.
  const liveId = snapshots.find(({ live }) => live)?.id ?? 'today'

  const pickScenario = useCallback(
    (id: string) => {
      // The live row stands for today, so picking it changes the mode and leaves `pick` alone.
      // Picking any other row sets both, and React applies the two in one render, so the old plan
      // doesn't flash up in between.
      if (id === liveId) return setMode('today')
      setPick(id)
      setMode('planned')
    },
    [liveId],
  )
  // Focus goes back to the button that opened the drawer, so that keyboard users don't lose their
  // place. The button is mounted whether the drawer is open or not, and its own second click
  // closes through here too.
  function closeDrawer() {
    setIsDrawerOpen(false)
    drawerButtonRef.current?.focus()
  }

  // Without snapshots both the mode switch and the scenarios are left out, so there is no control
  // that leads into a plan. The cards count as planned only if the snapshot isn't live, because
  // `plannedSnapshot` can return a live one whose id equals the pick. The scenarios mark
  // `planned.id` before `pick`: if the pick is "planned" and the only plan has the id "b", the
  // cards show "b", and so "b" has to be the marked row.
  return (
    <div className={cx('@container grid gap-8', isDrawerOpen && ASSUMPTIONS_ROOM_CLASS)}>
      <CockpitHeader workspaceName={view.workspaceName} title={title}>
        {!gaps.has('snapshots') && <ModeSwitch mode={mode} onChange={setMode} />}
        <button
          ref={drawerButtonRef}
          type="button"
          aria-expanded={isDrawerOpen}
          onClick={() => (isDrawerOpen ? closeDrawer() : setIsDrawerOpen(true))}
          className={foundationButtonClassName()}
        >
          {COPY.assumptions}
        </button>
      </CockpitHeader>
      <FixtureBanner dataSource={view.dataSource} drawn={view} />
      <SourcesNote sheetTotals={view.sheetTotals} />
      <MarginWaterfall steps={steps} />
      <KpiRow kpis={kpis} isPlanned={planned !== null && !planned.live} />
      <ClientEconomics economics={economics} goneBrands={goneBrands} fromSheet={gaps.has('strategist')} />
      <TalentRoster people={people} footer={footer} />
      <BrandByPerson brands={brands} people={people} />
      <RevenueTarget
        target={target}
        pricingFloors={view.pricingFloors}
        pricingFloorsNote={gaps.has('pricingFloors') ? SHEET_COPY.pricingFloors : null}
      />
      <div className="grid @4xl:grid-cols-2 items-start gap-8 *:min-w-0">
        <SpareCapacity spare={spare} />
        <RevenueAtRisk risk={risk} note={gaps.has('goneBrands') ? SHEET_COPY.revenueAtRisk : null} />
      </div>
      {gaps.has('unitEconomics') ? (
        <NotFromSheetPanel title={COPY.unitEconomics} region="unit-economics" note={SHEET_COPY.unitEconomics} />
      ) : (
        <UnitEconomics rows={view.unitEconomics} />
      )}
      {gaps.has('snapshots') ? (
        <NotFromSheetPanel title={COPY.scenarios} region="scenarios" note={SHEET_COPY.scenarios} />
      ) : (
        <Scenarios
          rows={scenarios}
          mode={mode}
          selected={mode === 'today' ? liveId : (planned?.id ?? pick)}
          onModeChange={setMode}
          onPick={pickScenario}
        />
      )}
      <AssumptionsDrawer
        open={isDrawerOpen}
        onClose={closeDrawer}
        assumptions={assumptions}
        sheet={view.assumptions}
        onChange={changeAssumptions}
        agentRateNote={agentRateNote(sheetAgentRate, view.dataSource === 'sheet')}
      />
    </div>
  )
}

/** What the person changed stays when the sheet brings others; the rest follows the sheet. */
function useAssumptions(sheet: PodEconomicsAssumptions) {
  // Keeps the values together with the keys that were edited. They are set in one go, so values
  // are never merged by the keys of an earlier change.
  const [tried, setTried] = useState({ values: sheet, edited: new Set<AssumptionKey>() as ReadonlySet<AssumptionKey> })
  // Merged while rendering and not copied into state by an effect, so a new sheet counts in the
  // same render that brings it. With nothing edited, all values follow the sheet.
  const assumptions = useMemo(() => reseedAssumptions(tried.values, sheet, tried.edited), [tried, sheet])
  // The edited keys are worked out afresh on each change, against the sheet as it is at that
  // moment, and aren't added to the earlier ones.
  const change = (values: PodEconomicsAssumptions) => setTried({ values, edited: editedAssumptionKeys(values, sheet) })
  return [assumptions, change] as const
}

interface CockpitHeaderProps {
  readonly workspaceName: string
  readonly title?: string | undefined
  readonly children: ReactNode
}

/**
 * The entity is fixed: the control gets the first option as its value, a reason for being disabled
 * and a handler that does nothing. The default title also applies when a caller passes `undefined`
 * explicitly.
 */
function CockpitHeader({ workspaceName, title = POD_ECONOMICS_TITLE, children }: CockpitHeaderProps) {
  return (
    <header className="flex flex-wrap items-center gap-3">
      <h1 className="min-w-0 grow type-page">{`${workspaceName} · ${title}`}</h1>
      <SegmentedRadio
        label={POD_ECONOMICS_ENTITY_COPY.group}
        options={POD_ECONOMICS_ENTITIES}
        value={POD_ECONOMICS_ENTITIES[0].value}
        onChange={() => {}}
        disabledReason={POD_ECONOMICS_ENTITY_COPY.comingLater}
      />
      {children}
    </header>
  )
}

interface NotFromSheetPanelProps {
  readonly title: string
  readonly region: string
  readonly note: string
}

/**
 * Stands in for a panel that a linked sheet can't fill. It takes that panel's title and region, so
 * the section keeps its place and says why it has no figures.
 */
function NotFromSheetPanel({ title, region, note }: NotFromSheetPanelProps) {
  return (
    <CockpitPanel title={title} region={region}>
      <p className="text-secondary">{note}</p>
    </CockpitPanel>
  )
}
