import { useEffect, useState } from 'react'
import type { CallsTab } from '../../../bridge/calls/call-list'
import { type CallsHome, keptCallsHome } from '../../shared/navigation/kept-calls-home'
import { useKeptPages } from '../../shared/reads/kept-pages'
import { workspaceToRead } from '../../shared/workspace/use-workspaces'
import { NO_FILTERS } from './filters/calls-filters'

/** The column's views, in their order. */
export const VIEWS = [
  { id: 'upcoming', label: 'Upcoming' },
  { id: 'recent', label: 'Recent' },
  { id: 'my', label: 'My calls' },
  { id: 'team', label: 'Team calls' },
] as const
export type CallsViewId = (typeof VIEWS)[number]['id']

const CALLS_HOME_START: CallsHome = { view: 'my' }

/** The view that was picked last in this workspace. */
export function useKeptCallsHome() {
  const kept = useKeptPages()
  const workspace = kept && workspaceToRead(kept.workspaces)
  const slot = kept?.of(keptCallsHome)
  const [home, setHome] = useState(() => (workspace === null ? null : slot?.read(workspace)) ?? CALLS_HOME_START)
  useEffect(() => {
    if (workspace !== null) slot?.keep(workspace, home)
  }, [slot, workspace, home])
  return [home, setHome] as const
}

/** In another workspace, a client's page would be empty. */
export const homeElsewhere = (home: CallsHome): CallsHome => (home.view === 'client' ? { view: 'team' } : home)

/** The query of a view. */
export const requestOf = (home: CallsHome) => ({
  tab: listTabOf(home),
  filters: home.view === 'client' ? { ...NO_FILTERS, client: home.clientId } : NO_FILTERS,
})

/** Whose calls a view is about. */
export const listTabOf = ({ view }: CallsHome): CallsTab => (view === 'team' || view === 'client' ? 'team' : 'my')

/** The agenda is the person's own, like the calls under it. */
export const showsAgenda = (home: CallsHome) => listTabOf(home) === 'my'

export const homeTitle = (home: CallsHome): string =>
  home.view === 'client' ? home.name : (VIEWS.find(({ id }) => id === home.view)?.label ?? '')
