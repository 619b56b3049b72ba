import { createCallsRequests } from '../backend/api/create-calls-requests'
import type { VemraClient } from '../backend/api/create-vemra-client'
import { logger } from '../backend/logger'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
import type { WorkspaceChoiceStore } from '../backend/workspace/create-workspace-choice'
import { createAccountSettings } from './create-account-settings'

type Deps = {
  readonly vemra: VemraClient | null
  readonly workspace: WorkspaceChoiceStore
  readonly photos: PeoplePhotos
}

export function createAppAccountSettings({ vemra, workspace, photos }: Deps) {
  const log = logger.create('account-settings')
  return createAccountSettings({
    requests: createCallsRequests({ vemra, workspace, log, subject: 'Settings' }),
    photos,
  })
}
