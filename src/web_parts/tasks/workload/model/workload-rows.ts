/*
 * Sorts tasks into a grid of people and weeks, and compares the estimated work of each week with
 * the person's hours. Tasks are put in due order first, then handed to their person, then split by
 * week, so the bars of a cell keep that order. One rule for the week decides both whether a task
 * is visible and which cell it lands in. A second step reshapes finished rows into blocks, one for
 * each person who has hours.
 */
import { personName } from '../../../../bridge/account/person-name'
import { WORKLOAD_UNASSIGNED_KEY } from '../../../../bridge/tasks/workload'
import { HOUR_MS } from '../../../../bridge/time/time-units'
import { isOver } from '../../../kit/rounding'
import { WORKLOAD_REDESIGN_COPY } from '../workload-copy'
import { mondayOf } from './weeks'
import { isClosed, isLateTask, type WorkloadTask } from './workload-task'

export type WorkloadPerson = {
  readonly key: string
  /** Null for the row of nobody. */
  readonly userId: string | null
  readonly label: string
}
/**
 * `done` and `late` are never both true, as a closed task isn't late.
 */
export type WorkloadBar = { readonly task: WorkloadTask; readonly done: boolean; readonly late: boolean }
export type WorkloadWeek = { readonly weekStart: string; readonly loadMs: number; readonly over: boolean }
/** One person's week. The bars stand in the order of their due days. */
export type WorkloadCell = WorkloadWeek & { readonly bars: readonly WorkloadBar[] }
export type WorkloadRow = {
  readonly person: WorkloadPerson
  /** A week's hours, and those of all visible weeks. Null for the row of nobody. */
  readonly capacityHours: number | null
  readonly capacityTotalHours: number | null
  readonly cells: readonly WorkloadCell[]
  readonly totalMs: number
  readonly over: boolean
}
export type PeopleBlock = Omit<WorkloadRow, 'cells' | 'capacityHours' | 'capacityTotalHours'> & {
  readonly capacityHours: number
  readonly capacityTotalHours: number
  readonly bars: readonly WorkloadBar[]
  readonly weeks: readonly WorkloadWeek[]
  /** Null without any estimated work. */
  readonly busiest: WorkloadWeek | null
}

export type RosterPerson = { readonly userId: string; readonly displayName: string }
type HoursByUserId = Readonly<Record<string, number>>
type RowsInput = {
  readonly tasks: readonly WorkloadTask[]
  readonly roster: readonly RosterPerson[]
  readonly weekStarts: readonly string[]
  readonly todayYmd: string
  /** From this day on a task isn't late yet. */
  readonly lateDayYmd?: string
  readonly capacityFor: (userId: string) => number
  /** The server's estimate of late work. The current week counts at least as much. */
  readonly lateMsByAssignee?: HoursByUserId
}

const NOBODY: WorkloadPerson = { key: 'unassigned', userId: null, label: WORKLOAD_REDESIGN_COPY.unassigned }

/** Everybody of the roster, then others who have tasks here, then what nobody has. Agents have no row. */
export function buildWorkloadRows(input: RowsInput): WorkloadRow[] {
  const { roster, weekStarts, todayYmd, lateDayYmd = todayYmd, capacityFor, lateMsByAssignee } = input
  // A Map keeps the order of insertion, so people who are met only through their tasks follow the
  // roster by their first visible due day.
  const people = new Map(
    roster.map(({ userId, displayName }) => {
      const person: WorkloadPerson = { key: `user:${userId}`, userId, label: personName.parse(displayName) }
      return [person.key, { person, bars: [] as WorkloadBar[] }]
    }),
  )
  const nobody = { person: NOBODY, bars: [] as WorkloadBar[] }
  const visible = new Set(weekStarts)
  for (const task of input.tasks.toSorted(byDueDate)) {
    const person = personFor(task)
    // An open task from before the current week passes whenever the current week is visible,
    // however old it is. A done one passes only if its own week is.
    if (!person || task.statusCategory === 'cancelled' || !visible.has(bucketWeekOf(task, todayYmd))) continue
    const row = person.userId === null ? nobody : (people.get(person.key) ?? { person, bars: [] })
    // Setting a key again keeps its place in the Map, so this adds newcomers and moves nobody.
    if (row !== nobody) people.set(person.key, row)
    // Lateness goes by `lateDayYmd`, the week by `todayYmd`. With a late day of 2026-03-08 and
    // today 2026-03-09, an open task due on 2026-03-08 is carried to the current week but isn't
    // marked late.
    row.bars.push({ task, done: task.statusCategory === 'done', late: isLateTask(task, lateDayYmd) })
  }

  // Undefined when the server sent no estimates at all, 0 when it sent some but none for this key.
  // In both cases the load is simply the sum of the bars.
  const floorOf = (key: string) =>
    lateMsByAssignee && (Object.hasOwn(lateMsByAssignee, key) ? (lateMsByAssignee[key] ?? 0) : 0)
  const rows = [...people.values()].map(({ person, bars }) => {
    // Nobody's row is kept out of `people`, so the empty text only satisfies the type.
    const userId = person.userId ?? ''
    return buildRow({ person, bars, weekStarts, capacityHours: capacityFor(userId), todayYmd, lateMs: floorOf(userId) })
  })
  if (nobody.bars.length === 0) return rows
  const lateMs = floorOf(WORKLOAD_UNASSIGNED_KEY)
  return [...rows, buildRow({ ...nobody, weekStarts, capacityHours: null, todayYmd, lateMs })]
}

/**
 * A missing due date sorts first, as empty text. Equal dates keep the order in which they came,
 * because `toSorted` is stable.
 */
const byDueDate = ({ dueDate: one }: WorkloadTask, { dueDate: other }: WorkloadTask) => {
  if (one === other) return 0
  return (one ?? '') < (other ?? '') ? -1 : 1
}

/** Null for an agent's task. */
function personFor({ assignee: { kind, id, label } }: WorkloadTask): WorkloadPerson | null {
  if (kind === 'agent') return null
  return kind === 'unassigned' || id === null ? NOBODY : { key: `user:${id}`, userId: id, label }
}

/** What is late and open is work of the current week. */
function bucketWeekOf(task: WorkloadTask, todayYmd: string): string {
  // Days written as year, month, day compare correctly as text. If today is 2026-03-11, an open
  // task due on 2026-02-27 belongs to 2026-02-23, which is before 2026-03-09, so it moves to
  // 2026-03-09. Once done, it goes back to 2026-02-23.
  const week = mondayOf(task.dueDate?.slice(0, 10) ?? '')
  const current = mondayOf(todayYmd)
  return week < current && !isClosed(task) ? current : week
}

type RowInput = {
  readonly person: WorkloadPerson
  readonly bars: readonly WorkloadBar[]
  readonly weekStarts: readonly string[]
  readonly capacityHours: number | null
  readonly todayYmd: string
  readonly lateMs: number | undefined
}

function buildRow({ person, bars, weekStarts, capacityHours, todayYmd, lateMs }: RowInput): WorkloadRow {
  // Each visible week gets a cell even without bars, in the order of `weekStarts`.
  const byWeek = new Map<string, WorkloadBar[]>(weekStarts.map((weekStart) => [weekStart, []]))
  for (const bar of bars) byWeek.get(bucketWeekOf(bar.task, todayYmd))?.push(bar)
  const isOverloaded = (loadMs: number, hours: number | null) => hours !== null && isOver(loadMs, hours * HOUR_MS)

  const cells = [...byWeek].map(([weekStart, ownBars]): WorkloadCell => {
    const isCurrent = weekStart === mondayOf(todayYmd)
    // The floor goes to the current week alone, because that is where open late work is carried.
    const loadMs = weekLoadMs(ownBars, weekStarts[0] ?? '', isCurrent ? lateMs : undefined)
    return { weekStart, loadMs, over: isOverloaded(loadMs, capacityHours), bars: ownBars }
  })
  const totalMs = cells.reduce((sum, { loadMs }) => sum + loadMs, 0)
  // Null stays null and 0 stays 0, so a person with no hours still differs from the row of nobody.
  // 40 hours over 4 weeks make 160.
  const capacityTotalHours = capacityHours && capacityHours * weekStarts.length
  // The total is judged by itself: weeks of 50 and 10 hours against 40 a week are compared as 60
  // with 80, though the first week alone is compared as 50 with 40.
  return { person, capacityHours, capacityTotalHours, cells, totalMs, over: isOverloaded(totalMs, capacityTotalHours) }
}

/** `lateMs` is what the work from before the window counts at least. */
function weekLoadMs(bars: readonly WorkloadBar[], firstDay: string, lateMs: number | undefined): number {
  if (lateMs === undefined) return sumMs(bars)
  const isBefore = ({ task }: WorkloadBar) => (task.dueDate ?? '').slice(0, 10) < firstDay
  // The floor replaces only the work due before the window, so nothing counts twice. With 5 hours
  // due inside it, 6 hours of older bars and a floor of 10, the load is 5 + 10 = 15 hours. With 12
  // hours of older bars it is 17.
  return sumMs(bars.filter((bar) => !isBefore(bar))) + Math.max(lateMs, sumMs(bars.filter(isBefore)))
}

/** A task without an estimate counts nothing. */
const sumMs = (bars: readonly WorkloadBar[]) => bars.reduce((sum, { task }) => sum + (task.timeEstimateMs ?? 0), 0)

export function buildPeopleBlocks(rows: readonly WorkloadRow[]): PeopleBlock[] {
  return rows.flatMap(({ cells, capacityHours, capacityTotalHours, ...row }) => {
    if (capacityHours === null || capacityTotalHours === null) return []
    const weeks = cells.map(({ bars: _, ...week }) => week)
    // Joined week by week, so a late bar that was carried to the current week stands after those
    // of earlier visible weeks.
    const bars = cells.flatMap((cell) => cell.bars)
    return [{ ...row, capacityHours, capacityTotalHours, bars, weeks, busiest: busiestWeek(weeks) }]
  })
}

/** The first of those with the most work. */
function busiestWeek(weeks: readonly WorkloadWeek[]): WorkloadWeek | null {
  // Without weeks this is -Infinity, which fails the test for more than 0 just as a load of 0
  // does, and the result is null.
  const most = Math.max(...weeks.map(({ loadMs }) => loadMs))
  return (most > 0 && weeks.find(({ loadMs }) => loadMs === most)) || null
}
