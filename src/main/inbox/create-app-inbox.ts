import { localTimeZone } from '../../bridge/time/local-time'
import type { Backend } from '../backend/create-backend'
import { logger } from '../backend/logger'
import { createAvatars } from '../backend/pictures/create-avatars'
import { createVemraFiles } from '../backend/pictures/create-vemra-files'
import { createInbox } from './create-inbox'

export function createAppInbox({ createRequests, vemraOrigin, photos, fetch }: Backend) {
  const log = logger.create('inbox')
  const files = vemraOrigin ? createVemraFiles({ apiUrl: vemraOrigin, fetch, log }) : null
  return createInbox({
    createRequests,
    agentPictures: createAvatars({ files, photos, log }),
    photos,
    vemraOrigin,
    clock: { now: Date.now, timeZone: localTimeZone },
    log,
  })
}
