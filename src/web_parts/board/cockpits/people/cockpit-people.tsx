/*
 * Shows how one department's people did, as a monthly table or as a review over several months,
 * with a drawer for one person. Control runs from a check for the query cache to a reader that
 * fetches the review, then to a body that picks the loading, unavailable or ready view by the
 * read's status. The ready view owns the choices of department, view, span and person, and hands
 * them down as props. Its children report clicks back through callbacks, so the table, the drawer
 * and the review stay in step.
 */
import { Plug, TriangleAlert, Users } from 'lucide-react'
import { type ReactNode, useMemo, useState } from 'react'
import { SegmentedRadio } from '../../../../renderer/shared/controls/segmented-radio'
import { passFocusOn } from '../../../../renderer/shared/focus/pass-focus-on'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { FoundationSpinner } from '../../../kit/controls/foundation-spinner'
import { FoundationEmptyState } from '../../../kit/controls/foundation-surfaces'
import { makeIcon } from '../../../kit/icons/make-icon'
import { useOptionalAppQueryCache } from '../../../runtime/query/use-app-query'
import { CapacityCockpitRolePerformance } from '../role-performance/role-performance-panel'
import { CapacityCockpitChip } from '../shared/capacity-cockpit-chip'
import { NotConnectedCell } from '../shared/cockpit-cells'
import { INTERNAL_FACING } from '../shared/read-cockpit'
import { useNewYorkMonth } from '../v10/cockpit-months'
import {
  COCKPIT_REVIEW_DEFAULT_SPAN,
  monthKeyShort,
  PEOPLE_DEFCON_COMPANY,
  PEOPLE_DEFCON_SOURCE,
  PEOPLE_DEFCON_TIP,
  PEOPLE_DEPARTMENT_LABEL,
  PEOPLE_DEPARTMENTS,
  PEOPLE_EMPTY_DEPARTMENT_NOTE,
  PEOPLE_HEADING,
  PEOPLE_LOADING,
  PEOPLE_NO_CACHE,
  PEOPLE_PARTIAL_NOTE,
  PEOPLE_RETRY,
  PEOPLE_REVIEW_FAILED_TITLE,
  PEOPLE_SPAN_LABEL,
  PEOPLE_SPANS,
  PEOPLE_VIEW_LABEL,
  PEOPLE_VIEWS,
  type PeopleSpan,
  type PeopleViewMode,
  peopleDefconTitle,
  peopleEmptyDepartment,
} from './people-copy'
import { CockpitV10PeopleDrawer } from './people-drawer'
import { CockpitV10PeopleMonthly } from './people-monthly'
import { CockpitV10PeopleReview } from './people-review-panel'
import type { PeopleReviewView } from './people-review-view'
import { type PeopleReviewRead, useCockpitPeopleReview } from './use-people-review'

/**
 * Made once at module level, so each render uses the same component types. Making them during a
 * render would remount the icons.
 */
const PlugIcon = makeIcon(Plug)
const WarningIcon = makeIcon(TriangleAlert)
const PeopleIcon = makeIcon(Users)

interface MonthProps {
  /** "2026-03". */
  readonly month: string
}

/** How the people of each department did in a month. It is read while the board is open. */
export function CockpitV10People({ month }: MonthProps) {
  // The cache is checked here and the review is read in a child, because a hook can't be called
  // conditionally. The reader, and the query it needs, mount only where there is a cache.
  const cache = useOptionalAppQueryCache()
  if (cache) return <CockpitV10PeopleReader month={month} />
  // `as const` keeps the status and reason as literals, so the object fits the unavailable case of
  // PeopleReviewRead. Its retry is null, which leaves out the button.
  const read = { status: 'unavailable', reason: 'failed', title: PEOPLE_REVIEW_FAILED_TITLE } as const
  return <CockpitV10PeopleBody read={{ ...read, message: PEOPLE_NO_CACHE, retry: null }} month={month} />
}

function CockpitV10PeopleReader({ month }: MonthProps) {
  // The month passed to the hook comes from useNewYorkMonth, not from the `month` prop. The prop
  // only chooses what the body displays, so changing it doesn't change the arguments of this read.
  const read = useCockpitPeopleReview(INTERNAL_FACING, useNewYorkMonth())
  const rolePerformance = <CapacityCockpitRolePerformance opening={null} valueDay={null} facing={INTERNAL_FACING} />
  return <CockpitV10PeopleBody read={read} month={month} rolePerformance={rolePerformance} />
}

interface PeopleBodyProps extends MonthProps {
  readonly read: PeopleReviewRead
  readonly rolePerformance?: ReactNode
}

/**
 * Role performance stands outside the status checks, so it stays on the page while the review
 * loads or fails. Without a query cache none is passed, and nothing shows in its place.
 */
function CockpitV10PeopleBody({ read, month, rolePerformance }: PeopleBodyProps) {
  return (
    <div className="grid min-w-0 gap-8">
      {read.status === 'loading' && (
        <p className="flex items-center gap-2 text-secondary">
          <FoundationSpinner label={PEOPLE_LOADING} />
          <span aria-hidden>{PEOPLE_LOADING}</span>
        </p>
      )}
      {read.status === 'unavailable' && <PeopleUnavailable read={read} />}
      {read.status === 'ready' && <CockpitV10PeopleReady view={read.view} month={month} retry={read.retry} />}
      {rolePerformance}
    </div>
  )
}

/**
 * A source that isn't connected gets the plug icon and no button, even if a retry was given. For
 * other reasons the button appears only when there is a retry to call.
 */
function PeopleUnavailable({ read }: { readonly read: Extract<PeopleReviewRead, { status: 'unavailable' }> }) {
  const { reason, title, message, retry } = read
  const isNotConnected = reason === 'not_connected'
  return (
    <div ref={passFocusOn}>
      <FoundationEmptyState icon={isNotConnected ? <PlugIcon /> : <WarningIcon />} title={title} description={message}>
        {!isNotConnected && retry && <FoundationButton onClick={retry}>{PEOPLE_RETRY}</FoundationButton>}
      </FoundationEmptyState>
    </div>
  )
}

interface PeopleReadyProps extends MonthProps {
  readonly view: PeopleReviewView
  /**
   * Null when there is nothing to call again; the note about a partial read then stands without a
   * button.
   */
  readonly retry: (() => void) | null
}

function CockpitV10PeopleReady({ view, month, retry }: PeopleReadyProps) {
  // These choices live as long as this component. When the read leaves 'ready' the body unmounts
  // it, and the next ready view starts again from e-commerce, monthly and the default span.
  const [department, setDepartment] = useState<string>('ecom')
  const [mode, setMode] = useState<PeopleViewMode>('monthly')
  // Held as a number, while the radio works with text: String(6) selects '6', and choosing '12'
  // stores 12.
  const [span, setSpan] = useState<PeopleSpan>(COCKPIT_REVIEW_DEFAULT_SPAN)
  const [reviewedId, setReviewedId] = useState<string | null>(null)
  // An id rather than a person, looked up in the whole of view.people on each render. The drawer
  // therefore shows the newest data, isn't tied to the chosen department, and closes if the id is
  // no longer found.
  const [openedId, setOpenedId] = useState<string | null>(null)
  // A count rather than a flag, so that asking for the same person twice still changes the prop:
  // the first request makes it 1, the next 2.
  const [focusRequest, setFocusRequest] = useState(0)
  // Memoised so the list keeps its identity between renders. The monthly view's own memos depend
  // on it and would otherwise be recomputed each time the drawer opens or closes.
  const people = useMemo(
    () => view.people.filter((person) => person.department === department),
    [view.people, department],
  )
  const departmentLabel = PEOPLE_DEPARTMENTS.find(({ value }) => value === department)?.label ?? department

  // Moves from the drawer to the review in one batch of updates: the drawer closes, the person is
  // chosen, and the view switches so that the review panel is rendered to receive the focus
  // request.
  function openReview(personId: string) {
    setOpenedId(null)
    setReviewedId(personId)
    setMode('review')
    setFocusRequest(focusRequest + 1)
  }
  return (
    <div data-department={department} data-view={mode} className="grid min-w-0 gap-4">
      <div className="flex flex-wrap items-center gap-3">
        <h2 className="grow type-title">{PEOPLE_HEADING}</h2>
        <SegmentedRadio
          label={PEOPLE_DEPARTMENT_LABEL}
          options={PEOPLE_DEPARTMENTS}
          value={department}
          onChange={setDepartment}
        />
        <SegmentedRadio label={PEOPLE_VIEW_LABEL} options={PEOPLE_VIEWS} value={mode} onChange={setMode} />
        {mode === 'review' && (
          <SegmentedRadio
            label={PEOPLE_SPAN_LABEL}
            options={PEOPLE_SPANS}
            value={String(span)}
            onChange={(chosen) => setSpan(chosen === '6' ? 6 : 12)}
          />
        )}
      </div>
      {view.unread > 0 && (
        <div ref={passFocusOn} className="flex flex-wrap items-center gap-3">
          <p role="status">{PEOPLE_PARTIAL_NOTE}</p>
          {retry && (
            <FoundationButton size="sm" onClick={retry}>
              {PEOPLE_RETRY}
            </FoundationButton>
          )}
        </div>
      )}
      <CockpitV10PeopleDefcon month={month} department={departmentLabel} />
      {people.length === 0 && (
        <FoundationEmptyState
          icon={<PeopleIcon />}
          title={peopleEmptyDepartment(departmentLabel)}
          description={PEOPLE_EMPTY_DEPARTMENT_NOTE}
        />
      )}
      {people.length > 0 && mode === 'monthly' && (
        <CockpitV10PeopleMonthly people={people} month={month} salaries={view.salaries} onOpen={setOpenedId} />
      )}
      {people.length > 0 && mode === 'review' && (
        <CockpitV10PeopleReview
          people={people}
          span={span}
          chosen={reviewedId}
          onChoose={setReviewedId}
          focusRequest={focusRequest}
        />
      )}
      <CockpitV10PeopleDrawer
        person={view.people.find(({ id }) => id === openedId) ?? null}
        month={month}
        onClose={() => setOpenedId(null)}
        onOpenReview={openReview}
      />
    </div>
  )
}

interface PeopleDefconProps extends MonthProps {
  readonly department: string
}

/**
 * Both blocks show a not-connected cell, so this row depends on the month and department alone and
 * appears even when the department has no people. `department` is the label, such as "E-commerce",
 * not the key.
 */
function CockpitV10PeopleDefcon({ month, department }: PeopleDefconProps) {
  return (
    <div data-month={month} className="flex flex-wrap items-center gap-3">
      <span className="type-strong">{peopleDefconTitle(monthKeyShort(month))}</span>
      <CapacityCockpitChip label={PEOPLE_DEFCON_SOURCE} tone="derived" />
      <PeopleDefconBlock label={PEOPLE_DEFCON_COMPANY} />
      <PeopleDefconBlock label={department} />
    </div>
  )
}

function PeopleDefconBlock({ label }: { readonly label: string }) {
  return (
    <span
      data-defcon-block={label}
      className="flex items-center gap-2 rounded-control border border-border bg-surface px-3 py-1.5"
    >
      <span className="type-strong">{label}</span>
      <NotConnectedCell why={PEOPLE_DEFCON_TIP} />
    </span>
  )
}
