import { join } from 'node:path'
import { createCallsRequests, type RequestsOptions } from './api/create-calls-requests'
import type { Fetch } from './api/create-net-fetch'
import { createVemraClient } from './api/create-vemra-client'
import type { AuthService } from './auth/auth-service'
import { type IsStorageAddress, isRecordingLink } from './links/is-recording-link'
import { logger } from './logger'
import { createPeoplePhotos } from './pictures/create-people-photos'
import { createStorageFiles } from './pictures/create-storage-files'
import { createWorkspaceChoice } from './workspace/create-workspace-choice'

export type Backend = ReturnType<typeof createBackend>

type Options = {
  readonly userData: string
  /** Null in a build that names no product API. */
  readonly vemraOrigin: string | null
  readonly storageOrigin: string | null
  readonly auth: AuthService
  readonly fetch: Fetch
}

/** What all services that talk to the platform share. There is one in the app. */
export function createBackend({ userData, vemraOrigin, storageOrigin, auth, fetch }: Options) {
  const picturesLog = logger.create('pictures')
  const isStorageAddress: IsStorageAddress = (address) => isRecordingLink(address, storageOrigin, { dev: false })
  const storage = createStorageFiles({ isStorageAddress, fetch, log: picturesLog })
  const vemra = vemraOrigin
    ? createVemraClient({ apiUrl: vemraOrigin, signIn: auth, fetch, log: logger.create('vemra') })
    : null
  const workspace = createWorkspaceChoice({
    filePath: join(userData, 'workspace.json'),
    log: logger.create('workspace'),
  })
  return {
    userData,
    vemraOrigin,
    storageOrigin,
    isStorageAddress,
    /** For what doesn't go through the API client, such as pictures and uploads. Never use the global one. */
    fetch,
    vemra,
    workspace,
    photos: createPeoplePhotos({ storage, isStorageAddress, log: picturesLog }),
    /** Each service has a request helper of its own. */
    createRequests: (options: RequestsOptions) => createCallsRequests({ vemra, workspace, ...options }),
  }
}
