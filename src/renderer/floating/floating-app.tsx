/*
 * Fills the floating window with one of three views, chosen by the recorder's state: an offer, the
 * running recording, or what is left after it. The root holds what must outlast a change of view:
 * the last call with its lines, and the requests to open the app and to close the window. The
 * views get these as props, so a button in the footer and its error in the header share one
 * request. Shrinking and showing the live call are requests of the parts that offer them.
 */
import { Minimize2 } from 'lucide-react'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { callName } from '../../bridge/recorder/call-name'
import type { LiveLine } from '../../bridge/recorder/live-call'
import {
  isOfferState,
  mustAnswerInFullWindow,
  type RecorderMeeting,
  type RecordingState,
} from '../../bridge/recorder/recorder-state'
import { Button } from '../shared/controls/button'
import { CloseButton } from '../shared/controls/close-button'
import { holdPresses } from '../shared/controls/hold-presses'
import { IconButton } from '../shared/controls/icon-button'
import { Pill } from '../shared/controls/pill'
import { useJustReplaced } from '../shared/controls/use-just-replaced'
import { FormError } from '../shared/fields/form-error'
import { StripIcon } from '../shared/icons/strip-icon'
import { useEscapeCloses } from '../shared/layout/use-escape-closes'
import { useAction } from '../shared/reads/use-action'
import { type RecorderView, useRecorderState } from '../shared/reads/use-remote-state'
import { Elapsed } from '../shared/recorder/elapsed'
import { RecordingBadge } from '../shared/recorder/recording-badge'
import { RecordingControls } from '../shared/recorder/recording-controls'
import { SignOutNote } from '../shared/recorder/sign-out-note'
import { Transcript } from '../shared/recorder/transcript'
import { type LiveState, useLiveCall } from '../shared/recorder/use-live-call'
import { FLOATING_COPY } from './floating-copy'
import { FloatingOffer, OpenVemraError } from './floating-offer'
import type { CloseRequest } from './offer-card'
import { type OpenRequest, useCloseRecordingWindow, useOpenVemra, useShowLiveCall } from './window-requests'

const SHOW_LIVE_CALL_COPY = { seeAll: 'See all', seeAllLabel: 'See all in Vemra' }
/**
 * One shared array, so that "no lines" keeps its identity from render to render.
 */
const NO_LINES: readonly LiveLine[] = []
/** In a low window the notices scroll, so that the buttons stay in reach. */
const HEADER_CLASS = 'grid min-h-0 grid-cols-1 gap-2 overflow-y-auto px-4 py-3'
const FOOTER_CLASS = 'grid grid-cols-[1fr_1fr] gap-2 whitespace-nowrap border-border border-t px-4 py-3'

/**
 * Meeting and lines are kept as a pair, so that a name never stands above another call's
 * transcript.
 */
type KeptCall = { readonly meeting: RecorderMeeting; readonly lines: readonly LiveLine[] }
type Requests = { readonly openVemra: OpenRequest; readonly closeWindow: CloseRequest }

/** The root of the full floating window. */
export function FloatingApp() {
  const recorder = useRecorderState()
  const live = useLiveCall()
  // Called in every state, before a view is chosen, since it has to collect the lines during the
  // recording to have them afterwards.
  const kept = useKeptCall(recorder, live)
  const isNewCall = useJustReplaced(recorder.status === 'recording' ? recorder.meeting.id : null)
  const requests = { openVemra: useOpenVemra(), closeWindow: useCloseRecordingWindow() }
  // Escape makes the same request as the close button, so a failure shows in the same place.
  useEscapeCloses(requests.closeWindow.onClose)

  // The key remounts the recording view for another meeting, so no state inside it carries over
  // from the last call. Offers are checked first and hide a kept call for as long as they last.
  return (
    // "Close" lies where the pill's "Expand" was.
    <main ref={holdPresses} className="flex h-screen flex-col bg-elevated">
      {isOfferState(recorder) ? (
        <FloatingOffer state={recorder} openVemra={requests.openVemra} closeCard={requests.closeWindow} />
      ) : recorder.status === 'recording' ? (
        <RecordingView
          key={recorder.meeting.id}
          recording={recorder}
          lines={kept?.lines ?? NO_LINES}
          liveStatus={live.status}
          isNewCall={isNewCall}
          {...requests}
        />
      ) : (
        <NotRecordingView recorder={recorder} kept={kept} {...requests} />
      )}
    </main>
  )
}

/** The call that is or was last recorded. Main resets the live call at the end, and its lines are to stay on screen. */
function useKeptCall(recorder: RecorderView, live: LiveState): KeptCall | null {
  const [kept, setKept] = useState<KeptCall | null>(null)
  // After the end this is the last call, or null if the window has seen no recording.
  if (recorder.status !== 'recording') return kept
  const { meeting } = recorder
  // Lines are carried over within the same meeting; a new one starts empty.
  const keptLines = kept?.meeting.id === meeting.id ? kept.lines : NO_LINES
  // The live call may not be loaded yet or may belong to another meeting. Its transcript counts
  // only when the ids match.
  const lines = live.status === 'ready' && live.live?.meetingId === meeting.id ? live.live.transcript : keptLines
  // Ends the cycle of setting state while rendering. It compares identities, so a meeting or
  // transcript that was a new object on every render would never settle.
  if (kept?.meeting === meeting && kept.lines === lines) return kept
  // React allows a component to set its own state while rendering and renders it again at once,
  // without showing an outdated call first as an effect could.
  setKept({ meeting, lines })
  return { meeting, lines }
}

type RecordingViewProps = Requests & {
  recording: RecordingState
  lines: readonly LiveLine[]
  liveStatus: LiveState['status']
  /** "Stop recording" may still be pressed for the last call. */
  isNewCall: boolean
}

/**
 * RecordingControls hands its parts to a function, so that the notices can go into the scrolling
 * header and the buttons into the footer. For a new call the whole footer is inert, "Open"
 * included. A recording without a live transcript gets a line of text in its place.
 */
function RecordingView({ recording, lines, liveStatus, isNewCall, openVemra, closeWindow }: RecordingViewProps) {
  return (
    <RecordingControls {...recording} compact>
      {({ notices, pause, stop }) => (
        <>
          <RecordingHeader recording={recording} closeWindow={closeWindow}>
            {notices}
            <SignOutNote recorder={recording} />
            <OpenVemraError openVemra={openVemra} />
          </RecordingHeader>
          <div className="flex min-h-9 flex-1 basis-0 flex-col overflow-hidden border-border border-t">
            {recording.live ? (
              <>
                <SeeAllRow />
                <Transcript lines={lines} status={liveStatus} compact />
              </>
            ) : (
              <p className="overflow-y-auto px-4 py-3 text-muted">{FLOATING_COPY.noTranscript}</p>
            )}
          </div>
          <footer inert={isNewCall} className={FOOTER_CLASS}>
            {pause}
            {stop}
            <OpenButton openVemra={openVemra} />
          </footer>
        </>
      )}
    </RecordingControls>
  )
}

type RecordingHeaderProps = { recording: RecordingState; closeWindow: CloseRequest; children: ReactNode }

function RecordingHeader({ recording, closeWindow, children }: RecordingHeaderProps) {
  const shrink = useShrink()
  const headerRef = useRef<HTMLElement>(null)
  const mustAnswer = mustAnswerInFullWindow(recording)
  // Runs on mounting and whenever the need for an answer changes, not on each render, so it
  // doesn't disturb the user's own scrolling in between.
  useEffect(() => {
    // The question comes after the other notices, where a low window would hide it.
    const header = headerRef.current
    // The browser limits scrollTop to the end, so the full height is enough to reach the bottom.
    // Once the question is answered, the header returns to its top.
    if (header) header.scrollTop = mustAnswer ? header.scrollHeight : 0
  }, [mustAnswer])

  // While a question needs the full window, the button that shrinks it is left out.
  return (
    <header ref={headerRef} className={HEADER_CLASS}>
      <TopRow closeWindow={closeWindow} beforeClose={!mustAnswer && shrink.button}>
        <RecordingBadge paused={recording.paused} />
        <Elapsed startedAt={recording.startedAt} />
      </TopRow>
      <Heading>{callName(recording.meeting)}</Heading>
      {children}
      {shrink.error && <FormError>{shrink.error}</FormError>}
      {closeWindow.error && <FormError>{closeWindow.error}</FormError>}
    </header>
  )
}

/**
 * Returns the button and the error apart, because the header puts them in different places.
 */
function useShrink() {
  const { busy, error, run } = useAction(vemra.floating.shrink, {
    failed: FLOATING_COPY.shrinkFailed,
    logName: 'floating.shrink_failed',
  })
  // With aria-disabled the button keeps its focus while busy, which a disabled one could lose. The
  // arrow function keeps the click event out of the arguments of run.
  const button = (
    <IconButton label={FLOATING_COPY.shrink} aria-disabled={busy} onClick={() => run()}>
      <StripIcon icon={Minimize2} size={16} />
    </IconButton>
  )
  return { button, error }
}

/**
 * Holds its own request, so a failure shows right below the row.
 */
function SeeAllRow() {
  const { onShow, error } = useShowLiveCall()
  return (
    <div className="px-4 pt-2 pb-1">
      <div className="flex items-center justify-between gap-3">
        <h2 className="type-label text-muted">{FLOATING_COPY.live}</h2>
        <Button variant="link" aria-label={SHOW_LIVE_CALL_COPY.seeAllLabel} onClick={onShow}>
          {SHOW_LIVE_CALL_COPY.seeAll}
        </Button>
      </div>
      {error && <FormError>{error}</FormError>}
    </div>
  )
}

/**
 * Covers each state that is neither an offer nor a recording, loading and errors included. With a
 * kept call it shows the "ended" pill, the name and the transcript; without one, the heading tells
 * the state.
 */
function NotRecordingView(props: Requests & { recorder: RecorderView; kept: KeptCall | null }) {
  const { recorder, kept, openVemra, closeWindow } = props
  return (
    <>
      <header className={HEADER_CLASS}>
        <TopRow closeWindow={closeWindow}>
          <span role="status" className="flex">
            {kept && <Pill tone="gray">{FLOATING_COPY.ended}</Pill>}
          </span>
        </TopRow>
        <NotRecordingHeading recorder={recorder.status} meeting={kept?.meeting ?? null} />
        <SignOutNote recorder={recorder} />
        <OpenVemraError openVemra={openVemra} />
        {closeWindow.error && <FormError>{closeWindow.error}</FormError>}
      </header>
      <div className="flex flex-1 basis-0 flex-col overflow-hidden border-border not-empty:border-t not-empty:pt-2">
        {kept && <Transcript key={kept.meeting.id} lines={kept.lines} compact ended />}
      </div>
      <footer className={FOOTER_CLASS}>
        <OpenButton openVemra={openVemra} />
      </footer>
    </>
  )
}

function NotRecordingHeading({
  recorder,
  meeting,
}: {
  recorder: RecorderView['status']
  meeting: RecorderMeeting | null
}) {
  // A kept call comes first: its name stays even if the recorder's state can't be loaded any more.
  if (meeting) return <Heading>{callName(meeting)}</Heading>
  if (recorder === 'error') return <FormError>{FLOATING_COPY.loadFailed}</FormError>
  return <Heading>{recorder === 'loading' ? FLOATING_COPY.loading : FLOATING_COPY.notRecording}</Heading>
}

/**
 * A false in beforeClose renders nothing, which is how the header leaves out its button.
 */
type TopRowProps = { closeWindow: CloseRequest; beforeClose?: ReactNode; children: ReactNode }

function TopRow({ closeWindow, beforeClose, children }: TopRowProps) {
  return (
    <div className="flex min-h-6 items-center gap-2">
      {children}
      <div className="-my-1 ms-auto -me-2 flex">
        {beforeClose}
        <CloseButton label={closeWindow.label} onClose={closeWindow.onClose} />
      </div>
    </div>
  )
}

/** With the system's tooltip, because ours would be cut off by this small window. */
function Heading({ children }: { children: string }) {
  // Takes a plain string because the text is also the tooltip. The direction follows the name
  // itself, whatever the language of the window.
  return (
    <h1 dir="auto" title={children} className="h-5.5 truncate type-title">
      {children}
    </h1>
  )
}

/**
 * Spans both columns of the footer: a row of its own below the pause and stop buttons, or the full
 * width when it stands alone.
 */
function OpenButton({ openVemra }: { openVemra: OpenRequest }) {
  return (
    <Button className="col-span-2" onClick={openVemra.onOpen}>
      {openVemra.label}
    </Button>
  )
}
