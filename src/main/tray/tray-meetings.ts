// What the tray says about the meetings at a moment, and when that next changes. Moments are in milliseconds.

import { CARD_COPY } from '../../bridge/meetings/meeting-card'
import {
  endOfToday,
  endOfTomorrow,
  isInProgress,
  minutesUntil,
  startsWhenShort,
} from '../../bridge/meetings/meeting-times'
import { MEETING_APP_LABELS, type UpcomingMeeting } from '../../bridge/meetings/upcoming-meeting'
import { localTime } from '../../bridge/time/local-time'
import { MINUTE_MS } from '../../bridge/time/time-units'
import { LONGEST_WAIT_MS } from '../backend/longest-wait'

export const MENU_NAME_MAX = 40
/** A Mac hides a menu bar item that doesn't fit. */
const BAR_NAME_MAX = 20
const TODAY_MAX = 5
const TOMORROW_MAX = 3

type Meetings = readonly UpcomingMeeting[]
export type MeetingRow = { readonly meetingId: string; readonly startsAt: string; readonly label: string }
export type MeetingPart = {
  readonly focus: { readonly meetingId: string; readonly name: string; readonly line: string } | null
  readonly today: readonly MeetingRow[]
  readonly more: number
  readonly tomorrow: readonly MeetingRow[]
  readonly moreTomorrow: number
}

const startOf = (meeting: UpcomingMeeting) => Date.parse(meeting.startsAt)
const endOf = (meeting: UpcomingMeeting) => Math.max(startOf(meeting), Date.parse(meeting.endsAt))
const minutesLeft = (meeting: UpcomingMeeting, now: number) => Math.ceil((endOf(meeting) - now) / MINUTE_MS)
const nameOf = (meeting: UpcomingMeeting, max = MENU_NAME_MAX) => cutTo(meeting.title ?? CARD_COPY.untitled, max)

/** `meetings` are sorted by start. Null when none is left today or tomorrow. */
export function trayMeetingPart(meetings: Meetings, now: number, systemLocale: string): MeetingPart | null {
  const [locale] = systemLocale.split('@') // A Mac adds a region or calendar that `Intl` refuses: "en-US@rg=dezzzz".
  const midnight = endOfToday(new Date(now)).getTime()
  const nextMidnight = endOfTomorrow(new Date(now)).getTime()
  const today = meetings.filter((meeting) => endOf(meeting) > now && startOf(meeting) < midnight)
  const tomorrow = meetings.filter((meeting) => startOf(meeting) >= midnight && startOf(meeting) < nextMidnight)
  if (today.length + tomorrow.length === 0) return null

  const rowOf = (meeting: UpcomingMeeting): MeetingRow => {
    const time = isInProgress(meeting, now) ? 'Now' : localTime(meeting.startsAt, locale)
    return { meetingId: meeting.id, startsAt: meeting.startsAt, label: `${time}  ${nameOf(meeting)}` }
  }
  const focus = meetingInFocus(meetings, now)
  return {
    focus: focus && { meetingId: focus.id, name: nameOf(focus), line: focusLine(focus, now) },
    today: today.slice(0, TODAY_MAX).map(rowOf),
    more: Math.max(0, today.length - TODAY_MAX),
    tomorrow: tomorrow.slice(0, TOMORROW_MAX).map(rowOf),
    moreTomorrow: Math.max(0, tomorrow.length - TOMORROW_MAX),
  }
}

/** The text beside the icon in a Mac's menu bar, or in the tooltip elsewhere. Empty without a meeting in focus. */
export function trayMeetingText(meetings: Meetings, now: number): string {
  const focus = meetingInFocus(meetings, now)
  if (!focus) return ''
  const when = isInProgress(focus, now) ? `${minutesLeft(focus, now)} min left` : startsWhenShort(focus.startsAt, now)
  return `${nameOf(focus, BAR_NAME_MAX)} · ${when}`
}

/** The running meeting that started last, or else the next one within the hour. */
function meetingInFocus(meetings: Meetings, now: number): UpcomingMeeting | null {
  const running = meetings.filter((meeting) => isInProgress(meeting, now)).sort((a, b) => startOf(b) - startOf(a))
  const next = meetings.find((meeting) => startOf(meeting) > now && startsWhenShort(meeting.startsAt, now) !== null)
  return running[0] ?? next ?? null
}

function focusLine(meeting: UpcomingMeeting, now: number): string {
  const when = isInProgress(meeting, now)
    ? `Ending in ${minutesLeft(meeting, now)} min`
    : `Starting ${startsWhenShort(meeting.startsAt, now)}`
  return `${when} · ${MEETING_APP_LABELS[meeting.platform]}`
}

/** The wait until the next repaint, or null when nothing can change by itself. */
export function trayTickDelay(meetings: Meetings, now: number): number | null {
  const changeAt = nextTrayMeetingChangeAt(meetings, now)
  return changeAt === null ? null : Math.min(changeAt - now, LONGEST_WAIT_MS)
}

function nextTrayMeetingChangeAt(meetings: Meetings, now: number): number | null {
  const left = meetings.filter((meeting) => endOf(meeting) > now)
  if (left.length === 0) return null
  const moments = left.flatMap((meeting) => [startOf(meeting), endOf(meeting), nextMinuteStep(meeting, now)])
  return Math.min(endOfToday(new Date(now)).getTime(), ...moments.filter((moment) => moment > now))
}

function nextMinuteStep(meeting: UpcomingMeeting, now: number): number {
  if (isInProgress(meeting, now)) return endOf(meeting) - (minutesLeft(meeting, now) - 1) * MINUTE_MS
  // The minutes until a start are rounded, so they step just after each half minute. They first show at 59.
  const minutes = Math.min(minutesUntil(meeting.startsAt, now), 60)
  return minutes === 1 ? startOf(meeting) : startOf(meeting) - (minutes - 0.5) * MINUTE_MS + 1
}

/** One line of at most `max` characters. */
export function cutTo(text: string, max: number): string {
  const characters = [...text.replace(/[\s\p{Cc}]+/gu, ' ')]
  if (characters.length <= max) return characters.join('')
  const start = characters.slice(0, max - 1).join('')
  return `${start.trimEnd()}…`
}
