/*
 * Wires the inbox into the running app by taking the backend's request maker, photos and shutdown
 * hook from the shell and passing them to `createInbox` as plain dependencies. Time, time zone and
 * timers are handed over the same way, so the inbox can be built with others in a test.
 */
import { localTimeZone } from '../../bridge/time/local-time'
import { startTimer } from '../../bridge/time/start-timer'
import type { KeptTexts } from '../backend/create-unsent-texts'
import { logger } from '../backend/logger'
import { createAvatars } from '../backend/pictures/create-avatars'
import { createVemraFiles } from '../backend/pictures/create-vemra-files'
import type { Shell } from '../shell/create-shell'
import { createInbox } from './create-inbox'

export function createAppInbox({ backend, quitHooks: { onShutdown } }: Shell, kept: KeptTexts) {
  const { createRequests, vemraOrigin, photos, fetch } = backend
  const log = logger.create('inbox')
  // Without an origin there is no API address to give, so `createAvatars` gets null in place of a
  // file source.
  const files = vemraOrigin ? createVemraFiles({ apiUrl: vemraOrigin, fetch, log }) : null
  return createInbox({
    createRequests,
    agentPictures: createAvatars({ files, photos, log }),
    photos,
    vemraOrigin,
    clock: { now: Date.now, timeZone: localTimeZone },
    unsent: { kept, startTimer, now: Date.now },
    onShutdown,
    log,
  })
}
