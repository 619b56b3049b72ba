/*
 * Draws the cockpit panel on how roles and their people stand against the month's targets: a
 * spinner, a failure notice or the full view, depending on one read. The full view turns the
 * opening into a target that says whom to highlight, whether nobody was found and where to scroll.
 * Catalog and sections are tied by a role's place in view.roles: a click hands that number back,
 * and the section is found in the DOM by its data-rp-section mark. Scrolling to an opening needs
 * mounted sections, so it runs in an effect and keeps the last handled seq in a ref.
 */
import { TriangleAlert } from 'lucide-react'
import { useEffect, useMemo, useRef } from 'react'
import { FoundationSpinner } from '../../../kit/controls/foundation-spinner'
import { FoundationEmptyState } from '../../../kit/controls/foundation-surfaces'
import { makeIcon } from '../../../kit/icons/make-icon'
import { CockpitPanel } from '../../leadership/controls/cockpit-panel'
import { CapacityCockpitChip } from '../shared/capacity-cockpit-chip'
import { NO_FIGURE } from '../shared/cockpit-figures'
import type { CockpitFacing } from '../shared/read-cockpit'
import { type FocusTarget, type RolePerformanceOpening, rolePerformanceFocusTarget } from './focus-target'
import {
  capacityDayDriftNote,
  monthChip,
  ROLE_PERFORMANCE_COUNTS_LABEL,
  ROLE_PERFORMANCE_LOADING,
  ROLE_PERFORMANCE_NOT_YET_TRACKABLE,
  ROLE_PERFORMANCE_OPEN_DATA_GAPS,
  ROLE_PERFORMANCE_PANEL,
  ROLE_PERFORMANCE_PERSON_NOBODY,
  ROLE_PERFORMANCE_ROLE_NOBODY,
  ROLE_PERFORMANCE_SOURCE_NOT_RUNNING,
  ROLE_PERFORMANCE_TARGETS_CHIP,
  ROLE_PERFORMANCE_TARGETS_WHY,
} from './role-performance-copy'
import { CapacityCockpitRolePerformanceCatalog, CapacityCockpitRolePerformanceSection } from './role-performance-tables'
import type { RolePerformanceView } from './role-performance-view'
import { useCockpitRolePerformance } from './use-cockpit-role-performance'

const WarningIcon = makeIcon(TriangleAlert)
/**
 * One shared empty set, because the sections memoize their rows on the identity of the highlighted
 * set. A new Set in each render would rebuild the rows of every section.
 */
const NOBODY: ReadonlySet<string> = new Set()

interface CapacityCockpitRolePerformanceProps {
  /**
   * Left out, the hook falls back to the internal facing.
   */
  readonly facing?: CockpitFacing
  /** The row of the value table that the reader came from. */
  readonly opening: RolePerformanceOpening | null
  /**
   * Null when there is no day to compare with; the note about differing days is then left out.
   */
  readonly valueDay: string | null
}

/** How every role and person stands against the month's targets. It is read while the board is open. */
export function CapacityCockpitRolePerformance(props: CapacityCockpitRolePerformanceProps) {
  const read = useCockpitRolePerformance(props.facing)
  if (read.status === 'ready') {
    return <RolePerformanceReady view={read.view} opening={props.opening} valueDay={props.valueDay} />
  }
  // Covers both an answer the server itself marked as unavailable and a failed read, since the
  // hook gives them the same shape. What falls through below is the loading state.
  if (read.status === 'unavailable') return <RolePerformanceUnavailable title={read.title} message={read.message} />
  return (
    <RolePerformancePanel>
      <p className="flex items-center gap-2 text-secondary">
        <FoundationSpinner label={ROLE_PERFORMANCE_LOADING} />
        <span aria-hidden>{ROLE_PERFORMANCE_LOADING}</span>
      </p>
    </RolePerformancePanel>
  )
}

/**
 * Keeps title and region the same in all three states, so callers can set only the aside and the
 * children.
 */
function RolePerformancePanel(props: Pick<Parameters<typeof CockpitPanel>[0], 'aside' | 'children'>) {
  return <CockpitPanel title={ROLE_PERFORMANCE_PANEL} region="role-performance" headingGrows={false} {...props} />
}

function RolePerformanceUnavailable({ title, message }: { readonly title: string; readonly message: string }) {
  return (
    <RolePerformancePanel>
      <FoundationEmptyState icon={<WarningIcon />} title={title} description={message} surface="embedded" />
    </RolePerformancePanel>
  )
}

interface RolePerformanceReadyProps {
  readonly view: RolePerformanceView
  readonly opening: RolePerformanceOpening | null
  readonly valueDay: string | null
}

function RolePerformanceReady({ view, opening, valueDay }: RolePerformanceReadyProps) {
  const sectionsRef = useRef<HTMLDivElement>(null)
  // Memoized because the scroll effect depends on this object. Without an opening it is null, and
  // nothing is highlighted or scrolled to.
  const target = useMemo(() => opening && rolePerformanceFocusTarget(view, opening.focus), [view, opening])
  useScrollToOpening(sectionsRef, opening, target)
  const { peopleNote, roles, salaries } = view
  const otherDay = capacityDayDrift(view, valueDay)

  function openSection(index: number) {
    // The index comes from the catalog row and is the place in view.roles, the same number the
    // section wears as its mark.
    const section = sectionIn(sectionsRef.current, index)
    section?.scrollIntoView({ block: 'start' })
    // The heading has tabIndex -1, so script can focus it and keyboard reading goes on from there.
    // preventScroll keeps the focus call from moving the page again after scrollIntoView has
    // placed the section.
    section?.querySelector<HTMLElement>('h3')?.focus({ preventScroll: true })
  }
  return (
    <RolePerformancePanel aside={<CapacityCockpitRolePerformanceHeader view={view} />}>
      <div className="grid gap-6">
        {(peopleNote || otherDay) && (
          <div className="text-muted type-caption">
            {peopleNote && <p>{peopleNote}</p>}
            {otherDay && valueDay && <p>{capacityDayDriftNote(valueDay, otherDay)}</p>}
          </div>
        )}
        {target?.nobody && (
          <p role="status">
            {opening?.focus.kind === 'person' ? ROLE_PERFORMANCE_PERSON_NOBODY : ROLE_PERFORMANCE_ROLE_NOBODY}
          </p>
        )}
        <CapacityCockpitRolePerformanceCatalog view={view} onOpenSection={openSection} />
        <div ref={sectionsRef} className="grid gap-8">
          {roles.map((role, index) => (
            <CapacityCockpitRolePerformanceSection
              // biome-ignore lint/suspicious/noArrayIndexKey: a section is known by its place.
              key={index}
              {...{ role, index, salaries }}
              highlighted={target?.highlighted ?? NOBODY}
            />
          ))}
        </div>
      </div>
    </RolePerformancePanel>
  )
}

/** The day of this list of people, when it isn't the last day of the value table. */
function capacityDayDrift({ peopleDay }: RolePerformanceView, valueDay: string | null): string | null {
  // With a value day of 2026-03-31 and a people day of 2026-03-28 this gives 2026-03-28, and the
  // note appears. Equal days give null, and so does an unknown day on either side.
  return valueDay !== null && peopleDay !== valueDay ? peopleDay : null
}

/** Once for every opening. Someone whose row isn't drawn yet gets one more frame, and then the section has to do. */
function useScrollToOpening(
  sectionsRef: { readonly current: HTMLElement | null },
  opening: RolePerformanceOpening | null,
  target: FocusTarget | null,
) {
  // Starts at 0, so an opening needs another seq to be scrolled to. The ref lasts as long as the
  // mounted ready view.
  const lastSeq = useRef(0)
  useEffect(() => {
    const sections = sectionsRef.current
    // A new view gives a new target and runs the effect again. Comparing seq keeps that from
    // pulling the reader back to a row already shown; only an opening with another seq scrolls
    // again.
    if (!opening || !target?.scrollTo || !sections || opening.seq === lastSeq.current) return
    const { section, person } = target.scrollTo
    const scroll = (element: HTMLElement | null) => {
      // Marked here and not when the effect starts: if the frame is cancelled before it runs, the
      // opening still counts as unhandled and the next run can try again.
      lastSeq.current = opening.seq
      ;(element ?? sectionIn(sections, section))?.scrollIntoView({ block: 'start' })
    }
    const row = personIn(sections, section, person)
    // A null person means the section itself is the goal, so there is no row to wait for; scroll
    // then gets null and falls back to the section.
    if (row || person === null) return scroll(row)
    const frame = requestAnimationFrame(() => scroll(personIn(sections, section, person)))
    // Drops a waiting frame when the opening or target changes or the panel unmounts, so an
    // outdated target can't scroll later.
    return () => cancelAnimationFrame(frame)
  }, [sectionsRef, opening, target])
}

function sectionIn(sections: HTMLElement | null, index: number): HTMLElement | null {
  return sections?.querySelector<HTMLElement>(`[data-rp-section="${index}"]`) ?? null
}

/** Compares the marks, since a key from outside could break a selector. */
function personIn(sections: HTMLElement, section: number, person: string | null): HTMLElement | null {
  // A section that isn't there yields an empty list, hence null. A null person matches no row
  // either, because rows without a key carry no mark.
  const people = sectionIn(sections, section)?.querySelectorAll<HTMLElement>('[data-rp-person]') ?? []
  return [...people].find(({ dataset }) => dataset.rpPerson === person) ?? null
}

function CapacityCockpitRolePerformanceHeader({ view }: { readonly view: RolePerformanceView }) {
  // The literal keys from as const let view.counts be indexed by key with type checking. A count
  // of 0 is shown as 0; only a null count becomes the no-figure mark.
  const counts = [
    { key: 'notYetTrackable', label: ROLE_PERFORMANCE_NOT_YET_TRACKABLE },
    { key: 'sourceNotRunning', label: ROLE_PERFORMANCE_SOURCE_NOT_RUNNING },
    { key: 'openDataGaps', label: ROLE_PERFORMANCE_OPEN_DATA_GAPS },
  ] as const
  return (
    <>
      <CapacityCockpitChip label={ROLE_PERFORMANCE_TARGETS_CHIP} why={ROLE_PERFORMANCE_TARGETS_WHY} />
      <CapacityCockpitChip label={monthChip(view.month)} />
      <span className="grow" />
      <dl aria-label={ROLE_PERFORMANCE_COUNTS_LABEL} className="flex flex-wrap gap-x-4 text-secondary type-caption">
        {counts.map(({ key, label }) => (
          <div key={key} data-count={key} className="flex gap-1">
            <dt>{label}</dt>
            <dd className="font-semibold text-primary tabular-nums">{view.counts[key] ?? NO_FIGURE}</dd>
          </div>
        ))}
      </dl>
    </>
  )
}
