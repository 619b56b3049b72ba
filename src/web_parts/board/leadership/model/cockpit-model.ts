/*
 * Turns a month's clients, roster and cockpit assumptions into a pricing table with totals by
 * service and for admin work. One blended cost per hour is worked out from the roster first, and
 * the clients' margins and the admin cost both rest on it. Client rows come next, because the
 * service totals and the count of retainer accounts are taken from those finished rows and not
 * from the input. Verdicts can come from another month, as a map that `verdictsOf` builds.
 */
import type { AgencyClient, AgencyModelInput } from './agency-input'
import { type Amount, div, divByPositive, known, mul, sub, sumKnown } from './arithmetic'
import { cockpitAssumptionsOf } from './assumptions'
import { withCountedHours } from './client-book'
import { COCKPIT_SERVICES, type CockpitService, DEFAULT_VERDICT, ownVerdict, parseServices } from './cockpit-services'

/** The clients of a month as a pricing table: what each brings in an hour, and what is left of it. */
export type CockpitModel = {
  readonly clients: readonly CockpitClient[]
  readonly services: readonly CockpitServiceTotal[]
  readonly retainerAccounts: number
  readonly costPerHour: Amount
  readonly admin: CockpitAdmin
  readonly targetPerHour: Amount
}

export type CockpitClient = {
  readonly clientId: string
  readonly name: string
  readonly services: readonly CockpitService[]
  readonly retainer: Amount
  readonly includedHours: Amount
  readonly complexity: Amount
  readonly actualHours: Amount
  readonly perHour: Amount
  /**
   * Also false while the hourly figure or the target is unknown. A client exactly on target isn't
   * below it.
   */
  readonly belowTarget: boolean
  /**
   * With a retainer of 4,000, 25 hours and a cost of 60 an hour, 4,000 - 1,500 leaves 2,500.
   */
  readonly margin: Amount
  readonly verdict: string
  readonly accountLead: string | null
}

export type CockpitServiceTotal = {
  readonly service: CockpitService
  readonly revenue: Amount
  /**
   * A client with two services counts in both, so these can add up to more than the number of
   * clients.
   */
  readonly accounts: number
}

export type CockpitAdmin = {
  readonly hours: Amount
  readonly billRate: Amount
  readonly value: Amount
  readonly feePerClient: Amount
  readonly fees: Amount
  readonly cost: Amount
}

/** What an hour of the roster costs. One person without pay or hours makes it unknown. */
function blendedCostPerHour({ roster }: Pick<AgencyModelInput, 'roster'>): Amount {
  // Without a roster the cost is unknown, not 0: a cost of 0 would show whole retainers as margin.
  if (roster.length === 0) return null
  const salaries = sumKnown(roster.map(({ salaryPerMonth }) => salaryPerMonth))
  const hours = sumKnown(roster.map(({ actualHours }) => actualHours))
  // Total pay over total hours, so people weigh in by their hours. 6,000 for 150 hours and 4,000
  // for 50 give 10,000 / 200 = 50, not the 60 between their own rates of 40 and 80.
  return divByPositive(salaries, hours)
}

type Verdicts = ReadonlyMap<string, string>

/** `carried` holds the verdicts of the month before, for clients that have none of their own. */
export function computeCockpitModel(input: AgencyModelInput, carried: Verdicts = new Map()): CockpitModel {
  const { targetPerHour, adminHoursPerMonth, adminBillRatePerHour, adminFeePerClient } = cockpitAssumptionsOf(input)
  const costPerHour = blendedCostPerHour(input)
  const terms = { costPerHour, targetPerHour, carried }
  const clients = input.clients.map((client) => cockpitClient(withCountedHours(client), terms))
  // An unknown retainer counts as none here, and so brings no admin fee below.
  const retainerAccounts = clients.filter(({ retainer }) => (retainer ?? 0) > 0).length
  // A blank fee or blank admin hours count as 0 in `fees` and `cost`, because an unknown there
  // would spread into the waterfall's totals. `value` takes the blanks as they are.
  return {
    clients,
    services: COCKPIT_SERVICES.map((service) => serviceTotal(service, clients)),
    ...{ retainerAccounts, costPerHour, targetPerHour },
    admin: {
      hours: adminHoursPerMonth,
      billRate: adminBillRatePerHour,
      value: mul(adminHoursPerMonth, adminBillRatePerHour),
      feePerClient: adminFeePerClient,
      fees: mul(adminFeePerClient ?? 0, retainerAccounts),
      cost: mul(adminHoursPerMonth ?? 0, costPerHour),
    },
  }
}

type ClientTerms = { readonly costPerHour: Amount; readonly targetPerHour: Amount; readonly carried: Verdicts }

function cockpitClient(client: AgencyClient, { costPerHour, targetPerHour, carried }: ClientTerms): CockpitClient {
  const { clientId, name, complexity } = client
  const retainer = known(client.retainerPerMonth)
  const actualHours = known(client.actualHours)
  const perHour = divByPositive(retainer, actualHours)
  // The client's own verdict goes first, then the carried one, then the default. For the account
  // lead, `||` also turns a name of nothing but spaces into null, which `??` would keep as an
  // empty string.
  return {
    clientId,
    name,
    complexity,
    retainer,
    actualHours,
    perHour,
    includedHours: known(client.includedHours),
    services: parseServices(client.services),
    belowTarget: perHour !== null && targetPerHour !== null && perHour < targetPerHour,
    margin: sub(retainer, mul(costPerHour, actualHours)),
    verdict: ownVerdict(client.verdict2027) ?? carried.get(clientId) ?? DEFAULT_VERDICT,
    accountLead: client.accountManager?.trim() || null,
  }
}

/** A client's retainer is split evenly over the services that it buys. */
function serviceTotal(service: CockpitService, clients: readonly CockpitClient[]): CockpitServiceTotal {
  const buyers = clients.filter(({ services }) => services.includes(service))
  // A retainer of 3,000 for Email and SMS adds 1,500 to each. The divisor is at least 1, since
  // buyers have this service in their list. A client with no recognised service adds to none of
  // the totals.
  const revenue = sumKnown(buyers.map(({ retainer, services }) => div(retainer, services.length)))
  return { service, revenue, accounts: buyers.length }
}

export function verdictsOf({ clients }: Pick<AgencyModelInput, 'clients'>): Verdicts {
  // Holds only what the clients' own cells say: neither the default nor a verdict that was itself
  // carried gets in.
  const verdicts = clients.flatMap(({ clientId, verdict2027 }) => {
    const verdict = ownVerdict(verdict2027)
    return verdict ? [[clientId, verdict] as const] : []
  })
  return new Map(verdicts)
}
