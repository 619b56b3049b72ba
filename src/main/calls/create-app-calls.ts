import type { Backend } from '../backend/create-backend'
import { logger } from '../backend/logger'
import { createCalls } from './create-calls'

const CHANGING_ROUTES = new Set([
  'add-call-members',
  'approve',
  'bot-pause',
  'bot-resume',
  'bot-stop',
  'delete-call',
  'push-todos',
  'reject',
  'remove-call-member',
  'set-client',
  'set-tag',
  'share-call-with-team',
])

export function createAppCalls({ createRequests, storageOrigin, vemraOrigin, photos }: Backend) {
  const log = logger.create('calls')
  const requests = createRequests({ log, changingRoutes: CHANGING_ROUTES })
  return createCalls({ requests, storageOrigin, vemraOrigin, photos, log })
}
