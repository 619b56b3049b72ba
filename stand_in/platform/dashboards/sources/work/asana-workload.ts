/*
 * Turns tasks into counts for one board source, grouped by project or by assignee. A single list
 * of counted tasks feeds both the rows and the figure, so tasks whose group is left out of the
 * rows still count in the figure.
 */
import { type BoardSource, bound } from '../../board-source'
import { grouped } from '../../shop/shop-figures'
import { countedTasks, countsOf } from '../../task-counts'

const METRICS = { open_tasks: 'openTasks', completed_tasks: 'completedTasks', total_tasks: 'totalTasks' } as const

/** Everybody's tasks, with the busiest first. The figure counts those without an assignee too. */
export const SOURCE: BoardSource = {
  id: 'asana.workload',
  read(read) {
    const tasks = countedTasks(read)
    const groupBy = read.params.group_by === 'project' ? 'project' : 'assignee'
    // An unknown or absent metric falls back to `open_tasks`. It picks the figure only: the rows
    // carry all the counts and are sorted by open tasks whatever the metric.
    const metric = Object.keys(METRICS).find((name) => name === read.params.metric) ?? 'open_tasks'
    const { people, agents } = read.state.company
    const names = new Map([...people, ...agents].map(({ id, name }) => [id, name]))
    // A task whose assignee is neither a person nor an agent here gets the empty name, like one
    // without an assignee, and the rows below skip that group.
    const groups = grouped(tasks, ({ list, assignee }) =>
      groupBy === 'project' ? list.name : (names.get(assignee?.id ?? '') ?? ''),
    )
    const rows = [...groups].flatMap(([group, of]) => (group ? [{ group, ...countsOf(of) }] : []))
    rows.sort((a, b) => b.openTasks - a.openTasks)
    const value = countsOf(tasks)[METRICS[metric as keyof typeof METRICS]] // One of its keys.
    return bound({ source: 'asana.workload', metric, groupBy, value, rows })
  },
}
