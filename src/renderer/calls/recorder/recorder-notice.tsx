/*
 * Turns the recorder's state into at most one notice. A switch on the status picks the notice, and
 * those about a call are keyed by the meeting's id, so a pending answer or an error stays with its
 * own call. Answers go through `useCallAnswer`, running recordings through `RecordingControls`,
 * and calls that can't be recorded through `RecordByHand`. The closing is decided outside and
 * handed down as `onClose` to the notices that may be closed.
 */
import { callName } from '../../../bridge/recorder/call-name'
import { CALL_DETECTED_COPY } from '../../../bridge/recorder/recorder-copy'
import type { RecorderMeeting, RecorderState, RecordingState } from '../../../bridge/recorder/recorder-state'
import { Button } from '../../shared/controls/button'
import { FormError } from '../../shared/fields/form-error'
import type { RecorderView } from '../../shared/reads/use-remote-state'
import { RecordingDot } from '../../shared/recorder/recording-badge'
import { RecordingControls } from '../../shared/recorder/recording-controls'
import { useCallAnswer } from '../../shared/recorder/use-recording-actions'
import { NoticeFrame } from './notice-frame'
import { RecordByHand } from './record-by-hand'
import { Permissions, Workspaces } from './set-up-notices'
import type { NoticeClosing } from './use-notice-closing'

/**
 * `skipped` and `failed` must keep the names of the statuses, because the outcome notice looks its
 * title up by status.
 */
const RECORDER_NOTICE_COPY = {
  cannotStart: "Call recording couldn't start",
  restart: 'Quit Vemra and open it again.',
  preparing: (name: string) => `Starting to record ${name}…`,
  recording: 'Recording',
  paused: 'Recording paused',
  untilResumed: 'Nothing is recorded until you resume.',
  skipped: 'Not recording this call',
  failed: "Couldn't record this call",
}

/**
 * The key is required though its value may be undefined, so a caller that forgets to pass it on
 * gets a type error.
 */
type Closable = { readonly onClose: (() => void) | undefined }

/** What the recorder is doing or needs, one notice at a time. Without `closing`, none can be closed. */
export function RecorderNotice({ state, closing }: { state: RecorderView; closing?: NoticeClosing }) {
  if (closing?.closed) return null
  const onClose = closing?.close
  // There is no default case: a new status needs a case here, or the function ends without a
  // notice for it.
  switch (state.status) {
    case 'loading':
    case 'off':
    case 'idle':
    case 'starting':
    case 'unsupported':
    case 'not-configured':
      return null
    case 'error':
    case 'unavailable':
      return (
        <NoticeFrame
          tone="red"
          icon="circleAlert"
          title={RECORDER_NOTICE_COPY.cannotStart}
          lines={<p className="text-destructive">{RECORDER_NOTICE_COPY.restart}</p>}
          onClose={onClose}
        />
      )
    case 'needs-permission':
      // Gets no `onClose`, like the workspace choice below: nothing can be recorded before it is
      // settled.
      return <Permissions missing={state.missing} />
    case 'needs-workspace':
      return <Workspaces workspaces={state.workspaces} />
    case 'call-detected':
      // With the key, call 'b' after call 'a' mounts a new notice. Without it the error from 'a'
      // would show under the name of 'b'.
      return <CallDetectedNotice key={state.meeting.id} meeting={state.meeting} onClose={onClose} />
    case 'preparing': {
      const title = RECORDER_NOTICE_COPY.preparing(callName(state.meeting))
      return <NoticeFrame tone="strong" icon="video" title={title} onClose={onClose} />
    }
    case 'recording':
      // With a live transcript the call has its own view, and the banner shows a line that leads
      // there.
      return state.live ? null : <RecordingNotice key={state.meeting.id} state={state} />
    case 'skipped':
    case 'failed':
      return <OutcomeNotice key={state.meeting.id} state={state} onClose={onClose} />
  }
}

/**
 * Both buttons share one `busy`, so while one answer is on its way the other can't be sent.
 * `aria-disabled` leaves them focusable, unlike `disabled`, which means that clicks still arrive
 * and `run` has to drop them.
 */
function CallDetectedNotice({ meeting, onClose }: Closable & { meeting: RecorderMeeting }) {
  const { busy, error, run } = useCallAnswer(meeting)
  return (
    <NoticeFrame
      tone="strong"
      icon="video"
      title={`${CALL_DETECTED_COPY.title}: ${callName(meeting)}`}
      lines={<p>{CALL_DETECTED_COPY.ask}</p>}
      body={error && <FormError>{error}</FormError>}
      actions={
        <>
          <Button variant="secondary" size="bar" aria-disabled={busy} onClick={() => run('dismiss')}>
            {CALL_DETECTED_COPY.notNow}
          </Button>
          <Button size="bar" aria-disabled={busy} onClick={() => run('record')}>
            {CALL_DETECTED_COPY.record}
          </Button>
        </>
      }
      onClose={onClose}
    />
  )
}

/** Stands in for the live call view when the engine sends no transcript. */
function RecordingNotice({ state }: { state: RecordingState }) {
  const { meeting, paused } = state
  // `RecordingControls` owns the pausing and stopping and hands back finished parts; this notice
  // just places them in the frame. No `onClose` is passed, so the controls can't be closed away
  // during a recording.
  return (
    <RecordingControls {...state} compact>
      {({ notices, pause, stop }) => (
        <NoticeFrame
          tone="neutral"
          icon="video"
          title={paused ? RECORDER_NOTICE_COPY.paused : RECORDER_NOTICE_COPY.recording}
          lines={
            <>
              <p className="flex items-center gap-2">
                <RecordingDot paused={paused} />
                {callName(meeting)}
              </p>
              {paused && <p>{RECORDER_NOTICE_COPY.untilResumed}</p>}
            </>
          }
          body={notices}
          actions={
            <>
              {pause}
              {stop}
            </>
          }
        />
      )}
    </RecordingControls>
  )
}

/**
 * Narrowed from the full state, so a change to either status there is checked here too.
 */
type Outcome = Extract<RecorderState, { status: 'skipped' | 'failed' }>

/**
 * `canRecord` picks the way forward. If true, the notice asks and offers "Record" for this
 * meeting. If false, as when a colleague is already recording, it shows the offer and button for
 * recording by hand.
 */
function OutcomeNotice({ state: { status, meeting, message, canRecord }, onClose }: Closable & { state: Outcome }) {
  const { busy, error, run } = useCallAnswer(meeting, true)
  const isFailure = status === 'failed'
  const recordButton = (
    <Button variant="secondary" size="bar" busy={busy} onClick={() => run('record')}>
      {CALL_DETECTED_COPY.record}
    </Button>
  )
  // Wraps both cases, so the hooks behind it run in the same order whatever `canRecord` says. Its
  // parts are used just when `canRecord` is false.
  return (
    <RecordByHand>
      {({ button, offer }) => (
        <NoticeFrame
          tone={isFailure ? 'red' : 'neutral'}
          icon={isFailure ? 'circleAlert' : 'info'}
          title={RECORDER_NOTICE_COPY[status]}
          lines={
            <>
              <p>{callName(meeting)}</p>
              <p className={isFailure ? 'text-destructive' : undefined}>{message}</p>
            </>
          }
          body={
            <>
              {canRecord ? <p>{CALL_DETECTED_COPY.ask}</p> : offer}
              {error && <FormError>{error}</FormError>}
            </>
          }
          actions={canRecord ? recordButton : button}
          onClose={onClose}
        />
      )}
    </RecordByHand>
  )
}
