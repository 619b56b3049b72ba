import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { ScreenHeader } from '../shared/controls/screen-header'
import { useNavigationTarget } from '../shared/navigation/navigation'
import { keyboardStillIn } from '../shared/overlays/restore-focus'
import { Toast } from '../shared/overlays/toast'
import { useKeptPages } from '../shared/reads/kept-pages'
import { appWorkspaceOf } from '../shared/workspace/use-workspaces'
import { CallPrefetchProvider } from './call-page/call-prefetch-provider'
import { CallReady, CallView } from './call-page/call-view'
import { DELETE_RECORDING_COPY } from './call-page/delete-recording'
import { CallDeletionsContext, useCallDeletions } from './call-page/use-call-deletions'
import { homeElsewhere, homeTitle, useKeptCallsHome } from './library/calls-home'
import { CallsLibraryBody } from './library/calls-library-body'
import { focusCall, focusOffGoneCard } from './library/list/focus-call'
import { useKeptScroll } from './library/list/use-kept-scroll'

/** The calls area of the window. */
export function CallsPage() {
  return (
    <CallPrefetchProvider>
      <CallsArea />
    </CallPrefetchProvider>
  )
}

/** The library, covered by the open call's page if there is one. */
function CallsArea() {
  const kept = useKeptPages()
  const [home, setHome] = useKeptCallsHome()
  const [openCallId, setOpenCallId] = useState<string | null>(null)
  const [callChanges, setCallChanges] = useState(0)
  const [toast, setToast] = useState<{ readonly text: string; readonly isError: boolean } | null>(null)
  const libraryRef = useRef<HTMLDivElement>(null)
  const scrollRef = useKeptScroll(openCallId !== null)
  const cameFrom = useRef<string | null>(null)
  const deletedId = useRef<string | null>(null)

  useEffect(() => {
    const idle = requestIdleCallback(() => void CallReady.preload())
    return () => cancelIdleCallback(idle)
  }, [])

  const showLibrary = () => setOpenCallId(null)
  const onCallChanged = () => setCallChanges((count) => count + 1)
  useNavigationTarget('calls', showLibrary)

  // On return, focus goes to the call that was opened, or to its neighbour if it was deleted.
  useLayoutEffect(() => {
    const [library, before] = [libraryRef.current, cameFrom.current]
    cameFrom.current = openCallId
    if (openCallId !== null || before === null || !library || !keyboardStillIn()) return
    focusCall(library, before)
    if (before === deletedId.current) focusOffGoneCard(library, before)
  }, [openCallId])

  const deletions = useCallDeletions({
    workspaceId: () => kept && appWorkspaceOf(kept.workspaces),
    onCallChanged,
    isOpen: (callId) => callId === openCallId,
    onDeletedWhileOpen(callId) {
      deletedId.current = callId
      showLibrary()
      setToast({ text: DELETE_RECORDING_COPY.deleted, isError: false })
    },
    onAnswerAfterLeaving: (text, tone) => setToast({ text, isError: tone === 'alert' }),
    onGoneAfterLeaving: (callId) => libraryRef.current && focusOffGoneCard(libraryRef.current, callId),
  })

  return (
    <CallDeletionsContext value={deletions}>
      <div ref={libraryRef} hidden={openCallId !== null} className="flex min-h-0 flex-1 flex-col">
        <ScreenHeader title={homeTitle(home)} />
        {/* An opaque background lets the compositor scroll this without repainting. */}
        <div
          ref={scrollRef}
          data-calls-scroll
          tabIndex={-1}
          className="relative min-h-0 flex-1 overflow-y-auto bg-page [scrollbar-gutter:stable] outline-hidden"
        >
          <CallsLibraryBody
            onOpenCall={setOpenCallId}
            onWorkspaceChange={() => {
              showLibrary()
              setHome(homeElsewhere)
            }}
            paused={openCallId !== null}
            onShowList={showLibrary}
            callChanges={callChanges}
            home={home}
            onHomeChange={setHome}
          />
        </div>
      </div>
      {openCallId && <CallView key={openCallId} callId={openCallId} onBack={showLibrary} />}
      {toast && <Toast {...toast} onClose={() => setToast(null)} />}
    </CallDeletionsContext>
  )
}
