import { GENERIC_CALL_TITLES } from '../calls/call-display-title'
import { CALL_SOURCE_LABELS } from '../calls/call-values'
import type { RecorderMeeting } from './recorder-state'

/** The title, if somebody gave the call one. A meeting app's own placeholder doesn't count. */
export function givenTitle({ title }: RecorderMeeting): string | null {
  const trimmed = title?.trim()
  return trimmed && !GENERIC_CALL_TITLES.has(trimmed) ? trimmed : null
}

/** What every window and the tray call a call on this computer. */
export function callName(meeting: RecorderMeeting): string {
  const title = givenTitle(meeting)
  if (title) return title
  if (!meeting.app) return 'Untitled call'
  return meeting.app === 'slack' ? CALL_SOURCE_LABELS.slack : `${CALL_SOURCE_LABELS[meeting.app]} call`
}

export function callAppLabel({ app }: RecorderMeeting): string | null {
  return app && CALL_SOURCE_LABELS[app]
}
