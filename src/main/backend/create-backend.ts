import { join } from 'node:path'
import { createCallsRequests, type RequestsOptions } from './api/create-calls-requests'
import type { Fetch } from './api/create-net-fetch'
import { createVemraClient } from './api/create-vemra-client'
import type { WorkUnderWay } from './api/create-work-under-way'
import type { AuthService } from './auth/auth-service'
import { type IsStorageAddress, isRecordingLink } from './links/is-recording-link'
import { logger } from './logger'
import { createPeoplePhotos } from './pictures/create-people-photos'
import { createStorageFiles } from './pictures/create-storage-files'
import type { OnShutdown } from './quit-hooks'
import { createWorkspaceChoice } from './workspace/create-workspace-choice'

export type Backend = ReturnType<typeof createBackend>

type Options = {
  readonly userData: string
  /** Null in a build that names no product API. */
  readonly vemraOrigin: string | null
  readonly storageOrigin: string | null
  readonly auth: AuthService
  readonly work: WorkUnderWay
  readonly onShutdown: OnShutdown
  readonly fetch: Fetch
}

/** What all services that talk to the platform share. There is one in the app. */
export function createBackend({ userData, vemraOrigin, storageOrigin, auth, work, onShutdown, fetch }: Options) {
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
  onShutdown(work.settled) // For every service: what it has begun to change is still sent.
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
    createRequests: (options: RequestsOptions) => createCallsRequests({ vemra, workspace, work, ...options }),
  }
}
