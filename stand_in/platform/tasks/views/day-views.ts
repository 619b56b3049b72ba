// The calendar and the timeline.

import { type Answer, json } from '../../route'
import type { PlatformState } from '../../state'
import { extrasStore } from '../conversation/task-extras'
import { localDay } from '../local-day'
import type { StoredTask } from '../task-model'
import type { Narrowed } from './narrowing'
import { repeatDays } from './repeat-days'
import type { ViewScope } from './view-scope'

/**
 * Limits the bars that are sent. `totalBars` still gives the full number in the window.
 */
const BARS_MAX = 500
const UNSCHEDULED_MAX = 50
/** To each side of today, when the query names no days. */
const DEFAULT_DAYS = 21

/**
 * A task takes up its due day alone here, so one with only a start date is listed as unscheduled.
 */
export function calendarView(scope: ViewScope & Narrowed, state: PlatformState): Answer {
  const { dated, common } = daysOf(scope, state.now(), ({ dueDay }) => (dueDay ? [dueDay, dueDay] : null))
  const { from, to, today } = common.window
  // Goes through all tasks of the scope, not just `dated`, because a task that was due before the
  // window can still repeat inside it. A repeating task without a due date counts from today.
  const occurrences = scope.lists.flatMap(scope.tasksOf).flatMap((task) => {
    const { id, title, priority, list, dueDay } = task
    const { repeat } = extrasStore(state).of(task)
    return (repeat ? repeatDays(repeat, dueDay ?? today, from, to) : []).map((day) => ({
      id: `${id}-${day}`,
      sourceTaskId: id,
      title,
      priority,
      listId: list.id,
      dueDate: `${day}T00:00:00.000Z`,
    }))
  })
  return json({ ...common, tasks: dated.map(scope.writer.json), occurrences, narrowing: scope.narrowing })
}

export function timelineView(scope: ViewScope, state: PlatformState): Answer {
  // A task with only one of the two dates gets a bar of one day.
  const { dated, common } = daysOf(scope, state.now(), ({ startDay, dueDay }) => {
    const first = startDay ?? dueDay
    return first ? [first, dueDay ?? first] : null
  })
  const tasks = dated.slice(0, BARS_MAX).map(scope.writer.json)
  const ids = new Set(dated.map(({ id }) => id))
  // A dependency is kept only if both of its tasks fall in the window, so no line points to a task
  // outside it.
  const dependencies = [...extrasStore(state).links.values()]
    .filter((link) => link.linkType === 'blocks' && ids.has(link.sourceIssueId) && ids.has(link.targetIssueId))
    .map((link) => ({ fromId: link.sourceIssueId, toId: link.targetIssueId }))
  return json({ ...common, tasks, totalBars: dated.length, dependencies })
}

/** `spanOf` gives the first and last day that a task takes up in this view, or null for an unscheduled one. */
function daysOf(scope: ViewScope, now: number, spanOf: (task: StoredTask) => readonly [string, string] | null) {
  const { query } = scope.request
  const from = query.get('from') ?? localDay(now, -DEFAULT_DAYS)
  const to = query.get('to') ?? localDay(now, DEFAULT_DAYS)
  const all = scope.lists.flatMap(scope.tasksOf)
  // Unscheduled tasks don't depend on the window. `total` counts them all, though only the first
  // 50 are sent.
  const undated = all.filter((task) => spanOf(task) === null)
  return {
    dated: all.filter((task) => {
      const span = spanOf(task)
      // Keeps any span that overlaps the window, with both ends included. A bar from the 1st to
      // the 10th shows in a window from the 5th to the 20th, although it starts earlier.
      return span !== null && span[0] <= to && span[1] >= from
    }),
    common: {
      ...scope.commonJson(),
      window: { from, to, today: localDay(now) },
      unscheduled: { total: undated.length, tasks: undated.slice(0, UNSCHEDULED_MAX).map(scope.writer.json) },
    },
  }
}
