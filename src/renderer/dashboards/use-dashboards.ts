/*
 * Reads the list of dashboards through a store of kept reads and turns the answer into a state for
 * the page. The hook and the prefetch share one store factory, key and read, so a list fetched
 * early is the one the page finds. A change is written into the kept list before the list is read
 * again.
 */
import type { DashboardSummary } from '../../bridge/dashboards/dashboards'
import { createKeptReads, type KeptReads, readyVerdict } from '../shared/reads/create-kept-reads'
import { type KeptPages, useKeptStore } from '../shared/reads/kept-pages'
import { type RefusedArea, refusedArea } from '../shared/reads/refused-area'
import { useKeptRead } from '../shared/reads/use-kept-read'
import type { Loading } from '../shared/reads/use-read'

type DashboardsReady = {
  readonly status: 'ready'
  readonly dashboards: readonly DashboardSummary[]
  readonly webLink: string | null
}
export type DashboardsState = DashboardsReady | RefusedArea

/** The person's own change of one dashboard: its new name, or its removal. */
export type DashboardChange =
  | { readonly kind: 'renamed'; readonly id: string; readonly name: string; readonly updatedAt: string }
  | { readonly kind: 'removed'; readonly id: string }

/**
 * A workspace has one list, so the key is fixed, and the workspace passed beside it tells the
 * lists apart.
 */
const KEY = 'list'
const keptDashboards = () => createKeptReads<DashboardsState>()

export function useDashboards() {
  const { store, workspace } = useKeptStore(keptDashboards)
  const { state, refreshFailed, retry } = useKeptRead<DashboardsState>({
    store,
    workspace,
    key: KEY,
    read: readDashboards,
    rejected: { status: 'failed' },
    verdict: readyVerdict,
  })
  return { state, refreshFailed, retry, change: useDashboardChanges(store, workspace, state, retry) }
}

export function prefetchDashboards(kept: KeptPages, workspace: string) {
  return kept.of(keptDashboards).ask(workspace, KEY, readDashboards, readyVerdict)
}

/**
 * Puts a change into the kept list and reads again. It shows at once, stays when that read fails, and can't be undone
 * by a read that began before it.
 */
function useDashboardChanges(
  store: KeptReads<DashboardsState> | null,
  workspace: string | null,
  state: DashboardsState | Loading,
  reread: () => void,
) {
  return async (change: DashboardChange) => {
    // Without a ready list there is nothing to change, and the new read alone has to bring the
    // result.
    if (store && workspace !== null && state.status === 'ready') {
      const changed = withChanges(state, change)
      // The changed list goes in as if it were the answer to a read. It is awaited so that the
      // real read starts only after it is in.
      await store.ask(workspace, KEY, async () => changed, readyVerdict, { afresh: true })
    }
    reread()
  }
}

function withChanges(state: DashboardsReady, change: DashboardChange): DashboardsReady {
  // One pass can drop or replace: with f and o in the list, removing f gives nothing for f and
  // leaves o. The order stays, and an unknown id changes nothing.
  const dashboards = state.dashboards.flatMap((dashboard) => {
    if (dashboard.id !== change.id) return [dashboard]
    return change.kind === 'removed' ? [] : [{ ...dashboard, name: change.name, updatedAt: change.updatedAt }]
  })
  return { ...state, dashboards }
}

async function readDashboards(): Promise<DashboardsState> {
  const answer = await vemra.dashboards.list()
  // The status comes after the spread so that it replaces the answer's own ok.
  return answer.status === 'ok' ? { ...answer, status: 'ready' } : refusedArea(answer)
}
