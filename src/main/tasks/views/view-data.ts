import type { z } from 'zod'
import type {
  BoardCursors,
  BoardViewData,
  CalendarViewData,
  ListViewData,
  TimelineViewData,
} from '../../../bridge/tasks/task-view'
import type { TaskRows } from '../records/create-task-rows'
import { calendarDay } from '../records/task-days'
import { toList, toListFilter, toStatus } from '../records/task-records'
import type {
  boardReplySchema,
  calendarReplySchema,
  daysReplySchema,
  listPageSchema,
  listReplySchema,
  placeReplySchema,
  timelineReplySchema,
} from './view-replies'

/** Builds rows, and names the route under which it logs. */
export type RowSource = { readonly rows: TaskRows; readonly route: string }
type BoardReply = z.infer<typeof boardReplySchema>

export async function toListView(reply: z.infer<typeof listReplySchema>, source: RowSource): Promise<ListViewData> {
  const place = toPlace(reply)
  const sections = reply.sections.map(async ({ list, categoryTotals, ...page }) => ({
    list: toList(list),
    ...(await toListPage(page, source)),
    ...(categoryTotals && { categoryTotals }),
  }))
  return {
    view: 'list',
    ...place,
    sections: await Promise.all(sections),
    fields: reply.fields,
    filter: toListFilter(reply.filter, place.lists),
  }
}

export async function toListPage(page: z.infer<typeof listPageSchema>, { rows, route }: RowSource) {
  const [tasks, subtasks] = await Promise.all([
    rows.withPictures(route, page.tasks),
    page.subtasksByParentId && rows.subtasksByParent(route, page.subtasksByParentId),
  ])
  return { tasks, nextCursor: page.nextCursor, ...(subtasks && { subtasks }) }
}

export async function toBoardView(reply: BoardReply, { rows, route }: RowSource): Promise<BoardViewData> {
  const place = toPlace(reply)
  const columns = reply.columns.map(async ({ status, total, tasks }) => ({
    status: toStatus(status),
    total,
    tasks: await rows.rows(route, tasks),
    cursors: columnCursors(reply, status.key),
  }))
  return {
    view: 'board',
    ...place,
    columns: await Promise.all(columns),
    filter: toListFilter(reply.filter, place.lists),
    narrowing: reply.narrowing,
  }
}

function columnCursors({ scope, nextCursors }: BoardReply, statusKey: string): BoardCursors {
  if (scope.listId === null) return nextCursors
  const cursor = new Map(Object.entries(nextCursors)).get(statusKey)
  return cursor === undefined ? {} : { [scope.listId]: cursor }
}

export async function toTimelineView(
  reply: z.infer<typeof timelineReplySchema>,
  source: RowSource,
): Promise<TimelineViewData> {
  const { totalBars, dependencies } = reply
  return { view: 'timeline', ...(await toDays(reply, source)), totalBars, dependencies }
}

export async function toCalendarView(
  reply: z.infer<typeof calendarReplySchema>,
  source: RowSource,
): Promise<CalendarViewData> {
  const occurrences = reply.occurrences.flatMap(({ dueDate, ...occurrence }) => {
    const dueDay = calendarDay(dueDate)
    if (dueDay !== null && dueDay !== 'unreadable') return { ...occurrence, dueDay }
    source.rows.logUnreadableDate(source.route)
    return []
  })
  return { view: 'calendar', ...(await toDays(reply, source)), occurrences, narrowing: reply.narrowing }
}

async function toDays(reply: z.infer<typeof daysReplySchema>, { rows, route }: RowSource) {
  const [tasks, undated] = await Promise.all([rows.rows(route, reply.tasks), rows.rows(route, reply.unscheduled.tasks)])
  return {
    ...toPlace(reply),
    window: reply.window,
    tasks,
    unscheduled: { total: reply.unscheduled.total, tasks: undated },
  }
}

function toPlace({ scope, lists, members }: z.infer<typeof placeReplySchema>) {
  return { scope, lists: lists.map(toList), members: members.map(({ userId, name }) => ({ id: userId, name })) }
}
