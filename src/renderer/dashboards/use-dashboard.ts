import type { DesktopApi } from '../../bridge/contract'
import type { DashboardDetail } from '../../bridge/dashboards/dashboards'
import { createKeptReads, readyVerdict } from '../shared/reads/create-kept-reads'
import { useKeptStore } from '../shared/reads/kept-pages'
import { useKeptRead } from '../shared/reads/use-kept-read'

export type DashboardState =
  | {
      readonly status: 'ready'
      readonly detail: DashboardDetail
      readonly webLink: string | null
      readonly workspaceId: string
      /** When it was asked for, in ms since the window opened. */
      readonly askedAt: number
    }
  | { readonly status: 'not-found' | 'failed' }

/** A board can hold whole sheets, so only a few stay in memory. */
const KEPT_PAGES_LIMIT = 20
const keptDashboardPages = () => createKeptReads<DashboardState>(KEPT_PAGES_LIMIT)

/** One page of a dashboard. Without a `pageId` it is the first one. */
export function useDashboard(dashboardId: string, pageId: string | null) {
  return useKeptRead<DashboardState>({
    ...useKeptStore(keptDashboardPages),
    key: [dashboardId, pageId],
    read: () => readDashboard(dashboardId, pageId),
    rejected: { status: 'failed' },
    verdict: readyVerdict,
  })
}

async function readDashboard(dashboardId: string, pageId: string | null): Promise<DashboardState> {
  const askedAt = performance.now()
  try {
    return dashboardStateOf(await vemra.dashboards.get({ dashboardId, pageId }), askedAt)
  } catch (error) {
    console.error('dashboards.get_failed', error)
    return { status: 'failed' }
  }
}

type PageAnswer = Awaited<ReturnType<DesktopApi['dashboards']['get']>>

function dashboardStateOf(answer: PageAnswer, askedAt: number): DashboardState {
  switch (answer.status) {
    case 'ok':
      return { ...answer, status: 'ready', askedAt }
    case 'not-found':
    case 'forbidden':
    case 'workspace-archived':
      return { status: 'not-found' }
    default:
      return { status: 'failed' }
  }
}
