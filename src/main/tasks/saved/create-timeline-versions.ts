/*
 * Lists the versions of a timeline together with the changes behind them, gives a version a name,
 * and restores one. The calls depend on each other through sequence numbers: a listed version
 * carries `lastSeq`, and a restore sends the newest one back as `basedOnSeq`. Dates in the changes
 * are turned into calendar days while the reply is parsed, so callers never see the raw values.
 */
import { z } from 'zod'
import type { TimelineChange, TimelineVersion } from '../../../bridge/tasks/saved-views'
import type { TaskDays, TaskScope } from '../../../bridge/tasks/task-view'
import type { Refused } from '../../backend/api/api-answer'
import { askFields } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapActionRefusal, mapWorkspaceRefusal, missingRoute } from '../../backend/api/refusals'
import { calendarDay } from '../records/task-days'
import { textOrNull } from '../records/task-replies'
import { missingFeature } from '../task-refusals'
import { tasksPath } from '../tasks-path'
import { scopeQuery } from '../views/view-queries'

/**
 * These are the route names that the naming and restoring calls pass below, and both places have
 * to agree.
 */
export const VERSION_CHANGING_ROUTES = ['tasks-timeline-version-name', 'tasks-timeline-version-restore']

const VERSIONS_PATH = tasksPath('timeline-versions')

const versionSchema: z.ZodType<TimelineVersion> = z.object({
  id: z.string(),
  name: textOrNull,
  lastSeq: z.number(),
  at: z.string(),
  people: z.string().array(),
  restoredFromAt: textOrNull,
})
/**
 * `before` is left unknown so that a bad date reaches `readableChange` instead of failing the
 * reply.
 */
const changeSchema = z.object({
  seq: z.number(),
  taskId: z.string(),
  field: z.string(),
  before: z.unknown().optional(),
})
/**
 * Changes are dropped one at a time if their date can't be read. Versions get no such leniency:
 * one that doesn't match its schema fails the whole reply.
 */
const versionsSchema = z.object({
  versions: versionSchema.array(),
  changes: changeSchema.array().transform((changes) => changes.flatMap(readableChange)),
})
const namedSchema = z.object({ versionId: z.string(), name: textOrNull })
/** `changed` counts the tasks. */
const restoredSchema = z.object({ restored: z.boolean(), changed: z.number() })

export function createTimelineVersions(requests: Requests) {
  return {
    // Spreading null adds nothing, so without `days` the query holds only the scope.
    timelineVersions: (scope: TaskScope, days: TaskDays | null) =>
      askFields(requests, {
        route: 'tasks-timeline-versions',
        request: { method: 'GET', path: VERSIONS_PATH, query: { ...scopeQuery(scope), ...days } },
        reply: versionsSchema,
        refused: mapWorkspaceRefusal(requests, missingFeature),
      }),

    nameTimelineVersion: (scope: TaskScope, versionId: string, name: string) =>
      askFields(requests, {
        route: 'tasks-timeline-version-name',
        request: { method: 'PUT', path: `${VERSIONS_PATH}/name`, query: scopeQuery(scope), body: { versionId, name } },
        reply: namedSchema,
        refused: mapActionRefusal(requests, missingRoute),
      }),

    /** `basedOnSeq` is the `lastSeq` of the newest version that the page read. */
    restoreTimelineVersion(scope: TaskScope, versionId: string, basedOnSeq: number) {
      // A 409 in answer to this becomes `changed-since`, which tells the page that its list of
      // versions is out of date.
      const body = { versionId, basedOnSeq }
      return askFields(requests, {
        route: 'tasks-timeline-version-restore',
        request: { method: 'POST', path: `${VERSIONS_PATH}/restore`, query: scopeQuery(scope), body },
        reply: restoredSchema,
        refused: mapActionRefusal(requests, restoreRefusal),
      })
    },
  }
}

/**
 * Returns an array for `flatMap`: an empty one removes the change, and one with a single item
 * keeps it. A `before` of '2026-02-30T00:00:00Z' removes its change, since that day doesn't exist.
 */
function readableChange(change: z.infer<typeof changeSchema>): TimelineChange[] {
  const before = calendarDay(change.before)
  return before === 'unreadable' ? [] : [{ ...change, before }]
}

function restoreRefusal(refused: Refused) {
  if (refused.status === 409) return { status: 'changed-since' } as const
  // A 400 means that the timeline already matches the version, except with the code
  // `invalid_query`. Without that exception, a malformed request would be reported as `current`.
  if (refused.status === 400 && refused.code !== 'invalid_query') return { status: 'current' } as const
  return missingRoute(refused)
}
