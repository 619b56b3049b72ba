import { join } from 'node:path'
import { createVemraClient } from '../backend/api/create-vemra-client'
import type { AuthService } from '../backend/auth/auth-service'
import { logger } from '../backend/logger'
import { createPeoplePhotos } from '../backend/pictures/create-people-photos'
import { createStorageFiles } from '../backend/pictures/create-storage-files'
import { createWorkspaceChoice } from '../backend/workspace/create-workspace-choice'

type Options = {
  readonly userData: string
  /** Null in a build that names no product API. */
  readonly vemraOrigin: string | null
  readonly storageOrigin: string | null
  readonly auth: AuthService
}

/** What every service that asks the backend is built on. There is one of each in the app. */
export function connectBackend({ userData, vemraOrigin, storageOrigin, auth }: Options) {
  const log = logger.create('pictures')
  const storage = createStorageFiles({ storageOrigin, log })
  return {
    vemraOrigin,
    storageOrigin,
    vemra: vemraOrigin ? createVemraClient({ apiUrl: vemraOrigin, signIn: auth, log: logger.create('vemra') }) : null,
    workspace: createWorkspaceChoice({ filePath: join(userData, 'workspace.json'), log: logger.create('workspace') }),
    photos: createPeoplePhotos({ storage, storageOrigin, log }),
  }
}
