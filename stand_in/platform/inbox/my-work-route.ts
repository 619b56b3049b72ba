// My work: the caller's tasks of the task store, grouped and counted by the day and the time zone that the app sends.
import { z } from 'zod'
import {
  MY_WORK_GLANCE_KEYS,
  MY_WORK_VIEWS,
  type MyWorkGlanceKey,
  type MyWorkView,
} from '../../../src/bridge/inbox/my-work'
import { DAY_MS } from '../../../src/bridge/time/time-units'
import { type Caller, json, type ProductRoute, refuse } from '../route'
import type { PlatformState } from '../state'
import { type StoredTask, spaceOf, statusOf } from '../tasks/task-model'
import { INBOX } from './item-routes'
import { isOpen, ownTasks } from './task-routes'

/**
 * A due day has no time, so it parses as midnight UTC. Formatting in a zone west of UTC would show
 * the day before.
 */
const SHORT_DAY = new Intl.DateTimeFormat('en-US', { month: 'short', day: 'numeric', timeZone: 'UTC' })

const querySchema = z.object({
  today: z.iso.date(),
  timeZone: z.string(),
  view: z.enum(MY_WORK_VIEWS),
  filter: z.enum(MY_WORK_GLANCE_KEYS).optional(),
})

/** The days count from the caller's today. */
type Entry = { task: StoredTask; group: string; dueInDays: number | null; doneAt: number | null; doneDaysAgo: number }

/**
 * The order here is the order of the sections in the answer. The keys must match what `groupOf`
 * and `entryOf` return, or tasks would drop out of the sections.
 */
const GROUPS = [
  { key: 'overdue', label: 'Overdue', tone: 'overdue' },
  { key: 'today', label: 'Today', tone: 'today' },
  { key: 'week', label: 'Next 7 days', tone: null },
  { key: 'later', label: 'Later', tone: null },
  { key: 'undated', label: 'No due date', tone: 'muted' },
  { key: 'done', label: 'Done', tone: null },
]

// biome-ignore format: one view per line
const VIEWS: Readonly<Record<MyWorkView, { groups: string[]; title: string; description: string }>> = {
  open: { groups: ['overdue', 'today', 'week', 'later', 'undated'], title: 'Nothing on your plate', description: 'Tasks that are assigned to you show up here.' },
  today: { groups: ['today'], title: 'Nothing is due today', description: 'A task shows up here on the day it is due.' },
  upcoming: { groups: ['week', 'later'], title: 'Nothing is coming up', description: 'Tasks that are due after today show up here.' },
  overdue: { groups: ['overdue'], title: 'Nothing is overdue', description: 'A task shows up here once its due date has passed.' },
  done: { groups: ['done'], title: 'Nothing finished yet', description: 'Tasks that you finish show up here.' },
}

// biome-ignore format: one figure per line
const FIGURES: Readonly<Record<MyWorkGlanceKey, { notice: string | null; has: (entry: Entry) => boolean }>> = {
  overdue: { notice: null, has: ({ group }) => group === 'overdue' },
  dueToday: { notice: null, has: ({ group }) => group === 'today' },
  inProgress: { notice: 'Showing only tasks in progress.', has: ({ task }) => statusOf(task).category === 'active' },
  highPriority: { notice: 'Showing only urgent and high priority tasks.', has: ({ task }) => isOpen(task) && ['urgent', 'high'].includes(task.priority) },
  recentlyDone: { notice: 'Showing only tasks finished in the last 7 days.', has: ({ group, doneDaysAgo }) => group === 'done' && doneDaysAgo < 7 },
}

/**
 * Turns each of the caller's tasks into an entry with its group and day distances, then derives
 * the counts, the sections and the empty text from those same entries.
 */
export function myWorkRoute(state: PlatformState): ProductRoute {
  return {
    method: 'GET',
    path: `${INBOX}/my-work`,
    answer(request) {
      const query = querySchema.safeParse(Object.fromEntries(request.query))
      if (!query.success) return refuse(400, 'invalid_query')
      const { today, timeZone, view, filter = null } = query.data

      // Cancelled tasks go before anything is counted, so no view or figure includes them. The
      // order of `ownTasks` survives the filters and becomes the order within a section.
      const entries = ownTasks(state, request)
        .filter((task) => statusOf(task).category !== 'cancelled')
        .map((task) => entryOf(task, today, timeZone))
      const inView = (name: MyWorkView) => entries.filter(({ group }) => VIEWS[name].groups.includes(group))
      // The filter narrows the shown tasks alone; the figures and view counts still cover all
      // entries. View `today` with filter `overdue` shows nothing, yet the overdue figure keeps
      // its number.
      const shown = inView(view).filter((entry) => filter === null || FIGURES[filter].has(entry))
      // The latest finish comes first, in place of the due order. Sorting in place is harmless
      // because `filter` has made a new array.
      if (view === 'done') shown.sort((one, other) => (other.doneAt ?? 0) - (one.doneAt ?? 0))

      const { title, description } = VIEWS[view]
      // Null without a filter, and also for `overdue` and `dueToday`, which have no notice. An
      // empty result then uses the view's own text instead of "No such tasks".
      const notice = filter && FIGURES[filter].notice
      const empty = notice
        ? { title: 'No such tasks', description: 'Choose a view to see the others.' }
        : { title, description }
      return json({
        ...{ today, view, filter, notice },
        glance: {
          ...Object.fromEntries(MY_WORK_GLANCE_KEYS.map((key) => [key, entries.filter(FIGURES[key].has).length])),
          nextSevenDays: entries.filter(({ group }) => group === 'week').length,
        },
        views: Object.fromEntries(MY_WORK_VIEWS.map((name) => [name, inView(name).length])),
        empty: shown.length === 0 ? empty : null,
        sections: GROUPS.map((group) => ({
          ...group,
          label: view === 'done' || view === 'overdue' ? null : group.label,
          tasks: shown.filter((entry) => entry.group === group.key).map((entry) => taskJson(request, entry)),
        })).filter(({ tasks }) => tasks.length > 0),
      })
    },
  }
}

function entryOf(task: StoredTask, today: string, timeZone: string): Entry {
  // Both days parse as midnight UTC, so the difference is a whole number that daylight saving
  // can't bend. With today 2024-05-10, a task due 2024-05-08 gives -2.
  const daysUntil = (day: string) => (Date.parse(day) - Date.parse(today)) / DAY_MS
  const dueInDays = task.dueDay === null ? null : daysUntil(task.dueDay)
  // The 0 for `doneDaysAgo` is a filler. `recentlyDone` checks the group first, so open tasks
  // don't count as finished today.
  if (isOpen(task)) return { task, group: groupOf(dueInDays), dueInDays, doneAt: null, doneDaysAgo: 0 }

  // A task that was seeded as done counts as finished on the day it was due.
  const finishing = task.changes.findLast(({ values }) => values?.after.status === task.status)
  // The last change to the present status wins, so a task that was reopened and finished again
  // carries the later time. Without such a change and without a due day, today stands in.
  const doneAt = finishing?.at ?? Date.parse(task.dueDay ?? today)
  // The Swedish locale writes year-month-day, which `daysUntil` can parse. The caller's zone
  // decides the day: a finish at 23:30 UTC on 9 May is already 10 May in Stockholm, so it counts
  // as 0 days ago when today is 10 May. `recentlyDone` thus covers today and the six days before
  // it.
  const doneDaysAgo = -daysUntil(new Intl.DateTimeFormat('sv-SE', { timeZone }).format(doneAt))
  return { task, group: 'done', dueInDays, doneAt, doneDaysAgo }
}

function groupOf(dueInDays: number | null): string {
  // Must come first: null compares like 0 in `<=`, so an undated task would otherwise land in
  // `week`.
  if (dueInDays === null) return 'undated'
  if (dueInDays < 0) return 'overdue'
  if (dueInDays === 0) return 'today'
  // Day 7 still belongs to `week`, and day 8 is the first of `later`.
  return dueInDays <= 7 ? 'week' : 'later'
}

function taskJson({ person }: Caller, { task, group, dueInDays, doneAt }: Entry) {
  const { id, title, priority, list, dueDay, parentId } = task
  // A folderless list still has a folder record, but it isn't shown: the label takes the space's
  // name and `folder` becomes null.
  const space = spaceOf(list)
  // Other distances, and "null", miss this table, so the text falls back to the short date. The
  // wording also applies to finished tasks, though their tone stays plain.
  const nearDay = { '-1': 'Yesterday', '0': 'Today', '1': 'Tomorrow' }[String(dueInDays)]
  return {
    ...{ id, title, priority },
    due: dueDay && {
      text: nearDay ?? SHORT_DAY.format(Date.parse(dueDay)),
      tone: group === 'overdue' || group === 'today' ? group : 'plain',
    },
    contextLabel: `${list.folder.folderless ? space.name : list.folder.name} › ${list.name}`,
    parentTaskId: parentId,
    status: statusOf(task),
    completedAt: doneAt && new Date(doneAt).toISOString(),
    space: { id: space.id },
    folder: list.folder.folderless ? null : { id: list.folder.id },
    list: { id: list.id },
    assignee: { name: person.name },
  }
}
