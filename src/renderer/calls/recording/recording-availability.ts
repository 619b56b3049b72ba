import type { CallDetail } from '../../../bridge/calls/call-record'

export type RecordingAvailability =
  { readonly state: 'stored'; readonly kind: 'video' | 'audio' } | { readonly state: UnplayableState }
export type UnplayableState = Exclude<CallDetail['mediaState'], 'stored'>

export function recordingAvailability({
  mediaState,
  mediaMimeType,
}: Pick<CallDetail, 'mediaState' | 'mediaMimeType'>): RecordingAvailability {
  if (mediaState !== 'stored') return { state: mediaState }
  return { state: 'stored', kind: mediaMimeType?.startsWith('audio/') ? 'audio' : 'video' }
}

/** A recording can be stored and still not be offered: the notetaker was paused in it. */
export function isRecordingOffered(call: CallDetail): boolean {
  return !call.recordingWithheldForPause && call.mediaState === 'stored'
}
