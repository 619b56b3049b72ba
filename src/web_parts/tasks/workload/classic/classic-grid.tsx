/*
 * Groups a week's tasks into one row per assignee, works out each row's load, and draws a table
 * with the assignees down the side and seven days across. The caller runs groupAssignees first and
 * passes the rows to Grid, which calls loadOf for each row head and puts each task in the column
 * of its due day. Nothing is edited here: the components take plain props and keep no state, only
 * refs for scrolling. Load is summed from all tasks of a row whether or not a day column matches
 * them, so the caller must pass only tasks due in the week on show.
 */
import { useLayoutEffect, useRef } from 'react'
import { HOUR_MS } from '../../../../bridge/time/time-units'
import { cx } from '../../../../renderer/shared/cx'
import { addDays, WEEKDAY_ABBREVIATIONS, weekdayOf } from '../../../../renderer/shared/dates/day-text'
import { XeluAvatar } from '../../../field-cells/xelu-avatar'
import { isOver } from '../../../kit/rounding'
import type { WorkloadAssignee, WorkloadTask } from '../model/workload-task'
import { capacityText, hoursText, meterPercent } from '../workload-copy'

const CLASSIC_COPY = {
  grid: 'Workload grid',
  assignee: 'Assignee',
  unassigned: 'Unassigned',
  load: 'Weekly load',
  over: 'Over',
  overCapacity: 'Over capacity',
  noClient: 'Task',
}
/**
 * Only a count of 1 takes the singular: 1 gives "1 task", 0 gives "0 tasks".
 */
const TASKS = (count: number) => `${count} ${count === 1 ? 'task' : 'tasks'}`
/** For clients without a colour of their own. */
const PALETTE = ['#7c3aed', '#0ea5e9', '#f97316', '#10b981', '#e11d48', '#0e5241', '#8b5cf6', '#22c55e']
/**
 * The sort in groupAssignees subtracts these ranks, so the lower number comes first in the grid.
 * Each kind of assignee needs an entry, or the subtraction yields NaN.
 */
const KIND_RANK = { human: 0, agent: 1, unassigned: 2 }
/**
 * With seven days the table is at least 220 + 7 * 140 = 1200 px wide; in a narrower box the
 * section scrolls sideways instead of squeezing the days.
 */
const NAME_PX = 220
const DAY_MIN_PX = 140

/**
 * Weekly capacity in hours, not milliseconds. A user without an entry has an unknown capacity,
 * which is not the same as 0.
 */
type HoursByUserId = Readonly<Record<string, number>>
export type AssigneeRow = {
  readonly key: string
  readonly assignee: WorkloadAssignee
  readonly tasks: readonly WorkloadTask[]
}
/**
 * Load is kept in milliseconds and capacity in hours, so one has to be converted with HOUR_MS
 * before the two are compared.
 */
export type AssigneeLoad = {
  readonly loadMs: number
  readonly taskCount: number
  /** Null for agents, for nobody, and for people whose hours aren't known. */
  readonly weeklyCapacityHours: number | null
  /**
   * False whenever the capacity is null, however large the load.
   */
  readonly overCapacity: boolean
}

/** People, then agents, then nobody; among them those with most tasks first. */
export function groupAssignees(tasks: readonly WorkloadTask[]): AssigneeRow[] {
  // The task lists are mutable only while they are being filled; the return type hands them out as
  // readonly.
  const byKey = new Map<string, { readonly key: string; readonly assignee: WorkloadAssignee; tasks: WorkloadTask[] }>()
  for (const task of tasks) {
    const { assignee } = task
    // The kind is part of the key so that a person and an agent with the same id stay in separate
    // rows. All unassigned tasks share one key and so one row.
    const key = assignee.kind === 'unassigned' ? assignee.kind : `${assignee.kind}:${assignee.id}`
    // The first task met for a key supplies the label and role shown for the whole row.
    const row = byKey.get(key) ?? { key, assignee, tasks: [] }
    byKey.set(key, row)
    row.tasks.push(task)
  }
  // Each later comparison counts only when the earlier ones give 0. A person with 1 task comes
  // before an agent with 9, since 0 - 1 is negative; of two people, the one with 5 tasks comes
  // before the one with 2; equal counts fall back to the label.
  return [...byKey.values()].toSorted(
    (one, other) =>
      KIND_RANK[one.assignee.kind] - KIND_RANK[other.assignee.kind] ||
      other.tasks.length - one.tasks.length ||
      one.assignee.label.localeCompare(other.assignee.label),
  )
}

export function loadOf({ assignee: { kind, id }, tasks }: AssigneeRow, hoursByUserId: HoursByUserId): AssigneeLoad {
  // A task without an estimate adds 0 to the load but still counts in taskCount.
  const loadMs = tasks.reduce((sum, { timeEstimateMs }) => sum + (timeEstimateMs ?? 0), 0)
  // The own-property check keeps an id such as "constructor" from finding something inherited from
  // Object.prototype in the record.
  const isKnown = kind === 'human' && id !== null && Object.hasOwn(hoursByUserId, id)
  const hours = isKnown ? (hoursByUserId[id] ?? null) : null
  // Capacity is turned into milliseconds first: 40 hours become 144,000,000. A known capacity of 0
  // is still compared; only null skips the check.
  const overCapacity = hours !== null && isOver(loadMs, hours * HOUR_MS)
  return { loadMs, taskCount: tasks.length, weeklyCapacityHours: hours, overCapacity }
}

/** The same colour for the same text. */
function deriveColor(seed: string): string {
  let hash = 0
  // The shift by 0 wraps the hash to an unsigned 32-bit number, so the remainder below can't be
  // negative. "ab" gives 97, then 97 * 31 + 98 = 3105, and 3105 % 8 = 1 picks the second colour.
  // Changing the palette's length or order recolours existing clients.
  for (let at = 0; at < seed.length; at++) hash = (hash * 31 + seed.charCodeAt(at)) >>> 0
  return PALETTE[hash % PALETTE.length] ?? ''
}

type GridProps = {
  readonly firstDay: string
  readonly today: string
  readonly rows: readonly AssigneeRow[]
  readonly hoursByUserId: HoursByUserId
  /** All tasks are one client's, so that its name says nothing. */
  readonly isOneClient: boolean
}

/** Who has which tasks on which day of a week. */
export function Grid({ firstDay, today, rows, hoursByUserId, isOneClient }: GridProps) {
  // Days are compared as text with today and with the first ten characters of due dates, so all
  // three must be in the same YYYY-MM-DD form.
  const days = Array.from({ length: 7 }, (_, at) => addDays(firstDay, at))
  // Stays null when today is not among the seven days, and then the grid just rests at its left
  // edge.
  const todayRef = useRef<HTMLTableCellElement>(null)
  const boxRef = useRef<HTMLElement>(null)
  // A small window shows no whole week: it begins with Monday, or further on with today. Unit tests run without layout.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another week begins in view too.
  useLayoutEffect(() => {
    // The reset must come first, as it would otherwise undo the scroll to today. The braces matter
    // too: React takes what an effect returns for its cleanup, and scrollIntoView may return a
    // promise.
    if (boxRef.current) boxRef.current.scrollLeft = 0
    todayRef.current?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
  }, [firstDay])
  // A task lands in the column whose day equals the start of its due date:
  // 2026-03-15T00:00:00.000Z goes under 2026-03-15, with no shift to local time. A task with no
  // due date gets no chip.
  return (
    <section
      ref={boxRef}
      aria-label={CLASSIC_COPY.grid}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it.
      tabIndex={0}
      className="relative overflow-x-auto rounded-card border border-border"
    >
      <table
        aria-label={CLASSIC_COPY.grid}
        className="w-full table-fixed border-separate border-spacing-0"
        style={{ minWidth: NAME_PX + days.length * DAY_MIN_PX }}
      >
        <colgroup>
          <col style={{ width: NAME_PX }} />
          {days.map((day) => (
            <col key={day} />
          ))}
        </colgroup>
        <thead>
          <tr className="text-secondary">
            <th scope="col" className={cx(NAME_CLASS, 'px-3 py-2 align-bottom type-label')}>
              {CLASSIC_COPY.assignee}
            </th>
            {days.map((day) => (
              <th
                key={day}
                scope="col"
                ref={day === today ? todayRef : null}
                aria-current={day === today ? 'date' : undefined}
                className={cx('px-2 py-2 text-left', day === today && 'tone-amber')}
              >
                <span className="block uppercase type-label">{WEEKDAY_ABBREVIATIONS[weekdayOf(day) ?? 0]}</span>
                <span className="type-strong">{Number(day.slice(8))}</span>
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row) => (
            <tr key={row.key}>
              <RowHead row={row} load={loadOf(row, hoursByUserId)} />
              {days.map((day) => (
                <td key={day} className={cx(CELL_CLASS, 'h-20 border-l p-1.5', groundOf(row, day === today))}>
                  <div className="grid gap-1">
                    {row.tasks
                      .filter(({ dueDate }) => dueDate?.slice(0, 10) === day)
                      .map((task) => (
                        <Chip key={task.id} task={task} isOneClient={isOneClient} />
                      ))}
                  </div>
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </section>
  )
}

/**
 * Shared by day cells and row heads so that their top borders line up. Grid stands above these
 * constants but reads them only when it renders, after the module has loaded.
 */
const CELL_CLASS = 'border-divider border-t align-top'
/** Names stay in view beside the days. */
const NAME_CLASS = 'sticky left-0 z-1 bg-page text-left'

/**
 * The agent tint wins over the one for today, so an agent's row keeps one colour across the week.
 */
function groundOf({ assignee }: AssigneeRow, isToday: boolean): string | false {
  if (assignee.kind === 'agent') return 'bg-success/5'
  return isToday && 'bg-warning/5'
}

/**
 * The sticky head slides over the day cells and needs the opaque ground from NAME_CLASS. The agent
 * tint is therefore a gradient, a background image painted on top of that colour, where a second
 * background colour would replace it.
 */
function RowHead({ row, load }: { readonly row: AssigneeRow; readonly load: AssigneeLoad }) {
  const { kind, id, label, role } = row.assignee
  const name = kind === 'unassigned' ? CLASSIC_COPY.unassigned : label
  return (
    <th
      scope="row"
      data-row-class={kind}
      className={cx(
        CELL_CLASS,
        NAME_CLASS,
        'p-3 font-normal',
        kind === 'agent' && 'bg-linear-to-r from-success/5 to-success/5',
      )}
    >
      <div className="flex gap-2.5">
        {kind === 'unassigned' ? (
          <span aria-hidden className="grid size-8 shrink-0 place-items-center rounded-full bg-subtle text-muted">
            ·
          </span>
        ) : (
          <XeluAvatar
            name={label}
            userId={kind === 'human' ? id : null}
            agent={kind === 'agent'}
            sizeClassName="size-8 text-xs"
          />
        )}
        <div className="min-w-0 grow">
          <div dir="auto" data-tip-cut className="truncate type-strong">
            {name}
          </div>
          {role && (
            <div dir="auto" data-tip-cut className="truncate text-secondary type-caption">
              {role}
            </div>
          )}
          <RowLoad load={load} />
        </div>
      </div>
    </th>
  )
}

function RowLoad({ load }: { readonly load: AssigneeLoad }) {
  const { loadMs, taskCount, weeklyCapacityHours: hours, overCapacity } = load
  const worked = hoursText(loadMs)
  // Tested against null, not for truthiness, so that a capacity of 0 hours still shows a meter.
  // Without a known capacity the task count stands in its place.
  if (hours === null) {
    return (
      <div className="text-secondary tabular-nums type-caption">
        {TASKS(taskCount)} · {worked}
      </div>
    )
  }
  return (
    <>
      <div className={cx('tabular-nums type-caption', overCapacity ? 'text-destructive' : 'text-secondary')}>
        {worked} / {capacityText(hours)}{' '}
        {overCapacity && (
          <span className="tone-red rounded-full px-1.5">
            <span aria-hidden>{CLASSIC_COPY.over}</span>
            <span className="sr-only">{CLASSIC_COPY.overCapacity}</span>
          </span>
        )}
      </div>
      <LoadMeter load={load} hours={hours} />
    </>
  )
}

function LoadMeter({ load: { loadMs, overCapacity }, hours }: { readonly load: AssigneeLoad; readonly hours: number }) {
  // Hours to one decimal: 6,000,000 ms is 1.666… hours and becomes 1.7. The meter's current value
  // is capped at its maximum, so only the value text tells the full load. With 0 hours the bar is
  // drawn full without asking meterPercent.
  const value = Math.round((loadMs / HOUR_MS) * 10) / 10
  return (
    // biome-ignore lint/a11y/useSemanticElements: a native meter can't be painted in the theme's colours.
    <div
      role="meter"
      aria-label={CLASSIC_COPY.load}
      aria-valuemin={0}
      aria-valuemax={hours}
      aria-valuenow={Math.min(value, hours)}
      aria-valuetext={`${hoursText(loadMs)} of ${capacityText(hours)}${overCapacity ? ' — over capacity' : ''}`}
      className="mt-1 h-1 overflow-hidden rounded-full bg-selected"
    >
      <div
        className={cx('h-full rounded-full', overCapacity ? 'bg-destructive' : 'bg-accent')}
        style={{ width: `${hours > 0 ? meterPercent(loadMs, hours) : 100}%` }}
      />
    </div>
  )
}

function Chip({ task, isOneClient }: { readonly task: WorkloadTask; readonly isOneClient: boolean }) {
  const { id, title, clientName, clientColor } = task
  // Tasks of one client share a colour; a task without a client is coloured by its own id. The
  // header appends "20" as a hex alpha, about 12.5%, which works only on a six-digit hex colour:
  // #0ea5e9 becomes #0ea5e920.
  const tint = clientColor ?? deriveColor(clientName ?? id)
  return (
    <div className="overflow-hidden rounded-control border border-border bg-surface type-caption">
      <span className="sr-only">{`${clientName ?? CLASSIC_COPY.noClient}: `}</span>
      <div
        aria-hidden
        data-tip-cut
        style={{ backgroundColor: `${tint}20` }}
        className="min-h-3 truncate px-1.5 text-primary uppercase type-label"
      >
        {isOneClient ? (
          <span className="inline-block size-1.25 rounded-full align-middle" style={{ backgroundColor: tint }} />
        ) : (
          (clientName ?? CLASSIC_COPY.noClient)
        )}
      </div>
      <div dir="auto" data-tip-cut className="truncate px-1.5 py-0.5 text-left">
        {title}
      </div>
    </div>
  )
}
