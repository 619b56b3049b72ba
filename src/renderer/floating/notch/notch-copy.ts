/**
 * Holds the notch's wording, with functions where a count, a clock or an app goes in. `inApp`
 * brings its own leading space, so a call without an app leaves no gap: "Recording in Meet, 12:05"
 * becomes "Recording, 12:05".
 */
const inApp = (app: string | null) => (app ? ` in ${app}` : '')

export const NOTCH_COPY = {
  preparing: 'Getting ready to record…',
  liveLabel: 'Live transcript',
  noLive: 'This call has no live transcript.',
  liveFailed: "Couldn't load the live transcript. The recording isn't affected.",
  liveLoading: 'Loading the transcript…',
  liveWaiting: 'What people say shows up here.',
  // Follows the names that are listed: five speakers with three named give "and 2 more".
  more: (count: number) => `and ${count} more`,
  seeTranscript: 'See the transcript in Vemra',
  openRecording: (clock: string, app: string | null) => `Recording${inApp(app)}, ${clock}. Show the controls`,
  openPausedRecording: (clock: string, app: string | null) =>
    `Recording paused${inApp(app)}, ${clock}. Show the controls`,
  ended: 'Ended',
  endedLabel: 'Recording ended. Open Vemra',
  notOpened: 'Not opened',
  loadFailed: "Couldn't load the recording.",
}
