/*
 * Wires the app's own client, workspace choice and photo loader to a running local platform, for
 * one person. The parts share one log, one `fetch` and one test for storage addresses, and the
 * caller gets these too. Logged events are kept in memory, so a test can read in `logged` what a
 * service reported.
 */
import { createCallsRequests, type RequestsOptions } from '../../src/main/backend/api/create-calls-requests'
import { createNetFetch } from '../../src/main/backend/api/create-net-fetch'
import { createVemraClient } from '../../src/main/backend/api/create-vemra-client'
import { waitFor } from '../../src/main/backend/api/send-once'
import { type IsStorageAddress, isRecordingLink } from '../../src/main/backend/links/is-recording-link'
import { createPeoplePhotos } from '../../src/main/backend/pictures/create-people-photos'
import { createStorageFiles } from '../../src/main/backend/pictures/create-storage-files'
import { createWorkspaceChoice } from '../../src/main/backend/workspace/create-workspace-choice'
import { net } from '../desktop/api/net'
import type { Person } from './company/people'
import type { Platform } from './start-platform'

/**
 * For tests of services: the dependencies that start-up passes to each service, signed in as this person.
 * The API client is the app's own, without the delay between retries.
 */
export function apiClientFor({ apiUrl, backendUrl, tokens }: Platform, person: Person) {
  const logged: string[] = []
  const write = (event: string, context = {}) => void logged.push(`${event} ${JSON.stringify(context)}`)
  const log = { debug: write, info: write, warn: write, error: write }
  // Issued once and given out for each request; only a refresh issues another.
  const token = tokens.issue(person, 'aal2')
  const fetch = createNetFetch(net)
  const isStorageAddress: IsStorageAddress = (address) => isRecordingLink(address, backendUrl, { dev: true })
  const vemra = createVemraClient({
    apiUrl,
    fetch,
    signIn: { getAccessToken: async () => token, refreshAccessToken: async () => tokens.issue(person, 'aal2') },
    log,
    // Without a signal this resolves at once, whatever `ms` is. With one, `waitFor` decides.
    wait: async (ms, signal) => signal && waitFor(ms, signal),
  })
  const workspace = createWorkspaceChoice({ filePath: null, log })
  return {
    log,
    fetch,
    logged,
    vemra,
    workspace,
    // The options are spread last, so a `vemra` or `workspace` among them would replace the shared
    // one.
    createRequests: (options: RequestsOptions) => createCallsRequests({ vemra, workspace, ...options }),
    isStorageAddress,
    photos: createPeoplePhotos({
      storage: createStorageFiles({ isStorageAddress, fetch, log }),
      isStorageAddress,
      log,
    }),
  }
}
