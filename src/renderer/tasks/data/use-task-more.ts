import { useLayoutEffect, useMemo, useRef, useSyncExternalStore } from 'react'
import type { TaskViewData } from '../../../bridge/tasks/task-view'
import { useLatest } from '../../shared/use-latest'
import { createTaskPages, OUTDATED, type PageFilter, type PageLoadState } from './create-task-pages'
import { columnKey, sectionKey, withPages } from './held-pages'

const IDLE: PageLoadState = { status: 'idle' }

export type PageEntry = { readonly state: PageLoadState; readonly load: () => void }
export type TaskPaging = ReturnType<typeof useTaskMore>

type TaskMoreOptions = {
  /** The view's key. A new one starts afresh. */
  readonly place: string | null
  readonly read: TaskViewData | null
  /** The number of the read that brought it. */
  readonly shownRead: number
  /** `read` is the answer of the latest read. No page is asked for until it is. */
  readonly settled: boolean
  /** What the view was read with. */
  readonly filter: PageFilter
  readonly onStale: () => void
}

/**
 * The further pages of list sections and board columns. `data` is the read with them laid behind its first pages. After
 * `outdate`, it and `shownRead` stay as they are until all pages are new: a task that moved across the end of a page
 * would be missing in between.
 */
export function useTaskMore(options: TaskMoreOptions) {
  const { place, read, settled } = options
  const latest = useLatest(options)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the filter is part of the place.
  const pages = useMemo(
    () =>
      createTaskPages({
        tasks: vemra.tasks,
        filter: options.filter,
        onStale: () => latest.current.place === place && latest.current.onStale(),
      }),
    [place],
  )
  useLayoutEffect(() => {
    pages.follow(settled ? read : null)
    return () => pages.follow(null)
  }, [pages, read, settled])

  const { held, loads, unavailable } = useSyncExternalStore(pages.state.subscribe, pages.state.get)
  const joined = useMemo(() => read && withPages(read, held), [read, held])

  const isRereading =
    !unavailable && [...held].some(([key, { behind }]) => behind === OUTDATED && loads.get(key)?.status !== 'failed')
  const newest = { data: joined, shownRead: options.shownRead }
  const before = useRef(newest)
  const shown = isRereading && joined && before.current.data ? before.current : newest
  useLayoutEffect(() => {
    before.current = shown
  })

  const entryOf = (key: string): PageEntry => ({ state: loads.get(key) ?? IDLE, load: () => pages.load(key) })
  return {
    ...shown,
    settled,
    unavailable,
    /** How many further pages are held: reading them again takes as many requests. */
    pageCount: [...held.values()].reduce((sum, { pageCount }) => sum + pageCount, 0),
    section: (listId: string) => entryOf(sectionKey(listId)),
    column: (statusKey: string) => entryOf(columnKey(statusKey)),
    patch: pages.patch,
    drop: pages.drop,
    outdate: pages.outdate,
  }
}
