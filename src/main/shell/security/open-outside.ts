import { shell } from 'electron'
import { isSafeExternalUrl } from '../../../bridge/is-safe-external-url'
import { logger } from '../../backend/logger'

const log = logger.create('links')

/** The only way to open the system's browser or mail program. An unsafe address is dropped. */
export async function openOutside(url: string) {
  if (isSafeExternalUrl(url)) await shell.openExternal(url)
  else log.warn('link.refused')
}
