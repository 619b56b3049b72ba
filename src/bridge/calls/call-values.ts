/** Where a meeting took place. "generic" is a meeting on no platform that we know. */
export const CALL_SOURCES = ['zoom', 'meet', 'teams', 'slack', 'generic'] as const
export type CallSource = (typeof CALL_SOURCES)[number]

export const CALL_SOURCE_LABELS: Readonly<Record<CallSource, string>> = {
  zoom: 'Zoom',
  meet: 'Google Meet',
  teams: 'Microsoft Teams',
  slack: 'Slack huddle',
  generic: 'Meeting',
}

/** The notetaker's states, from joining the meeting to the finished notes. */
export const RECORDER_LIVE_STATES = [
  'joining',
  'waiting',
  'recording',
  'paused',
  'processing',
  'finished',
  'failed',
] as const
export type RecorderLiveState = (typeof RECORDER_LIVE_STATES)[number]

const WORKING: ReadonlySet<RecorderLiveState> = new Set(['joining', 'waiting', 'recording', 'paused', 'processing'])

/** While this is true, lists and pages poll. */
export function botStillWorking(state: RecorderLiveState | null | undefined): boolean {
  return state !== null && state !== undefined && WORKING.has(state)
}

const TRANSCRIBING: ReadonlySet<RecorderLiveState> = new Set(['joining', 'waiting', 'recording'])

/** Whether more transcript lines are expected. */
export function botLinesExpected(state: RecorderLiveState | null | undefined): boolean {
  return state !== null && state !== undefined && TRANSCRIBING.has(state)
}

/** What the agents extract from a call. */
export const CALL_SECTIONS = ['summary', 'actionItems', 'decisions', 'blockers', 'questions'] as const
