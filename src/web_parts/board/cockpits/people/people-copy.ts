/*
 * Holds the wording of the people cockpit: headings, notes, column titles and the options of its
 * radios, with small functions that fit a name, count, month or target into a text. Some of the
 * constant lists also give the types of the values that components pass around, so wording and
 * type change together. The rest of the cockpit imports its text from here and decides for itself
 * which one applies.
 */
import { counted } from '../../../../bridge/counted'
import { monthLabel, monthShortName } from '../../contract/board-days'
import { NO_FIGURE } from '../shared/cockpit-figures'
import type { PeopleKpi, PeopleReviewPerson } from './people-review-view'

/**
 * Month formatters under the names that the people components use: the drawer's eyebrow takes the
 * first, the Defcon title the second.
 */
export const monthKeyLabel = monthLabel
export const monthKeyShort = monthShortName

export const PEOPLE_HEADING = 'People'
export const PEOPLE_DEPARTMENT_LABEL = 'Department'
/**
 * Each `value` is compared with a person's department to filter the list, so it must match the
 * data exactly. The `label` is only for display, including in the note for an empty department.
 */
export const PEOPLE_DEPARTMENTS = [
  { value: 'ecom', label: 'E-commerce' },
  { value: 'creative', label: 'Creative' },
  { value: 'operations', label: 'Operations' },
] as const
export const PEOPLE_VIEW_LABEL = 'View'
export const PEOPLE_VIEWS = [
  { value: 'monthly', label: 'Month' },
  { value: 'review', label: 'Review' },
] as const
/**
 * Derived from the options, so it is 'monthly' | 'review' and grows with the list.
 */
export type PeopleViewMode = (typeof PEOPLE_VIEWS)[number]['value']
export const PEOPLE_SPAN_LABEL = 'Months to review'
export const PEOPLE_SPANS = [
  { value: '6', label: '6 months' },
  { value: '12', label: '12 months' },
] as const
/**
 * The numeric side of PEOPLE_SPANS, whose values are text. The cockpit maps '6' to 6 and anything
 * else to 12, so a further span needs a change here, in the options and in that mapping.
 */
export type PeopleSpan = 6 | 12
export const COCKPIT_REVIEW_DEFAULT_SPAN: PeopleSpan = 6

export const PEOPLE_LOADING = 'Loading the people review…'
export const PEOPLE_RETRY = 'Try again'
/**
 * For a review that did load but has unread parts; the people who were read still show below it.
 */
export const PEOPLE_PARTIAL_NOTE = 'Some results couldn’t be read, so this is a part of them.'
export const PEOPLE_REVIEW_FAILED_TITLE = 'Couldn’t load the people review'
export const PEOPLE_REVIEW_NOT_ALLOWED = 'You don’t have access to the people review in this workspace.'
export const PEOPLE_REVIEW_REQUEST_FAILED =
  'It can’t be read here now. Open this dashboard in Vemra on the web to see it.'
/**
 * The message for a page without a query cache, where no request is made.
 */
export const PEOPLE_NO_CACHE = 'It can’t be read on this page. Open this dashboard in Vemra on the web to see it.'
export const PEOPLE_EMPTY_DEPARTMENT_NOTE = 'People show here once the capacity sheet lists them.'
export const peopleEmptyDepartment = (department: string) => `Nobody in ${department}`

export const PEOPLE_DEFCON_SOURCE = 'Client health'
export const PEOPLE_DEFCON_COMPANY = 'Company'
export const PEOPLE_DEFCON_TIP = 'Client health has no connected source yet.'
export const peopleDefconTitle = (month: string) => `Defcon level, ${month}`

export const PEOPLE_HR_TIP = 'HR records aren’t connected yet.'
export const PEOPLE_SLACK_TIP = 'Slack activity isn’t connected yet.'
export const PEOPLE_LTV_TIP = 'Lifetime value isn’t connected yet.'
export const PEOPLE_HR_FACTS_TIP = 'Contracts and reviews aren’t connected yet.'
export const PEOPLE_HR_HISTORY_TIP = 'Earlier roles and reviews aren’t connected yet.'

/**
 * Kept apart from "No data": this one is for a month that is missing or couldn't be read, the
 * other for a month that was read but has nothing scored.
 */
export const PEOPLE_NOT_LOADED = 'Not loaded'
export const PEOPLE_NO_DATA = 'No data'
export const PEOPLE_NOT_SCORED = 'Not scored'
export const PEOPLE_ON_TARGET = 'On target'
export const PEOPLE_BELOW_TARGET = 'Below target'
/**
 * The second number counts the KPIs that were scored, not those the person has: 3 met of 4 scored
 * reads "3 of 4".
 */
export const peopleMetText = (met: number, scored: number) => `${met} of ${scored}`

/**
 * The keys serve as column ids in the monthly table, and PeopleColumn is built from them. A new
 * key here also needs a cell there.
 */
export const PEOPLE_COLUMNS = {
  person: 'Person',
  role: 'Role',
  hr: 'HR',
  slack: 'Slack',
  kpisMet: 'KPIs met',
  assigned: 'Clients',
  retainer: 'Retainer',
  bonus: 'Bonus',
  avgLtv: 'Churned LTV',
  labor: 'Labor cost',
} as const
export type PeopleColumn = keyof typeof PEOPLE_COLUMNS

export const PEOPLE_TILES = { kpisMet: 'KPIs met' }
export const NOT_CONNECTED_TILES = [
  { id: 'hr', label: 'Satisfaction', why: PEOPLE_HR_TIP },
  { id: 'slack', label: 'Slack response', why: PEOPLE_SLACK_TIP },
] as const
export const PEOPLE_TEAM_LABEL = 'Team'
export const peopleTeamCount = (count: number) => counted(count, 'person', 'people')
export const peopleOpenPerson = (name: string) => `Open ${name}`

/**
 * Explains a client list that is unknown, which differs from a known list with nobody in it. The
 * last sentence covers a list that is absent for some other reason than the name match.
 */
export function peopleClientsUnknown(match: PeopleReviewPerson['capacityMatch']): string {
  if (match === 'several') return 'The capacity sheet lists this name more than once, so the clients aren’t known.'
  if (match === 'none') return 'The capacity sheet doesn’t list this person, so the clients aren’t known.'
  return 'The clients aren’t known.'
}

export const PEOPLE_DRAWER_KPIS = 'KPIs'
export const PEOPLE_DRAWER_CLIENTS = 'Clients'
export const PEOPLE_DRAWER_HR = 'HR history'
export const PEOPLE_OPEN_REVIEW = 'Open the review'
export const PEOPLE_DRAWER_KPI_COLUMNS = { kpi: 'KPI', target: 'Target', value: 'Result' }
export const PEOPLE_DRAWER_CLIENT_COLUMNS = {
  client: 'Client',
  retainer: 'Retainer',
  bonus: 'Bonus',
  ltv: 'LTV',
  defcon: 'Defcon',
}
export const PEOPLE_DRAWER_NO_CLIENTS = 'No clients.'
export const PEOPLE_CHURNED_HEADING = 'Churned clients'
export const PEOPLE_CHURNED_COLUMNS = {
  client: 'Client',
  since: 'Since',
  churned: 'Churned',
  months: 'Months',
  ltv: 'LTV',
}
export const PEOPLE_CHURNED_NONE = 'None of their clients has left.'

export const PEOPLE_REVIEW_PEOPLE_LABEL = 'Person'
export const PEOPLE_REVIEW_KPIS = 'KPIs month by month'
export const PEOPLE_REVIEW_NO_KPIS = 'No KPIs.'
export const PEOPLE_REVIEW_KPI_COLUMN = 'KPI'
export const PEOPLE_REVIEW_MET_ROW = 'Met'
export const PEOPLE_HR_HISTORY_HEADING = 'HR history'

/** A KPI's target, or that of one month's result. */
export function peopleTargetText({ target }: Pick<PeopleKpi, 'target'>): string {
  // Only null counts as no target, so a target of 0 is written "0%". The number isn't rounded:
  // 92.5 gives "92.5%".
  return target === null ? NO_FIGURE : `${target}%`
}

/**
 * Empty without a target, so that no stray "target" is left standing alone. A target of 90 gives
 * "target 90%".
 */
export const targetText = (kpi: PeopleKpi) => (kpi.target === null ? '' : `target ${peopleTargetText(kpi)}`)
