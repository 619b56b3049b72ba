import { meetingStore } from '../../../stand_in/platform/meetings/meetings-domain'
import type { Platform } from '../../../stand_in/platform/start-platform'
import type { RunningApp } from '../launch-app'

export type Meeting = Parameters<ReturnType<typeof meetingStore>['add']>[0]

export const inMinutes = (minutes: number) => Date.now() + minutes * 60_000

/** Adds a meeting to the calendar, and wakes the computer so that the app reads it. */
export async function addMeeting(app: RunningApp, platform: Platform, meeting: Meeting) {
  meetingStore(platform).add(meeting)
  await app.press('power', 'resume')
}
