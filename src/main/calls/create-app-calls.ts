import { createCallsRequests } from '../backend/api/create-calls-requests'
import type { VemraClient } from '../backend/api/create-vemra-client'
import { logger } from '../backend/logger'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
import type { WorkspaceChoiceStore } from '../backend/workspace/create-workspace-choice'
import { createCalls } from './create-calls'

type Deps = {
  readonly vemra: VemraClient | null
  readonly workspace: WorkspaceChoiceStore
  readonly storageOrigin: string | null
  readonly vemraOrigin: string | null
  readonly photos: PeoplePhotos
}

export function createAppCalls({ vemra, workspace, ...deps }: Deps) {
  const log = logger.create('calls')
  return createCalls({ ...deps, log, requests: createCallsRequests({ vemra, workspace, log }) })
}
