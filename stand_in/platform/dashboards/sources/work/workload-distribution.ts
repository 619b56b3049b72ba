/*
 * Compares logged hours and open tasks with the capacity of people or teams. `figuresOf` works out
 * the same figures for any set of teammates, so a person, a team and the totals differ only in the
 * members passed to it. Hours are matched by teammate and tasks by the id of their assignee, and
 * whatever finds no teammate is reported apart from the rows.
 */
import { calendarDays } from '../../../../../src/web_parts/board/series/weeks/calendar-days'
import { agencyMonths, capacityHours, type Teammate } from '../../agency-months'
import { type BoardSource, bound } from '../../board-source'
import { countedTasks, isDone } from '../../task-counts'

/** Hours and open tasks side by side. Somebody in two teams counts in each, and once in the totals. */
export const SOURCE: BoardSource = {
  id: 'workload.distribution',
  read(read) {
    const { teammates, hours } = agencyMonths(read.state)
    const work = hours(read.days)
    const open = countedTasks(read).filter((task) => !isDone(task))
    const groupBy = read.params.group_by === 'person' ? 'person' : 'team'

    function figuresOf(members: readonly Teammate[]) {
      const ids = new Set(members.map(({ person }) => person.id))
      const tasks = open.filter(({ assignee }) => ids.has(assignee?.id ?? ''))
      // `includes` compares by identity, so this relies on `hours` handing out the same teammate
      // objects as `teammates`. Copies would add up to 0 hours.
      const hoursLogged = work.reduce((sum, each) => sum + (members.includes(each.teammate) ? each.hours : 0), 0)
      const capacity = members.reduce((sum, member) => sum + capacityHours(member, read.days), 0)
      return {
        people: members.length,
        projects: new Set(tasks.map(({ list }) => list.id)).size,
        openTasks: tasks.length,
        hoursLogged,
        capacityHours: capacity,
        loadRatio: capacity > 0 ? hoursLogged / capacity : null,
      }
    }

    // Somebody without a team appears in none of the team rows, but still counts in the totals.
    const teams = [...new Set(teammates.flatMap((member) => member.teams))]
    const rows =
      groupBy === 'person'
        ? teammates.map((member) => ({ person: member.person.name, teams: member.teams, ...figuresOf([member]) }))
        : teams.map((team) => ({ team, ...figuresOf(teammates.filter((member) => member.teams.includes(team))) }))
    // Worked out from the people, not by adding up the rows: 40 hours of somebody in two teams
    // show in both rows, but add 40 to the totals.
    const all = figuresOf(teammates)
    const matched = new Set(teammates.map(({ person }) => person.id))
    // Holds one id per task, with repeats. Three open tasks of two unknown assignees therefore
    // give `openTasks` 3 and, through the Set, `asanaPeople` 2. Tasks without an assignee are left
    // out and counted separately.
    const unmatched = open.flatMap(({ assignee }) => (assignee && !matched.has(assignee.id) ? [assignee.id] : []))
    return bound({
      ...{ source: 'workload.distribution', groupBy, value: all.loadRatio, rows, totals: all },
      ...{ basis: ['harvest', 'asana'], confidence: 'full' },
      multiDivisionPeople: teammates.filter((member) => member.teams.length > 1).length,
      unmatched: { asanaPeople: new Set(unmatched).size, openTasks: unmatched.length },
      unassignedOpenTasks: open.filter(({ assignee }) => assignee === null).length,
      window: { days: calendarDays(read.days.start, read.days.end)?.length ?? null },
    })
  },
}
