/*
 * Shows a running recording as a page, with the controls and the call's name above the transcript
 * and the items raised so far. The recording comes in as a prop, while `LiveCallBody` gets the
 * live content through its own hook, so the controls stay usable when that content fails to load.
 * `RecordingControls` hands its notices and buttons to a render function, and the page only
 * decides where they stand.
 */
import { useId, useLayoutEffect, useRef } from 'react'
import { callName } from '../../../bridge/recorder/call-name'
import type { LiveLine, RaisedItem } from '../../../bridge/recorder/live-call'
import type { RecordingState } from '../../../bridge/recorder/recorder-state'
import { formatClock } from '../../../bridge/time/format-clock'
import { Pill } from '../../shared/controls/pill'
import type { Tone } from '../../shared/controls/tone-class'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { Elapsed } from '../../shared/recorder/elapsed'
import { RecordingBadge } from '../../shared/recorder/recording-badge'
import { RecordingControls } from '../../shared/recorder/recording-controls'
import { Transcript } from '../../shared/recorder/transcript'
import { useLiveCall } from '../../shared/recorder/use-live-call'
import { BackToCalls } from '../call-page/back-to-calls'
import { CallTopBar } from '../call-page/call-top-bar'

export const LIVE_AREA_COPY = {
  laterOnPage: "The summary and the full transcript will be on the call's page.",
  openLive: 'Open live call',
  openLiveLabel: (name: string) => `Open live call: ${name}`,
  needsAnswer: 'Stops soon unless you keep it going',
}
const RAISED_COPY = {
  heading: 'Raised in this call',
  intro: 'What your agent picks up while people talk.',
  empty: 'Nothing yet.',
}
/**
 * The type asks for an entry for each kind, so a kind added to `RaisedItem` fails the type check
 * until it has a label and a tone here.
 */
const KINDS: Readonly<Record<RaisedItem['kind'], { label: string; tone: Tone }>> = {
  action: { label: 'To-do', tone: 'slate' },
  decision: { label: 'Decision', tone: 'green' },
  question: { label: 'Question', tone: 'blue' },
  risk: { label: 'Risk', tone: 'amber' },
}
/**
 * One shared array keeps the `lines` prop identical between renders while there is no transcript.
 * An `[]` written in place would be a new value each time.
 */
const NO_LINES: readonly LiveLine[] = []

/** The running recording as a page of the calls area. */
export function CallsLiveArea({ recorder, onBack }: { recorder: RecordingState; onBack: () => void }) {
  const focusClaimed = useRef(false)
  return (
    <div className="@container/call-page flex min-h-0 flex-1 flex-col overflow-y-auto">
      <CallTopBar>
        <BackToCalls backTo="calls" onBack={onBack} focusClaimed={focusClaimed} />
        <p className="col-3 ms-auto flex min-h-7 items-center type-caption text-muted">{LIVE_AREA_COPY.laterOnPage}</p>
      </CallTopBar>
      <LiveCallView key={recorder.meeting.id} recorder={recorder} />
    </div>
  )
}

/**
 * `CallsLiveArea` keys this view by the meeting's id, so a recording of another meeting mounts a
 * fresh view and carries over no state from the last one.
 */
function LiveCallView({ recorder }: { recorder: RecordingState }) {
  const heading = useRef<HTMLHeadingElement>(null)
  const isCheckingIn = recorder.stopsAt !== null
  // Runs on mount and whenever a check-in starts or ends, but a start fails the condition and
  // moves nothing. As a layout effect it sets the focus before the browser paints. The heading can
  // take it because of its `tabIndex` of -1, which keeps it out of the tab order.
  useLayoutEffect(() => {
    if (!isCheckingIn && keyboardStillIn()) heading.current?.focus() // The check-in's button went away with the focus.
  }, [isCheckingIn])

  // The buttons follow the notices in the document, so Tab reaches a notice's actions first. In a
  // wide container, classes lift the buttons into the heading's row without changing that order.
  return (
    <>
      <RecordingControls {...recorder}>
        {({ notices, pause, stop }) => (
          <div className="grid grid-cols-1 items-center gap-x-4 border-border border-b px-4 py-4 sm:px-8 @xl/call-page:grid-cols-[minmax(0,1fr)_auto] @3xl/call-page:pt-0">
            <div className="grid grid-cols-1 gap-1">
              <div className="flex items-center gap-2">
                <RecordingBadge paused={recorder.paused} />
                <Elapsed startedAt={recorder.startedAt} />
              </div>
              <h1
                ref={heading}
                tabIndex={-1}
                dir="auto"
                data-tip-cut
                className="truncate text-left type-page outline-hidden"
              >
                {callName(recorder.meeting)}
              </h1>
            </div>
            <div className="col-span-full mt-1 grid gap-2 empty:hidden">{notices}</div>
            <div className="mt-3 flex gap-2 @xl/call-page:col-start-2 @xl/call-page:row-start-1 @xl/call-page:mt-0">
              {pause}
              {stop}
            </div>
          </div>
        )}
      </RecordingControls>
      <LiveCallBody />
    </>
  )
}

function LiveCallBody() {
  const state = useLiveCall()
  // Null both while loading and after a failure; `Transcript` gets the status to tell these apart.
  // A `raised` of null leaves the panel out, whereas an empty array is truthy and shows the panel
  // with its "Nothing yet." text.
  const live = state.status === 'ready' ? state.live : null
  return (
    <div className="flex min-h-64 flex-1 basis-0 flex-col @xl/call-page:flex-row">
      <Transcript lines={live?.transcript ?? NO_LINES} status={state.status} />
      {live?.raised && <RaisedPanel items={live.raised} />}
    </div>
  )
}

/**
 * Lists the items from last to first, so 1, 2, 3 appear as 3, 2, 1. `toReversed` returns a copy,
 * which leaves the array in the live state as it was.
 */
function RaisedPanel({ items }: { items: readonly RaisedItem[] }) {
  const headingId = useId()
  return (
    <aside
      aria-labelledby={headingId}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it
      tabIndex={0}
      className="max-h-2/5 shrink-0 overflow-y-auto border-border border-t px-4 py-4 -outline-offset-2 sm:px-8 @xl/call-page:max-h-none @xl/call-page:w-2/5 @xl/call-page:max-w-88 @xl/call-page:border-t-0 @xl/call-page:border-l @xl/call-page:pl-6"
    >
      <h2 id={headingId} className="type-heading">
        {RAISED_COPY.heading}
      </h2>
      <p className="mb-4 type-caption text-muted">{RAISED_COPY.intro}</p>
      {items.length === 0 ? (
        <p className="rounded-card border border-border border-dashed p-6 text-center text-muted">
          {RAISED_COPY.empty}
        </p>
      ) : (
        <ul className="grid grid-cols-1 gap-2">
          {items.toReversed().map(({ id, kind, title, detail, at }) => (
            <li key={id} className="rounded-card border border-border bg-surface p-3 wrap-anywhere">
              <div className="mb-2 flex items-center justify-between gap-2">
                <Pill tone={KINDS[kind].tone}>{KINDS[kind].label}</Pill>
                <span className="type-caption text-muted tabular-nums">{formatClock(at)}</span>
              </div>
              <p className="type-strong">{title}</p>
              {detail && <p className="text-secondary">{detail}</p>}
            </li>
          ))}
        </ul>
      )}
    </aside>
  )
}
