/*
 * Answers how much of people's capacity their logged hours use, with rows per person or client and
 * one figure for everybody. The hours of the chosen days are grouped for the rows and also summed
 * as a whole, so the figure is no average of the rows. `sumsOf` does the adding in both cases.
 */
import { agencyMonths, capacityHours, type WorkedHours } from '../../agency-months'
import { type BoardSource, bound } from '../../board-source'
import { grouped } from '../../shop/shop-figures'

/** The hours of the chosen days. A ratio of 1 is 100%. */
export const SOURCE: BoardSource = {
  id: 'harvest.capacity',
  read({ state, params, days }) {
    const { hours, teammates } = agencyMonths(state)
    const work = hours(days)
    const groupBy = params.group_by === 'project' || params.group_by === 'client' ? params.group_by : 'user'
    const metric = params.metric === 'billable_pct' || params.metric === 'hours_logged' ? params.metric : 'utilization'
    // Grouping by `project` and by `client` gives the same rows, named by the client. Hours
    // without a client fall under Tidewell's own name.
    const groups = grouped(work, ({ teammate, client }) =>
      groupBy === 'user' ? teammate.person.name : (client ?? 'Tidewell itself'),
    )
    const rows = Array.from(groups, ([group, of]) => {
      const sums = sumsOf(of)
      const teammate = groupBy === 'user' ? of[0]?.teammate : undefined
      // Only rows of people have a capacity. An undefined or zero capacity makes the utilization
      // null, which avoids a division by zero.
      const capacity = teammate && capacityHours(teammate, days)
      return {
        ...{ group, ...sums },
        weeklyCapacity: teammate?.weeklyHours ?? null,
        utilization: capacity ? sums.hoursLogged / capacity : null,
      }
    }).toSorted((a, b) => b.hoursLogged - a.hoursLogged)
    const all = sumsOf(work)
    // Teammates who logged nothing count here too. With two people of 40 hours each and only one
    // of them logging 40, that person's row says 1 and the figure 0.5.
    const capacity = teammates.reduce((sum, teammate) => sum + capacityHours(teammate, days), 0)
    const values = {
      hours_logged: all.hoursLogged,
      billable_pct: all.billablePct,
      utilization: capacity > 0 ? all.hoursLogged / capacity : null,
    }
    return bound({ source: 'harvest.capacity', metric, groupBy, value: values[metric], rows })
  },
}

function sumsOf(work: readonly WorkedHours[]) {
  const hoursLogged = work.reduce((sum, { hours }) => sum + hours, 0)
  // Hours without a client aren't billable. With 30 of 40 hours for clients, `billablePct` is
  // 0.75; without any hours it is null.
  const billableHours = work.reduce((sum, { hours, client }) => sum + (client === null ? 0 : hours), 0)
  return { hoursLogged, billableHours, billablePct: hoursLogged > 0 ? billableHours / hoursLogged : null }
}
