import { CALL_SOURCE_LABELS, type CallSource } from '../calls/call-values'

export const MEETING_APP_LABELS = CALL_SOURCE_LABELS

/** A calendar meeting of today or tomorrow. Its link stays in the main process. Times are ISO strings. */
export type UpcomingMeeting = {
  readonly id: string
  readonly title: string | null
  readonly startsAt: string
  readonly endsAt: string
  readonly platform: CallSource
  readonly attendees: readonly { readonly name: string | null; readonly picture?: string }[]
}

export type MeetingsState =
  /** Sorted by start. */
  | { readonly status: 'on'; readonly meetings: readonly UpcomingMeeting[] }
  /** `off`: nobody is signed in. `not-configured`: this build has no product API. */
  | { readonly status: 'off' | 'not-configured' | 'checking' | 'unavailable' | 'needs-workspace' }
  /** `recorder-off`: the workspace doesn't record calls. */
  | { readonly status: 'recorder-off' | 'calendar-not-connected' | 'calendar-reconnect' }
