import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { LIST_MEMBERSHIPS_MAX } from '../../../bridge/tasks/task-connections'
import { loadedTasks } from '../common/find-task'
import type { TaskWork } from '../data/use-task-work'
import { useListMembershipsRead } from './list-memberships'
import { useListChanges } from './use-list-changes'

/** Up to this many held pages are read again with every change. */
const FEW_PAGES = 5
/** More wait this long for each page, so that a busy list costs about one request in this time however long it is. */
export const WAIT_PER_PAGE_MS = 1_000

/** Keeps the view current as its lists change, and gives the value for `ListMemberships`. */
export function useShownLists(work: TaskWork) {
  const { data, read } = work
  useListChanges(data?.lists.map(({ id }) => id) ?? null, useReread(work), read.missedRefresh)
  // Only the list's rows have the chip.
  const rows = useMemo(() => (data?.view === 'list' ? loadedTasks(data).slice(0, LIST_MEMBERSHIPS_MAX) : []), [data])
  return useListMembershipsRead(
    rows.map(({ id }) => id),
    read.shownRead,
  )
}

/** A mark doesn't say where its list changed. The first pages are read at once; many held ones later, once for all changes. */
function useReread({ read, more, reload }: TaskWork) {
  const [outdatedView, setOutdatedView] = useState<string | null>(null)
  const isOutdated = outdatedView !== null && outdatedView === read.key

  function rereadAll() {
    setOutdatedView(null)
    reload()
  }
  const onWaited = useEffectEvent(rereadAll)
  const waitMs = useEffectEvent(() => more.pageCount * WAIT_PER_PAGE_MS)
  useEffect(() => {
    if (!isOutdated) return
    const timer = setTimeout(() => onWaited(), waitMs())
    return () => clearTimeout(timer)
  }, [isOutdated])

  return () => {
    if (more.pageCount <= FEW_PAGES) return rereadAll()
    setOutdatedView(read.key)
    read.refresh()
  }
}
