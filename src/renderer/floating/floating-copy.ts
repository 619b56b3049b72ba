/** What the full window and the pill say. */
export const FLOATING_COPY = {
  title: 'Call recording',
  recording: 'Recording',
  paused: 'Paused',
  ended: 'Recording ended',
  stop: 'Stop',
  loading: 'Loading…',
  loadFailed: "Couldn't load the recording.",
  notRecording: 'Not recording',
  live: 'Live transcript',
  noTranscript: 'This call has no live transcript. You can read it in Vemra once the recording is processed.',
  shrink: 'Shrink',
  shrinkFailed: "Couldn't shrink this window. Try again.",
  expand: 'Expand',
  expandFailed: "Couldn't expand this window. Try again.",
}
