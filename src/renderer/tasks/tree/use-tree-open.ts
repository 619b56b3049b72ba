import { useCallback, useEffect, useMemo, useState } from 'react'
import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { readPreference, writePreference } from '../../shared/page-preference'
import { placeOf, scopeKey } from '../screen/placed-scope'
import { isId, readStoredObject } from '../screen/tasks-place'

/** The ids of rows that are gone stay until newer ones push them out. */
const OPEN_MAX = 200
const SHOWN_MAX_LENGTH = 200

export type TreeOpenState = {
  /** The open spaces and folders, the newest last. */
  readonly open: readonly string[]
  /** The key of the scope that was last revealed. */
  readonly shown: string | null
}

/** Which rows are open. It is stored per person, and opens the rows above a newly opened place. */
export function useTreeOpen(userId: string, spaces: SpaceTree, scope: TaskScope | null) {
  const storageKey = `vemra.tasks.tree-open.v1.${userId}`
  const [stored, setStored] = useState(() => readTreeOpen(readPreference(storageKey, 'tasks.tree_open_unreadable')))
  const state = revealScope(stored, spaces, scope)
  if (state !== stored) setStored(state)

  useEffect(() => writePreference(storageKey, JSON.stringify(state), 'tasks.tree_open_not_kept'), [storageKey, state])

  const isOpen = useMemo(() => {
    const open = new Set(state.open)
    return (id: string) => open.has(id)
  }, [state.open])
  const toggle = useCallback((id: string) => setStored((now) => toggleOpen(now, id)), [])
  return { isOpen, toggle }
}

export function readTreeOpen(text: string | null): TreeOpenState {
  const { open, shown } = readStoredObject(text)
  return {
    open: Array.isArray(open) ? [...new Set(open.filter(isId))].slice(-OPEN_MAX) : [],
    shown: typeof shown === 'string' && shown.length <= SHOWN_MAX_LENGTH ? shown : null,
  }
}

/** A place is revealed once, so a row that the person closes stays closed. Gives the same state if nothing changes. */
function revealScope(state: TreeOpenState, spaces: SpaceTree, scope: TaskScope | null): TreeOpenState {
  if (!scope || scopeKey(scope) === state.shown) return state
  const placed = placeOf(spaces, scope)
  if (!placed) return state
  const closed = [placed.space, placed.folder].flatMap((row) => (row && !state.open.includes(row.id) ? row.id : []))
  return { open: closed.length > 0 ? [...state.open, ...closed].slice(-OPEN_MAX) : state.open, shown: scopeKey(scope) }
}

function toggleOpen({ open, shown }: TreeOpenState, id: string): TreeOpenState {
  return { open: open.includes(id) ? open.filter((other) => other !== id) : [...open, id].slice(-OPEN_MAX), shown }
}
