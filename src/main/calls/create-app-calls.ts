/*
 * Builds the services for calls, tags, playlists and the analyzer from one backend. Each gets
 * requests made with the same log name and the same set of changing routes, plus only those parts
 * of the backend that it needs.
 */
import type { Backend } from '../backend/create-backend'
import { logger } from '../backend/logger'
import { createCallAnalyzer } from './create-call-analyzer'
import { createCallTags } from './create-call-tags'
import { createCalls } from './create-calls'
import { createPlaylists } from './create-playlists'

/**
 * The strings must equal the `route` that a method passes with its request, such as `bot-pause` or
 * `delete-call`. Reads like `bot-live` and `client-options` stay out. A new method that changes
 * something needs its route added here.
 */
const CHANGING_ROUTES = new Set([
  'add-call-members',
  'add-to-playlist',
  'approve',
  'bot-pause',
  'bot-resume',
  'bot-stop',
  'create-playlist',
  'delete-call',
  'delete-playlist',
  'order-playlist',
  'push-todos',
  'record-call',
  'reject',
  'remove-call-member',
  'remove-from-playlist',
  'rename-playlist',
  'set-client',
  'set-tag',
  'share-call-with-team',
  'tag-create',
  'tag-delete',
  'tag-update',
  'tags-older',
])

export function createAppCalls({ createRequests, isStorageAddress, vemraOrigin, photos }: Backend) {
  const log = logger.create('calls')
  const requests = createRequests({ log, changingRoutes: CHANGING_ROUTES })
  return createCalls({ requests, isStorageAddress, vemraOrigin, photos, log })
}

export const createAppCallTags = (backend: Backend) => createCallTags(requestsOf(backend))

export const createAppPlaylists = (backend: Backend) =>
  createPlaylists({ requests: requestsOf(backend), photos: backend.photos })

export const createAppCallAnalyzer = (backend: Backend) =>
  createCallAnalyzer({ requests: requestsOf(backend), vemraOrigin: backend.vemraOrigin })

/**
 * One set serves every factory, so a route may be listed here although the service being built
 * never uses it.
 */
function requestsOf({ createRequests }: Backend) {
  return createRequests({ log: logger.create('calls'), changingRoutes: CHANGING_ROUTES })
}
