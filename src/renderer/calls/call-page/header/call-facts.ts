import type { CallDetail } from '../../../../bridge/calls/call-record'
import { CALL_SOURCE_LABELS } from '../../../../bridge/calls/call-values'
import { formatCallDuration } from '../../../shared/dates/format-call-duration'
import { callCaptureMark, captureProviderLabel, importedFrom } from '../../call-capture'

const FACTS_COPY = { recordedInPart: 'Recorded in part' }

/** Null for meeting platforms that have no label. */
export function callPlatformLabel({ meetingSource, meetingPlatform }: CallDetail): string | null {
  return meetingSource === 'generic' ? meetingPlatform?.trim() || null : CALL_SOURCE_LABELS[meetingSource]
}

/** The facts under the title, in order. The caller passes the start time in the format that fits. */
export function callFacts(call: CallDetail, start: string): readonly string[] {
  const provider = captureProviderLabel(call.provider)
  const capture = callCaptureMark(call)?.label ?? (provider && importedFrom(provider))
  // As in the list: the notetaker wasn't let in, and nothing else recorded the call.
  const wasMissed = call.recorderNeverJoined === true && call.durationMs === null
  return [
    call.meetingSource === 'generic' && callPlatformLabel(call),
    start,
    call.durationMs !== null && formatCallDuration(call.durationMs),
    !wasMissed && capture,
    call.partial && FACTS_COPY.recordedInPart,
  ].filter((fact) => typeof fact === 'string')
}
