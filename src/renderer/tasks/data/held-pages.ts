// The further pages of list sections and board columns, and how they are laid behind a read's first pages.
import type { SubtasksByParent, Task } from '../../../bridge/tasks/task'
import type { BoardColumn, BoardCursors, ListSection, TaskViewData } from '../../../bridge/tasks/task-view'

/** A list section has one cursor, kept under its list's id. A board column has one for each list with more cards. */
export type Page = {
  readonly tasks: readonly Task[]
  readonly cursors: BoardCursors
  readonly subtasks?: SubtasksByParent
}

/** All further pages of one section or column, joined. */
export type HeldPage = Page & {
  readonly pageCount: number
  /** Where the first page ended when these were read. */
  readonly behind: string
}

/** By `sectionKey` or `columnKey`. */
export type HeldPages = ReadonlyMap<string, HeldPage>

export const sectionKey = (listId: string) => `section:${listId}`
export const columnKey = (statusKey: string) => `column:${statusKey}`

export const hasMore = ({ cursors }: Page) => Object.keys(cursors).length > 0

/** A cursor may be an offset, so the last task counts too. */
export const endOf = ({ cursors, tasks }: Page) => JSON.stringify([cursors, tasks.at(-1)?.id])

export function sectionPage(listId: string, { tasks, nextCursor, subtasks }: Omit<ListSection, 'list'>): Page {
  return { tasks, cursors: nextCursor === null ? {} : { [listId]: nextCursor }, subtasks }
}

export function joinPages(first: Page, next: Page): Page {
  const ids = new Set(first.tasks.map(({ id }) => id))
  return {
    tasks: [...first.tasks, ...next.tasks.filter(({ id }) => !ids.has(id))],
    cursors: next.cursors,
    subtasks: (first.subtasks || next.subtasks) && { ...next.subtasks, ...first.subtasks },
  }
}

/** With nothing held it is the very same record. */
export function withPages(data: TaskViewData, held: HeldPages): TaskViewData {
  if (held.size === 0) return data
  if (data.view === 'list') return { ...data, sections: data.sections.map((section) => pagedSection(section, held)) }
  return data.view === 'board' ? { ...data, columns: pagedColumns(data.columns, held) } : data
}

function pagedSection(section: ListSection, held: HeldPages): ListSection {
  const { id } = section.list
  const first = sectionPage(id, section)
  const further = held.get(sectionKey(id))
  if (!further || !hasMore(first)) return section
  const { tasks, subtasks } = joinPages(first, further)
  return { ...section, tasks, nextCursor: cursorsBehind(first, further)[id] ?? null, ...(subtasks && { subtasks }) }
}

/** A held card goes to the column of its status, which a save may have changed since it was loaded. */
function pagedColumns(columns: readonly BoardColumn[], held: HeldPages): BoardColumn[] {
  const shownIds = new Set(columns.flatMap(({ tasks }) => tasks.map(({ id }) => id)))
  const placed = new Map(columns.map(({ status }): [string, Task[]] => [status.key, []]))
  for (const { status } of columns) {
    for (const task of held.get(columnKey(status.key))?.tasks ?? []) {
      if (shownIds.has(task.id)) continue
      shownIds.add(task.id)
      const cards = placed.get(task.status.key) ?? placed.get(status.key)
      cards?.push(task)
    }
  }
  return columns.map((column) => {
    const further = held.get(columnKey(column.status.key))
    const tasks = [...column.tasks, ...(placed.get(column.status.key) ?? [])]
    return { ...column, tasks, cursors: further ? cursorsBehind(column, further) : column.cursors }
  })
}

/** While the held pages don't follow on from the first page, there is more to load, whatever their own cursors say. */
function cursorsBehind(first: Page, further: HeldPage): BoardCursors {
  return further.behind === endOf(first) ? further.cursors : first.cursors
}
