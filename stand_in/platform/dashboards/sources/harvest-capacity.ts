/*
 * Answers with the hours of the last whole week for each person, and with one utilization for the
 * whole team. The team's figure is weighted by contracted hours and is not the mean of the rows.
 */
import { type BoardSource, bound } from '../board-source'
import { hoursOfWeek, lastWholeWeek } from '../people-hours'

/** The last whole week, by person. */
export const SOURCE: BoardSource = {
  id: 'harvest.capacity',
  read({ state }) {
    const people = hoursOfWeek(lastWholeWeek(state))
    const sum = (values: readonly number[]) => values.reduce((all, value) => all + value, 0)
    // People without weekly hours are left out of both sides of the division, or their logged
    // hours would raise the utilization with no capacity to match. They still get a row, with a
    // null utilization.
    const contracted = people.filter(({ weeklyHours }) => weeklyHours !== null)
    const capacity = sum(contracted.map(({ weeklyHours }) => weeklyHours ?? 0))
    return bound({
      ...{ source: 'harvest.capacity', metric: 'utilization', groupBy: 'user' },
      value: sum(contracted.map(({ logged }) => logged)) / capacity,
      rows: people.map(({ person, weeklyHours, logged, billable }) => ({
        group: person.name,
        hoursLogged: logged,
        billableHours: billable,
        billablePct: logged > 0 ? billable / logged : null,
        weeklyCapacity: weeklyHours,
        utilization: weeklyHours === null ? null : logged / weeklyHours,
      })),
    })
  },
}
