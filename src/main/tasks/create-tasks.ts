/*
 * Assembles the tasks service by spreading the calls of its parts into one flat object. The parts
 * get the same `requests` helper, so refusals are logged in one place and switching the service on
 * or off reaches them together. Those that show people or pictures also share the row reader and
 * the picture stores. The lists of changing routes that the parts export are merged into one set,
 * which decides how a refusal is named in the log.
 */
import type { Refused } from '../backend/api/api-answer'
import type { Requests, RequestsOptions } from '../backend/api/create-calls-requests'
import type { Log } from '../backend/logger'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
import type { TaskPictures } from '../backend/pictures/create-task-pictures'
import { createBriefMentions } from './briefs/create-brief-mentions'
import { createTaskBriefs } from './briefs/create-task-briefs'
import { CONNECTION_CHANGING_ROUTES, createTaskConnections } from './connections/create-task-connections'
import { createTaskShare, SHARE_CHANGING_ROUTES } from './connections/create-task-share'
import {
  ATTACHMENT_CHANGING_ROUTES,
  type AttachmentDeps,
  createTaskAttachments,
} from './conversation/create-task-attachments'
import { CONVERSATION_CHANGING_ROUTES, createTaskConversation } from './conversation/create-task-conversation'
import { createTaskDetail, DETAIL_CHANGING_ROUTES } from './detail/create-task-detail'
import { createTaskFields, FIELD_CHANGING_ROUTES } from './detail/create-task-fields'
import { createTaskHistory, HISTORY_CHANGING_ROUTES } from './detail/create-task-history'
import { createTaskSearch } from './detail/create-task-search'
import { createTaskPages } from './pages/create-task-pages'
import { createTaskRows } from './records/create-task-rows'
import { createTaskSavedFilters, SAVED_FILTER_CHANGING_ROUTES } from './saved/create-task-saved-filters'
import { createTaskSavedView, SAVED_VIEW_CHANGING_ROUTES } from './saved/create-task-saved-view'
import { createTimelineVersions, VERSION_CHANGING_ROUTES } from './saved/create-timeline-versions'
import { createSharingWrites, SHARING_CHANGING_ROUTES } from './structure/create-sharing-writes'
import { createSpaceTree } from './structure/create-space-tree'
import { createStructureWrites, STRUCTURE_CHANGING_ROUTES } from './structure/create-structure-writes'
import { createTaskMore } from './views/create-task-more'
import { createTaskViews } from './views/create-task-views'
import { BULK_CHANGING_ROUTES, createTaskBulk } from './writes/create-task-bulk'
import { createTaskWrites, WRITE_CHANGING_ROUTES } from './writes/create-task-writes'

// biome-ignore format: one line for each part that writes
const TASKS_CHANGING_ROUTES = new Set<string>([
  ...STRUCTURE_CHANGING_ROUTES,
  ...SHARING_CHANGING_ROUTES,
  ...WRITE_CHANGING_ROUTES,
  ...BULK_CHANGING_ROUTES,
  ...SAVED_VIEW_CHANGING_ROUTES,
  ...SAVED_FILTER_CHANGING_ROUTES,
  ...VERSION_CHANGING_ROUTES,
  ...DETAIL_CHANGING_ROUTES,
  ...FIELD_CHANGING_ROUTES,
  ...HISTORY_CHANGING_ROUTES,
  ...CONNECTION_CHANGING_ROUTES,
  ...SHARE_CHANGING_ROUTES,
  ...CONVERSATION_CHANGING_ROUTES,
  ...ATTACHMENT_CHANGING_ROUTES,
])

type Deps = {
  /**
   * A factory and not a ready helper, because the helper has to be given the `logRefusal` that is
   * defined below.
   */
  readonly createRequests: (options: RequestsOptions) => Requests
  /**
   * One store serves the rows, the detail and the conversation, so clearing it once empties it for
   * the three of them. Null means that no pictures are shown.
   */
  readonly pictures: TaskPictures | null
  readonly agentPictures: PeoplePhotos | null
  readonly attachments: AttachmentDeps
  readonly log: Log
}

/** The tasks service. It keeps nothing but pictures, and its parts share one request helper. */
export function createTasks({ createRequests, pictures, agentPictures, attachments, log }: Deps) {
  // Logs the route, status and code, and leaves the rest of the refusal out of the log.
  function logRefusal(route: string, { status, code }: Refused) {
    // `tasks-react` is in the conversation's list, so its refusal is logged as `tasks.not_saved`.
    // A route that no list names is logged as `tasks.not_read`, which is what would happen to a
    // new write left out of its part's list.
    log.warn(TASKS_CHANGING_ROUTES.has(route) ? 'tasks.not_saved' : 'tasks.not_read', { route, status, code })
  }
  const requests = createRequests({ log, subject: 'tasks', logRefusal })
  // Shared so that a task looks the same whether it comes from a view, a write or the detail.
  const rows = createTaskRows({ pictures, agentPictures, log })

  // The parts share one namespace. If two of them return a call of the same name, the later spread
  // silently replaces the earlier one, so names must be unique across the parts.
  return {
    ...createSpaceTree(requests),
    ...createStructureWrites({ requests, log }),
    ...createSharingWrites({ requests, log }),

    ...createTaskViews({ requests, rows }),
    ...createTaskMore({ requests, rows }),

    ...createTaskSavedView({ requests, log }),
    ...createTaskSavedFilters(requests),
    ...createTimelineVersions(requests),

    ...createTaskWrites({ requests, rows, log }),
    ...createTaskBulk(requests),

    ...createTaskDetail({ requests, pictures, rows, log }),
    ...createTaskFields(requests),
    ...createTaskHistory(requests),
    ...createTaskSearch(requests),
    ...createTaskConnections(requests),
    ...createTaskShare(requests),
    ...createTaskConversation({ requests, pictures, log }),
    ...createTaskAttachments({ requests, ...attachments, log }),

    ...createTaskBriefs({ requests, log }),
    ...createBriefMentions({ requests, agentPictures, log }),
    ...createTaskPages({ requests, log }),

    // Runs on both switching on and switching off. The pictures go first, so nothing kept from
    // before is left when the requests change state. It comes after the spreads, so no part can
    // replace it.
    setActive(active: boolean) {
      pictures?.clear()
      agentPictures?.clear()
      requests.setActive(active)
    },
  }
}
