/*
 * Counts the accounts whose status is "red" and sets them beside the number of all accounts.
 */
import { agencyMonths } from '../../agency-months'
import { type BoardSource, bound } from '../../board-source'

export const SOURCE: BoardSource = {
  id: 'predictive.churn_risk',
  read({ state }) {
    const { accounts } = agencyMonths(state)
    const atRisk = accounts.filter(({ status }) => status === 'red').length
    return bound({ atRisk, total: accounts.length, confidence: 'full' })
  },
}
