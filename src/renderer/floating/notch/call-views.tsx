// The notch before and after a recording.
import { callAppLabel, callName, givenTitle } from '../../../bridge/recorder/call-name'
import { CALL_DETECTED_COPY } from '../../../bridge/recorder/recorder-copy'
import type { RecorderMeeting } from '../../../bridge/recorder/recorder-state'
import { NOTCH_BUTTON, NOTCH_PRIMARY_BUTTON } from '../../shared/notch/notch-buttons'
import { EndedCheck, NotchError } from '../../shared/notch/notch-pieces'
import { useCallAnswer } from '../../shared/recorder/use-recording-actions'
import { useOpenVemra } from '../window-requests'
import { NOTCH_COPY } from './notch-copy'
import { BODY, EARS, EndButtons, FAINT, TileRow } from './notch-layout'

/**
 * Both answers share one `useCallAnswer`, so either one makes both buttons busy. `aria-disabled`
 * keeps them focusable, which lets a failed answer be tried again by keyboard. The parent keys
 * this view by call, so an error doesn't outlive its call.
 */
export function DetectView({ meeting }: { meeting: RecorderMeeting }) {
  const { busy, error, run } = useCallAnswer(meeting)
  return (
    <div className={BODY}>
      <TileRow app={meeting.app}>
        <CallLine meeting={meeting} />
        <h1 className="font-semibold">{CALL_DETECTED_COPY.ask}</h1>
      </TileRow>
      {error && <NotchError>{error}</NotchError>}
      <EndButtons>
        <button type="button" aria-disabled={busy} onClick={() => run('dismiss')} className={NOTCH_BUTTON}>
          {CALL_DETECTED_COPY.notNow}
        </button>
        <button type="button" aria-disabled={busy} onClick={() => run('record')} className={NOTCH_PRIMARY_BUTTON}>
          {CALL_DETECTED_COPY.record}
        </button>
      </EndButtons>
    </div>
  )
}

/**
 * There is nothing to answer at this point, so the view has no buttons. `output` is a live region,
 * which lets screen readers announce the text.
 */
export function PreparingView({ meeting }: { meeting: RecorderMeeting }) {
  return (
    <div className={BODY}>
      <TileRow app={meeting.app}>
        <CallLine meeting={meeting} />
        <output className="block font-semibold">{NOTCH_COPY.preparing}</output>
      </TileRow>
    </div>
  )
}

/** A call without a title is already named after its app. */
function CallLine({ meeting }: { meeting: RecorderMeeting }) {
  // Empty for a call without a title, so that the app isn't named twice. A call titled "Review"
  // reads as the app's label, a dot and "Review"; an untitled one is just its `callName`.
  const app = givenTitle(meeting) && callAppLabel(meeting)
  const line = app ? `${app} · ${callName(meeting)}` : callName(meeting)
  // `dir="auto"` takes the direction from the text, since a title can be in a right-to-left
  // script. The tooltip holds what `truncate` cuts off.
  return (
    <p dir="auto" title={line} className={`${FAINT} truncate`}>
      {line}
    </p>
  )
}

/**
 * The whole shape is one button, so a failed opening can be tried again by pressing the same
 * place. There is room for a short note only: the full error goes to the tooltip and to screen
 * readers, for which the short note is hidden.
 */
export function EndedView() {
  const { onOpen, error } = useOpenVemra()
  return (
    <button
      type="button"
      aria-label={NOTCH_COPY.endedLabel}
      title={error ?? undefined}
      onClick={onOpen}
      className={EARS}
    >
      <EndedCheck />
      {error ? (
        <span role="alert" className="text-notch-record">
          <span aria-hidden>{NOTCH_COPY.notOpened}</span>
          <span className="sr-only">{error}</span>
        </span>
      ) : (
        <output className="text-notch-saved">{NOTCH_COPY.ended}</output>
      )}
    </button>
  )
}

/**
 * Two failures can show here: the row says that the recording didn't load, and the line below it
 * appears only if opening Vemra fails as well.
 */
export function FailedView() {
  const { label, onOpen, error } = useOpenVemra()
  const button = (
    <button type="button" onClick={onOpen} className={NOTCH_PRIMARY_BUTTON}>
      {label}
    </button>
  )
  return (
    <div className={BODY}>
      <TileRow app={null} end={button}>
        <p className="font-semibold">{NOTCH_COPY.loadFailed}</p>
      </TileRow>
      {error && <NotchError>{error}</NotchError>}
    </div>
  )
}
