import { createContext, useContext, useEffect, useState } from 'react'
import { errorName } from '../../../bridge/error-name'
import { LIST_MEMBERSHIPS_MAX, type MembershipsByTask } from '../../../bridge/tasks/task-connections'
import { Pill } from '../../shared/controls/pill'
import { TaskIcon } from '../common/task-icon'

const MEMBERSHIP_COPY = {
  count: (count: number) => `In ${count} lists`,
  names: (names: string) => `In these lists: ${names}`,
  home: (name: string) => `${name} (home)`,
}

const NONE: MembershipsByTask = {}

/** Carries what `useListMembershipsRead` gives to the rows' chips. */
export const ListMemberships = createContext(NONE)

/** The lists that the shown tasks are in. They are read again whenever `readAt` changes. A failure shows nothing. */
export function useListMembershipsRead(taskIds: readonly string[] | null, readAt: number): MembershipsByTask {
  const key = [...new Set(taskIds)].slice(0, LIST_MEMBERSHIPS_MAX).join(',')
  const [kept, setKept] = useState({ key: '', byTask: NONE })

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new `readAt` asks for a new read.
  useEffect(() => {
    if (key === '') return
    let isCurrent = true
    vemra.tasks.listMemberships(key.split(',')).then(
      (answer) => isCurrent && answer.status === 'ok' && setKept({ key, byTask: answer.byTask }),
      (error) => console.warn('tasks.list_memberships_unread', { error: errorName(error) }),
    )
    return () => {
      isCurrent = false
    }
  }, [key, readAt])

  return kept.key === key ? kept.byTask : NONE
}

/** Marks a task that is in more than one list. */
export function ListsChip({ taskId }: { taskId: string }) {
  const lists = useContext(ListMemberships)[taskId] ?? []
  if (lists.length < 2) return null
  const count = MEMBERSHIP_COPY.count(lists.length)
  const names = lists.map(({ name, isHome }) => (isHome ? MEMBERSHIP_COPY.home(name) : name)).join(' · ')
  return (
    <span
      role="note"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the names are in its tooltip, which the keyboard must reach.
      tabIndex={0}
      aria-label={`${count}: ${names}`}
      data-tip={MEMBERSHIP_COPY.names(names)}
      className="inline-flex shrink-0 rounded-full"
    >
      <Pill tone="gray">
        <TaskIcon name="layers" />
        {count}
      </Pill>
    </span>
  )
}
