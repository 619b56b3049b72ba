import { createNetFetch } from '../../src/main/backend/api/create-net-fetch'
import { createVemraClient } from '../../src/main/backend/api/create-vemra-client'
import { waitFor } from '../../src/main/backend/api/send-once'
import { createPeoplePhotos } from '../../src/main/backend/pictures/create-people-photos'
import { createStorageFiles } from '../../src/main/backend/pictures/create-storage-files'
import { createWorkspaceChoice } from '../../src/main/backend/workspace/create-workspace-choice'
import { net } from '../desktop/net'
import type { Person } from './company/people'
import type { Platform } from './start-platform'

/**
 * For tests of services: what the app's start-up hands to each of them, for somebody who is signed in to this platform.
 * It is the app's own road, only in a hurry: it doesn't wait before it asks again.
 */
export function apiClientFor({ apiUrl, backendUrl: storageOrigin, tokens }: Platform, person: Person) {
  const logged: string[] = []
  const write = (event: string, context = {}) => void logged.push(`${event} ${JSON.stringify(context)}`)
  const log = { debug: write, info: write, warn: write, error: write }
  const token = tokens.issue(person, 'aal2')
  const fetch = createNetFetch(net)
  return {
    log,
    fetch,
    logged,
    vemra: createVemraClient({
      apiUrl,
      fetch,
      signIn: { getAccessToken: async () => token, refreshAccessToken: async () => tokens.issue(person, 'aal2') },
      log,
      wait: async (ms, signal) => signal && waitFor(ms, signal),
    }),
    workspace: createWorkspaceChoice({ filePath: null, log }),
    photos: createPeoplePhotos({ storage: createStorageFiles({ storageOrigin, fetch, log }), storageOrigin, log }),
  }
}
