/*
 * Shows one department's month as a row of tiles above a table with one row per person and a team
 * row. The column list is built from keys, and one function turns a key and a person into a cell.
 * KPI figures come from the month's entry, while clients, churn and labor come straight from the
 * person. Unknown, empty and unconnected values each get their own mark, so that none of them
 * passes for a zero.
 */
import { type ReactNode, useMemo } from 'react'
import { useLatest } from '../../../../renderer/shared/use-latest'
import { Table } from '../../../data-table/table'
import type { TableColumn } from '../../../data-table/table-model'
import { sumKnown } from '../../leadership/model/arithmetic'
import { CockpitMoneyCell, MutedMark, NotConnectedCell } from '../shared/cockpit-cells'
import {
  NOT_CONNECTED_TILES,
  PEOPLE_COLUMNS,
  PEOPLE_HR_TIP,
  PEOPLE_LTV_TIP,
  PEOPLE_NO_DATA,
  PEOPLE_NOT_LOADED,
  PEOPLE_SLACK_TIP,
  PEOPLE_TEAM_LABEL,
  PEOPLE_TILES,
  type PeopleColumn,
  peopleClientsUnknown,
  peopleMetText,
  peopleOpenPerson,
  peopleTeamCount,
} from './people-copy'
import { monthEntryOf, monthUnread, teamClientTotals, teamKpisMet } from './people-months'
import type { PeopleReviewPerson } from './people-review-view'

const TABLE_MAX_HEIGHT_PX = 560
/**
 * The order of the columns from left to right; labor is added at the end when salaries may show.
 */
const BASE_COLUMNS = ['person', 'role', 'hr', 'slack', 'kpisMet', 'assigned', 'retainer', 'bonus', 'avgLtv'] as const
/**
 * Looked up by key only, so labor can be listed even while its column is left out.
 */
const RIGHT_ALIGNED: ReadonlySet<PeopleColumn> = new Set([
  ...(['kpisMet', 'assigned', 'retainer', 'bonus', 'avgLtv', 'labor'] as const),
])

interface PeopleMonthlyProps {
  /** Of one department. */
  readonly people: readonly PeopleReviewPerson[]
  readonly month: string
  /**
   * Only the exact value 'shown' adds the labor column. Null or any other text leaves it out.
   */
  readonly salaries: string | null
  readonly onOpen: (personId: string) => void
}

export function CockpitV10PeopleMonthly({ people, month, salaries, onOpen }: PeopleMonthlyProps) {
  // The cells read the newest handler when clicked, so the columns needn't be rebuilt when a
  // parent passes a new onOpen on each render.
  const latestOpen = useLatest(onOpen)
  const columns = useMemo(() => {
    const keys: readonly PeopleColumn[] = salaries === 'shown' ? [...BASE_COLUMNS, 'labor'] : BASE_COLUMNS
    return keys.map((key): TableColumn<PeopleReviewPerson> => {
      const cell = (person: PeopleReviewPerson) =>
        peopleMonthlyCellOf(key, person, month, (id) => latestOpen.current(id))
      // The person cell holds a button that calls onOpen itself, while the whole row can be
      // activated too. That is why this column alone sets ownsClicks.
      const isPerson = key === 'person'
      return {
        ...{ key, cell, header: PEOPLE_COLUMNS[key], align: RIGHT_ALIGNED.has(key) ? 'right' : 'left' },
        ...(isPerson && { ownsClicks: true, width: '180px' }),
      }
    })
  }, [salaries, month, latestOpen])
  // The team row puts the headcount under the role column. When teamClientTotals gives nothing,
  // the three client cells are left out rather than shown as zero. KPIs have no cell here because
  // their team figure stands in a tile above.
  const summaryRow = useMemo(() => {
    const totals = teamClientTotals(people)
    const cells: Partial<Record<PeopleColumn, ReactNode>> = {
      role: peopleTeamCount(people.length),
      hr: <NotConnectedCell why={PEOPLE_HR_TIP} />,
      slack: <NotConnectedCell why={PEOPLE_SLACK_TIP} />,
      ...(totals && {
        assigned: totals.clients,
        retainer: <CockpitMoneyCell value={totals.retainer} />,
        bonus: <CockpitMoneyCell value={totals.bonus} />,
      }),
    }
    return { label: PEOPLE_TEAM_LABEL, cells, className: 'font-semibold' }
  }, [people])
  return (
    <div data-month={month} className="grid gap-4">
      <CockpitV10PeopleTiles people={people} month={month} />
      <div className="overflow-hidden rounded-card border border-border">
        <Table
          ariaLabel={PEOPLE_COLUMNS.person}
          data={people}
          columns={columns}
          getRowId={({ id }) => id}
          onRowActivate={onOpen}
          minColumnWidth={112}
          maxHeight={TABLE_MAX_HEIGHT_PX}
          trailingFiller={false}
          stickyLeadColumn
          summaryRow={summaryRow}
        />
      </div>
    </div>
  )
}

function peopleMonthlyCellOf(
  key: PeopleColumn,
  person: PeopleReviewPerson,
  month: string,
  onOpen: (personId: string) => void,
): ReactNode {
  const { id, name, clients, churn } = person
  // Unknown and empty client lists both end in a muted mark, so a person without clients doesn't
  // seem to have a retainer of $0. The reason for an unknown list is given once, in the 'assigned'
  // column.
  const sumOf = (amount: 'retainer' | 'bonus') =>
    clients?.length ? <CockpitMoneyCell value={sumKnown(clients.map((client) => client[amount]))} /> : <MutedMark />
  switch (key) {
    case 'person':
      return (
        <button
          type="button"
          aria-label={peopleOpenPerson(name)}
          onClick={() => onOpen(id)}
          className="max-w-full truncate rounded-tick text-left type-strong hover:underline"
        >
          {name}
        </button>
      )
    case 'role':
      return person.role
    case 'hr':
      return <NotConnectedCell why={PEOPLE_HR_TIP} />
    case 'slack':
      return <NotConnectedCell why={PEOPLE_SLACK_TIP} />
    case 'kpisMet':
      return <KpisMetText person={person} month={month} />
    case 'assigned':
      // Says why the clients are unknown. For a known list, a length of 0 is falsy and becomes the
      // muted mark, while 3 is shown as it is.
      if (!clients) return <MutedMark why={peopleClientsUnknown(person.capacityMatch)} />
      return clients.length || <MutedMark />
    case 'retainer':
    case 'bonus':
      return sumOf(key)
    case 'avgLtv':
      // No churn record at all means that the source isn't connected. A record whose average is
      // null is connected but has no figure, so it gets the plain mark.
      if (!churn) return <NotConnectedCell why={PEOPLE_LTV_TIP} />
      return churn.averageLtv === null ? <MutedMark /> : <CockpitMoneyCell value={churn.averageLtv} />
    // Stands for 'labor', the one column without a case of its own. A new column needs a case
    // above, or it would show the labor cost.
    default:
      // The type check covers both null and a missing field, yet lets a labor cost of 0 through as
      // money.
      return typeof person.labor === 'number' ? <CockpitMoneyCell value={person.labor} /> : <MutedMark />
  }
}

interface PersonMonthProps {
  readonly person: PeopleReviewPerson
  readonly month: string
}

function KpisMetText({ person, month }: PersonMonthProps) {
  const entry = monthEntryOf(person, month)
  // The order matters: `scored` and `met` can be read only once the other kinds are ruled out. A
  // month with nothing scored counts as no data, which avoids "0 of 0"; 3 met of 4 scored gives "3
  // of 4".
  if (!entry || entry.kind === 'unread') return <span className="text-muted">{PEOPLE_NOT_LOADED}</span>
  if (entry.kind === 'no_data' || entry.scored === 0) return <span className="text-muted">{PEOPLE_NO_DATA}</span>
  return <span className="tabular-nums">{peopleMetText(entry.met, entry.scored)}</span>
}

type PeopleTilesProps = Pick<PeopleMonthlyProps, 'people' | 'month'>

function CockpitV10PeopleTiles({ people, month }: PeopleTilesProps) {
  const result = useMemo(() => teamKpisMet(people, month), [people, month])
  // Matters only when there is no team result: it decides whether the tile says that the month
  // wasn't loaded or that it has no data.
  const isUnread = useMemo(() => monthUnread(people, month), [people, month])
  return (
    <div className="@container">
      <div className="grid @lg:grid-cols-3 gap-3">
        <PeopleTile id="kpisMet" label={PEOPLE_TILES.kpisMet}>
          {result ? (
            <span className="tabular-nums type-page">{peopleMetText(result.met, result.scored)}</span>
          ) : (
            <span className="text-muted">{isUnread ? PEOPLE_NOT_LOADED : PEOPLE_NO_DATA}</span>
          )}
        </PeopleTile>
        {NOT_CONNECTED_TILES.map(({ id, label, why }) => (
          <PeopleTile key={id} id={id} label={label}>
            <NotConnectedCell why={why} />
          </PeopleTile>
        ))}
      </div>
    </div>
  )
}

interface PeopleTileProps {
  readonly id: string
  readonly label: string
  readonly children: ReactNode
}

/**
 * `id` only marks the element as data-tile, while the caller supplies the content, so figures and
 * not-connected cells share one frame.
 */
function PeopleTile({ id, label, children }: PeopleTileProps) {
  return (
    <div data-tile={id} className="rounded-card border border-border bg-surface p-4">
      <div className="mb-1 text-muted type-caption">{label}</div>
      {children}
    </div>
  )
}
