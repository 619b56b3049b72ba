/*
 * Answers with the agency's accounts in one of two shapes, depending on the nodes that ask: a
 * count of those with status red beside the total, or a row for each client.
 */
import { agencyMonths } from '../../agency-months'
import { type BoardSource, bound } from '../../board-source'

/** The list of clients, or how many are at risk for a figure. */
export const SOURCE: BoardSource = {
  id: 'agency.clients',
  read({ state, nodes }) {
    const { accounts } = agencyMonths(state)
    // A single MetricCard among the nodes turns the whole answer into counts, without the list.
    if (nodes.some(({ component }) => component === 'MetricCard')) {
      return bound({ count: accounts.filter(({ status }) => status === 'red').length, total: accounts.length })
    }
    return bound({
      clients: accounts.map(({ client, status, feeCents, receivableCents, daysOverdue }) => {
        return { name: client.name, status, mrrCents: feeCents, arCents: receivableCents, arDaysOverdue: daysOverdue }
      }),
    })
  },
}
