// Records for the inbox's tests.
import type { InboxItemKind, InboxListPage, InboxNotice, InboxRow } from '../../bridge/inbox/inbox-list'
import type { InboxTaskEntry } from '../../bridge/inbox/inbox-tasks'

const CREATED_AT = '2026-03-05T09:00:00Z'

/** Its id is also its title. */
export function rowOf(kind: InboxItemKind, id: string, fields: Partial<InboxRow> = {}): InboxRow {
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

export function tasksOf(...ids: string[]) {
  const rest = { spaceName: 'Studio', list: null, project: null, dueDay: null, status: null, priority: null }
  const tasks = ids.map((id): InboxTaskEntry => ({ id, title: id, canEdit: true, ...rest }))
  return { status: 'ok', tasks: { tasks, avatars: {}, totalCount: tasks.length, truncated: false } } as const
}
