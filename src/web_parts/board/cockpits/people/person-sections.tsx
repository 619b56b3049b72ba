/*
 * Draws the titled sections, tables and result cells for one person's figures. PersonTable
 * supplies the scroller, the head and the body element, so callers pass bare rows whose cells
 * follow the order of the headers. Gaps are told apart throughout: a source that isn't connected,
 * a month that isn't loaded, a KPI that wasn't scored and a figure that is absent each have their
 * own text.
 */
import type { ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { NotConnectedCell } from '../shared/cockpit-cells'
import { formatCompactUsd, NO_FIGURE } from '../shared/cockpit-figures'
import { TableScroller } from '../shared/table-scroller'
import {
  monthKeyLabel,
  PEOPLE_CHURNED_COLUMNS,
  PEOPLE_CHURNED_HEADING,
  PEOPLE_CHURNED_NONE,
  PEOPLE_HR_FACTS_TIP,
  PEOPLE_LTV_TIP,
  PEOPLE_NO_DATA,
  PEOPLE_NOT_LOADED,
  PEOPLE_NOT_SCORED,
} from './people-copy'
import type { PeopleChurn, PeopleMonth } from './people-review-view'

// What the drawer and the review both show of one person.

export const PERSON_CELL_CLASS = 'border-divider border-t px-2 py-2 align-top'
/**
 * Equal digit widths and right alignment let the figures of a column stand digit under digit.
 */
export const PERSON_NUMBER_CLASS = cx(PERSON_CELL_CLASS, 'text-right tabular-nums')
const HEAD_CLASS = 'px-2 py-2 text-secondary type-label'

/**
 * Labels only: each of them gets the same not-connected cell as its value, and the key goes out as
 * data-hr-item.
 */
const ITEMS = [
  { key: 'started', label: 'Started' },
  { key: 'contract', label: 'Contract' },
  { key: 'lastReview', label: 'Last review' },
] as const

/**
 * The key must be unique within one table. isNumber aligns the head alone; the caller gives the
 * cells below it PERSON_NUMBER_CLASS to match.
 */
type PersonTableHeader = {
  readonly key: string
  readonly label: string
  readonly isNumber?: boolean
  readonly tip?: string
}

interface PersonTableProps {
  readonly label: string
  readonly headers: readonly PersonTableHeader[]
  /** The rows. */
  readonly children: ReactNode
}

export function PersonTable({ label, headers, children }: PersonTableProps) {
  return (
    <TableScroller>
      <table aria-label={label} className="w-full">
        <thead>
          <tr>
            {headers.map(({ key, label: header, isNumber, tip }) => {
              const className = cx(HEAD_CLASS, isNumber ? 'text-right' : 'text-left')
              // A column without a label gets a plain cell, because an empty header cell would
              // leave a screen reader with a column header that has no name.
              return header === '' ? (
                <td key={key} />
              ) : (
                <th key={key} scope="col" data-tip={tip} className={className}>
                  {header}
                </th>
              )
            })}
          </tr>
        </thead>
        <tbody>{children}</tbody>
      </table>
    </TableScroller>
  )
}

interface PersonSectionProps {
  readonly title: string
  readonly level?: 'h3' | 'h4'
  readonly children: ReactNode
}

/**
 * The level is renamed with a capital because JSX takes a lowercase name for an HTML tag and would
 * render a literal level element.
 */
export function PersonSection({ title, level: Heading = 'h3', children }: PersonSectionProps) {
  return (
    <section className="min-w-0">
      <Heading className="mb-1 type-heading">{title}</Heading>
      {children}
    </section>
  )
}

export function MutedLine({ children }: { readonly children: string }) {
  return <p className="text-muted">{children}</p>
}

export function CockpitV10PeopleHrFacts() {
  return (
    <dl className="flex flex-wrap gap-x-8 gap-y-2">
      {ITEMS.map(({ key, label }) => (
        <div key={key} data-hr-item={key}>
          <dt className="text-muted type-caption">{label}</dt>
          <dd>
            <NotConnectedCell why={PEOPLE_HR_FACTS_TIP} />
          </dd>
        </div>
      ))}
    </dl>
  )
}

interface PeopleChurnedProps {
  readonly churn: PeopleChurn | null
  readonly level?: 'h3' | 'h4'
}

/**
 * Exactly one of the three lines renders: null churn is not connected, an empty list says that
 * nobody churned, and a filled list gets the table. With null churn the second test compares
 * undefined to 0 and stays false.
 */
export function CockpitV10PeopleChurned({ churn, level = 'h3' }: PeopleChurnedProps) {
  return (
    <PersonSection title={PEOPLE_CHURNED_HEADING} level={level}>
      {!churn && <NotConnectedCell why={PEOPLE_LTV_TIP} />}
      {churn?.clients.length === 0 && <MutedLine>{PEOPLE_CHURNED_NONE}</MutedLine>}
      {churn && churn.clients.length > 0 && <ChurnedClients clients={churn.clients} />}
    </PersonSection>
  )
}

/**
 * The order is that of the cells in ChurnedClients; a column moved here has to move there too.
 */
const CHURNED_HEADERS = [
  { key: 'client', label: PEOPLE_CHURNED_COLUMNS.client },
  { key: 'since', label: PEOPLE_CHURNED_COLUMNS.since },
  { key: 'churned', label: PEOPLE_CHURNED_COLUMNS.churned },
  { key: 'months', label: PEOPLE_CHURNED_COLUMNS.months, isNumber: true },
  { key: 'ltv', label: PEOPLE_CHURNED_COLUMNS.ltv, isNumber: true },
]

/**
 * Name and churn month form the row key together, so a client who left in two different months
 * keeps two rows. A month count of 0 is printed as 0; only a null one becomes NO_FIGURE.
 */
function ChurnedClients({ clients }: Pick<PeopleChurn, 'clients'>) {
  return (
    <PersonTable label={PEOPLE_CHURNED_HEADING} headers={CHURNED_HEADERS}>
      {clients.map(({ name, startMonth, churnMonth, months, ltv }) => (
        <tr key={`${name} ${churnMonth}`} data-churned={name}>
          <td className={PERSON_CELL_CLASS}>{name}</td>
          <td className={PERSON_CELL_CLASS}>{startMonth === null ? NO_FIGURE : monthKeyLabel(startMonth)}</td>
          <td className={PERSON_CELL_CLASS}>{monthKeyLabel(churnMonth)}</td>
          <td className={PERSON_NUMBER_CLASS}>{months ?? NO_FIGURE}</td>
          <td className={PERSON_NUMBER_CLASS}>{formatCompactUsd(ltv)}</td>
        </tr>
      ))}
    </PersonTable>
  )
}

interface KpiResultTextProps {
  /**
   * Undefined when the person has no entry for the month, which reads the same as an unread one.
   */
  readonly entry: PeopleMonth | undefined
  readonly kpiKey: string
}

export function KpiResultText({ entry, kpiKey }: KpiResultTextProps) {
  if (!entry || entry.kind === 'unread') return <span className="text-muted">{PEOPLE_NOT_LOADED}</span>
  // A no_data month has no results to search, so it leaves result undefined and falls through to
  // the no-data text.
  const result = entry.kind === 'data' ? entry.results.find(({ key }) => key === kpiKey) : undefined
  // Has to come before the percent test: an unscored result with a null percent would otherwise
  // read as no data.
  if (result?.notScored) return <span className="text-muted">{PEOPLE_NOT_SCORED}</span>
  if (!result || result.percent === null) return <span className="text-muted">{PEOPLE_NO_DATA}</span>
  // 85 with onTarget false shows "85%" in the destructive colour; with onTarget true or missing it
  // stays plain.
  return <span className={cx(result.onTarget === false && 'text-destructive')}>{result.percent}%</span>
}
