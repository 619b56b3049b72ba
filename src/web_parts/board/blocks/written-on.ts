import { mediumUtcDay } from '../../../renderer/shared/dates/utc-day'

/** "Written on Mar 5, 2026", or nothing for a text that is no instant. */
export function a2uiTextWrittenOnCaption(writtenAt: string | undefined): string | null {
  const day = writtenAt && mediumUtcDay(writtenAt)
  return day ? `Written on ${day}` : null
}
