/*
 * Holds the wording of the role performance dashboard and turns its figures into text. Targets and
 * cells go through one amount formatter, so a number reads alike in both. The status chips of a
 * role are also the source of its summary line, which keeps the two in step in wording, order and
 * what they leave out.
 */
import { counted } from '../../../../bridge/counted'
import { monthLabel } from '../../contract/board-days'
import { formatMetricValue } from '../../contract/figure-format'
import { shortUtcMonthDay } from '../../series/weeks/calendar-days'
import type { CockpitChipTone } from '../shared/capacity-cockpit-chip'
import { NO_FIGURE } from '../shared/cockpit-figures'
import type {
  RolePerformanceCell,
  RolePerformanceKpi,
  RolePerformancePerson,
  RolePerformanceSummary,
  RolePerformanceUnit,
} from './role-performance-view'

export const ROLE_PERFORMANCE_PANEL = 'Role performance'
export const ROLE_PERFORMANCE_LOADING = 'Loading role performance…'

export const ROLE_PERFORMANCE_READ_FAILED_TITLE = 'Couldn’t load role performance'
export const ROLE_PERFORMANCE_NOT_ALLOWED = 'You don’t have access to role performance in this workspace.'
export const ROLE_PERFORMANCE_OTHER_WORKSPACE =
  'You switched to another workspace. Open this dashboard again to see its figures.'
export const ROLE_PERFORMANCE_REQUEST_FAILED =
  'It can’t be read here now. Open this dashboard in Vemra on the web to see it.'
export const ROLE_PERFORMANCE_NETWORK_FAILED = 'No answer came. Check your connection, then open this dashboard again.'
export const ROLE_PERFORMANCE_UNEXPECTED_ANSWER =
  'The answer couldn’t be read. Open this dashboard in Vemra on the web to see it.'

export const ROLE_PERFORMANCE_TARGETS_CHIP = 'Targets'
export const ROLE_PERFORMANCE_TARGETS_WHY = 'Each role’s own targets for the month.'
export const ROLE_PERFORMANCE_COUNTS_LABEL = 'What isn’t measured'
export const ROLE_PERFORMANCE_NOT_YET_TRACKABLE = 'Not yet trackable'
export const ROLE_PERFORMANCE_SOURCE_NOT_RUNNING = 'Source not running'
export const ROLE_PERFORMANCE_OPEN_DATA_GAPS = 'Open data gaps'

export const ROLE_PERFORMANCE_ROLE = 'Role'
export const ROLE_PERFORMANCE_PEOPLE = 'People'
export const ROLE_PERFORMANCE_PERSON = 'Person'
export const ROLE_PERFORMANCE_LABOR = 'Labor cost'
export const ROLE_PERFORMANCE_KPI_TARGETS = 'Targets'

export const ROLE_PERFORMANCE_NO_KPIS = 'No targets'
export const ROLE_PERFORMANCE_NO_RESULTS = 'No results'
export const ROLE_PERFORMANCE_EMPTY_ROLE = 'Nobody has this role.'
export const ROLE_PERFORMANCE_DEPARTED = 'Left'
export const ROLE_PERFORMANCE_NO_ACTIVITY = 'No activity'
export const ROLE_PERFORMANCE_ON_TARGET = 'On target'
export const ROLE_PERFORMANCE_BELOW_TARGET = 'Below target'
export const ROLE_PERFORMANCE_PERSON_NOBODY = 'This person isn’t in the month’s list.'
export const ROLE_PERFORMANCE_ROLE_NOBODY = 'Nobody with this role is in the month’s list.'

export const rolePerformanceMonthName = monthLabel
/**
 * The same function as above under a second name, so both change together with `monthLabel`.
 */
export const monthChip = monthLabel

/**
 * Doesn't compare the two days. The caller has to call it only when they differ, or the note names
 * one day twice.
 */
export function capacityDayDriftNote(valueDay: string, peopleDay: string): string {
  return `The value table ends on ${shortUtcMonthDay(valueDay)}, and this list of people is from ${shortUtcMonthDay(peopleDay)}.`
}

/**
 * Percent is the one unit formatted in its own way; the others are written as plain amounts.
 */
const amountText = (value: number, unit: RolePerformanceUnit) =>
  formatMetricValue(value, unit === 'percent' ? 'percent' : 'amount', null)

/**
 * A target without a unit can't be written properly, so either one being null gives the no-figure
 * text. A target of 0 is still formatted.
 */
export const formatTarget = ({ target, unit }: Pick<RolePerformanceKpi, 'target' | 'unit'>) =>
  target === null || unit === null ? NO_FIGURE : amountText(target, unit)

/**
 * Takes cells of kind 'pace' alone, so callers narrow by `kind` first. Both numbers are written as
 * counts.
 */
export const formatPaceCell = ({ done, due }: Extract<RolePerformanceCell, { kind: 'pace' }>) =>
  `${amountText(done, 'count')} of ${amountText(due, 'count')} so far`

export const formatRateCell = ({ value, unit }: Extract<RolePerformanceCell, { kind: 'rate' }>) =>
  amountText(value, unit)

/** Who isn't named goes by the role, and by the number of the value table where that shows people. */
export function rolePerformancePersonLabel(
  { name, person }: Pick<RolePerformancePerson, 'name' | 'person'>,
  role: string,
  salaries: string,
): string {
  // A name wins over everything else. Without one, person '7' in the role 'Editor' becomes 'Editor
  // 7' while salaries are 'shown', and plain 'Editor' otherwise, so several unnamed people can
  // have the same label.
  if (name !== null) return name
  return person !== null && salaries === 'shown' ? `${role} ${person}` : role
}

type StatusChip = { readonly label: string; readonly tone: CockpitChipTone }

export function roleStatusChips({ onTarget, belowTarget, unscored }: RolePerformanceSummary): readonly StatusChip[] {
  // The order here is the order on screen. `as const` keeps each tone a literal, which StatusChip
  // needs.
  const chips = [
    { count: onTarget, word: 'on target', tone: 'good' },
    { count: belowTarget, word: 'below target', tone: 'bad' },
    { count: unscored, word: 'not scored', tone: 'derived' },
  ] as const
  // A count of 0 gives no chip: 2 on target, 0 below and 1 unscored give '2 on target' and '1 not
  // scored'.
  return chips.flatMap(({ count, word, tone }) => (count ? [{ label: `${count} ${word}`, tone }] : []))
}

/**
 * With the counts of that example and null for people, the line is '2 on target · 1 not scored'.
 * With no chips either, it is an empty string.
 */
export function roleSummaryLine(summary: RolePerformanceSummary): string {
  // Null leaves the number of people out, whereas 0 is still written, unlike a status count of 0.
  const people = summary.people === null ? [] : [counted(summary.people, 'person', 'people')]
  return [...people, ...roleStatusChips(summary).map(({ label }) => label)].join(' · ')
}
