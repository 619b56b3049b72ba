/*
 * Draws the side panel for one person in one month: KPI results, current clients, churned clients
 * and the HR parts that have no source yet. The parent owns who is open; this panel only reports a
 * close or a wish to see the review. The month selects the KPI entry through monthEntryOf, and the
 * sections below turn missing data into a muted line or a not-connected cell rather than a zero.
 */
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { Drawer, DrawerBody, DrawerHeader } from '../../../kit/overlays/drawer'
import { CapacityCockpitChip } from '../shared/capacity-cockpit-chip'
import { NotConnectedCell } from '../shared/cockpit-cells'
import { formatCompactUsd } from '../shared/cockpit-figures'
import {
  monthKeyLabel,
  PEOPLE_BELOW_TARGET,
  PEOPLE_DEFCON_TIP,
  PEOPLE_DRAWER_CLIENT_COLUMNS,
  PEOPLE_DRAWER_CLIENTS,
  PEOPLE_DRAWER_HR,
  PEOPLE_DRAWER_KPI_COLUMNS,
  PEOPLE_DRAWER_KPIS,
  PEOPLE_DRAWER_NO_CLIENTS,
  PEOPLE_HR_HISTORY_TIP,
  PEOPLE_LTV_TIP,
  PEOPLE_ON_TARGET,
  PEOPLE_OPEN_REVIEW,
  PEOPLE_REVIEW_NO_KPIS,
  peopleClientsUnknown,
  peopleTargetText,
} from './people-copy'
import { monthEntryOf } from './people-months'
import type { PeopleReviewPerson } from './people-review-view'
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

interface PeopleDrawerProps {
  /** Open while there is somebody. */
  readonly person: PeopleReviewPerson | null
  /**
   * Chooses the KPI results and the month in the eyebrow. The client and churn sections don't take
   * it, so they stay the same from month to month.
   */
  readonly month: string
  readonly onClose: () => void
  readonly onOpenReview: (personId: string) => void
}

/**
 * The Drawer itself stays rendered with `open` false when there is nobody, and only its content is
 * left out. The check on `person` also lets the content use the person's fields without further
 * null checks.
 */
export function CockpitV10PeopleDrawer({ person, month, onClose, onOpenReview }: PeopleDrawerProps) {
  return (
    <Drawer open={person !== null} onClose={onClose}>
      {person && (
        <>
          <DrawerHeader title={person.name} eyebrow={`${person.role} · ${monthKeyLabel(month)}`} />
          <DrawerBody className="grid content-start gap-6">
            <CockpitV10PeopleHrFacts />
            <PersonSection title={PEOPLE_DRAWER_KPIS}>
              <PeopleDrawerKpis person={person} month={month} />
            </PersonSection>
            <PersonSection title={PEOPLE_DRAWER_CLIENTS}>
              <PeopleDrawerClients person={person} />
            </PersonSection>
            <CockpitV10PeopleChurned churn={person.churn} />
            <PersonSection title={PEOPLE_DRAWER_HR}>
              <NotConnectedCell why={PEOPLE_HR_HISTORY_TIP} />
            </PersonSection>
            <div>
              <FoundationButton onClick={() => onOpenReview(person.id)}>{PEOPLE_OPEN_REVIEW}</FoundationButton>
            </div>
          </DrawerBody>
        </>
      )}
    </Drawer>
  )
}

/**
 * The cells of a row are written by hand in this order, so a column added or moved here must be
 * changed in PeopleDrawerKpis too. The status column has no title because its chips speak for
 * themselves.
 */
const KPI_HEADERS = [
  { key: 'kpi', label: PEOPLE_DRAWER_KPI_COLUMNS.kpi },
  { key: 'target', label: PEOPLE_DRAWER_KPI_COLUMNS.target, isNumber: true },
  { key: 'value', label: PEOPLE_DRAWER_KPI_COLUMNS.value, isNumber: true },
  { key: 'status', label: '' },
]

interface PeopleDrawerKpisProps {
  readonly person: PeopleReviewPerson
  readonly month: string
}

/**
 * Rows follow the person's KPIs, not the month's results, so a KPI without a result still has its
 * row.
 */
function PeopleDrawerKpis({ person, month }: PeopleDrawerKpisProps) {
  if (person.kpis.length === 0) return <MutedLine>{PEOPLE_REVIEW_NO_KPIS}</MutedLine>
  const entry = monthEntryOf(person, month)
  // Only an entry of kind 'data' carries results. Any other entry, or none, gives an empty list:
  // the chips disappear and the targets come from the KPIs. KpiResultText gets the entry itself,
  // so it can still tell these cases apart.
  const results = entry?.kind === 'data' ? entry.results : []
  return (
    <PersonTable label={PEOPLE_DRAWER_KPIS} headers={KPI_HEADERS}>
      {person.kpis.map((kpi) => {
        // A result's own target goes before the KPI's: with 85 on the result and 90 on the KPI,
        // the row shows "85%". The KPI's target stands in only when there is no result at all, not
        // when the result's target is null. The chips compare with true and false exactly, so an
        // unjudged result gets neither.
        const result = results.find(({ key }) => key === kpi.key)
        return (
          <tr key={kpi.key}>
            <td className={PERSON_CELL_CLASS}>{kpi.name}</td>
            <td className={PERSON_NUMBER_CLASS}>{peopleTargetText(result ?? kpi)}</td>
            <td className={PERSON_NUMBER_CLASS}>
              <KpiResultText entry={entry} kpiKey={kpi.key} />
            </td>
            <td className={PERSON_CELL_CLASS}>
              {result?.onTarget === true && <CapacityCockpitChip label={PEOPLE_ON_TARGET} tone="good" />}
              {result?.onTarget === false && <CapacityCockpitChip label={PEOPLE_BELOW_TARGET} tone="bad" />}
            </td>
          </tr>
        )
      })}
    </PersonTable>
  )
}

/**
 * Must keep the order of the cells in PeopleDrawerClients. The LTV and Defcon columns hold
 * not-connected cells in each row.
 */
const CLIENT_HEADERS = [
  { key: 'client', label: PEOPLE_DRAWER_CLIENT_COLUMNS.client },
  { key: 'retainer', label: PEOPLE_DRAWER_CLIENT_COLUMNS.retainer, isNumber: true },
  { key: 'bonus', label: PEOPLE_DRAWER_CLIENT_COLUMNS.bonus, isNumber: true },
  { key: 'ltv', label: PEOPLE_DRAWER_CLIENT_COLUMNS.ltv, isNumber: true },
  { key: 'defcon', label: PEOPLE_DRAWER_CLIENT_COLUMNS.defcon, isNumber: true },
]

function PeopleDrawerClients({ person }: { readonly person: PeopleReviewPerson }) {
  const { clients, capacityMatch } = person
  // An unknown list must be told apart from an empty one. Without a list the reason comes from the
  // capacity match; an empty list is a real answer and says that there are no clients.
  if (!clients) return <MutedLine>{peopleClientsUnknown(capacityMatch)}</MutedLine>
  if (clients.length === 0) return <MutedLine>{PEOPLE_DRAWER_NO_CLIENTS}</MutedLine>
  // Each client has its own retainer and bonus here, while the monthly table shows one sum per
  // person. The place in the key keeps two clients of one name apart, as "0 Name" and "1 Name".
  return (
    <PersonTable label={PEOPLE_DRAWER_CLIENTS} headers={CLIENT_HEADERS}>
      {clients.map(({ name, retainer, bonus }, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two clients can have one name.
        <tr key={`${place} ${name}`} data-client={name}>
          <td className={PERSON_CELL_CLASS}>{name}</td>
          <td className={PERSON_NUMBER_CLASS}>{formatCompactUsd(retainer)}</td>
          <td className={PERSON_NUMBER_CLASS}>{formatCompactUsd(bonus)}</td>
          <td className={PERSON_NUMBER_CLASS}>
            <NotConnectedCell why={PEOPLE_LTV_TIP} />
          </td>
          <td className={PERSON_NUMBER_CLASS}>
            <NotConnectedCell why={PEOPLE_DEFCON_TIP} />
          </td>
        </tr>
      ))}
    </PersonTable>
  )
}
