/*
 * Connects the memory store to React: the store calls back with lists, busy ids and failures,
 * which become state and toasts here. Each list replaces the whole state, and the visible
 * learnings are filtered from it by status, so an optimistic change of status moves a fact out of
 * view at once.
 */
import { useEffect, useMemo, useState } from 'react'
import { withSubject } from '../../../renderer/shared/navigation/late-notes'
import { useWindowReturn } from '../../../renderer/shared/reads/use-window-return'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { useToast } from '../../kit/overlays/toasts'
import { useAsync } from '../../runtime/query/use-async'
import { createMemoryStore, NO_LEARNINGS, TEMPORARY_PREFIX } from './create-memory-store'
import type { Learnings, ReviewStatus } from './learnings-api'
import { factName, memoryCappedNote } from './memory-copy'

/** The learnings of one status, and the writes to them. The writes keep their identity between renders. */
export function useMemoryReview() {
  const [list, setList] = useState<Learnings | null>(null)
  const [filter, setFilter] = useState<ReviewStatus>('pending')
  const [busyIds, setBusyIds] = useState<readonly string[]>([])
  const { showToast } = useToast()
  const isMounted = useIsMounted()
  // Made once for each mount, which keeps the writes and `refetch` from changing. Its callbacks
  // belong to the first render, so they read `isMounted` through a ref.
  const [store] = useState(() =>
    createMemoryStore({
      showToast,
      onFailed(message, content) {
        // Once the pane is gone nobody sees which fact is meant, so the message gets its name.
        showToast({ message: isMounted.current ? message : withSubject(message, factName(content)), tone: 'error' })
      },
      onList: setList,
      onBusy: (id, isBusy) => setBusyIds((ids) => (isBusy ? [...ids, id] : ids.filter((other) => other !== id))),
    }),
  )
  const { isLoading, error, refetch } = useAsync(store.read)
  useWindowReturn(refetch)
  // `stopReading` is the cleanup. It aborts a running read, while writes go on to their end.
  useEffect(() => store.stopReading, [store])

  const { learnings, counts } = list ?? NO_LEARNINGS
  const visible = useMemo(() => learnings.filter(({ reviewStatus }) => reviewStatus === filter), [learnings, filter])
  // The counts include rejected facts that the list leaves out: 50 visible of 120 counted is
  // capped.
  const isCapped = filter === 'rejected' && visible.length < counts.rejected
  return {
    ...store.writes,
    counts,
    filter,
    setFilter,
    visible,
    busyIds,
    refetch,
    isLoading: isLoading && !list,
    isRefreshing: isLoading && list !== null,
    /** A failed refresh leaves the list, and whatever is being typed in it. */
    error: list ? null : error,
    isCreating: busyIds.some((id) => id.startsWith(TEMPORARY_PREFIX)),
    rejectedCappedNote: isCapped ? memoryCappedNote(visible.length, counts.rejected) : null,
  }
}
