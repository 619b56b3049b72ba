import { isAddedOverrideKey } from '../overrides/override-keys'
import {
  type AgencyClient,
  type AgencyModelInput,
  isZelnorBudget,
  type ProductionPanel,
  type ServiceMix,
} from './agency-input'
import type { BookSummary, ClientOverage, MixSummary } from './agency-model'
import { type Amount, div, known, mul, roundTo, roundWhole, sub, sumKnown, sumListed } from './arithmetic'

const OVERAGE_HOURS_DIGITS = 2

export type SumRule = (values: readonly unknown[]) => Amount

/**
 * Nobody has tracked hours for a client that was added on the board. Its blank stays in the input: hours that are typed
 * there were made against it.
 */
export function withCountedHours(client: AgencyClient): AgencyClient {
  const isBlank = client.actualHours === null && isAddedOverrideKey(client.clientId)
  return isBlank ? { ...client, actualHours: 0 } : client
}

export function clientOverage(client: AgencyClient, overageRatePerHour: Amount): ClientOverage {
  const { clientId, name, mix } = client
  const hoursOver = roundTo(sub(client.actualHours, client.includedHours), OVERAGE_HOURS_DIGITS)
  const overageHours = hoursOver === null ? null : Math.max(0, hoursOver)
  return {
    clientId,
    name,
    mix,
    overageHours,
    overageBilling: roundWhole(mul(overageHours, overageRatePerHour)),
    panel: overagePanelFor(mix),
  }
}

/** CRO and UX production works for every account, so it also takes what clients with both services go over. */
function overagePanelFor(mix: ServiceMix): ProductionPanel {
  return mix === 'retention' ? 'retention' : 'cro_ux'
}

/** A Zelnor Budget sheet leaves cells blank for accounts that bill nothing. Anywhere else a blank is a gap. */
export function clientSumOf(input: Pick<AgencyModelInput, 'clientSource'>): SumRule {
  return isZelnorBudget(input) ? sumListed : sumKnown
}

export function bookSummary(
  clients: readonly AgencyClient[],
  overage: readonly ClientOverage[],
  sum: SumRule = sumKnown,
): BookSummary {
  const retainerPerMonth = sum(clients.map((client) => client.retainerPerMonth))
  return {
    accounts: clients.length,
    retainerAccounts: clients.some(({ zelnor }) => zelnor) ? zelnorBillingRetainerAccounts(clients) : clients.length,
    croAccounts: clients.filter(({ mix }) => mix !== 'retention').length,
    retentionAccounts: clients.filter(({ mix }) => mix !== 'cro').length,
    retainerPerMonth,
    annualRetainer: mul(retainerPerMonth, 12),
    includedHours: sum(clients.map(({ includedHours }) => includedHours)),
    actualHours: sum(clients.map(({ actualHours }) => actualHours)),
    overageHours: sum(overage.map(({ overageHours }) => overageHours)),
    overageBilling: sum(overage.map(({ overageBilling }) => overageBilling)),
  }
}

/** Accounts on a retainer that bill something this month. An account that was added on the board has no type yet. */
function zelnorBillingRetainerAccounts(clients: readonly AgencyClient[]): number {
  const isRetainer = ({ zelnor }: AgencyClient) => !zelnor || /retainer/i.test(zelnor.revenueType)
  return clients.filter((client) => isRetainer(client) && (known(client.retainerPerMonth) ?? 0) > 0).length
}

export function mixSummary(clients: readonly AgencyClient[], mix: ServiceMix, sum: SumRule): MixSummary {
  const members = clients.filter((client) => client.mix === mix)
  const mrr = members.length > 0 ? sum(members.map(({ retainerPerMonth }) => retainerPerMonth)) : 0
  return { mrr, accounts: members.length, avgRetainer: div(mrr, members.length) }
}
