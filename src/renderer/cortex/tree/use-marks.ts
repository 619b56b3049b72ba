import { useEffect, useMemo, useState } from 'react'
import { parseJson } from '../../../bridge/parse-json'
import { readPreference, writePreference } from '../../shared/page-preference'

export const MAX_KEPT = 200
const MAX_ID_LENGTH = 1_024

export type CortexView = 'graph' | 'library'
export type Marks = ReturnType<typeof useMarks>
export type CortexPins = Pick<Marks, 'has' | 'toggle'>

type MarkKind = 'pins' | 'stars'

export const marksKey = (kind: MarkKind, userId: string, workspaceId: string) =>
  `vemra.cortex.${kind}.v1.${userId}.${workspaceId}`
const cortexViewKey = (userId: string) => `vemra.cortex.view.v1.${userId}`

/** The keys of the nodes that a person has marked in a workspace. They are kept on this computer only. */
export function useMarks(kind: MarkKind, userId: string, workspaceId: string | null) {
  const key = workspaceId === null ? null : marksKey(kind, userId, workspaceId)
  const [stored, store] = useSharedPreference(key, 'cortex.marks_not_kept')
  const ids = useMemo(() => readMarks(stored), [stored])
  return {
    ids,
    has: (id: string) => ids.includes(id),
    toggle: (id: string) => store(JSON.stringify(toggleMark(ids, id))),
  }
}

export function useCortexView(userId: string) {
  const [stored, store] = useSharedPreference(cortexViewKey(userId), 'cortex.view_not_kept')
  const view: CortexView = stored === 'graph' ? 'graph' : 'library'
  return [view, (next: CortexView) => store(next)] as const
}

export function readMarks(stored: string | null): readonly string[] {
  const list = parseJson(stored)
  if (!Array.isArray(list)) return []
  const ids = list.filter((id) => typeof id === 'string' && id.length > 0 && id.length <= MAX_ID_LENGTH)
  return [...new Set<string>(ids)].slice(0, MAX_KEPT)
}

/** A new mark goes last. In a full list the oldest makes room for it. */
function toggleMark(ids: readonly string[], id: string): readonly string[] {
  return ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id].slice(-MAX_KEPT)
}

/** A stored text that follows the app's other windows, and lives on in memory when the storage refuses it. */
function useSharedPreference(key: string | null, notKept: string) {
  const read = () => ({ key, value: key === null ? null : readPreference(key, 'cortex.preference_unreadable') })
  const [held, setHeld] = useState(read)
  if (held.key !== key) setHeld(read())

  useEffect(() => {
    if (key === null) return
    const follow = (event: StorageEvent) => event.key === key && setHeld({ key, value: event.newValue })
    window.addEventListener('storage', follow)
    return () => window.removeEventListener('storage', follow)
  }, [key])

  function store(value: string) {
    if (key === null) return
    setHeld({ key, value })
    writePreference(key, value, notKept)
  }
  return [held.value, store] as const
}
