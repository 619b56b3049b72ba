import type { RecorderMeeting } from '../../../bridge/recorder/recorder-state'
import type { MeetingEvent } from '../engine/recording-engine'
import type { CallToRecord } from '../upload-answer'
import { createStoppedCalls } from './create-stopped-calls'

export type ReportedCall = CallToRecord & {
  /** When the engine first reported it, in milliseconds. */
  readonly noticedAt: number
}

/**
 * Why a call is neither offered nor started on its own.
 * `settled`: it was recorded, stopped, dismissed or skipped. `blocked`: it failed or waits for a workspace, which
 * the next sign-in may cure.
 */
export type PassedOver = 'settled' | 'blocked'

/** The calls that the engine reports now, in the order of their first report, and which of them are passed over. */
export function createReportedCalls(now: () => number) {
  const meetings = new Map<string, ReportedCall>()
  const passedOver = new Map<string, PassedOver>()
  const stopped = createStoppedCalls(now)
  /** The titles of the stopped calls, by window and by link: in one room, a call with another title is another call. */
  const stoppedTitles = new Map<string, string | null>()

  function rememberStopped({ meeting: { id, title }, link }: ReportedCall) {
    for (const key of [id, link]) if (key !== null) stoppedTitles.set(key, title)
  }

  function isStopped({ meeting: { id, title }, link }: ReportedCall): boolean {
    const isSame = (key: string | null) => key !== null && stoppedTitles.has(key) && stoppedTitles.get(key) === title
    return (isSame(id) || isSame(link)) && stopped.noticed(id, link)
  }

  return {
    get: (id: string) => meetings.get(id),
    firstWaiting: () => [...meetings.values()].find(({ meeting }) => !passedOver.has(meeting.id)),

    /** Later reports may leave out what earlier ones told. */
    report({ meeting, link, platform }: MeetingEvent): RecorderMeeting {
      const known = meetings.get(meeting.id)
      const call: ReportedCall = {
        meeting: { ...meeting, app: meeting.app ?? known?.meeting.app ?? null },
        link: link ?? known?.link ?? null,
        platform: platform ?? known?.platform ?? null,
        noticedAt: known?.noticedAt ?? now(),
      }
      meetings.set(meeting.id, call)
      // A call can be dismissed before its title is known.
      if (stoppedTitles.has(meeting.id) && passedOver.get(meeting.id) === 'settled') rememberStopped(call)
      else if (!passedOver.has(meeting.id) && isStopped(call)) passedOver.set(meeting.id, 'settled')
      return call.meeting
    },

    close(id: string) {
      meetings.delete(id)
      passedOver.delete(id)
      stopped.closed(id)
    },

    /** Only while the engine reports the call: a window id may be used again for the next one. */
    passOver(id: string, reason: PassedOver) {
      if (meetings.has(id)) passedOver.set(id, reason)
    },

    /** The person doesn't want this call recorded, even if its window closes and opens again. */
    decline(id: string) {
      const call = meetings.get(id)
      if (!call) return
      stopped.add(id, call.link)
      rememberStopped(call)
      // Another window may show the same call.
      for (const reported of meetings.values()) if (isStopped(reported)) passedOver.set(reported.meeting.id, 'settled')
    },

    reconsider: (id: string) => void passedOver.delete(id),

    reconsiderBlocked() {
      for (const [id, reason] of passedOver) if (reason === 'blocked') passedOver.delete(id)
    },

    clear() {
      meetings.clear()
      passedOver.clear()
      stopped.clear()
      stoppedTitles.clear()
    },
  }
}
