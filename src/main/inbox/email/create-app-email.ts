import type { Backend } from '../../backend/create-backend'
import { logger } from '../../backend/logger'
import { createEmail } from './create-email'

const SHUTDOWN_LIMIT_MS = 3_000

export function createAppEmail({ createRequests, workspace, vemraOrigin }: Backend) {
  const email = createEmail({ createRequests, workspace, vemraOrigin, log: logger.create('email') })
  return { ...email, shutdown: () => email.settle(SHUTDOWN_LIMIT_MS) }
}
