import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { PlaylistSummary } from '../../bridge/calls/playlist'
import { ScreenHeader } from '../shared/controls/screen-header'
import { lazyComponent } from '../shared/layout/lazy-component'
import { useNavigationTarget } from '../shared/navigation/navigation'
import { keyboardStillIn } from '../shared/overlays/restore-focus'
import { Toast } from '../shared/overlays/toast'
import { useKeptPages } from '../shared/reads/kept-pages'
import type { RecorderView } from '../shared/reads/use-remote-state'
import { appWorkspaceOf } from '../shared/workspace/use-workspaces'
import { CallPrefetchProvider } from './call-page/call-prefetch-provider'
import { CallReady, CallView } from './call-page/call-view'
import { DELETE_RECORDING_COPY } from './call-page/delete-recording'
import { CallDeletionsContext, useCallDeletions } from './call-page/use-call-deletions'
import { homeElsewhere, homeTitle, useKeptCallsHome } from './library/calls-home'
import { CallsLibraryBody } from './library/calls-library-body'
import { focusCall, focusOffGoneCard } from './library/list/focus-call'
import { useKeptScroll } from './library/list/use-kept-scroll'
import { type CameBack, focusPlaylistCard } from './playlists/playlists-panel'
import { CallsLiveArea } from './recorder/calls-live-area'
import { RecordCallButtons } from './recorder/record-call-buttons'
import { RecorderBanner } from './recorder/recorder-banner'
import { RecorderStatus } from './recorder/recorder-status'
import { useLiveArea } from './recorder/use-live-area'
import type { NoticeClosing } from './recorder/use-notice-closing'
import { CallShareHost } from './sharing/call-share-host'

/** Loaded lazily, because it brings the drag and drop library. */
const PlaylistPage = lazyComponent(async () => (await import('./playlists/playlist-page')).PlaylistPage)

type CallsPageProps = { readonly recorder: RecorderView; readonly noticeClosing: NoticeClosing }

/** The calls area of the window. */
export function CallsPage(props: CallsPageProps) {
  return (
    <CallPrefetchProvider>
      <CallsArea {...props} />
    </CallPrefetchProvider>
  )
}

/** The library, covered by a playlist, by the open call's page or by the live call. */
function CallsArea({ recorder, noticeClosing }: CallsPageProps) {
  const kept = useKeptPages()
  const [home, setHome] = useKeptCallsHome()
  const [openCallId, setOpenCallId] = useState<string | null>(null)
  const [playlist, setPlaylist] = useState<PlaylistSummary | null>(null)
  const [cameBack, setCameBack] = useState<(CameBack & { readonly playlistId: string }) | null>(null)
  const [callChanges, setCallChanges] = useState(0)
  const [toast, setToast] = useState<{ readonly text: string; readonly isError: boolean } | null>(null)
  const libraryRef = useRef<HTMLDivElement>(null)
  const playlistRef = useRef<HTMLDivElement>(null)
  const headingRef = useRef<HTMLHeadingElement>(null)
  const liveArea = useLiveArea(recorder, headingRef)
  const showsCall = openCallId !== null || liveArea.shown !== null
  const isCovered = showsCall || playlist !== null
  const scrollRef = useKeptScroll(isCovered)
  const cameFrom = useRef<string | null>(null)
  const deletedId = useRef<string | null>(null)

  useEffect(() => {
    const idle = requestIdleCallback(() => void CallReady.preload())
    return () => cancelIdleCallback(idle)
  }, [])

  const closeCall = () => setOpenCallId(null)
  const showLibrary = () => {
    closeCall()
    setPlaylist(null)
    liveArea.close()
  }
  const leavePlaylist = (playlistGone: boolean) => {
    if (playlist) setCameBack({ playlistId: playlist.id, playlistGone })
    setPlaylist(null)
  }
  const onCallChanged = () => setCallChanges((count) => count + 1)
  useNavigationTarget('calls', () => {
    setOpenCallId(null)
    liveArea.open()
  })

  // The platform lists a recorded call from its start, and changes it at its end.
  const isRecording = recorder.status === 'recording'
  const [wasRecording, setWasRecording] = useState(isRecording)
  if (wasRecording !== isRecording) {
    setWasRecording(isRecording)
    onCallChanged()
  }

  // On return, focus goes to the call that was opened, or to its neighbour if it was deleted.
  useLayoutEffect(() => {
    const [library, before] = [playlistRef.current ?? libraryRef.current, cameFrom.current]
    cameFrom.current = openCallId
    if (openCallId !== null || before === null || !library || !keyboardStillIn()) return
    focusCall(library, before)
    if (before === deletedId.current) focusOffGoneCard(library, before)
  }, [openCallId])

  useLayoutEffect(() => {
    if (cameBack && libraryRef.current)
      focusPlaylistCard(libraryRef.current, cameBack.playlistId, cameBack.playlistGone)
  }, [cameBack])

  const deletions = useCallDeletions({
    workspaceId: () => kept && appWorkspaceOf(kept.workspaces),
    onCallChanged,
    isOpen: (callId) => callId === openCallId,
    onDeletedWhileOpen(callId) {
      deletedId.current = callId
      closeCall()
      setToast({ text: DELETE_RECORDING_COPY.deleted, isError: false })
    },
    onAnswerAfterLeaving: (text, tone) => setToast({ text, isError: tone === 'alert' }),
    onGoneAfterLeaving(callId) {
      const list = playlistRef.current ?? libraryRef.current
      if (list) focusOffGoneCard(list, callId)
    },
  })

  return (
    <CallDeletionsContext value={deletions}>
      <div ref={libraryRef} hidden={isCovered} className="flex min-h-0 flex-1 flex-col">
        <ScreenHeader title={homeTitle(home)} headingRef={headingRef}>
          <RecorderStatus state={recorder} />
          <RecordCallButtons recorder={recorder} heading={headingRef} />
        </ScreenHeader>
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
          <CallShareHost onCallChanged={onCallChanged}>
            <CallsLibraryBody
              onOpenCall={setOpenCallId}
              onOpenPlaylist={setPlaylist}
              playlistsCameBack={cameBack}
              onWorkspaceChange={() => {
                showLibrary()
                setHome(homeElsewhere)
              }}
              paused={isCovered}
              onShowList={showLibrary}
              callChanges={callChanges}
              recorderAsksForWorkspace={recorder.status === 'needs-workspace'}
              home={home}
              onHomeChange={setHome}
            />
          </CallShareHost>
        </div>
      </div>
      {playlist && (
        <PlaylistPage
          key={playlist.id}
          rootRef={playlistRef}
          playlistId={playlist.id}
          name={playlist.name}
          hidden={showsCall}
          {...{ callChanges, onCallChanged }}
          onBack={() => leavePlaylist(false)}
          onGone={() => leavePlaylist(true)}
          onOpenCall={setOpenCallId}
        />
      )}
      {openCallId && (
        <CallView
          key={openCallId}
          callId={openCallId}
          backTo={playlist ? 'playlist' : 'calls'}
          onBack={closeCall}
          onCallChanged={onCallChanged}
        />
      )}
      {liveArea.shown && <CallsLiveArea recorder={liveArea.shown} onBack={liveArea.close} />}
      {toast && <Toast {...toast} onClose={() => setToast(null)} />}
    </CallDeletionsContext>
  )
}
