/*
 * Builds the roster table: a row for each person in the result, a footer with totals and a note on
 * capacity. Each row joins the computed figures with the input member at the same position, which
 * supplies salary and role text, and with the previous figures found by role and person. A roster
 * for which `hasZelnorRoster` holds takes another path throughout: its accounts today and its
 * managed revenue per person are shown as not available, and its capacity note is fixed.
 */
import { plural } from '../../../../bridge/counted'
import { hasZelnorRoster, personKey, type RosterMember } from '../model/agency-input'
import type { RosterPersonFigures } from '../model/agency-model'
import type { Amount } from '../model/arithmetic'
import type { CapacityByComplexity } from '../model/assumptions'
import { rosterOverrideKey } from '../overrides/override-keys'
import type { BoardViewContext } from './board-comparison'
import { figure, toneOf } from './board-figures'
import { DASH_TEXT, formatCount, formatPlain, formatUsd, NOT_AVAILABLE } from './figure-texts'
import type { BoardRoster, BoardRosterRow, BoardUtilisation } from './leadership-board-view'
import { BOARD_ROSTER_ROLE_LABEL } from './role-labels'

const ZELNOR_ROSTER_CAPACITY_NOTE = 'Capacity per FTE, from the Resource Mapping tab'

export function rosterSection(context: BoardViewContext): BoardRoster {
  const { current, previous, change, rowKeys } = context
  const { input, result } = current
  const { persons, accountsToday, revenueManaged, salaries } = result.roster
  const isZelnor = hasZelnorRoster(input)
  // Without a previous model this is an empty map, so the lookups give undefined and need no
  // further check. If two earlier persons share a key, the later one stays.
  const priorPersons = new Map(previous?.result.roster.persons.map((person) => [comparedKey(person), person]))
  const managedChange = change(revenueManaged, previous?.result.roster.revenueManaged, 'up', formatUsd)
  const salariesChange = change(salaries, previous?.result.roster.salaries, 'down', formatUsd)
  const { accountManagerCapacity, strategistCapacity } = input.assumptions
  // In the footer's planned total an empty plan counts as 0, so plans of 4, null and 3 give 7.
  return {
    capacityNote: isZelnor
      ? ZELNOR_ROSTER_CAPACITY_NOTE
      : `AM ${capacitiesText(accountManagerCapacity)} · Strategy ${capacitiesText(strategistCapacity)}`,
    rows: persons.map((person, index) => {
      // Relies on `result.roster.persons` having the order of `input.roster`. Sorting or filtering
      // just one of them would put salaries and role texts beside the wrong people.
      const member = input.roster[index]
      const key = rowKeys.roster[index] ?? rosterOverrideKey(person)
      return rosterRow(context, { key, person, member, prior: priorPersons.get(comparedKey(person)) })
    }),
    footer: {
      people: plural(result.roster.people, 'person', 'people'),
      today: isZelnor ? NOT_AVAILABLE : formatCount(accountsToday ?? 0),
      planned: formatPlain(persons.reduce((total, { accountsPlanned }) => total + (accountsPlanned ?? 0), 0)),
      revenueManaged: figure(formatUsd(revenueManaged), revenueManaged, toneOf(revenueManaged), managedChange),
      salaries: figure(formatUsd(salaries), salaries, toneOf(salaries), salariesChange),
    },
  }
}

/**
 * The role is part of the key, so a person listed under two roles is compared role by role.
 */
function comparedKey({ person, role }: RosterPersonFigures): string {
  return `${role} ${personKey(person)}`
}

/**
 * A missing capacity keeps its place, so the position still tells the complexity: 12, 8 and 5 read
 * "12/8/5".
 */
function capacitiesText(capacity: CapacityByComplexity): string {
  return [capacity[1], capacity[2], capacity[3]].map((accounts) => accounts ?? NOT_AVAILABLE).join('/')
}

/**
 * What `rosterSection` found for one row. `member` and `prior` are undefined when the lookup by
 * position or by key finds nothing.
 */
type RosterRowRequest = {
  readonly key: string
  readonly person: RosterPersonFigures
  readonly member: RosterMember | undefined
  readonly prior: RosterPersonFigures | undefined
}

function rosterRow(
  { current, change }: BoardViewContext,
  { key, person, member, prior }: RosterRowRequest,
): BoardRosterRow {
  const isZelnor = hasZelnorRoster(current.input)
  const { role, accountsToday, accountsPlanned, revenueManaged } = person
  // Null and 0 differ here: someone with 0 accounts still gets utilisation figures, while null
  // leaves them out. The text for today shows both as a count of 0.
  const isAssigned = accountsToday !== null
  const salary = member?.salaryPerMonth ?? null
  const managedChange = change(revenueManaged, prior?.revenueManaged, 'up', formatUsd)
  // An empty `roleText` falls through to the role's label because of `||`; `??` would keep the
  // blank. Managed revenue of 0 or null is shown as empty text, so people without revenue don't
  // fill the column with zeros.
  return {
    key,
    person: person.person,
    role,
    roleLabel: member?.roleText || (role ? BOARD_ROSTER_ROLE_LABEL[role] : DASH_TEXT),
    today: isZelnor ? NOT_AVAILABLE : formatCount(accountsToday ?? 0),
    planned: formatPlain(accountsPlanned ?? 0),
    plannedDelta: plannedDelta(accountsPlanned, isZelnor ? null : (accountsToday ?? 0)),
    capacity: capacityText(person, isZelnor),
    utilisationToday: isAssigned ? utilisation(person.utilisationToday) : null,
    utilisationPlanned: isAssigned ? utilisation(person.utilisationPlanned) : null,
    revenueManaged: isZelnor
      ? figure(NOT_AVAILABLE, null, 'muted')
      : revenueManaged
        ? figure(formatUsd(revenueManaged), revenueManaged, 'plain', managedChange)
        : figure('', revenueManaged),
    salary: figure(formatPlain(salary), salary, toneOf(salary)),
    ...(member?.listedTwice && { listedTwice: true }),
  }
}

/** "+2", or nothing where the plan is what there is today. */
function plannedDelta(planned: Amount, today: Amount): BoardRosterRow['plannedDelta'] {
  // A plan of 5 against 3 today gives "+2" and 'good'; 3 against 5 gives -2 and 'bad'. The plus is
  // added by hand, while the minus comes with the number. Null on either side means no comparison,
  // which is how the Zelnor roster gets no delta.
  if (planned === null || today === null || planned === today) return { text: '', tone: 'none' }
  const more = planned - today
  return more > 0 ? { text: `+${formatPlain(more)}`, tone: 'good' } : { text: formatPlain(more), tone: 'bad' }
}

/**
 * The order of the checks matters: the Zelnor roster leaves first, then persons without a role.
 * 'Shared' needs both the accounts and the capacity to be null. One decimal is used just for
 * persons with accounts today, so a capacity of 12 reads "12.0" there.
 */
function capacityText({ role, accountsToday, capacityAccounts }: RosterPersonFigures, isZelnor: boolean): string {
  if (isZelnor) return formatPlain(capacityAccounts)
  if (role === null) return DASH_TEXT
  if (accountsToday === null) return capacityAccounts === null ? 'Shared' : formatPlain(capacityAccounts)
  if (accountsToday === 0) return formatPlain(capacityAccounts)
  return capacityAccounts === null ? NOT_AVAILABLE : formatOneDecimal(capacityAccounts)
}

/**
 * Made once for the module, since building a formatter costs far more than using it. The fixed
 * locale keeps the decimal point the same on every machine.
 */
const ONE_DECIMAL = new Intl.NumberFormat('en-US', { minimumFractionDigits: 1, maximumFractionDigits: 1 })

function formatOneDecimal(value: number): string {
  return ONE_DECIMAL.format(value)
}

/** Above a full load it is drawn as a warning. */
function utilisation(share: Amount): BoardUtilisation {
  if (share === null) return { text: NOT_AVAILABLE, hot: false, barPct: 0 }
  // The share is a fraction, and it is rounded before the test: 1.004 becomes 100 and isn't hot,
  // 1.25 becomes 125 and is. The bar stops at 100 while the text shows the full figure.
  const percent = Math.round(share * 100)
  return { text: `${formatCount(percent)}%`, hot: percent > 100, barPct: Math.min(100, percent) }
}
