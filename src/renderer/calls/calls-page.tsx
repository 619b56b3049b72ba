/*
 * Draws the calls area: a library that stays mounted but hidden while a playlist, a dashboard, a
 * call's page or the live call covers it. CallsArea holds what is open, and the library, the pages
 * and the recorder's parts change that through callbacks. Changed calls are announced by a counter
 * that goes up, and deleted calls by a set of ids that the library filters out. A call opened from
 * a playlist or dashboard leaves that page mounted beneath it, so closing the call leads back
 * there.
 */
import { useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { CallListItem } from '../../bridge/calls/call-list'
import { ScreenHeader } from '../shared/controls/screen-header'
import { lazyComponent } from '../shared/layout/lazy-component'
import { useNavigationTarget } from '../shared/navigation/navigation'
import { OutOfSight } from '../shared/overlays/out-of-sight'
import { useKeptPages } from '../shared/reads/kept-pages'
import type { RecorderView } from '../shared/reads/use-remote-state'
import { appWorkspaceOf } from '../shared/workspace/use-workspaces'
import { AgendaCard, type AgendaMode } from './agenda/agenda-card'
import { LaterMeetings } from './agenda/later-meetings'
import { useMeetings } from './agenda/use-meetings'
import {
  type CallAnalyzerColumn,
  CallAnalyzerColumnContext,
  useCallAnalyzerViews,
} from './analyzer/use-call-analyzer-views'
import { CallChanges } from './call-changes'
import { CallPrefetchProvider } from './call-page/call-prefetch-provider'
import { CallView } from './call-page/call-view'
import { CallDeletionsContext, useCallDeletions } from './call-page/use-call-deletions'
import { homeElsewhere, homeTitle, showsAgenda, useKeptCallsHome } from './library/calls-home'
import { CallsLibraryBody } from './library/calls-library-body'
import { focusOffGoneCard } from './library/list/focus-call'
import { useKeptScroll } from './library/list/use-kept-scroll'
import { RecordCallNotice } from './notetaker/send-notetaker'
import { useSendNotetakerStore } from './notetaker/send-notetaker-provider'
import { type CameBack, focusPlaylistCard } from './playlists/playlists-panel'
import { CallsLiveArea } from './recorder/calls-live-area'
import { RecordCallButtons } from './recorder/record-call-buttons'
import { RecorderBanner } from './recorder/recorder-banner'
import { RecorderStatus } from './recorder/recorder-status'
import { useLiveArea } from './recorder/use-live-area'
import type { NoticeClosing } from './recorder/use-notice-closing'
import { RecordingDeletedLine, useRecordingDeletedNotice } from './recording-deleted-line'
import { CallShareHost } from './sharing/call-share-host'
import { useFocusOnReturn } from './use-focus-on-return'

/** Loaded lazily, because it brings the drag and drop library. */
const PlaylistPage = lazyComponent(async () => (await import('./playlists/playlist-page')).PlaylistPage)
const CallAnalyzerPage = lazyComponent(async () => (await import('./analyzer/call-analyzer-page')).CallAnalyzerPage)

/** A page that lists calls in place of the library. A call that is opened from it leads back to it. */
type ListPage = { readonly kind: 'playlist' | 'dashboard'; readonly id: string; readonly name: string }
type CallsPageProps = { readonly recorder: RecorderView; readonly noticeClosing: NoticeClosing }

/** The calls area of the window. */
export function CallsPage(props: CallsPageProps) {
  // The provider has to be above CallsArea, so that the pages below, which load calls with
  // useCallPage, get their prefetch from one place.
  return (
    <CallPrefetchProvider>
      <CallsArea {...props} />
    </CallPrefetchProvider>
  )
}

/** The library, covered by a playlist or a dashboard, by the open call's page or by the live call. */
function CallsArea({ recorder, noticeClosing }: CallsPageProps) {
  const kept = useKeptPages()
  const [home, setHome] = useKeptCallsHome()
  // Independent of listPage: both can be set at once, and then the call is in front. Null means
  // that no call is open.
  const [openCallId, setOpenCallId] = useState<string | null>(null)
  const [listPage, setListPage] = useState<ListPage | null>(null)
  // Only leavePlaylist sets this. Every return makes a new object, so the layout effect below runs
  // again even when the same playlist is left twice.
  const [cameBack, setCameBack] = useState<(CameBack & { readonly playlistId: string }) | null>(null)
  // Only the change of this number matters, not its value. The library gets it added to
  // listChanges, while the playlist and the dashboard get it alone.
  const [callChanges, setCallChanges] = useState(0)
  const [tagsRequests, setTagsRequests] = useState(0)
  // Ids are only added here. An entry for a call that no list holds any more has no effect.
  const [deletedIds, setDeletedIds] = useState<ReadonlySet<string>>(new Set())
  const [notetakerOn, setNotetakerOn] = useState(false)
  const [todayCalls, setTodayCalls] = useState<readonly CallListItem[] | null>(null)
  // Held here, so that a change of the agenda's size also renders the list, which then measures where it starts.
  const [agendaMode, setAgendaMode] = useState<AgendaMode>('list')
  const { meetings, upcomingCount } = useMeetings()
  const { listChanges } = useSendNotetakerStore()
  const libraryRef = useRef<HTMLDivElement>(null)
  const listPageRef = useRef<HTMLDivElement>(null)
  const headingRef = useRef<HTMLHeadingElement>(null)
  const liveArea = useLiveArea(recorder, headingRef)
  // The two flags hide different layers. With a playlist open and no call, showsCall is false and
  // isCovered is true: the library is hidden and the playlist is visible. Once a call opens from
  // it, both are true and both layers are hidden.
  const showsCall = openCallId !== null || liveArea.shown !== null
  const isCovered = showsCall || listPage !== null
  const deleted = useRecordingDeletedNotice()
  const scrollRef = useKeptScroll(isCovered)
  // A function rather than a value, because refs are filled after the render. Both list pages are
  // given listPageRef, and while neither has filled it, the library is the list in question.
  const shownList = () => listPageRef.current ?? libraryRef.current
  const focusOnReturn = useFocusOnReturn(openCallId, shownList)

  const closeCall = () => setOpenCallId(null)
  // Takes away all three covers. It leaves cameBack alone, so the focus isn't sent to a playlist's
  // card as it is after leavePlaylist.
  const showLibrary = () => {
    closeCall()
    setListPage(null)
    liveArea.close()
  }
  const showTags = () => {
    showLibrary()
    setHome(homeElsewhere) // A client's page has no tabs.
    // The count goes from 0 to 1 on the first request, and the library ignores 0, so mounting
    // alone doesn't count as a request.
    setTagsRequests((count) => count + 1)
  }
  // Both updates land in the same render. The library is therefore visible again when the layout
  // effect looks for the playlist's card, unless a call still covers it; a hidden element couldn't
  // take the focus.
  const leavePlaylist = (playlistGone: boolean) => {
    if (listPage) setCameBack({ playlistId: listPage.id, playlistGone })
    setListPage(null)
  }
  const onCallChanged = () => setCallChanges((count) => count + 1)
  // listPage stays as it is, so a playlist or dashboard that was open is still there beneath the
  // live call.
  useNavigationTarget('calls', () => {
    setOpenCallId(null)
    liveArea.open()
  })

  // The platform lists a recorded call from its start, and changes it at its end.
  const isRecording = recorder.status === 'recording'
  const [wasRecording, setWasRecording] = useState(isRecording)
  // Setting state while rendering makes React render again at once, before the children see the
  // old count. The comparison ends the loop, because the second pass finds both values equal. One
  // recording raises the count by two: at its start and at its end. Mounting during a recording
  // adds nothing.
  if (wasRecording !== isRecording) {
    setWasRecording(isRecording)
    onCallChanged()
  }

  // A layout effect, so that the focus moves before the browser paints the uncovered library.
  useLayoutEffect(() => {
    if (cameBack && libraryRef.current)
      focusPlaylistCard(libraryRef.current, cameBack.playlistId, cameBack.playlistGone)
  }, [cameBack])

  // Until the calls have been read again, and while a filter is set, they are those of an earlier read.
  const leaveLists = (callId: string) => setDeletedIds((ids) => new Set([...ids, callId]))
  const deletions = useCallDeletions({
    // Passed as a function, so that the workspace is looked up when it is needed and not fixed at
    // the time of the render.
    workspaceId: () => kept && appWorkspaceOf(kept.workspaces),
    onCallChanged,
    isOpen: (callId) => callId === openCallId,
    onDeletedWhileOpen(callId) {
      // The mark has to be set before the call closes, because closing is what makes the focus
      // return.
      focusOnReturn.markDeleted()
      flushSync(closeCall) // The focus finds its next place beside the deleted call.
      // Must follow the synchronous close. If the id were added first, the card would already be
      // out of the library's list when the focus looks for the place beside it.
      leaveLists(callId)
      deleted.show(null)
    },
    onDeleted: deleted.show,
    // For a call whose page was already left, so there is nothing to close. The new id isn't
    // rendered yet when focusOffGoneCard runs, so the card is still in the DOM and its neighbours
    // can be found.
    onGoneAfterLeaving(callId) {
      leaveLists(callId)
      const list = shownList()
      if (list) focusOffGoneCard(list, callId)
    },
  })

  // openId is null while a call is in front of the dashboard, so the column names a dashboard as
  // open only while it is the page in view.
  const analyzerColumn: CallAnalyzerColumn = {
    views: useCallAnalyzerViews(),
    openId: listPage?.kind === 'dashboard' && !showsCall ? listPage.id : null,
    onOpen({ id, name }) {
      // The order matters: showLibrary sets listPage to null, and the later update wins in the
      // same render. The other way round, the dashboard would never open.
      showLibrary()
      setListPage({ kind: 'dashboard', id, name })
    },
  }

  // Without a workspace the library asks for one, and the agenda would only repeat it.
  const hasAgenda = showsAgenda(home) && meetings.status !== 'off' && meetings.status !== 'needs-workspace'
  // This element and recordButtons have two possible places: in the agenda card while there is an
  // agenda, otherwise in the screen's header. hasAgenda decides for both, so they never appear
  // twice.
  const recorderStatus = <RecorderStatus state={recorder} />
  // Sending the notetaker is offered only after the library has reported that the workspace has
  // it, and it counts as visible only while nothing covers the library.
  const recordButtons = (
    <RecordCallButtons
      recorder={recorder}
      heading={headingRef}
      sendNotetaker={notetakerOn ? { visible: !isCovered, onOpenCall: setOpenCallId } : null}
    />
  )

  // The library is out of sight under any cover, but a playlist or dashboard only under a call,
  // hence two OutOfSight values. The keys on the pages give each playlist, dashboard and call a
  // fresh component, so no state carries over from one to the next.
  return (
    <CallDeletionsContext value={deletions}>
      <OutOfSight value={isCovered}>
        <CallChanges value={callChanges + listChanges}>
          <div ref={libraryRef} hidden={isCovered} className="flex min-h-0 flex-1 flex-col">
            <ScreenHeader title={homeTitle(home)} headingRef={headingRef}>
              {!hasAgenda && recorderStatus}
              {!hasAgenda && recordButtons}
            </ScreenHeader>
            <RecordCallNotice visible={!isCovered} />
            <RecorderBanner
              recorder={recorder}
              closing={noticeClosing}
              heading={headingRef}
              openLiveRef={liveArea.openerRef}
              onOpenLive={liveArea.open}
            />
            {/* An opaque background lets the compositor scroll this without repainting. */}
            <div
              ref={scrollRef}
              data-calls-scroll
              tabIndex={-1}
              className="relative min-h-0 flex-1 overflow-y-auto bg-page [scrollbar-gutter:stable] outline-hidden"
            >
              {hasAgenda && (
                <div className="px-4 pb-1 sm:px-8">
                  <AgendaCard
                    state={meetings}
                    actions={recordButtons}
                    status={recorderStatus}
                    todayCalls={todayCalls?.filter(({ id }) => !deletedIds.has(id)) ?? null}
                    onOpenCall={(callId) => {
                      // Comes before the state change, while the agenda is still in view and the
                      // opener can be noted.
                      focusOnReturn.rememberOpener()
                      setOpenCallId(callId)
                    }}
                    mode={agendaMode}
                    onModeChange={setAgendaMode}
                  />
                  {home.view === 'upcoming' && <LaterMeetings state={meetings} />}
                </div>
              )}
              <CallShareHost onCallChanged={onCallChanged}>
                <CallAnalyzerColumnContext value={analyzerColumn}>
                  <CallsLibraryBody
                    onOpenCall={setOpenCallId}
                    onOpenPlaylist={({ id, name }) => setListPage({ kind: 'playlist', id, name })}
                    playlistsCameBack={cameBack}
                    onWorkspaceChange={() => {
                      // What belongs to the old workspace is closed: its call, its playlist or
                      // dashboard, and the notice of a deleted recording. A client's view becomes
                      // the team's calls, while a view such as 'recent' stays.
                      showLibrary()
                      deleted.clear()
                      setHome(homeElsewhere)
                    }}
                    paused={isCovered}
                    deletedIds={deletedIds}
                    onShowList={showLibrary}
                    callChanges={callChanges + listChanges}
                    tagsRequests={tagsRequests}
                    onRecorderEnabledChange={setNotetakerOn}
                    recorderAsksForWorkspace={recorder.status === 'needs-workspace'}
                    onTodayCalls={setTodayCalls}
                    upcomingCount={upcomingCount}
                    home={home}
                    onHomeChange={setHome}
                  />
                </CallAnalyzerColumnContext>
              </CallShareHost>
            </div>
          </div>
        </CallChanges>
      </OutOfSight>
      <OutOfSight value={showsCall}>
        {listPage?.kind === 'playlist' && (
          <PlaylistPage
            key={listPage.id}
            rootRef={listPageRef}
            playlistId={listPage.id}
            name={listPage.name}
            hidden={showsCall}
            {...{ callChanges, onCallChanged }}
            onBack={() => leavePlaylist(false)}
            onGone={() => leavePlaylist(true)}
            onOpenCall={setOpenCallId}
          />
        )}
        {listPage?.kind === 'dashboard' && (
          <CallAnalyzerPage
            key={listPage.id}
            rootRef={listPageRef}
            viewId={listPage.id}
            name={listPage.name}
            hidden={showsCall}
            callChanges={callChanges}
            onOpenCall={setOpenCallId}
          />
        )}
      </OutOfSight>
      {openCallId && (
        <CallView
          key={openCallId}
          callId={openCallId}
          backTo={listPage?.kind ?? 'calls'}
          onBack={closeCall}
          onManageTags={showTags}
          onCallChanged={onCallChanged}
        />
      )}
      {liveArea.shown && <CallsLiveArea recorder={liveArea.shown} onBack={liveArea.close} />}
      <RecordingDeletedLine notice={deleted.notice} />
    </CallDeletionsContext>
  )
}
