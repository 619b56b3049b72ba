/*
 * Holds the query of the calls library and turns it into a view, a first page and the later pages.
 * A change to tab or filters replaces `asked`, which gives a new key, and the key makes the reader
 * ask again. The reader reports through `setState`, and a landed answer counts only under the
 * current key. A page cached for the workspace seeds both the query and the reader's state, and is
 * then refreshed.
 */
import { useEffect, useState } from 'react'
import type { CallsTab } from '../../../../bridge/calls/call-list'
import { listCalls } from '../../../shared/reads/early-calls'
import { useKeptPages } from '../../../shared/reads/kept-pages'
import { readScopeKey } from '../../../shared/workspace/use-inbox-scope'
import { asksForWorkspace, workspaceToRead } from '../../../shared/workspace/use-workspaces'
import { type CallsFilters, filtersFor, NO_FILTERS, sameFilters } from '../filters/calls-filters'
import { type CallsListState, viewOf } from './calls-list-state'
import { type CallsRequest, createFirstPageReader, type FirstPageState } from './create-first-page-reader'
import { keptCalls, keyedRequestOf, seedOf, useKeepCallsPage } from './kept-calls'
import { useCallsMore } from './use-calls-more'

export type CallsList = ReturnType<typeof useCallsList>

/** The library's calls and the actions that change its query. Without a cached page it starts with `first`. */
export function useCallsList(first: Pick<CallsRequest, 'tab' | 'filters'>) {
  const kept = useKeptPages()
  const workspace = kept && workspaceToRead(kept.workspaces)
  const canPickWorkspace = kept ? asksForWorkspace(kept.workspaces) : false
  const slot = kept?.of(keptCalls)

  // Computed once, on mount: a later change of workspace doesn't seed again.
  const [start] = useState(() => seedOf(workspace === null ? undefined : slot?.read(workspace), workspace, first))
  const [asked, setAsked] = useState(start.current?.request ?? (workspace === null ? null : { workspace, ...first }))
  const [attempt, setAttempt] = useState(0)
  const [state, setState] = useState<FirstPageState>(start)
  const [reader] = useState(() => {
    const scope = kept && workspace !== null ? readScopeKey(kept.userId, workspace) : null
    return createFirstPageReader({ list: (query) => listCalls(scope, query), start, tell: setState })
  })

  /** Another workspace has other months, tags and clients, so only the tab carries over. */
  const requestIn = (scope: string, previous: CallsRequest | null): CallsRequest =>
    previous?.workspace === scope ? previous : { workspace: scope, tab: previous?.tab ?? 'my', filters: NO_FILTERS }
  // While the workspace stays the same this returns `asked` itself, so the update during render
  // below runs once and doesn't loop.
  const request = workspace === null ? null : requestIn(workspace, asked)
  if (request && request !== asked) setAsked(request)

  const current = request && keyedRequestOf(request, attempt)
  // It includes the attempt, so a retry asks again although the request is equal.
  const key = current?.key
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key identifies the request.
  useEffect(() => reader.ask(current), [reader, key])
  useEffect(() => {
    if (start.current) void reader.refresh() // The cached page stays on screen while it is revalidated.
  }, [reader, start])

  // An answer to an earlier query leaves the view at "loading", while its page can still be in
  // `shown`.
  const view: CallsListState =
    state.landed && state.landed.key === key ? viewOf(state.landed.answer, canPickWorkspace) : { status: 'loading' }
  // The page of a previous query may stay on screen, but not that of another workspace.
  const shown = state.shown?.workspace === workspace ? state.shown : null
  const isClosed = view.status === 'hidden' || view.status === 'needs-workspace'
  // Passing null for a closed view makes the slot forget its page.
  useKeepCallsPage(slot, isClosed ? null : shown, workspace, state.keepFromRead)
  const more = useCallsMore(workspace, shown?.page ?? null)

  /** A functional update, so that two changes in one tick both apply. */
  const change = (next: (current: CallsRequest) => CallsRequest) => {
    if (workspace !== null) setAsked((previous) => next(requestIn(workspace, previous)))
  }
  return {
    view,
    tab: request?.tab ?? 'my',
    filters: request?.filters ?? NO_FILTERS,
    workspace,
    shown,
    more,
    // A client filter doesn't carry over to the other tab; the rest do. Choosing the current tab
    // returns the same object, so nothing is asked.
    selectTab: (tab: CallsTab) =>
      change((current) =>
        tab === current.tab ? current : { ...current, tab, filters: { ...current.filters, client: null } },
      ),
    setFilters: (wanted: CallsFilters) =>
      change((current) => {
        const filters = filtersFor(current.tab, wanted)
        // Returning the old object for equal filters keeps the request as it is.
        return sameFilters(filters, current.filters) ? current : { ...current, filters }
      }),
    clearFilters: () => change((current) => ({ ...current, filters: NO_FILTERS })),
    retry: () => setAttempt((count) => count + 1),
    refresh: reader.refresh,
    forgetQuietReads: reader.forgetQuietReads,
    changed: reader.changed,
    refreshAfterChange() {
      // A new first page rereads the later ones only if its cursor moved. A change on page three
      // may leave that cursor alone, so they are reread explicitly.
      more.rereadLoaded()
      reader.refreshAfterChange()
    },
  }
}
