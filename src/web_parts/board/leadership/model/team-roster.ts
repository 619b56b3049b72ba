/*
 * Works out for each person on a roster which clients they serve, how much of their capacity that
 * takes and what revenue it brings, then totals this for the roster. Clients are matched to people
 * by a key made from the name, through an index that is kept per list of clients. A Zelnor roster
 * skips the matching and takes capacity from the member instead. Demand against supply is a
 * separate path: it needs only the book's counts, the assumptions and the number of members in
 * each role.
 */
import {
  type AgencyClient,
  type AgencyModelInput,
  hasZelnorRoster,
  personKey,
  type RosterMember,
  type RosterRole,
} from './agency-input'
import type { BookSummary, RoleDemandRow, RosterPersonFigures, RosterSummary } from './agency-model'
import { type Amount, div, divByPositive, known, mul, sub, sumKnown, sumListed } from './arithmetic'
import type { AgencyAssumptions, CapacityByComplexity } from './assumptions'

/** Only these roles carry clients of their own. */
type ClientRole = 'account_manager' | 'cro_strategist' | 'retention_strategist'
type ClientsByPerson = Readonly<Record<ClientRole, ReadonlyMap<string, readonly AgencyClient[]>>>

/**
 * Which fields of a client name the person in a role. Its keys also decide what `isClientRole`
 * accepts, so a new client role needs an entry here as well as in `indexClients`.
 */
const NAMED_BY: Readonly<Record<ClientRole, (client: AgencyClient) => readonly (string | null)[]>> = {
  account_manager: ({ accountManager }) => [accountManager],
  cro_strategist: ({ croStrategist, coStrategist }) => [croStrategist, coStrategist],
  retention_strategist: ({ retentionStrategist }) => [retentionStrategist],
}

/** By list of clients: everybody on a roster asks for theirs, and a search for each would cost people times clients. */
const indexes = new WeakMap<readonly AgencyClient[], ClientsByPerson>()

function clientsFor(
  { person, role }: Pick<RosterMember, 'person' | 'role'>,
  clients: readonly AgencyClient[],
): readonly AgencyClient[] {
  const key = personKey(person)
  // Has to come before the lookup, because `indexClients` files clients under whatever key
  // `personKey` returns, an empty one included.
  if (key === '' || !isClientRole(role)) return []
  // The index is found by the identity of the array, not by its content. A list that is changed in
  // place would keep its old index, so hand over a new array when clients change.
  const index = indexes.get(clients) ?? indexClients(clients)
  indexes.set(clients, index)
  return index[role].get(key) ?? []
}

function indexClients(clients: readonly AgencyClient[]): ClientsByPerson {
  function byPerson(namesOf: (client: AgencyClient) => readonly (string | null)[]) {
    const index = new Map<string, AgencyClient[]>()
    for (const client of clients) {
      // The set keeps a client from counting twice for someone who is both its strategist and its
      // co-strategist.
      for (const key of new Set(namesOf(client).map(personKey))) {
        const served = index.get(key)
        if (served) served.push(client)
        else index.set(key, [client])
      }
    }
    return index
  }
  return {
    account_manager: byPerson(NAMED_BY.account_manager),
    cro_strategist: byPerson(NAMED_BY.cro_strategist),
    retention_strategist: byPerson(NAMED_BY.retention_strategist),
  }
}

function isClientRole(role: RosterRole | null): role is ClientRole {
  // Looks at own keys only, so a role that matches an inherited property name is not taken for a
  // client role.
  return role !== null && Object.hasOwn(NAMED_BY, role)
}

export function rosterPerson(
  member: RosterMember,
  clients: readonly AgencyClient[],
  assumptions: AgencyAssumptions,
  zelnorRoster = false,
): RosterPersonFigures {
  const { person, role } = member
  const accountsPlanned = known(member.accountsPlanned)
  const shared = { person, role, accountsPlanned, actualHours: known(member.actualHours) }
  // Without a match to clients, today's figures are null rather than 0, and capacity is the one
  // given for the member.
  if (zelnorRoster || !isClientRole(role)) {
    const capacityAccounts = known(member.capacityAccounts)
    return {
      ...shared,
      ...{ accountsToday: null, utilisationToday: null, revenueManaged: null, capacityAccounts },
      utilisationPlanned: divByPositive(accountsPlanned, capacityAccounts),
    }
  }
  const served = clientsFor(member, clients)
  const accountsToday = served.length
  const { capacities, noClientsYet } = capacityOf(role, assumptions)
  // Each client takes up one part of the capacity for its complexity. With capacities of 10 and 5,
  // one client of each sort gives 1/10 + 1/5 = 0.3.
  const utilisationToday = sumKnown(served.map(({ complexity }) => div(1, complexity && capacities[complexity])))
  const hasClients = accountsToday > 0
  // With clients, capacity follows from their mix: the 2 clients above at 0.3 give 2 / 0.3, about
  // 6.7 accounts. The plan assumes the same mix, so 4 planned accounts come to 0.3 × 4 / 2 = 0.6.
  // Somebody without clients has no mix to go by, and the default capacity of the role is used.
  return {
    ...{ ...shared, accountsToday, utilisationToday },
    capacityAccounts: hasClients ? div(accountsToday, utilisationToday) : noClientsYet,
    utilisationPlanned: hasClients
      ? div(mul(utilisationToday, accountsPlanned), accountsToday)
      : divByPositive(accountsPlanned, noClientsYet),
    revenueManaged: sumKnown(served.map(({ retainerPerMonth }) => retainerPerMonth)),
  }
}

type Capacity = { readonly capacities: CapacityByComplexity; readonly noClientsYet: Amount }

/**
 * Both strategist roles share one set of capacities and one default.
 */
function capacityOf(role: ClientRole, assumptions: AgencyAssumptions): Capacity {
  return role === 'account_manager'
    ? {
        capacities: assumptions.accountManagerCapacity,
        noClientsYet: known(assumptions.defaultAccountManagerCapacity),
      }
    : { capacities: assumptions.strategistCapacity, noClientsYet: known(assumptions.defaultStrategistCapacity) }
}

export function rosterSummary(input: AgencyModelInput, assumptions: AgencyAssumptions): RosterSummary {
  const zelnorRoster = hasZelnorRoster(input)
  const persons = input.roster.map((member) => rosterPerson(member, input.clients, assumptions, zelnorRoster))
  // On a Zelnor roster nobody is matched to clients, so the list is empty and the three totals
  // below become null instead of 0.
  const assigned = zelnorRoster ? [] : persons.filter(({ role }) => isClientRole(role))
  /** The plan is summed over the same people as today, so that the two compare like for like. */
  const totalOf = (amountOf: (person: RosterPersonFigures) => Amount) =>
    assigned.length > 0 ? sumKnown(assigned.map(amountOf)) : null
  // Pay is taken from the whole roster, also from people whose role carries no clients.
  const salaries = input.roster.map(({ salaryPerMonth }) => salaryPerMonth)
  return {
    people: input.roster.length,
    salaries: zelnorRoster ? sumListed(salaries) : sumKnown(salaries),
    accountsToday: totalOf(({ accountsToday }) => accountsToday),
    accountsPlanned: totalOf(({ accountsPlanned }) => accountsPlanned),
    revenueManaged: totalOf(({ revenueManaged }) => revenueManaged),
    persons,
  }
}

export function roleDemandSupply(
  book: BookSummary,
  roster: readonly RosterMember[],
  assumptions: AgencyAssumptions,
): readonly RoleDemandRow[] {
  // The first three demands grow with the book: 30 accounts at 12 per manager ask for 2.5 people.
  // The two build roles have a fixed demand that doesn't depend on it.
  const demands: readonly (readonly [RosterRole, Amount])[] = [
    ['account_manager', divByPositive(book.accounts, assumptions.accountsPerAccountManager)],
    ['cro_strategist', divByPositive(book.croAccounts, assumptions.accountsPerCroStrategist)],
    ['retention_strategist', divByPositive(book.retentionAccounts, assumptions.accountsPerRetentionStrategist)],
    ['build_am', known(assumptions.fixedDemandBuildAm)],
    ['build_pm', known(assumptions.fixedDemandBuildPm)],
  ]
  return demands.map(([role, demand]) => {
    // Counts heads, however much of their time people give. Two managers against a demand of 2.5
    // leave a gap of -0.5, so a negative gap means too few people.
    const supply = roster.filter((member) => member.role === role).length
    return { role, demand, supply, gap: sub(supply, demand) }
  })
}
