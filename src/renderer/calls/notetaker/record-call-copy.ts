/*
 * Holds the words for sending a notetaker by link: fixed texts, a message for each way a link can
 * be wrong, and two functions that work a title into a sentence.
 */
import type { MeetingLinkProblem } from '../../../bridge/calls/parse-meeting-link'

export const RECORD_CALL_COPY = {
  button: 'Send notetaker',
  linkLabel: 'Meeting link',
  linkPlaceholder: 'Paste a meeting link',
  linkHelp: 'A link to a Google Meet, Zoom or Microsoft Teams meeting.',
  notice: 'Everybody in the meeting sees the notetaker join.',
  submit: 'Send',
  submitting: 'Sending…',
  alreadyScheduled: 'The notetaker is already booked for this meeting.',
  openExisting: 'Open the call',
  alreadyRecording: 'The notetaker is already in this meeting.',
  notSent: 'The notetaker may not have been sent. Open Send notetaker to see why.',
  mayNotHaveSent: 'No answer came. The notetaker may be on its way: look at your calls before you send it again.',
  failed: "Couldn't send the notetaker. Try again.",
}

/**
 * Being a full Record, it stops compiling when MeetingLinkProblem gains a reason that has no
 * message here.
 */
export const MEETING_LINK_MESSAGES: Readonly<Record<MeetingLinkProblem, string>> = {
  unsupported_platform: "This isn't a Google Meet, Zoom or Microsoft Teams link.",
  missing_meeting_code: "This link doesn't name a meeting. Copy the whole link from the invitation.",
}

/**
 * A null or empty title gives "on its way to the meeting."; the title Standup gives "on its way to
 * “Standup”."
 */
export const recordCallStarted = (title: string | null) =>
  `The notetaker is on its way to ${title ? `“${title}”` : 'the meeting'}.`
export const fromCalendar = (title: string) => `In your calendar: ${title}`
