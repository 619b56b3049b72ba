import { logger } from '../../backend/logger'
import type { Shell } from '../../shell/create-shell'
import { createEmail } from './create-email'

export function createAppEmail({ backend, quitHooks: { onShutdown } }: Shell) {
  const { createRequests, workspace, vemraOrigin } = backend
  return createEmail({ createRequests, workspace, vemraOrigin, onShutdown, log: logger.create('email') })
}
