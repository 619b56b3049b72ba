// Loads the further pages of one view, one request at a time for each section or column. Held pages outlive a new
// read of the first page. When that ends elsewhere than before, they are read again, and the old ones show meanwhile.
import type { Task } from '../../../bridge/tasks/task'
import type { BoardCursors, TaskViewData, TaskViewRequest } from '../../../bridge/tasks/task-view'
import { createSnapshot, withEntry } from '../../shared/reads/create-snapshot'
import type { TasksFailReason } from '../common/use-tasks-read'
import { logged } from '../edits/save-failure'
import { mapLevels } from '../edits/with-edits'
import {
  columnKey,
  endOf,
  type HeldPage,
  type HeldPages,
  hasMore,
  joinPages,
  type Page,
  sectionKey,
  sectionPage,
} from './held-pages'

export type PageLoadState =
  { readonly status: 'idle' | 'loading' } | { readonly status: 'failed'; readonly reason: TasksFailReason }

export type PageFilter = Pick<TaskViewRequest, 'conditions' | 'narrowing' | 'subtasks'>

type PagesState = {
  readonly held: HeldPages
  /** An idle key has no entry. */
  readonly loads: ReadonlyMap<string, PageLoadState>
  /** The server doesn't serve further pages to the app. */
  readonly unavailable: boolean
}
type PageAnswer = { readonly status: 'ok'; readonly page: Page } | { readonly status: string; readonly page?: never }
/** A section or a column: its first page, and how to read another. */
type Source = { readonly first: Page; readonly read: (cursors: BoardCursors) => Promise<PageAnswer> }
type ChangeTasks = (tasks: readonly Task[]) => readonly Task[]

/** No first page ends here, so pages that are held behind it are read again. */
export const OUTDATED = ''

type Deps = {
  readonly tasks: Pick<typeof vemra.tasks, 'listMore' | 'boardMore'>
  readonly filter: PageFilter
  /** The held pages no longer fit the server's data, and are gone. */
  readonly onStale: () => void
}

export function createTaskPages({ tasks, filter, onStale }: Deps) {
  const state = createSnapshot<PagesState>({ held: new Map(), loads: new Map(), unavailable: false })
  /** For each request on its way, the saves made meanwhile, which its answer may be too old to hold. */
  const underWay = new Map<string, { readonly changes: ChangeTasks[]; isOutdated: boolean; isReread: boolean }>()
  /** The keys whose next page was asked for while the view or their held pages were read. It is read after those. */
  const owed = new Set<string>()
  /** Empty while the view is being read: nothing is loaded then. */
  let sources = new Map<string, Source>()

  /** Takes the view's data whenever its read has settled, and null while it hasn't. */
  function follow(data: TaskViewData | null) {
    sources = new Map(data && sourcesOf(data))
    for (const key of state.get().held.keys()) catchUp(key)
    for (const key of owed) loadOwed(key)
  }

  function sourcesOf(data: TaskViewData): [string, Source][] {
    const { scope } = data
    const { conditions, narrowing, subtasks } = filter
    if (data.view === 'list') {
      return data.sections.map(({ list, ...section }) => {
        async function read(cursors: BoardCursors): Promise<PageAnswer> {
          const cursor = cursors[list.id] ?? ''
          const answer = await tasks.listMore({ ...scope, conditions, subtasks, sectionListId: list.id, cursor })
          return answer.status === 'ok' ? { status: 'ok', page: sectionPage(list.id, answer) } : answer
        }
        return [sectionKey(list.id), { first: sectionPage(list.id, section), read }]
      })
    }
    if (data.view !== 'board') return []
    return data.columns.map((column) => {
      async function read(cursors: BoardCursors): Promise<PageAnswer> {
        const answer = await tasks.boardMore({ ...scope, conditions, narrowing, status: column.status.key, cursors })
        return answer.status === 'ok' ? { status: 'ok', page: answer } : answer
      }
      return [columnKey(column.status.key), { first: column, read }]
    })
  }

  function catchUp(key: string) {
    if (sources.size === 0) return
    const first = sources.get(key)?.first
    const held = state.get().held.get(key)
    if (!held || (first && held.behind === endOf(first))) return
    if (first && hasMore(first)) void read(key)
    else state.change({ held: withEntry(state.get().held, key, undefined) })
  }

  /** Reads the next page, as soon as nothing else is read that it depends on. */
  function load(key: string) {
    if (sources.size === 0 || underWay.get(key)?.isReread) owed.add(key)
    else void read(key)
  }

  function loadOwed(key: string) {
    if (sources.size > 0 && !underWay.has(key) && owed.delete(key)) void read(key)
  }

  /** Reads the next page, or all held pages again when they don't follow on from the first. */
  async function read(key: string) {
    const source = sources.get(key)
    if (!source || underWay.has(key)) return
    const behind = endOf(source.first)
    const held = state.get().held.get(key)
    const kept = held?.behind === behind ? held : null
    const start: HeldPage = kept ?? { tasks: [], cursors: source.first.cursors, pageCount: 0, behind }
    if (!hasMore(start)) return

    const request = { changes: [] as ChangeTasks[], isOutdated: false, isReread: held !== undefined && !kept }
    underWay.set(key, request)
    setLoad(key, { status: 'loading' })
    const answer = await readPages(source, start, kept ? undefined : held)
    if (underWay.get(key) !== request) return
    underWay.delete(key)
    if ('status' in answer) return refused(key, answer.status)

    const pages = request.changes.reduce(changed, request.isOutdated ? { ...answer, behind: OUTDATED } : answer)
    state.change({ held: withEntry(state.get().held, key, pages) })
    setLoad(key, undefined)
    catchUp(key)
    loadOwed(key)
  }

  function refused(key: string, status: string) {
    owed.delete(key)
    if (status === 'cursor-gone' || status === 'not-found') {
      underWay.clear()
      owed.clear()
      state.change({ held: new Map(), loads: new Map() })
      onStale()
    } else if (status === 'not-available') {
      state.change({ unavailable: true })
      setLoad(key, undefined)
    } else {
      setLoad(key, {
        status: 'failed',
        reason: status === 'unavailable' || status === 'rate-limited' ? status : 'thrown',
      })
    }
  }

  function setLoad(key: string, load: PageLoadState | undefined) {
    state.change({ loads: withEntry(state.get().loads, key, load) })
  }

  function changeHeld(change: (pages: HeldPage) => HeldPage) {
    const { held } = state.get()
    if (held.size > 0) state.change({ held: new Map([...held].map(([key, pages]) => [key, change(pages)])) })
  }

  function changeTasks(change: ChangeTasks) {
    for (const { changes } of underWay.values()) changes.push(change)
    changeHeld((pages) => changed(pages, change))
  }

  return {
    state,
    follow,
    load,
    /** A saved task carries no picture, so the row keeps its own. */
    patch: (saved: Task) =>
      changeTasks((rows) => rows.map((row) => (row.id === saved.id ? { ...saved, picture: row.picture } : row))),
    drop: (ids: readonly string[]) => changeTasks((rows) => rows.filter(({ id }) => !ids.includes(id))),
    /** Has the held pages read again after the next read of the view. */
    outdate() {
      for (const request of underWay.values()) request.isOutdated = true
      sources = new Map()
      changeHeld((pages) => ({ ...pages, behind: OUTDATED }))
    },
  }
}

/** Reads one page after `start`. In place of `old` pages it reads as many, or all if those were all. */
async function readPages(source: Source, start: HeldPage, old?: HeldPage): Promise<HeldPage | { status: string }> {
  let pages = start
  do {
    const answer: PageAnswer = await source.read(pages.cursors).catch(logged('tasks.more_failed'))
    if (!answer.page) return { status: answer.status }
    pages = { ...joinPages(pages, answer.page), pageCount: pages.pageCount + 1, behind: start.behind }
  } while (old && hasMore(pages) && (!hasMore(old) || pages.pageCount < old.pageCount))

  // Tasks added on top may have pushed the last one onto the next page, which is then taken only down to it.
  const last = old?.tasks.at(-1)
  if (!last || !hasMore(pages) || pages.tasks.some(({ id }) => id === last.id)) return pages
  const longer = await readPages(source, pages)
  if ('status' in longer) return longer
  const count = longer.tasks.findIndex(({ id }) => id === last.id) + 1
  if (count === longer.tasks.length) return longer
  return count > 0 ? { ...pages, tasks: longer.tasks.slice(0, count), subtasks: longer.subtasks } : pages
}

function changed(pages: HeldPage, change: ChangeTasks): HeldPage {
  return { ...pages, tasks: change(pages.tasks), subtasks: pages.subtasks && mapLevels(pages.subtasks, change) }
}
