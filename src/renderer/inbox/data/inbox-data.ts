// The views of the inbox, and the rows that a list holds.
import type { InboxListName, InboxListPage, InboxProject, InboxRow } from '../../../bridge/inbox/inbox-list'

const INBOX_PROJECT_COLOURS = 6
const PROJECT_PREFIX = 'project:'

export type InboxBox = 'inbox' | 'email' | 'my-work'
export type NamedView = 'needs-you' | 'mentions' | 'approvals' | 'from-agents' | 'completed'
export type InboxView = NamedView | `${typeof PROJECT_PREFIX}${string}`

/** A list's first page, with the rows, pictures and cursor of the pages after it. */
export type InboxData = InboxListPage
export type RowOrder = (one: InboxRow, other: InboxRow) => number
export type ViewProject = InboxProject & {
  /** Below `INBOX_PROJECT_COLOURS`. */
  readonly colour: number
  readonly count: number
}

export const projectView = (id: string): InboxView => `${PROJECT_PREFIX}${id}`
export const viewProject = (view: InboxView) =>
  view.startsWith(PROJECT_PREFIX) ? view.slice(PROJECT_PREFIX.length) : null
export const inboxListOf = (view: InboxView): InboxListName => (view === 'completed' ? 'completed' : 'pending')

export const rowKey = ({ kind, id }: { readonly kind: string; readonly id: string }) => `${kind}:${id}`

const newestFirst: RowOrder = (one, other) => (Date.parse(other.createdAt) || 0) - (Date.parse(one.createdAt) || 0)

/** The pending list's order: what is urgent, then the newest. */
const compareInboxRows: RowOrder = (one, other) => Number(other.urgent) - Number(one.urgent) || newestFirst(one, other)

export const inboxRowOrder = (list: InboxListName) => (list === 'pending' ? compareInboxRows : newestFirst)

export function firstInboxData(page: InboxListPage, order = compareInboxRows): InboxData {
  return mergeInboxPage({ ...page, rows: [] }, page, order)
}

export function mergeInboxPage(data: InboxData, page: InboxListPage, order = compareInboxRows): InboxData {
  const rows = new Map([...data.rows, ...page.rows].map((row) => [rowKey(row), row]))
  const avatars = { ...data.avatars, ...page.avatars }
  return { ...data, rows: [...rows.values()].sort(order), avatars, nextCursor: page.nextCursor }
}

/** Puts back those of `rows` that the pending list no longer has. */
export function withRowsBack(data: InboxData, rows: readonly InboxRow[]): InboxData {
  const missing = rows.filter(({ kind, id }) => !data.rows.some((row) => row.id === id && row.kind === kind))
  return missing.length === 0 ? data : { ...data, rows: [...data.rows, ...missing].sort(compareInboxRows) }
}

export function inboxViewRows(view: InboxView, { rows }: InboxData): readonly InboxRow[] {
  const projectId = viewProject(view)
  if (projectId !== null) return rows.filter(({ project }) => project?.id === projectId)
  if (view === 'approvals') return rows.filter(({ kind }) => kind === 'decision')
  if (view === 'from-agents') return rows.filter(({ kind }) => kind !== 'decision')
  return view === 'mentions' ? [] : rows
}

/** The server's projects or, when it names none, those of the rows. Their counts take only the rows that wait. */
export function inboxProjects({ projects, rows }: InboxData, waits: (row: InboxRow) => boolean): ViewProject[] {
  const ofRows = new Map(rows.flatMap(({ project }) => (project ? [[project.id, project]] : [])))
  const listed =
    projects.length > 0
      ? projects
      : [...ofRows.values()].map((one) => ({ ...one, tag: null, since: null, color: null }))
  return listed.map((project, index) => ({
    ...project,
    colour: index % INBOX_PROJECT_COLOURS,
    count: rows.filter((row) => row.project?.id === project.id && waits(row)).length,
  }))
}

export type ViewCounts = ReturnType<typeof inboxViewCounts>

/** What waits, as texts, with "+" where more wait than were read. Null where there is nothing to show. */
export function inboxViewCounts(
  { rows, notices, mentionsHasMore, nextCursor }: InboxData,
  waits: (row: InboxRow) => boolean,
) {
  const text = (count: number, hasMore: boolean) => (hasMore ? `${count}+` : count === 0 ? null : String(count))
  const waiting = rows.filter(waits)
  const approvals = waiting.filter(({ kind }) => kind === 'decision').length
  return {
    mentions: text(notices.length, mentionsHasMore),
    approvals: text(approvals, approvals > 0 && nextCursor !== null),
    fromAgents: text(waiting.length - approvals, false),
  }
}
