/*
 * Connects the e-mail area to the running app: requests, workspace and shutdown hook come from the
 * shell, while the kept texts are joined with the real timer and clock.
 */
import { startTimer } from '../../../bridge/time/start-timer'
import type { KeptTexts } from '../../backend/create-unsent-texts'
import { logger } from '../../backend/logger'
import type { Shell } from '../../shell/create-shell'
import { createEmail } from './create-email'

export function createAppEmail({ backend, quitHooks: { onShutdown } }: Shell, kept: KeptTexts) {
  const { createRequests, workspace, vemraOrigin } = backend
  const log = logger.create('email')
  const unsent = { kept, startTimer, now: Date.now }
  return createEmail({ createRequests, workspace, vemraOrigin, onShutdown, unsent, log })
}
