// What the floating windows do when the recorder's state changes.
import {
  isOfferState,
  mustAnswerInFullWindow,
  type RecorderState,
  type RecordingState,
} from '../../bridge/recorder/recorder-state'

/** `pill` is the small form: the notch where there is one. */
export type Form = 'full' | 'pill'
type FloatingStep = 'open' | 'close' | 'ended' | 'none'

export function floatingStep(previous: RecorderState, next: RecorderState): FloatingStep {
  if (next.status === 'call-detected') {
    return previous.status === 'call-detected' && previous.meeting.id === next.meeting.id ? 'none' : 'open'
  }
  if (next.status === 'recording') {
    const isNewQuestion = previous.status === 'recording' && !previous.stopsAt && next.stopsAt
    return startsRecording(previous, next) || isNewQuestion ? 'open' : 'none'
  }
  if (previous.status === 'recording') return 'ended'
  if (previous.status === 'call-detected' && next.status === 'skipped') return 'close'
  return isOfferState(previous) && !isOfferState(next) ? 'close' : 'none'
}

/** A detected call or a failed start opens the offer. Once open, it follows the call up to its recording. */
export function offerAction(previous: RecorderState, next: RecorderState): 'open' | 'keep' | 'close' | null {
  if (next.status === 'call-detected' && floatingStep(previous, next) === 'open') return 'open'
  if (failsToStart(previous, next)) return 'open'
  if (!isOfferState(previous)) return null
  return isOfferState(next) ? 'keep' : 'close'
}

/** The person is in their meeting or started from the tray, and would go on thinking that the call is recorded. */
function failsToStart(previous: RecorderState, next: RecorderState): boolean {
  const wasStarting = previous.status === 'preparing' || previous.status === 'idle'
  return wasStarting && (next.status === 'failed' || next.status === 'needs-workspace')
}

export function startsRecording(previous: RecorderState, next: RecorderState): boolean {
  return next.status === 'recording' && (previous.status !== 'recording' || previous.meeting.id !== next.meeting.id)
}

/** There is something to read or to answer that the small form has no room for. */
export function forcesFullWindow(previous: RecorderState, next: RecorderState): boolean {
  if (next.status === 'recording') {
    const isSame = previous.status === 'recording' && !startsRecording(previous, next)
    return needsFullWindow(isSame ? previous : null, next)
  }
  if (previous.status !== 'recording') return false
  return next.status === 'failed' || next.status === 'skipped' || (next.status === 'off' && !!next.signedOutDuring)
}

function needsFullWindow(before: RecordingState | null, next: RecordingState): boolean {
  return (
    (mustAnswerInFullWindow(next) && !(before && mustAnswerInFullWindow(before))) ||
    (next.lost !== null && next.lost !== before?.lost) ||
    (next.notice === 'not-sent' && before?.notice !== 'not-sent') ||
    (next.signedOut && !before?.signedOut)
  )
}

export function nextForm(previous: RecorderState, next: RecorderState, form: Form, defaultForm: Form): Form {
  if (forcesFullWindow(previous, next)) return 'full'
  return startsRecording(previous, next) ? defaultForm : form
}

/** The other offers need a card: the notch has no view for them. */
export function offerBelongsInNotch({ status }: RecorderState): boolean {
  return status === 'call-detected' || status === 'preparing'
}

export function holdsNotch(state: RecorderState): boolean {
  return offerBelongsInNotch(state) || state.status === 'recording'
}

export function shrinkRefusal(state: RecorderState): 'not-recording' | 'must-answer' | null {
  if (state.status !== 'recording') return 'not-recording'
  return mustAnswerInFullWindow(state) ? 'must-answer' : null
}
