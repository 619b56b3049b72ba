// Loading further cards: at the foot of one column, or for all columns at once.
import { useEffect, useEffectEvent, useRef } from 'react'
import type { BoardColumn } from '../../../../bridge/tasks/task-view'
import { Button } from '../../../shared/controls/button'
import { TASKS_COPY } from '../../common/tasks-copy'
import type { PageLoadState } from '../../data/create-task-pages'
import { hasMore } from '../../data/held-pages'
import { cardsLoadedOf, loadedOf, MORE_COPY, moreFailed } from '../../data/more-copy'
import type { TaskPaging } from '../../data/use-task-more'

/**
 * Extends the watched area 600px below the scroller, so loading starts before the end of the
 * column is in sight.
 */
const AHEAD = '0px 0px 600px'

const canLoad = (column: BoardColumn) => column.total > column.tasks.length && hasMore(column)

/**
 * Shows how many cards are loaded, a button for the next page, and a thin mark that triggers the
 * same load on scrolling. With 20 of 50 cards loaded the count shows even if paging is
 * unavailable; with 50 of 50 nothing does.
 */
export function BoardColumnMore({ column, more }: { column: BoardColumn; more: TaskPaging }) {
  const { state, load } = more.column(column.status.key)
  const { total, tasks } = column
  const isOffered = canLoad(column) && !more.unavailable
  // A failed load disarms the mark, so scrolling doesn't repeat it and only the button tries
  // again. The hook has to stay above the early return, since hooks must run on each render.
  const markRef = useLoadWhenNear(isOffered && state.status !== 'failed', tasks.length, load)
  if (total <= tasks.length) return null
  return (
    <div className="grid justify-items-center gap-2 pb-2 text-center">
      <p data-tip={cardsLoadedOf(tasks.length, total)} className="text-secondary tabular-nums type-caption">
        {loadedOf(tasks.length, total)}
      </p>
      {isOffered && <LoadMore state={state} onLoad={load} />}
      <div ref={markRef} className="h-px w-full" />
    </div>
  )
}

/**
 * Joins the paging of the separate status columns into one count and one button, for a board whose
 * columns are lists.
 */
export function LoadAll({ columns, more }: { columns: readonly BoardColumn[]; more: TaskPaging }) {
  const pages = columns.filter(canLoad).map(({ status }) => more.column(status.key))
  const states = pages.map(({ state }) => state)
  // Loading wins over failed, and failed over the rest, so one busy column keeps the shared button
  // busy. Without a column that can load more, the state is undefined and nothing is drawn.
  const state =
    states.find(({ status }) => status === 'loading') ?? states.find(({ status }) => status === 'failed') ?? states[0]
  if (!state) return null

  const loaded = columns.reduce((sum, { tasks }) => sum + tasks.length, 0)
  // A total may be lower than the number of cards held. A column with total 5 and 7 cards counts
  // as 7, so the sum can't fall below the loaded count.
  const total = columns.reduce((sum, { tasks, total }) => sum + Math.max(total, tasks.length), 0)
  function loadAll() {
    for (const { load } of pages) load()
  }
  return (
    <div className="sticky top-0 grid w-56 shrink-0 justify-items-start gap-2 self-start p-2.5">
      <p className="text-secondary tabular-nums type-caption">{cardsLoadedOf(loaded, total)}</p>
      {!more.unavailable && <LoadMore state={state} onLoad={loadAll} />}
    </div>
  )
}

/**
 * The same button serves to load and to try again; only its label follows the state. The alert
 * above it shows just after a failure.
 */
function LoadMore({ state, onLoad }: { state: PageLoadState; onLoad: () => void }) {
  const labels = { idle: MORE_COPY.loadMore, loading: MORE_COPY.loading, failed: TASKS_COPY.tryAgain }
  return (
    <>
      {state.status === 'failed' && (
        <p role="alert" className="text-destructive type-caption">
          {moreFailed('cards', state.reason)} {MORE_COPY.cardsKept}
        </p>
      )}
      <Button variant="secondary" size="small" busy={state.status === 'loading'} onClick={onLoad}>
        {labels[state.status]}
      </Button>
    </>
  )
}

/** Loads when the mark is scrolled near. One that is near from the start waits, so a board never pages by itself. */
function useLoadWhenNear(isArmed: boolean, loadedCount: number, load: () => void) {
  const markRef = useRef<HTMLDivElement>(null)
  // Calls the `load` of the latest render without making it a dependency, which would restart the
  // watch whenever the function changes.
  const loadNow = useEffectEvent(load)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each new page starts the watch afresh.
  useEffect(() => {
    const mark = markRef.current
    // Where the browser has no observer, the button remains as the way to load.
    if (!isArmed || !mark || typeof IntersectionObserver === 'undefined') return
    // An observer always reports once when it starts, and that report is skipped. A mark near from
    // the start must therefore leave the area (report 2) and return (report 3) before it loads.
    let reports = 0
    const observer = new IntersectionObserver(
      (entries) => {
        for (const { isIntersecting } of entries) if (++reports > 1 && isIntersecting) loadNow()
      },
      { root: mark.closest('[data-board-scroll]'), rootMargin: AHEAD },
    )
    observer.observe(mark)
    return () => observer.disconnect()
  }, [isArmed, loadedCount])
  return markRef
}
