import { useMemo } from 'react'
import { LIST_MEMBERSHIPS_MAX } from '../../../bridge/tasks/task-connections'
import { loadedTasks } from '../common/find-task'
import type { TaskWork } from '../data/use-task-work'
import { useListMembershipsRead } from './list-memberships'
import { useListChanges } from './use-list-changes'

/** Keeps the view current as its lists change, and gives the value for `ListMemberships`. */
export function useShownLists({ data, read, reload }: TaskWork) {
  useListChanges(data?.lists.map(({ id }) => id) ?? null, reload)
  // Only the list's rows have the chip.
  const rows = useMemo(() => (data?.view === 'list' ? loadedTasks(data).slice(0, LIST_MEMBERSHIPS_MAX) : []), [data])
  return useListMembershipsRead(
    rows.map(({ id }) => id),
    read.shownRead,
  )
}
