import { createCallsRequests } from '../backend/create-calls-requests'
import type { VemraClient } from '../backend/create-vemra-client'
import type { WorkspaceChoiceStore } from '../backend/create-workspace-choice'
import { logger } from '../backend/logger'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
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
