// The list and the board. A cursor holds the position at which a page ended, so it stays good when tasks come and go.
// It holds one position for each column that has more, because on a board of several lists one cursor serves them all.
import { z } from 'zod'
import { type Answer, json, refuse } from '../../route'
import { NOT_FOUND } from '../task-access'
import { byPosition, listJson } from '../task-json'
import { type List, type Status, type StoredTask, statusOf } from '../task-model'
import type { FilteredScope } from './conditions'
import type { Narrowed } from './narrowing'
import type { ViewScope } from './view-scope'

/**
 * Applies to each list section, and on the board to each list within a column. A column over three
 * lists can therefore open with 150 cards.
 */
const PAGE_SIZE = 50
/** The key of a list section in a cursor. No status can have it. */
const SECTION = '*'
const CATEGORY_ORDER: readonly Status['category'][] = ['open', 'active', 'done', 'cancelled']
const INVALID_CURSOR = refuse(400, 'invalid_cursor')

const cursorSchema = z.record(z.string(), z.number())
type Ends = z.infer<typeof cursorSchema>

/**
 * Gives the first page of every list. `categoryTotals` counts all the matching tasks of a list,
 * not just those on the page.
 */
export function listView(scope: FilteredScope): Answer {
  const sections = scope.lists.map((list) => ({
    list: listJson(scope.request, list),
    categoryTotals: categoryTotals(scope.tasksOf(list)),
    ...sectionPage(scope, list),
  }))
  const fields = scope.place.kind === 'list' ? scope.place.fields : []
  return json({ ...scope.commonJson(), sections, fields, filter: scope.filter })
}

/**
 * Gives the next page of one section. The list is looked up within the scope, so an id from
 * elsewhere is answered as not found.
 */
export function listMore(scope: ViewScope): Answer {
  const { query } = scope.request
  const list = scope.lists.find(({ id }) => id === query.get('sectionListId'))
  if (!list) return NOT_FOUND
  // A cursor that can't be read and one without a section position, such as a board's, both end up
  // undefined and are refused.
  const after = readCursor(query.get('cursor') ?? '')?.[SECTION]
  return after === undefined ? INVALID_CURSOR : json(sectionPage(scope, list, after))
}

export function boardView(scope: FilteredScope & Narrowed): Answer {
  const isOneList = scope.place.kind === 'list'
  const ends = new Map<string, Ends>()
  const columns = boardStatuses(scope).map((status) => {
    const pages = scope.lists.map((list) => {
      const cards = cardsOf(scope, list, status.key)
      const { tasks, end } = pageOf(cards)
      // On a single list each column gets its own cursor, under its status key. On several lists
      // each list gets one cursor for all its columns: if a list has more in two statuses, its
      // cursor holds two positions.
      const owner = isOneList ? status.key : list.id
      // The spread keeps the positions that earlier columns stored for the same list.
      if (end !== null) ends.set(owner, { ...ends.get(owner), [status.key]: end })
      return { tasks, total: cards.length }
    })
    // The pages arrive list by list, so the merged cards are sorted again to mix the lists by
    // position. `total` also counts the cards that aren't sent yet.
    return {
      status,
      total: pages.reduce((sum, { total }) => sum + total, 0),
      tasks: pages
        .flatMap(({ tasks }) => tasks)
        .sort(byPosition)
        .map(scope.writer.json),
    }
  })
  const nextCursors = Object.fromEntries([...ends].map(([owner, end]) => [owner, writeCursor(end)]))
  return json({ ...scope.commonJson(), columns, nextCursors, filter: scope.filter, narrowing: scope.narrowing })
}

/**
 * Gives the next cards of one column, with one `cursor` parameter for each list, written as the
 * list's id, a colon and the cursor. One bad parameter refuses the whole request.
 */
export function boardMore(scope: ViewScope): Answer {
  const { query } = scope.request
  const status = query.get('status') ?? ''
  const pages = []
  for (const value of query.getAll('cursor')) {
    const [listId, cursor = ''] = value.split(':')
    const list = scope.lists.find(({ id }) => id === listId)
    const ends = readCursor(cursor)
    if (!list || !ends) return INVALID_CURSOR
    // A list's cursor may lack this status because the column had already ended there. Infinity
    // then gives an empty page and no next cursor, where a missing start would send the first page
    // again.
    const { tasks, end } = pageOf(cardsOf(scope, list, status), ends[status] ?? Number.POSITIVE_INFINITY)
    const nextCursor = end === null ? null : writeCursor({ [status]: end })
    pages.push({ listId, tasks: tasks.map(scope.writer.json), nextCursor })
  }
  return json({ pages })
}

/**
 * Shared by the first page and the later ones, so both have the same shape. Subtasks are added
 * only on request, and only for the tasks on this page.
 */
function sectionPage({ request, tasksOf, writer }: ViewScope, list: List, after?: number) {
  const { tasks, end } = pageOf(tasksOf(list), after)
  return {
    tasks: tasks.map(writer.json),
    nextCursor: end === null ? null : writeCursor({ [SECTION]: end }),
    ...(request.query.get('subtasks') === 'expanded' && { subtasksByParentId: writer.subtasksByParentId(tasks) }),
  }
}

function categoryTotals(tasks: readonly StoredTask[]) {
  const totals = { open: 0, active: 0, done: 0, cancelled: 0 }
  for (const task of tasks) totals[statusOf(task).category] += 1
  return totals
}

/** One list's statuses in their order, or those of several lists by category, each key once. */
function boardStatuses({ lists, place }: ViewScope): readonly Status[] {
  if (place.kind === 'list') return place.statuses
  const all = lists.flatMap(({ statuses }) => statuses)
  const distinct = [...new Map(all.map((status) => [status.key, status])).values()]
  return CATEGORY_ORDER.flatMap((category) => distinct.filter((status) => status.category === category))
}

function cardsOf({ tasksOf }: ViewScope, list: List, status: string) {
  return tasksOf(list).filter((task) => task.status === status)
}

/** `end` is null on the last page. */
function pageOf(all: readonly StoredTask[], after = Number.NEGATIVE_INFINITY) {
  // Needs the tasks in order of position, and positions that differ within the list, since a page
  // continues strictly after the last one sent. With 120 tasks at positions 1 to 120, the pages
  // end at 50 and 100, and the third holds 20 tasks and ends with null.
  const rest = all.filter(({ position }) => position > after)
  const tasks = rest.slice(0, PAGE_SIZE)
  return { tasks, end: rest.length > PAGE_SIZE ? (tasks.at(-1)?.position ?? null) : null }
}

function writeCursor(ends: Ends): string {
  return Buffer.from(JSON.stringify(ends)).toString('base64url')
}

function readCursor(cursor: string): Ends | null {
  try {
    // The schema also turns away valid JSON that isn't a record of numbers, so callers need to
    // check only for null.
    return cursorSchema.parse(JSON.parse(Buffer.from(cursor, 'base64url').toString()))
  } catch {
    return null
  }
}
