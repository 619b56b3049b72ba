import { useEffect } from 'react'
import type { CallListPage, CallsTab } from '../../../../bridge/calls/call-list'
import { createKeptSlot } from '../../../shared/reads/create-kept-slot'
import type { CallsFilters } from '../filters/calls-filters'
import type { CallsRequest, FirstPageState, KeyedRequest, ShownPage } from './create-first-page-reader'

/** The first page that the library showed last, with its query. */
type KeptCalls = { readonly tab: CallsTab; readonly filters: CallsFilters; readonly page: CallListPage }

export const keptCalls = () => createKeptSlot<KeptCalls>()

export function keyedRequestOf(request: CallsRequest, attempt: number): KeyedRequest {
  const { workspace, tab, filters } = request
  return { key: JSON.stringify([workspace, tab, filters, attempt]), request }
}

/** What a newly mounted library shows before its first read. Another view's page isn't shown: its calls are others. */
export function seedOf(
  kept: KeptCalls | undefined,
  workspace: string | null,
  home: Pick<CallsRequest, 'tab' | 'filters'>,
): FirstPageState & { readonly current: KeyedRequest | null } {
  const isHome = kept?.tab === home.tab && kept.filters.client === home.filters.client
  if (!kept || !isHome || workspace === null) return { current: null, landed: null, shown: null, keepFromRead: 0 }
  const { page, ...asked } = kept
  const request = { workspace, ...asked }
  const current = keyedRequestOf(request, 0)
  return {
    current,
    landed: { key: current.key, answer: { status: 'ok', page } },
    shown: { ...request, page, read: 0 },
    keepFromRead: 0,
  }
}

/** Caches the shown page for the next visit, unless a change has made it stale. */
export function useKeepCallsPage(
  slot: ReturnType<typeof keptCalls> | undefined,
  shown: ShownPage | null,
  workspace: string | null,
  keepFromRead: number,
) {
  useEffect(() => {
    if (!shown || shown.read < keepFromRead) slot?.forget()
    else if (shown.workspace === workspace) {
      slot?.keep(workspace, { tab: shown.tab, filters: shown.filters, page: shown.page })
    }
  }, [slot, shown, workspace, keepFromRead])
}
