import { createCallsRequests } from '../backend/api/create-calls-requests'
import type { Backend } from '../backend/create-backend'
import type { Log } from '../backend/logger'
import { createCortexCopies } from './create-cortex-copies'
import { createCortexIntake } from './create-cortex-intake'
import { createCortexPlaceWrites } from './create-cortex-place-writes'
import { createCortexReads } from './create-cortex-reads'
import { createCortexSearch } from './create-cortex-search'
import { createCortexWrites } from './create-cortex-writes'

export type Cortex = ReturnType<typeof createCortex>

const CHANGING_ROUTES = new Set([
  'cortex-category',
  'cortex-create-document',
  'cortex-create-folder',
  'cortex-delete',
  'cortex-delete-folder',
  'cortex-duplicate',
  'cortex-link',
  'cortex-move',
  'cortex-remove-from-place',
  'cortex-rename',
  'cortex-rename-folder',
  'cortex-upload',
])

type Deps = Pick<Backend, 'vemra' | 'workspace' | 'vemraOrigin' | 'storageOrigin' | 'fetch'> & {
  /** Allows an unencrypted storage on this machine. */
  readonly dev: boolean
  readonly log: Log
}

/** The knowledge base: its parts share one request helper, and pages see them as one flat record. */
export function createCortex({ vemra, workspace, vemraOrigin, storageOrigin, fetch, dev, log }: Deps) {
  const requests = createCallsRequests({ vemra, workspace, log, subject: 'cortex', changingRoutes: CHANGING_ROUTES })
  const { cancelAll: cancelSearches, ...search } = createCortexSearch({ requests, stream: vemra?.stream ?? null, log })
  return {
    ...createCortexReads({ requests, vemraOrigin }),
    ...createCortexWrites({ requests, log }),
    ...createCortexPlaceWrites({ requests, log }),
    ...createCortexCopies({ requests, log }),
    ...createCortexIntake({ requests, storageOrigin, dev, log, fetch }),
    ...search,

    setActive(active: boolean) {
      if (!active) cancelSearches('signed-out')
      requests.setActive(active)
    },
  }
}
