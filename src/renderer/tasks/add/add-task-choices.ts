// What the add panel offers: the lists with their paths, those used lately, and a list's people.
import { useState } from 'react'
import type { TaskPerson } from '../../../bridge/tasks/task'
import type { AddableList, AddableSpace } from '../../../bridge/tasks/task-change'
import { readPreference, writePreference } from '../../shared/page-preference'
import { useRead } from '../../shared/reads/use-read'
import { listPath } from '../common/task-labels'
import { isId, readStoredObject } from '../screen/tasks-place'

const RECENT_LISTS_KEPT = 3
const FAILED = { status: 'failed' } as const

/** `folder` is null for a list that stands in its space. */
export type PlacedList = { readonly list: AddableList; readonly path: string; readonly folder: string | null }

type ChoiceAnswer<Data> = { readonly status: 'ready'; readonly data: Data } | typeof FAILED
export type ChoiceRead<Data> = {
  readonly read: ChoiceAnswer<Data> | { readonly status: 'loading' }
  readonly retry: () => void
}

/** A null key reads nothing, and stays loading. */
export function useAddTaskRead<Data>(key: string | null, read: () => Promise<ChoiceAnswer<Data>>): ChoiceRead<Data> {
  const { state, retry } = useRead({ key, read, rejected: FAILED, logName: 'tasks.add_task_read_failed' })
  return { read: state, retry }
}

export async function readLists(scopeListIds: readonly string[]): Promise<ChoiceAnswer<readonly PlacedList[]>> {
  const answer = await vemra.tasks.addableLists()
  return answer.status === 'ok' ? { status: 'ready', data: placedLists(answer.spaces, scopeListIds) } : FAILED
}

export async function readPeople(listId: string): Promise<ChoiceAnswer<readonly TaskPerson[]>> {
  const answer = await vemra.tasks.listPeople(listId)
  return answer.status === 'ok' ? { status: 'ready', data: answer.people } : FAILED
}

/** In the server's order, but with the folders of the shown place first. */
function placedLists(spaces: readonly AddableSpace[], scopeListIds: readonly string[]): PlacedList[] {
  const groups = spaces.flatMap((space) =>
    space.folders.map(({ name, row, lists }) =>
      lists.map((list) => ({ list, path: listPath(space.name, row ? name : null), folder: row ? name : null })),
    ),
  )
  const isShown = (group: readonly PlacedList[]) => group.some(({ list }) => scopeListIds.includes(list.id))
  return [...groups.filter(isShown), ...groups.filter((group) => !isShown(group))].flat()
}

const storageKey = (userId: string) => `vemra.tasks.recent-lists.v1.${userId}`

/** The lists that this person added to lately, the latest first. They outlive a restart. */
export function useRecentLists(userId: string) {
  const [ids, setIds] = useState(() => storedIds(userId))
  function remember(listId: string) {
    const next = rememberList([...ids, ...storedIds(userId)], listId)
    setIds(next)
    writePreference(storageKey(userId), JSON.stringify(next), 'tasks.recent_lists_not_kept')
  }
  return { ids, remember }
}

function rememberList(ids: readonly string[], listId: string): string[] {
  return [...new Set([listId, ...ids])].slice(0, RECENT_LISTS_KEPT)
}

function storedIds(userId: string): string[] {
  const stored = readPreference(storageKey(userId), 'tasks.recent_lists_unreadable')
  return Object.values(readStoredObject(stored)).filter(isId)
}
