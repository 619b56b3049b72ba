/*
 * Gathers what the tasks area adds to the platform into one object: its API routes, its storage
 * routes, a command, and the texts for its options. It has no logic of its own; each route maker
 * is called with the platform's state and returns a list that is spread into one flat array. A new
 * set of routes answers only once it is spread in here.
 */
import type { Domain } from '../domain'
import { automationRoutes } from './automations/automation-routes'
import { briefRoutes } from './briefs/brief-routes'
import { colleagueEditsBriefCommand } from './briefs/colleague-command'
import { mentionRoutes } from './briefs/mention-routes'
import { connectionRoutes } from './connections/connection-routes'
import { shareRoutes } from './connections/share-routes'
import { attachmentRoutes } from './conversation/attachment-routes'
import { commentRoutes } from './conversation/comment-routes'
import { taskStorageRoutes } from './conversation/task-storage'
import { detailRoutes } from './detail/detail-routes'
import { fieldRoutes } from './detail/field-routes'
import { historyRoutes } from './detail/history-routes'
import { lookupRoutes } from './detail/lookup-routes'
import { timeRoutes } from './detail/time-routes'
import { formRoutes } from './pages/form-routes'
import { overviewRoutes } from './pages/overview-routes'
import { recurringRoutes } from './pages/recurring-routes'
import { savedViewRoutes } from './pages/saved-view-routes'
import { tableRoutes } from './pages/table-routes'
import { archiveRoutes } from './structure/archive-routes'
import { guestRoutes } from './structure/guest-routes'
import { memberRoutes } from './structure/member-routes'
import { moveRoutes } from './structure/move-routes'
import { placeRoutes } from './structure/place-routes'
import { taskPictureRoutes } from './task-pictures'
import { savedRoutes } from './views/saved-routes'
import { versionRoutes } from './views/version-routes'
import { viewRoutes } from './views/view-routes'
import { workloadRoutes } from './workload/workload-routes'
import { bulkUpdateRoutes } from './writes/bulk-update-routes'
import { statusRoutes } from './writes/status-routes'
import { taskMoveRoutes } from './writes/task-move-routes'
import { taskRoutes } from './writes/task-routes'

/**
 * `satisfies` checks the object against `Domain` but keeps its own narrower type, so the exact
 * option names stay known to whoever imports it.
 */
export const tasksDomain = {
  // All of these get the same state. Routes that go through `taskStore` with it share one set of
  // records for each workspace, so a write by one shows in the next answer of another.
  productRoutes: (state) => [
    ...placeRoutes(state),
    ...moveRoutes(state),
    ...archiveRoutes(state),
    ...memberRoutes(state),
    ...guestRoutes(state),

    ...viewRoutes(state),
    ...savedRoutes(state),
    ...versionRoutes(state),

    ...taskRoutes(state),
    ...taskMoveRoutes(state),
    ...bulkUpdateRoutes(state),
    ...statusRoutes(state),

    ...detailRoutes(state),
    ...fieldRoutes(state),
    ...timeRoutes(state),
    ...historyRoutes(state),
    ...lookupRoutes(state),

    ...commentRoutes(state),
    ...attachmentRoutes(state),
    ...connectionRoutes(state),
    ...shareRoutes(state),

    ...briefRoutes(state),
    ...mentionRoutes(state),

    ...savedViewRoutes(state),
    ...formRoutes(state),
    ...recurringRoutes(state),
    ...tableRoutes(state),
    ...overviewRoutes(state),
    ...automationRoutes(state),
    ...workloadRoutes(state),
  ],
  commands: [colleagueEditsBriefCommand],
  // These stand apart from the product routes because `taskPictureUrl` puts the backend's address
  // before their path. The picture routes take no state, as both token and drawing follow from the
  // id.
  backendRoutes: (state) => [...taskPictureRoutes(), ...taskStorageRoutes(state)],
  options: {
    tasks: 'how many tasks the longest list has',
    comments: 'how many comments the task about the organ has',
    lists: 'adds a space with this many lists',
  },
} satisfies Domain
