import { counted } from '../counted'
import { minutesSince, minutesUntil, startsWhen } from './meeting-times'
import type { UpcomingMeeting } from './upcoming-meeting'

/** Ahead of the meeting's start, or from the start on. */
export type CardLook = 'soon' | 'now'
export type CardPlace = 'waiting' | 'card' | 'notch'

export type ShownCard = {
  readonly status: 'shown'
  /** Names the reminder. Every press sends it back. */
  readonly key: string
  readonly meeting: UpcomingMeeting
  readonly look: CardLook
  /** The call recorder works, so the call can be recorded. */
  readonly records: boolean
  readonly place: CardPlace
}
export type MeetingCardState = { readonly status: 'none' } | ShownCard

/** `stale`: the press was meant for a card that no longer shows. */
export type CardAnswer = { readonly status: 'ok' | 'stale' }

export const CARD_COPY = {
  untitled: 'Untitled meeting',
  startingNow: 'Starting now',
  dismiss: 'Dismiss',
  records: 'Vemra will record this call',
  join: 'Join',
  joinNow: 'Join now',
  closesOnJoin: 'This closes when you join',
  stale: 'This reminder is out of date.',
  loadFailed: "Couldn't load this reminder.",
  tryAgain: 'Try again',
  inMinutes: (minutes: number) => `In ${minutes} min`,
  startedAgo: (minutes: number) => `Started ${minutes} min ago`,
  remindAt: (time: string) => `Remind me at ${time}`,
}

export const PRESS_FAILED_COPY = {
  join: "Couldn't open the meeting. Join it from your calendar.",
  remindAtStart: "Couldn't put this reminder off. Try again.",
  dismiss: "Couldn't dismiss this reminder. Try again.",
}

const NAMES_SHOWN = 2

export function cardBadge(look: CardLook, startsAt: string, now: number): string {
  if (Date.parse(startsAt) > now) {
    return look === 'soon' ? CARD_COPY.inMinutes(minutesUntil(startsAt, now)) : CARD_COPY.startingNow
  }
  const minutes = minutesSince(startsAt, now)
  return minutes < 1 ? CARD_COPY.startingNow : CARD_COPY.startedAgo(minutes)
}

/** The notch has no badge, so it says in full when a coming meeting starts. */
export function reminderWhen(look: CardLook, startsAt: string, now: number): string {
  return look === 'soon' ? startsWhen(startsAt, now) : cardBadge(look, startsAt, now)
}

/** "Noor, Idris and 3 more". Null stands for a guest without a name. */
export function guestsLine(names: readonly (string | null)[]): string | null {
  if (names.length === 0) return null
  const shown = names.flatMap((name) => firstName(name ?? '') || []).slice(0, NAMES_SHOWN)
  const rest = names.length - shown.length
  if (shown.length === 0) return counted(rest, 'guest')
  return rest > 0 ? `${shown.join(', ')} and ${rest} more` : shown.join(' and ')
}

function firstName(name: string): string {
  return name.trim().split(/\s/, 1)[0] ?? ''
}
