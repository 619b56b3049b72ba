import { Notification } from 'electron'
import { logger } from '../backend/logger'

const log = logger.create('notifications')

/** System notifications with the app's name as their title. */
export const systemNotices = {
  isSupported: () => Notification.isSupported(),
  create(text: string) {
    const notification = new Notification({ title: 'Vemra', body: text, silent: false })
    return {
      onClick: (listener: () => void) => void notification.on('click', listener),
      /** Also called for a notice that the system could not show. */
      onClose(listener: () => void) {
        notification.on('close', listener)
        notification.on('failed', (_event, error) => {
          log.warn('notification.not_shown', { error })
          listener()
        })
      },
      show: () => notification.show(),
    }
  },
}
