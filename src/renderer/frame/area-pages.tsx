import type { AuthUser } from '../../bridge/account/auth-state'
import type { NoticeClosing } from '../calls/recorder/use-notice-closing'
import type { InboxPillHandle } from '../inbox/count/use-inbox-pill'
import { ScreenHeader } from '../shared/controls/screen-header'
import { type LazyComponent, lazyComponent } from '../shared/layout/lazy-component'
import { type AreaId, areaOf } from '../shared/navigation/areas'
import { type KeptPages, useKeptPages } from '../shared/reads/kept-pages'
import type { RecorderView } from '../shared/reads/use-remote-state'
import { workspaceToRead } from '../shared/workspace/use-workspaces'

/** A page declares only the props it uses, so it needs no import from the frame. */
type AreaPageProps = {
  readonly user: AuthUser
  readonly recorder: RecorderView
  readonly noticeClosing: NoticeClosing
  /** A call is being recorded, or about to be. */
  readonly recording: boolean
  readonly pill: InboxPillHandle
}

type AreaContent = {
  readonly Page: LazyComponent<AreaPageProps>
  /** Starts the page's first reads through the kept stores. Like the page, it is imported inside the function. */
  readonly prefetch?: (kept: KeptPages, workspace: string, userId: string) => Promise<unknown>
  /** Its title stands elsewhere than in a `ScreenHeader`, and would jump if one came first. */
  readonly hasOwnHead?: true
}

/** One entry per area. Only `import()` here, so that an area adds nothing to the first load. */
export const AREA_PAGES: { readonly [Area in Exclude<AreaId, 'settings'>]: AreaContent } = {
  calls: { Page: lazyComponent<AreaPageProps>(async () => (await import('../calls/calls-page')).CallsPage) },
  chat: { Page: lazyComponent<AreaPageProps>(async () => (await import('../chat/chat-page')).ChatPage) },
  clips: { Page: lazyComponent<AreaPageProps>(async () => (await import('../clips/clips-page')).ClipsPage) },
  cortex: {
    Page: lazyComponent<AreaPageProps>(async () => (await import('../cortex/cortex-page')).CortexPage),
    prefetch: async (kept, workspace) =>
      (await import('../shared/cortex/use-cortex-tree')).prefetchCortex(kept, workspace),
    hasOwnHead: true,
  },
  dashboards: {
    Page: lazyComponent<AreaPageProps>(async () => (await import('../dashboards/dashboards-page')).DashboardsPage),
    prefetch: async (kept, workspace) =>
      (await import('../dashboards/prefetch-area')).prefetchDashboardsArea(kept, workspace),
  },
  inbox: { Page: lazyComponent<AreaPageProps>(async () => (await import('../inbox/inbox-page')).InboxPage) },
  tasks: {
    Page: lazyComponent<AreaPageProps>(async () => (await import('../tasks/tasks-page')).TasksPage),
    prefetch: async (...args) => (await import('../tasks/screen/prefetch-tasks')).prefetchTasks(...args),
    hasOwnHead: true,
  },
}

export function AreaPage({ area, ...props }: AreaPageProps & { area: Exclude<AreaId, 'settings'> }) {
  const { Page, hasOwnHead } = AREA_PAGES[area]
  return <Page {...props} fallback={<ScreenHeader title={hasOwnHead ? '' : areaOf(area).label} />} />
}

/** Preloads an area's code and prefetches its reads when the pointer or the focus reaches its entry in the strip. */
export function useAreaReach(userId: string) {
  const kept = useKeptPages()
  return (area: AreaId) => {
    const content = area === 'settings' ? undefined : AREA_PAGES[area]
    const workspace = kept && workspaceToRead(kept.workspaces)
    void content?.Page.preload()
    if (!kept || workspace === null) return
    content?.prefetch?.(kept, workspace, userId).catch((error) => console.warn('area.prefetch_failed', area, error))
  }
}
