import { useEffect, useState } from 'react'
import { createKeptSlot } from '../shared/reads/create-kept-slot'
import { useKeptStore } from '../shared/reads/kept-pages'
import type { CortexFilter } from './column/show-menu'
import type { CortexOpenTarget } from './library/cortex-browse'

type Location = {
  readonly target: CortexOpenTarget
  readonly filter: CortexFilter
  readonly query: string
  /** What the query has found covers the target. */
  readonly isSearching: boolean
}

const START: Location = { target: { kind: 'home' }, filter: 'all', query: '', isSearching: false }
const keptLocation = () => createKeptSlot<Location>()

/**
 * Where the person is in the knowledge base. It outlasts a visit to another area, but not a change of workspace.
 * A search covers the target without replacing it, so clearing the field goes back. Its words stay beside a document, so
 * that the next one that they have found can be opened.
 */
export function useCortexLocation() {
  const { store, workspace } = useKeptStore(keptLocation)
  const [location, setLocation] = useState(() => (workspace === null ? null : store?.read(workspace)) ?? START)
  useEffect(() => {
    if (workspace !== null) store?.keep(workspace, location)
  }, [store, workspace, location])

  const change = (next: Partial<Location>) => setLocation((current) => ({ ...current, ...next }))
  return {
    ...location,
    open: (target: CortexOpenTarget) =>
      change({ target, isSearching: false, ...(target.kind !== 'document' && { query: '' }) }),
    setFilter: (filter: CortexFilter) => change({ filter }),
    setQuery: (query: string) => change({ query, isSearching: query.trim() !== '' }),
  }
}
