/*
 * Turns an upcoming meeting into a system notification. The text comes from the meeting's title
 * and start time, the click runs the caller's `join`, and a failure is logged and passed on
 * through `onReminderRefused`. The handlers are attached before `show`, so an early event isn't
 * missed.
 */
import { CARD_COPY } from '../../bridge/meetings/meeting-card'
import { startsWhen } from '../../bridge/meetings/meeting-times'
import type { UpcomingMeeting } from '../../bridge/meetings/upcoming-meeting'
import type { Log } from '../backend/logger'
import type { NotificationHost } from '../backend/notification-host'

type Deps = {
  readonly host: NotificationHost
  readonly recordsCalls: () => boolean
  readonly onReminderRefused: () => void
  readonly log: Log
  readonly now?: () => number
}

/** A reminder as a system notification, whose click joins the meeting. */
export function createReminderNotices({ host, recordsCalls, onReminderRefused, log, now = Date.now }: Deps) {
  // Lives as long as the returned function, so an unsupported system is logged once and not for
  // each meeting.
  let hasWarned = false

  return function notify(meeting: UpcomingMeeting, join: () => void) {
    if (!host.isSupported()) {
      if (!hasWarned) log.warn('meetings.notifications_unsupported')
      hasWarned = true
      return
    }
    const notice = host.create(reminderText(meeting, now(), recordsCalls()))
    notice.onClick(join)
    notice.onShow(() => log.info('meetings.reminded', { platform: meeting.platform, via: 'notification' }))
    notice.onFailed((error) => {
      log.warn('meetings.reminder_not_shown', { error })
      onReminderRefused()
    })
    notice.show()
  }
}

function reminderText({ title, startsAt }: UpcomingMeeting, now: number, records: boolean) {
  const body = `${startsWhen(startsAt, now)}. Click to join.`
  // Only a missing title gets the fallback text; `??` would let an empty one through.
  return { title: title ?? CARD_COPY.untitled, body: records ? `${body} ${CARD_COPY.records}.` : body }
}
