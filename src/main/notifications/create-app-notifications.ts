import { shell } from 'electron'
import { logger } from '../backend/logger'
import { systemNotifications } from '../shell/system-notices'
import { createNotifications } from './create-notifications'

export function createAppNotifications() {
  return createNotifications({
    platform: process.platform,
    host: systemNotifications,
    // Not `openOutside`, which drops the systems' own schemes. The address is fixed: no page chooses it.
    openExternal: (address) => shell.openExternal(address),
    log: logger.create('notifications'),
  })
}
