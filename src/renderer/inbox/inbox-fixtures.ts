// Records for the inbox's tests.
import type { InboxItemKind, InboxListPage, InboxNotice, InboxRow } from '../../bridge/inbox/inbox-list'
import type { InboxTaskEntry } from '../../bridge/inbox/inbox-tasks'
import type { MyWorkTask, MyWorkView } from '../../bridge/inbox/my-work'

/**
 * One fixed instant for rows and mentions, so a row differs in age only when a test passes its own
 * `createdAt`.
 */
const CREATED_AT = '2026-03-05T09:00:00Z'

/** Its id is also its title. */
export function rowOf(kind: InboxItemKind, id: string, fields: Partial<InboxRow> = {}): InboxRow {
  // The last spread wins, so `fields` can replace any default, even one derived from `kind`.
  // `rowOf('decision', 'd1')` can be decided, while `rowOf('review', 'r1')` has `canDecide` false.
  return {
    ...{ kind, id, title: id, createdAt: CREATED_AT, agentName: 'Survey', urgent: false, needsAccountChoice: false },
    ...{ canDecide: kind === 'decision', cannotDecideReason: null, cannotDecideSentence: null, status: null },
    ...{ avatarKey: null, folder: null, webLink: null, project: null, summary: null, details: null, about: null },
    ...fields,
  }
}

export function mentionOf(id: string): InboxNotice {
  return { kind: 'mention', id, title: id, createdAt: CREATED_AT, webLink: null }
}

/**
 * Without `fields` the null cursor marks the page as the last one. `{ nextCursor: 'c1' }` makes it
 * one that has a next page.
 */
export function listOf(rows: readonly InboxRow[], fields: Partial<InboxListPage> = {}) {
  const rest = {
    notices: [],
    noticesUnavailable: [],
    mentionsHasMore: false,
    avatars: {},
    projects: [],
    inboxLink: null,
  }
  return { status: 'ok', page: { rows, nextCursor: null, ...rest, ...fields } } as const
}

/**
 * No ids give a list that was read and is empty, which isn't the same as a failed read.
 * `totalCount` follows the ids, so two ids give 2.
 */
export function tasksOf(...ids: string[]) {
  const rest = { spaceName: 'Studio', list: null, project: null, dueDay: null, status: null, priority: null }
  const tasks = ids.map((id): InboxTaskEntry => ({ id, title: id, canEdit: true, ...rest }))
  return { status: 'ok', tasks: { tasks, avatars: {}, totalCount: tasks.length, truncated: false } } as const
}

/**
 * The view is also the key of the single section, which stays even when it has no tasks.
 */
export function myWorkOf(view: MyWorkView, ...ids: string[]) {
  const tasks = ids.map(
    (id): MyWorkTask => ({
      ...{ id, title: id, priority: null, due: null, contextLabel: null, parentTaskId: null, assigneeName: null },
      ...{ spaceId: 's1', folderId: null, listId: 'l1', done: false, closed: false },
      status: { key: 'open', label: 'To do', tone: 'gray' },
    }),
  )
  const rest = { today: '2026-03-05', filter: null, glance: null, views: null, notice: null, empty: null }
  return { status: 'ok', myWork: { view, sections: [{ key: view, label: null, tone: null, tasks }], ...rest } } as const
}
