/*
 * Compares the hours of the asked days with the capacity of all teammates over the same days. 90
 * hours against 80 give 1.125, a bottleneck; without capacity the ratio is null and there is none.
 */
import { agencyMonths, capacityHours } from '../../agency-months'
import { type BoardSource, bound } from '../../board-source'

export const SOURCE: BoardSource = {
  id: 'predictive.capacity_risk',
  read({ state, days }) {
    const { teammates, hours } = agencyMonths(state)
    const capacity = teammates.reduce((sum, teammate) => sum + capacityHours(teammate, days), 0)
    const utilizationRatio = capacity > 0 ? hours(days).reduce((sum, each) => sum + each.hours, 0) / capacity : null
    return bound({ utilizationRatio, isBottleneck: (utilizationRatio ?? 0) > 1, confidence: 'full' })
  },
}
