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

/** Where the notetaker is, from its way into the meeting to the finished notes. */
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

/** While this holds, lists and pages look again by themselves. */
export function botStillWorking(state: RecorderLiveState | null | undefined): boolean {
  return state !== null && state !== undefined && WORKING.has(state)
}

const HEARING: ReadonlySet<RecorderLiveState> = new Set(['joining', 'waiting', 'recording'])

/** Whether more of what is said will still come. */
export function botLinesExpected(state: RecorderLiveState | null | undefined): boolean {
  return state !== null && state !== undefined && HEARING.has(state)
}

/** What the agents draw out of a call. */
export const CALL_SECTIONS = ['summary', 'actionItems', 'decisions', 'blockers', 'questions'] as const
