import { shell } from 'electron'
import { isSafeExternalUrl } from '../../../bridge/is-safe-external-url'
import { logger } from '../../backend/logger'

const log = logger.create('links')

/** The one way out to the system's browser or mail program. An address that isn't safe is dropped. */
export async function openOutside(url: string) {
  if (isSafeExternalUrl(url)) await shell.openExternal(url)
  else log.warn('link.refused')
}
