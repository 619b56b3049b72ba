/*
 * Holds the agenda's words and the rules that choose among them by status and count. `MESSAGES` is
 * typed by exclusion, so a status added to `MeetingsView` doesn't compile until it has a message
 * or is excluded by name. The functions for the subtitle and the footer leave out a part whose
 * count is zero or unknown.
 */
import type { MeetingsState, UpcomingMeeting } from '../../../bridge/meetings/upcoming-meeting'
import { shortDay } from '../../shared/dates/local-labels'
import type { RemoteStateView } from '../../shared/reads/use-remote-state'

export type MeetingsView = RemoteStateView<MeetingsState>

export const AGENDA_COPY = {
  title: 'Agenda',
  untitled: 'Untitled meeting',
  none: 'No more meetings today.',
  nextLabel: 'Next meetings',
  next: 'Next',
  upNext: 'Up next',
  laterToday: 'Later today',
  timeline: 'The day, hour by hour',
  recorded: 'Recorded',
  fullDayLink: 'Full day',
  minimize: 'Minimize the agenda',
  fullDay: 'Show the full day',
  nextThree: 'Show the next three',
  backToNextThree: 'Back to the next three',
  sizeGroup: 'Agenda size',
  join: 'Join',
  joinCall: 'Join', // Speech input needs a button's words to be part of its name, "Join <title>".
  joining: 'Joining',
  joinFailed: "Couldn't open that meeting. Try again.",
  notetakerJoins: 'Notetaker joins',
  notetakerUnavailable: "This can't be chosen for a single meeting yet.",
  checking: 'Checking your calendar…',
  moreToday: (count: number) => `${count} more today`,
  recordedSoFar: (count: number) => `${count} recorded so far today`,
}

/** Why there are no meetings to show. */
export const MESSAGES: Readonly<
  Record<Exclude<MeetingsView['status'], 'on' | 'off' | 'loading' | 'checking'>, string>
> = {
  error: "Couldn't load your meetings.",
  unavailable: "Couldn't load your calendar. Vemra tries again by itself.",
  'not-configured': "This build of Vemra can't read a calendar.",
  'needs-workspace': 'Choose a workspace to see your meetings.',
  'recorder-off': "Meetings don't show here, because this workspace doesn't record calls.",
  'calendar-not-connected': 'Connect your calendar in Vemra on the web to see your meetings here.',
  'calendar-reconnect': 'Reconnect your calendar in Vemra on the web to see your meetings again.',
}

/**
 * Only a null or undefined title is replaced. An empty one stays empty.
 */
export const meetingTitle = ({ title }: UpcomingMeeting) => title ?? AGENDA_COPY.untitled

/** `count` is of the whole day or of what is left of it, and null while the meetings aren't known. */
export function agendaSubtitle(today: Date, count: number | null, isFullDay: boolean): string {
  // Zero and null both leave the day alone, so "0 left" is never shown.
  if (!count) return shortDay(today)
  return `${shortDay(today)} · ${count} ${isFullDay ? 'in all' : 'left'}`
}

/**
 * With 2 recorded and 3 more it gives "2 recorded · 3 more", with 0 and 3 "3 more today", and with
 * 2 and 0 "2 recorded so far today". Null means that there is nothing to say, and unknown
 * recordings count as none.
 */
export function agendaFooterText(recorded: number | null, more: number): string | null {
  if (!recorded) return more > 0 ? AGENDA_COPY.moreToday(more) : null
  return more > 0 ? `${recorded} recorded · ${more} more` : AGENDA_COPY.recordedSoFar(recorded)
}
