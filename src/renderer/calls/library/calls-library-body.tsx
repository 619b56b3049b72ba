/*
 * Reads the calls of the picked view and draws the column of views, the tabs and the list, or what
 * stands in for them while there is nothing to list. The parent owns home, while the tab and the
 * filters belong to the list's read, so a pick has to change both sides together. Effects report
 * today's calls and whether the notetaker is there back to the parent. The hooks all come before
 * the early returns, because React needs them in the same order on every render.
 */
import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import type { CallListItem } from '../../../bridge/calls/call-list'
import { botStillWorking } from '../../../bridge/calls/call-values'
import type { PlaylistSummary } from '../../../bridge/calls/playlist'
import { useLocalToday } from '../../shared/dates/local-day'
import { CallIcon } from '../../shared/icons/call-icon'
import { InAreaColumn, useAreaColumn } from '../../shared/layout/area-column'
import type { CallsHome } from '../../shared/navigation/kept-calls-home'
import { useReadWhenOnline, useWindowReturn } from '../../shared/reads/use-window-return'
import { useWorkspaceChange } from '../../shared/workspace/use-workspace-change'
import { WorkspaceQuestion } from '../../shared/workspace/workspace-question'
import { CallReady } from '../call-page/call-view'
import { type CameBack, PlaylistsPanel } from '../playlists/playlists-panel'
import { CallTagsTab } from '../tags/call-tags-tab'
import { useOlderBatchEnd } from '../tags/older-batches'
import { CALLS_COPY } from './calls-copy'
import { listTabOf, requestOf } from './calls-home'
import { CallsSkeleton } from './calls-skeleton'
import { Failed } from './calls-states'
import { CallsViewsColumn } from './column/calls-views-column'
import { ClientRecordings } from './column/client-recordings'
import { CallsFilterControl } from './filters/calls-filter-control'
import { NO_FILTERS } from './filters/calls-filters'
import { isRecentCall } from './list/call-groups'
import { useCallsHomeReads } from './reads/use-calls-home-reads'
import { useCallsList } from './reads/use-calls-list'
import { useLiveRefresh } from './reads/use-live-refresh'
import { useMeetingBegins } from './reads/use-meeting-begins'
import { useRereadsAfterCallPage } from './reads/use-rereads-after-call-page'
import { TabContent } from './tab-content'
import { TabStrip } from './tab-strip'
import { useCallsTabs } from './use-calls-tabs'
import { type CallsLayout, ViewToggle } from './view-toggle'

type CallsLibraryBodyProps = {
  onOpenCall: (callId: string) => void
  onOpenPlaylist: (playlist: PlaylistSummary) => void
  /** The last return from a playlist's page. */
  playlistsCameBack: CameBack | null
  onWorkspaceChange: () => void
  /** Another page of the calls area covers the library. */
  paused: boolean
  /** Calls that may still be in a read from before they were deleted. */
  deletedIds: ReadonlySet<string>
  /** Closes whatever covers the library. */
  onShowList: () => void
  /** Incremented whenever another page changes a call. */
  callChanges: number
  /** Incremented whenever another page asks for the tags tab. */
  tagsRequests: number
  /** Whether the workspace has the notetaker. */
  onRecorderEnabledChange: (isEnabled: boolean) => void
  /** The recorder's notice above the library offers the workspaces already. */
  recorderAsksForWorkspace?: boolean
  /** Today's calls of the person, or null while those of this workspace aren't known. */
  onTodayCalls: (calls: readonly CallListItem[] | null) => void
  upcomingCount: number | null
  home: CallsHome
  onHomeChange: (home: CallsHome) => void
}

const isBotWorking = ({ recorderLive }: CallListItem) => botStillWorking(recorderLive)

/** The calls library: the views in the column, and the calls of the selected view. */
export function CallsLibraryBody(props: CallsLibraryBodyProps) {
  const { onOpenCall, onWorkspaceChange, paused, onShowList, callChanges, home, onHomeChange } = props
  const list = useCallsList(requestOf(home))
  const { view, shown, more } = list
  const { deletedIds } = props
  // Hides deleted calls that an earlier read still holds: from a, b and c with b deleted, a and c
  // are left. The memo keeps the same array until the calls or the deleted ids change.
  const left = useMemo(() => more.items.filter(({ id }) => !deletedIds.has(id)), [more.items, deletedIds])
  // ownTab is 'playlists' or 'tags' while one of those tabs is open. Otherwise it is falsy, and
  // the list of calls shows.
  const { tab, ownTab, onTabChange, ...tabs } = useCallsTabs(list.tab, list.selectTab, props.tagsRequests)
  const today = useLocalToday()
  const column = useAreaColumn()
  const [layout, setLayout] = useState<CallsLayout>('grid')
  const { recentCount, clients, todayCalls } = useCallsHomeReads(shown?.page ?? null, today, list.workspace)

  const isJoining = useMeetingBegins(shown?.page.comingUp)
  // Live means that a meeting is just beginning or that the bot is still working on at least one
  // call of the shown page. Without a page the second part is false.
  const isLive = isJoining || (shown?.page.result.items.some(isBotWorking) ?? false)
  const isOpen = view.status === 'ready' || view.status === 'loading'
  // Needs an open view as well as something live, so a failed or hidden view isn't refreshed this
  // way. A cover over the library pauses it.
  useLiveRefresh({ active: isOpen && isLive, refresh: list.refresh, paused })
  useRereadsAfterCallPage(list, paused, callChanges)
  useOlderBatchEnd(list.workspace, list.refreshAfterChange) // A batch can outlive the tags tab.
  useWorkspaceChange(list.workspace, onWorkspaceChange)
  // A return to the window rereads nothing while the library is covered.
  useWindowReturn(() => !paused && void list.refresh())
  useReadWhenOnline(view.status === 'failed', list.retry)

  // Reduced to a boolean, so that the effect below doesn't run again with every refreshed page.
  const hasCalls = shown !== null
  useEffect(() => {
    if (!hasCalls) return // Its code would hold up the list.
    const idle = requestIdleCallback(() => void CallReady.preload())
    return () => cancelIdleCallback(idle)
  }, [hasCalls])

  // Reads the latest filters without being a dependency. If the filters were one, picking a client
  // after a tags request would run the effect again and clear that client at once.
  const showAllClients = useEffectEvent(() => list.setFilters({ ...list.filters, client: null }))
  useEffect(() => {
    if (props.tagsRequests > 0) showAllClients() // They are asked for from anywhere, also from a client's page.
  }, [props.tagsRequests])

  const { onRecorderEnabledChange, onTodayCalls } = props
  // The last page read still counts after a failed read, so the notetaker's button doesn't vanish
  // with a lost connection. In a hidden view, or while a workspace is needed, the answer is false
  // even if an older page said true.
  const recorderEnabled = (isOpen || view.status === 'failed') && shown?.page.recorderEnabled === true
  useEffect(() => onRecorderEnabledChange(recorderEnabled), [recorderEnabled, onRecorderEnabledChange])
  useEffect(() => onTodayCalls(todayCalls), [todayCalls, onTodayCalls])

  // Swaps the tag and drops the client but keeps the other filters: client c1 without a tag
  // becomes no client with tag t1. The tab and home both move to the person's own calls, so that
  // the title, the column and the list agree.
  function onFilterByTag({ id }: { readonly id: string }) {
    list.setFilters({ ...list.filters, client: null, tag: id })
    tabs.showMyCalls()
    onHomeChange({ view: 'my' })
  }

  function pick(next: CallsHome) {
    // The column can be used while another page covers the library, so a pick first has to uncover
    // it.
    if (paused) onShowList()
    onTabChange(listTabOf(next)) // The tab is set before the client, because only the team's calls can be filtered by client.
    // A client starts from empty filters, so an earlier tag doesn't narrow that client's
    // recordings. Leaving a client clears only the client, and a move between views without one,
    // such as from 'my' to 'recent', leaves the filters as they are.
    if (next.view === 'client') list.setFilters({ ...NO_FILTERS, client: next.clientId })
    else if (list.filters.client) list.setFilters({ ...list.filters, client: null })
    onHomeChange(next)
  }

  if (view.status === 'hidden') return null
  if (view.status === 'needs-workspace') {
    return (
      <WorkspaceQuestion
        icon={<CallIcon name="phoneCall" />}
        shows={CALLS_COPY.needsWorkspace}
        withChoices={!props.recorderAsksForWorkspace}
      />
    )
  }
  const result = shown?.page.result
  // Built before the returns below, because the column stays usable while the calls load, after a
  // failure and on a client's page. Without a column it is falsy and renders nothing.
  const columnRows = column && (
    <InAreaColumn>
      <CallsViewsColumn
        home={home}
        counts={{
          upcoming: props.upcomingCount,
          recent: recentCount,
          my: result?.myCount ?? null,
          team: result?.teamCount ?? null,
        }}
        clients={clients}
        listShown={!paused}
        onPick={pick}
        place={column.place === 'bar' ? 'bar' : 'column'}
      />
    </InAreaColumn>
  )
  // Nothing was read yet. A failure after a page has been shown doesn't end here, so those calls
  // stay on the screen.
  if (!shown || !result) {
    return (
      <>
        {columnRows}
        {view.status === 'failed' ? <Failed onRetry={list.retry} /> : <CallsSkeleton />}
      </>
    )
  }

  const isRecentView = home.view === 'recent'
  const items = isRecentView ? left.filter((call) => isRecentCall(call, today)) : left
  // With 20 loaded calls of which 12 are recent, 12 differs from 20 and hasMore turns false. If
  // all 20 are recent, more may follow and the list's own hasMore counts. In the other views items
  // is left itself, so the lengths are equal. The resetKey is a string, so it differs only when
  // the workspace, tab, filters or view really changed.
  const loadOn = {
    // Everything after the last recent call is older.
    more: { ...more, items: left, hasMore: more.hasMore && items.length === left.length },
    paused: paused || view.status === 'loading',
    resetKey: JSON.stringify([list.workspace, list.tab, list.filters, home]),
  }
  if (home.view === 'client') {
    // home changes at once, but shown is still the page of the earlier filters until the new read
    // lands. Without this check, other calls would stand under this client's name for that time.
    if (shown.filters.client !== home.clientId) {
      return (
        <>
          {columnRows}
          {view.status === 'failed' ? <Failed onRetry={list.retry} /> : <CallsSkeleton />}
        </>
      )
    }
    return (
      <>
        {columnRows}
        <ClientRecordings {...{ list, shown, items, loadOn, onOpenCall }} />
      </>
    )
  }
  const counts = { my: result.myCount, team: result.teamCount }
  // While it isn't known how many recent calls there are, no count is shown.
  const recordingsCount = isRecentView ? (recentCount ?? 0) : counts[list.tab]
  // Where there is a column, it has the views.
  const listTabs = column
    ? [{ id: list.tab, label: CALLS_COPY.tabRecordings, count: recordingsCount }]
    : [
        { id: 'my', label: CALLS_COPY.tabMy, count: counts.my },
        { id: 'team', label: CALLS_COPY.tabTeam, count: counts.team },
      ]
  // The keys by workspace discard what the filter control, the playlists and the tags tab hold
  // when the workspace changes. The filter control and the layout switch belong to the list of
  // calls, so they are absent while playlists or tags are open.
  return (
    <>
      {columnRows}
      <TabStrip
        tabs={[
          ...listTabs,
          { id: 'playlists', label: CALLS_COPY.tabPlaylists, count: shown.page.playlistCount },
          { id: 'tags', label: CALLS_COPY.tabTags, count: shown.page.tagCount },
        ]}
        tab={tab}
        onTabChange={onTabChange}
        after={
          !ownTab && (
            <>
              <CallsFilterControl
                key={list.workspace}
                source={result}
                team={list.tab === 'team'}
                applied={list.filters}
                onApply={list.setFilters}
                onCreateTag={shown.page.canManageTags ? tabs.createTag : undefined}
              />
              <div className="ml-auto flex">
                <ViewToggle value={layout} onChange={setLayout} />
              </div>
            </>
          )
        }
      >
        {ownTab === 'playlists' && (
          <PlaylistsPanel
            key={list.workspace}
            onChanged={list.refreshAfterChange}
            onHidden={list.refresh}
            onOpenPlaylist={props.onOpenPlaylist}
            cameBack={props.playlistsCameBack}
          />
        )}
        {ownTab === 'tags' && (
          <CallTagsTab
            key={list.workspace}
            canManage={shown.page.canManageTags}
            onCallsChanged={list.refreshAfterChange}
            onFilterByTag={onFilterByTag}
            newTagRequest={tabs.newTagRequest}
            onNewTagRequestSeen={tabs.onNewTagRequestSeen}
          />
        )}
        {!ownTab && <TabContent {...{ list, shown, items, loadOn, layout, onOpenCall }} onManageTags={tabs.openTags} />}
      </TabStrip>
    </>
  )
}
