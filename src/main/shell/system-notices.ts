import { Notification } from 'electron'
import { logger } from '../backend/logger'
import type { NotificationHost } from '../backend/notification-host'

const log = logger.create('notifications')

/** A notification that is garbage collected no longer reports its click. */
const held = new Set<Notification>()

export const systemNotifications: NotificationHost = {
  isSupported: () => Notification.isSupported(),
  create({ title, body }) {
    const notification = new Notification({ title, body, silent: false })
    const release = () => held.delete(notification)
    notification.on('click', release).on('failed', release)
    // One that timed out has moved to the notification centre of Windows, where it can still be clicked.
    notification.on('close', ({ reason }) => reason !== 'timedOut' && release())
    return {
      onClick: (listener) => void notification.on('click', () => listener()),
      onShow: (listener) => void notification.on('show', () => listener()),
      onFailed: (listener) => void notification.on('failed', (_event, error) => listener(error)),
      onClose: (listener) => void notification.on('close', () => listener()),
      show() {
        held.add(notification)
        notification.show()
      },
    }
  },
}

/** System notifications with the app's name as their title. */
export const systemNotices = {
  isSupported: systemNotifications.isSupported,
  create(text: string) {
    const { onClick, onFailed, show } = systemNotifications.create({ title: 'Vemra', body: text })
    onFailed((error) => log.warn('notification.not_shown', { error }))
    return { onClick, show }
  },
}
