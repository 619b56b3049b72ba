import type { Backend } from '../backend/create-backend'
import { logger } from '../backend/logger'
import { createLinkPreviews } from './create-link-previews'

export function createAppChat({ createRequests }: Backend) {
  const log = logger.create('chat')
  const requests = createRequests({ log, subject: 'the chat' })
  return {
    ...createLinkPreviews({ requests, log, now: Date.now }),
    setActive: (active: boolean) => void requests.setActive(active),
  }
}
