/*
 * Reads and replaces the layout that a place's list view is stored with. `saveListView` starts
 * with `savedListView` and compares the stored `updatedAt` with the one that the page worked from.
 * It sends the new layout only if they agree or no usable layout is stored. The replies to reading
 * and writing both pass through `savedOf`, which separates a usable layout from a missing or
 * unreadable one.
 */
import { z } from 'zod'
import { type SavedListView, type StoredListView, storedListViewSchema } from '../../../bridge/tasks/saved-views'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { askRoute } from '../../backend/api/ask-route'
import type { Requests } from '../../backend/api/create-calls-requests'
import { mapActionRefusal, mapWorkspaceRefusal, missingRoute } from '../../backend/api/refusals'
import type { Log } from '../../backend/logger'
import { textOrNull } from '../records/task-replies'
import { isInvalidBody } from '../task-refusals'
import { tasksPath } from '../tasks-path'
import { scopeQuery } from '../views/view-queries'

export const SAVED_VIEW_CHANGING_ROUTES = ['tasks-saved-view-save']

const SAVED_VIEW_PATH = tasksPath('saved-view')
/**
 * `view` stays unknown here, so a layout in a strange form doesn't fail the whole reply. `savedOf`
 * parses it in a step of its own.
 */
const reply = z.object({ view: z.unknown().optional(), updatedAt: textOrNull })

/** The one stored layout of a place's list view, which everybody shares. */
export function createTaskSavedView({ requests, log }: { readonly requests: Requests; readonly log: Log }) {
  // Null stands for no usable layout. A missing view or time is passed over silently, and only a
  // view that is there but doesn't parse is logged.
  function savedOf(route: string, { view, updatedAt }: z.infer<typeof reply>): SavedListView | null {
    if (view === null || view === undefined || updatedAt === null) return null
    const stored = storedListViewSchema.safeParse(view)
    if (stored.success) return { view: stored.data, updatedAt }
    log.warn('tasks.saved_view_unreadable', { route })
    return null
  }

  async function savedListView(scope: TaskScope) {
    const route = 'tasks-saved-view'
    const answer = await askRoute(requests, {
      route,
      request: { method: 'GET', path: SAVED_VIEW_PATH, query: scopeQuery(scope) },
      reply,
      refused: mapWorkspaceRefusal(requests, missingRoute),
    })
    // `ok` with `saved: null` is a regular answer: the call worked, but there is no layout to
    // apply.
    return answer.status === 'ok' ? ({ status: 'ok', saved: savedOf(route, answer.reply) } as const) : answer
  }

  /** `basedOn` is the `updatedAt` that the page read. The server has no such guard, so this reads before it writes. */
  async function saveListView(scope: TaskScope, view: StoredListView, basedOn: string | null) {
    const route = 'tasks-saved-view-save'
    const stored = await savedListView(scope)
    // A forbidden read is reported as a refused save. Other failures go back as they are, and in
    // both cases nothing is written.
    if (stored.status === 'forbidden') return { status: 'refused' } as const
    if (stored.status !== 'ok') return stored
    // The times are compared as texts for equality, not for which is later. If the page read 'A'
    // and the store now holds 'B', the caller gets the layout of 'B' along with the conflict.
    // Without a stored layout there is nothing to compare, and the write goes ahead.
    if (stored.saved && stored.saved.updatedAt !== basedOn) {
      log.info('tasks.saved_view_newer_kept', { route })
      return { status: 'conflict', saved: stored.saved } as const
    }
    const answer = await askRoute(requests, {
      route,
      request: { method: 'PUT', path: SAVED_VIEW_PATH, query: scopeQuery(scope), body: { view } },
      reply,
      refused: mapActionRefusal(requests, (refused) =>
        isInvalidBody(refused) ? { status: 'invalid' } : missingRoute(refused),
      ),
    })
    if (answer.status !== 'ok') return answer
    const saved = savedOf(route, answer.reply)
    // The caller needs the new `updatedAt` as the `basedOn` of its next save, so an answer without
    // a layout can't pass as success.
    if (!saved) throw new Error('Vemra saved a view and answered none')
    return { status: 'ok', saved } as const
  }

  return { savedListView, saveListView }
}
