/*
 * Shows one department's people as a row of radio options and, below it, a card for the chosen one
 * with KPIs by month, churned clients and HR history. The parent owns the choice: a pick goes out
 * through onChoose and comes back as chosen. The span cuts the person's months once, and both the
 * date range in the header and the KPI table use that same slice. The result cells come from
 * KpiResultText, while metTextOf words the row of met counts below them.
 */
import { useEffect, useRef } from 'react'
import { SegmentedRadio } from '../../../../renderer/shared/controls/segmented-radio'
import { NotConnectedCell } from '../shared/cockpit-cells'
import {
  monthKeyLabel,
  monthKeyShort,
  PEOPLE_HR_HISTORY_HEADING,
  PEOPLE_HR_HISTORY_TIP,
  PEOPLE_NO_DATA,
  PEOPLE_NOT_LOADED,
  PEOPLE_REVIEW_KPI_COLUMN,
  PEOPLE_REVIEW_KPIS,
  PEOPLE_REVIEW_MET_ROW,
  PEOPLE_REVIEW_NO_KPIS,
  PEOPLE_REVIEW_PEOPLE_LABEL,
  type PeopleSpan,
  peopleMetText,
  targetText,
} from './people-copy'
import { lastMonths } from './people-months'
import type { PeopleMonth, PeopleReviewPerson } from './people-review-view'
import {
  CockpitV10PeopleChurned,
  CockpitV10PeopleHrFacts,
  KpiResultText,
  MutedLine,
  PERSON_CELL_CLASS,
  PERSON_NUMBER_CLASS,
  PersonSection,
  PersonTable,
} from './person-sections'

interface PeopleReviewPanelProps {
  /** Of one department. */
  readonly people: readonly PeopleReviewPerson[]
  /**
   * Counts months: with a span of 3 and five months on record, the last three of the list get a
   * column.
   */
  readonly span: PeopleSpan
  readonly chosen: string | null
  readonly onChoose: (personId: string) => void
  /** Grows whenever the chosen person's option should take the focus. */
  readonly focusRequest?: number
}

/** One person's months beside each other. */
export function CockpitV10PeopleReview({ people, span, chosen, onChoose, focusRequest = 0 }: PeopleReviewPanelProps) {
  const choiceRef = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // Zero is the default and means that nobody asked, so mounting without a request leaves the
    // focus where it is.
    if (focusRequest === 0) return
    // The lookup waits for a frame and so finds the option that is checked by then. It relies on
    // the role and aria-checked attributes of the options; if they change, nothing is found and
    // the focus stays put without an error.
    const frame = requestAnimationFrame(() => {
      choiceRef.current?.querySelector<HTMLElement>('[role="radio"][aria-checked="true"]')?.focus()
    })
    // A newer request or an unmount drops a frame that hasn't run yet, so no two focus moves wait
    // at once.
    return () => cancelAnimationFrame(frame)
  }, [focusRequest])

  // When chosen is null or names nobody in this list, the first person is shown. The radio row
  // takes its value from this person and not from chosen, so that the checked option and the card
  // agree. onChoose isn't called for the fallback.
  const person = people.find(({ id }) => id === chosen) ?? people[0]
  if (!person) return null
  const months = lastMonths(person.months, span)
  // One month gives the same entry twice, so the range names that month on both sides. Without
  // months both are undefined and the header shows the role alone.
  const [first, last] = [months[0], months.at(-1)]
  return (
    <div data-span={span} className="grid min-w-0 gap-4">
      <div ref={choiceRef} className="overflow-x-auto p-1">
        <SegmentedRadio
          label={PEOPLE_REVIEW_PEOPLE_LABEL}
          options={people.map(({ id, name }) => ({
            value: id,
            label: <span className="whitespace-nowrap">{name}</span>,
          }))}
          value={person.id}
          onChange={onChoose}
        />
      </div>
      <div data-person={person.id} className="grid min-w-0 gap-6 rounded-card border border-border bg-surface p-4">
        <header>
          <h3 className="type-title">{person.name}</h3>
          <p className="text-secondary">
            {person.role}
            {first && last && ` · ${monthKeyLabel(first.month)} to ${monthKeyLabel(last.month)}`}
          </p>
        </header>
        <CockpitV10PeopleHrFacts />
        <PersonSection title={PEOPLE_REVIEW_KPIS} level="h4">
          <PeopleReviewKpiTable person={person} months={months} />
        </PersonSection>
        <CockpitV10PeopleChurned churn={person.churn} level="h4" />
        <PersonSection title={PEOPLE_HR_HISTORY_HEADING} level="h4">
          <NotConnectedCell why={PEOPLE_HR_HISTORY_TIP} />
        </PersonSection>
      </div>
    </div>
  )
}

interface PeopleReviewKpiTableProps {
  readonly person: PeopleReviewPerson
  /** The oldest first. */
  readonly months: readonly PeopleMonth[]
}

function PeopleReviewKpiTable({ person, months }: PeopleReviewKpiTableProps) {
  if (person.kpis.length === 0) return <MutedLine>{PEOPLE_REVIEW_NO_KPIS}</MutedLine>
  // Headers, result cells and the met row all map over this one array, which is what keeps a month
  // in the same column throughout. Filter or reorder the months before they get here, not in one
  // of the maps.
  const headers = months.map(({ month }) => {
    return { key: month, label: monthKeyShort(month), isNumber: true, tip: monthKeyLabel(month) }
  })
  return (
    <div data-months={months.length}>
      <PersonTable label={PEOPLE_REVIEW_KPIS} headers={[{ key: 'kpi', label: PEOPLE_REVIEW_KPI_COLUMN }, ...headers]}>
        {person.kpis.map((kpi) => (
          <tr key={kpi.key}>
            <th scope="row" className={`${PERSON_CELL_CLASS} whitespace-nowrap text-left font-normal`}>
              {kpi.name} <span className="text-muted">{targetText(kpi)}</span>
            </th>
            {months.map((entry) => (
              <td key={entry.month} className={PERSON_NUMBER_CLASS}>
                <KpiResultText entry={entry} kpiKey={kpi.key} />
              </td>
            ))}
          </tr>
        ))}
        <tr className="font-semibold">
          <th scope="row" className={`${PERSON_CELL_CLASS} text-left font-semibold`}>
            {PEOPLE_REVIEW_MET_ROW}
          </th>
          {months.map((entry) => (
            <td key={entry.month} data-review-month={entry.month} className={PERSON_NUMBER_CLASS}>
              {metTextOf(entry)}
            </td>
          ))}
        </tr>
      </PersonTable>
    </div>
  )
}

function metTextOf(entry: PeopleMonth): string {
  if (entry.kind === 'unread') return PEOPLE_NOT_LOADED
  // The kind is tested first because a no_data entry has no counts. A data month with nothing
  // scored also reads as no data, so no "0 of 0" appears; met 3 and scored 4 go on to
  // peopleMetText.
  return entry.kind === 'no_data' || entry.scored === 0 ? PEOPLE_NO_DATA : peopleMetText(entry.met, entry.scored)
}
