/*
 * Adds up clients, monthly fees and receivables, once for each status and once for all accounts.
 * Both go through sumsOf, so the rows and the main value count alike.
 */
import { agencyMonths, type ClientAccount } from '../../agency-months'
import { type BoardSource, bound } from '../../board-source'
import { grouped } from '../../shop/shop-figures'

export const SOURCE: BoardSource = {
  id: 'agency.client_rollup',
  read({ state, params }) {
    const { accounts } = agencyMonths(state)
    // A metric that is missing or unknown is read as 'mrr'.
    const metric = params.metric === 'ar' || params.metric === 'count' ? params.metric : 'mrr'
    const rows = Array.from(
      grouped(accounts, ({ status }) => status),
      ([group, of]) => ({ group, ...sumsOf(of) }),
    )
    const all = sumsOf(accounts)
    const value = { mrr: all.mrrCents, ar: all.arCents, count: all.clientCount }[metric]
    // For the other metrics this is false, and spreading false adds no fields.
    const words = metric === 'count' && { countLabel: `${accounts.length} active`, countTotal: accounts.length }
    return bound({ metric, groupBy: 'status', value, rows, ...words })
  },
}

function sumsOf(accounts: readonly ClientAccount[]) {
  return {
    clientCount: accounts.length,
    mrrCents: accounts.reduce((sum, { feeCents }) => sum + feeCents, 0),
    arCents: accounts.reduce((sum, { receivableCents }) => sum + receivableCents, 0),
  }
}
