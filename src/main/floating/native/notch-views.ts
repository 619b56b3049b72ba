// What the native helper is given to draw.

import { CARD_COPY, guestsLine, reminderWhen, type ShownCard } from '../../../bridge/meetings/meeting-card'
import { callAppLabel, callName } from '../../../bridge/recorder/call-name'
import { type LiveCall, type LiveLine, lastLinesOf, speakersOf } from '../../../bridge/recorder/live-call'
import type { RecorderMeeting, RecorderState } from '../../../bridge/recorder/recorder-state'
import { localTime } from '../../../bridge/time/local-time'

/**
 * Cuts the list that speakersOf returns, so a call with six speakers sends the first four of them.
 */
const NOTCH_SPEAKERS = 4

type CallFacts = {
  readonly platform: RecorderMeeting['app']
  readonly app: string | null
  readonly title: string
  readonly notice: string | null
}

export type NotchView =
  | { readonly kind: 'hidden' | 'ended' }
  | (CallFacts & { readonly kind: 'detected'; readonly busy: boolean })
  | (CallFacts & {
      readonly kind: 'recording'
      /** Milliseconds since the epoch. */
      readonly startedAt: number
      readonly paused: boolean
      readonly stopping: boolean
      readonly speakers: readonly string[]
      /**
       * 'none' when the recording state says there is no live text, even if lines were found.
       * Otherwise 'waiting' until there is at least one line, then 'lines'.
       */
      readonly note: 'none' | 'waiting' | 'lines'
      readonly lines: readonly Pick<LiveLine, 'id' | 'speaker' | 'text'>[]
    })
  | ReturnType<typeof reminderViewOf>

/**
 * Every status other than the three handled here gives 'hidden'. Neither 'ended' nor a reminder
 * ever comes from this function.
 */
export function notchViewOf(state: RecorderState, live: LiveCall | null, notice: string | null = null): NotchView {
  if (state.status === 'call-detected' || state.status === 'preparing') {
    // Both statuses share one view and differ only in `busy`, which is true while preparing.
    return { kind: 'detected', ...callFacts(state.meeting, notice), busy: state.status === 'preparing' }
  }
  if (state.status !== 'recording') return { kind: 'hidden' }
  const { meeting, paused, stopping } = state
  // Picks three fields by name, so that anything else a line holds stays out of the JSON sent to
  // the helper.
  const lines = lastLinesOf(live, meeting.id).map(({ id, speaker, text }) => ({ id, speaker, text }))
  // The live call can be null or belong to another meeting. Its speakers must not appear under
  // this title, so the list is then empty.
  const transcript = live?.meetingId === meeting.id ? live.transcript : []
  return {
    kind: 'recording',
    ...callFacts(meeting, notice),
    startedAt: Date.parse(state.startedAt),
    paused,
    stopping,
    speakers: speakersOf(transcript.filter(({ text }) => text.trim())).slice(0, NOTCH_SPEAKERS),
    note: !state.live ? 'none' : lines.length > 0 ? 'lines' : 'waiting',
    lines,
  }
}

/** It carries every word that it shows. */
export function reminderViewOf(card: ShownCard, now: number, locale: string, notice: string | null) {
  // Only the look 'soon' offers a later reminder and names the guests. Any other look sends null
  // for both and takes the `joinNow` label.
  const { key, meeting, look, records } = card
  const isSoon = look === 'soon'
  return {
    kind: 'reminder' as const,
    key,
    platform: meeting.platform,
    title: meeting.title ?? CARD_COPY.untitled,
    when: reminderWhen(look, meeting.startsAt, now),
    guests: isSoon ? guestsLine(meeting.attendees.map(({ name }) => name)) : null,
    records: records ? CARD_COPY.records : null,
    join: isSoon ? CARD_COPY.join : CARD_COPY.joinNow,
    remind: isSoon ? CARD_COPY.remindAt(localTime(meeting.startsAt, locale)) : null,
    dismiss: CARD_COPY.dismiss,
    notice,
  }
}

function callFacts(meeting: RecorderMeeting, notice: string | null): CallFacts {
  return { platform: meeting.app, app: callAppLabel(meeting), title: callName(meeting), notice }
}
