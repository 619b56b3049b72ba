/*
 * Turns the unchecked entries of a list reply into typed rows, notices and projects. Items and
 * notices are read in two steps: first the kind alone, so that an unknown one can be skipped, then
 * the full schema for that kind, where a misfit throws and ends the whole read. Optional extras
 * are treated more mildly: bad details become null and bad projects are dropped. The reader keeps
 * no state between calls; it relies on the given log and link function.
 */
import { type ZodType, z } from 'zod'
import { personName } from '../../bridge/account/person-name'
import { inboxCalendarDay } from '../../bridge/inbox/inbox-calendar-day'
import {
  CORTEX_FILING_ACTION,
  INBOX_CANNOT_DECIDE_REASONS,
  INBOX_DECISION_STATUSES,
  INBOX_ITEM_KINDS,
  INBOX_NOTICE_KINDS,
  type InboxDetails,
  type InboxItemKind,
  type InboxNotice,
  type InboxProject,
  type InboxRow,
} from '../../bridge/inbox/inbox-list'
import type { Log } from '../backend/logger'
import { decisionAbout } from './decision-about'
import { loggable, optionalText, UnreadableInbox } from './inbox-requests'

export const assigneeSchema = z.object({ name: personName, avatarUrl: optionalText })

const kindSchema = z.object({ kind: z.string() })
const noticeSchema = z.object({ id: z.string().min(1), title: optionalText, createdAt: z.string() })
/**
 * `details` is left unchecked, so that a bad value there can't fail the item; `detailsOf` judges
 * it later.
 */
const commonSchema = noticeSchema.extend({
  summary: optionalText,
  isUrgent: z.boolean(),
  canDecide: z.boolean(),
  cannotDecideReason: optionalText,
  cannotDecideSentence: optionalText,
  agent: z.object({ name: z.string(), avatarUrl: optionalText }).nullish(),
  assignee: assigneeSchema.nullish(),
  projectId: optionalText,
  projectName: optionalText,
  details: z.unknown().optional(),
})
const itemOf = <Kind extends InboxItemKind, Detail extends z.ZodRawShape>(kind: Kind, detail: Detail) =>
  commonSchema.extend({ kind: z.literal(kind), detail: z.object(detail) })
/**
 * A call has no `detail`. In a decision, the fields with `catch(null)` fall back to null on a bad
 * value, whereas a missing `status` fails the item.
 */
const itemSchema = z.discriminatedUnion('kind', [
  itemOf('decision', {
    status: z.string(),
    actionType: optionalText,
    revertStatus: optionalText,
    payloadAfter: z.record(z.string(), z.unknown()).nullable().catch(null),
    taskDestination: optionalText.catch(null),
    productName: optionalText.catch(null),
  }),
  itemOf('question', { threadId: optionalText }),
  itemOf('knowledge', { folderId: optionalText, folderName: optionalText }),
  itemOf('review', { presentationId: optionalText }),
  commonSchema.extend({ kind: z.literal('call') }),
])
type Item = z.infer<typeof itemSchema>

const sendSchema = z.object({ to: optionalText, subject: optionalText, when: optionalText, body: z.string() })
/**
 * Kinds without a schema here, knowledge and review, get null details. Each transform adds the
 * kind, which lets later code tell the shapes apart.
 */
const DETAILS_SCHEMAS: { readonly [Kind in InboxItemKind]?: ZodType<InboxDetails> } = {
  decision: z
    .object({ where: optionalText, send: sendSchema.nullable().default(null) })
    .transform((details) => ({ kind: 'decision' as const, ...details })),
  question: z
    .object({ options: z.string().array() })
    .transform((details) => ({ kind: 'question' as const, ...details })),
  call: z
    .object({
      participants: z.string().array(),
      startedAt: optionalText,
      durationMs: z.number().nullable().default(null),
    })
    .transform((details) => ({ kind: 'call' as const, ...details })),
}

const projectSchema = z.object({
  id: z.string().min(1),
  name: z.string(),
  tag: optionalText,
  startDate: optionalText,
  color: optionalText,
})

export type RowReader = ReturnType<typeof createRowReader>

/** Reads the entries of a list reply. A newer server's unknown words are logged and skipped; a misfit throws. */
export function createRowReader(log: Log, linkOf: (path: string) => string | null) {
  // Returns the word if the list has it, or else logs it and returns null. The word passes through
  // `loggable` first, since it may be free text from a person: the tests see a sentence logged as
  // `<unreadable>`.
  function known<Word extends string>(words: readonly Word[], word: unknown, event: string, key: string): Word | null {
    const found = words.find((candidate) => candidate === word)
    if (!found) log.warn(event, { [key]: loggable(word) })
    return found ?? null
  }

  // Logs which part and kind failed but not the entry itself, which may hold private text. The
  // throw leaves the caller's loop, so a single misfit costs the whole list.
  function fitted<Value>(schema: ZodType<Value>, entry: unknown, context: { part: string; kind?: string }): Value {
    const parsed = schema.safeParse(entry)
    if (parsed.success) return parsed.data
    log.error('inbox.unexpected_reply', context)
    throw new UnreadableInbox()
  }

  function rowOf(item: Item): InboxRow {
    const { kind, id, title, createdAt, summary, cannotDecideSentence, projectId, projectName, assignee } = item
    // Null means that the server gave no reason, and isn't logged. An unknown word is logged and
    // gives null too, so later steps look at the raw field to tell the two apart.
    const reason =
      item.cannotDecideReason === null
        ? null
        : known(INBOX_CANNOT_DECIDE_REASONS, item.cannotDecideReason, 'inbox.unknown_reason', 'reason')
    const decision = item.kind === 'decision' ? item.detail : null
    // An unknown status counts as `completed`, so `new_status` yields a finished decision rather
    // than an open one. Other kinds have a null status.
    const status =
      decision && (known(INBOX_DECISION_STATUSES, decision.status, 'inbox.unknown_status', 'status') ?? 'completed')
    // Tests the raw reason, not the recognised one, so that a word this app doesn't know still
    // blocks deciding. With `canDecide: true` and `new_reason`, the row gets false and the reason
    // `unknown`. Kinds other than decisions can't be decided, whatever the server says.
    const canDecide = decision !== null && item.canDecide && item.cannotDecideReason === null
    // The filing mark needs both the applied status and the matching action type; `undone` then
    // follows from whether a revert status is present.
    const isFiling = status === 'applied' && decision?.actionType?.trim() === CORTEX_FILING_ACTION
    const folder = item.kind === 'knowledge' ? item.detail : null
    const details = detailsOf(item)
    const path = itemPath(item)
    return {
      ...{ kind, id, title, createdAt, summary, canDecide, cannotDecideSentence, status, details },
      agentName: item.agent?.name ?? null,
      avatarKey: null,
      folder: folder?.folderId ? { id: folder.folderId, name: folder.folderName ?? '' } : null,
      urgent: item.isUrgent,
      cannotDecideReason: canDecide ? null : (reason ?? 'unknown'),
      needsAccountChoice: status === 'needs_account_choice',
      webLink: path && linkOf(path),
      project: projectId && projectName ? { id: projectId, name: projectName } : null,
      about: decision && decisionAbout(title, decision, details),
      ...(assignee !== undefined && { assignee: assignee && { name: assignee.name, avatarKey: null } }),
      ...(isFiling && { filing: { undone: decision.revertStatus !== null } }),
    }
  }

  return {
    /** The rows still lack their picture keys, which follow from the two addresses. */
    items: (entries: readonly unknown[]) =>
      entries.flatMap((entry) => {
        // Reading the kind first is what makes skipping possible: the full schema would reject an
        // unknown kind and throw.
        const word = fitted(kindSchema, entry, { part: 'item' }).kind
        const kind = known(INBOX_ITEM_KINDS, word, 'inbox.unknown_item_kind', 'kind')
        if (!kind) return []
        const item = fitted(itemSchema, entry, { part: 'item', kind })
        // The addresses travel beside the row, not in it, so that the caller can swap them for
        // picture keys.
        return { row: rowOf(item), agentUrl: item.agent?.avatarUrl, assigneeUrl: item.assignee?.avatarUrl }
      }),

    notices: (entries: readonly unknown[]): InboxNotice[] =>
      entries.flatMap((entry) => {
        const word = fitted(kindSchema, entry, { part: 'notice' }).kind
        const kind = known(INBOX_NOTICE_KINDS, word, 'inbox.unknown_notice_kind', 'kind')
        if (!kind) return []
        const notice = fitted(noticeSchema, entry, { part: 'notice', kind })
        // The kind serves as the query key, followed by the notice's id as its value. The schema
        // strips fields it doesn't name, so nothing else from the entry is passed on.
        return { kind, ...notice, webLink: linkOf(withQuery('/inbox', kind, notice.id)) }
      }),

    // Unknown words are logged and left out; a repeated known word stays repeated.
    unavailable: (words: readonly unknown[]) =>
      words.flatMap((word) => known(INBOX_NOTICE_KINDS, word, 'inbox.unknown_unavailable_kind', 'kind') ?? []),

    // Unlike items, a project that doesn't fit is dropped instead of throwing, and a null list
    // gives an empty one. Order follows the reply.
    projects(entries: readonly unknown[] | null | undefined): InboxProject[] {
      const projects = new Map<string, InboxProject>()
      for (const entry of entries ?? []) {
        const { data } = projectSchema.safeParse(entry)
        // The first valid entry of an id wins. An invalid one doesn't claim its id, so a later
        // valid entry can still take it.
        if (!data || projects.has(data.id)) continue
        const { startDate, ...project } = data
        // The first ten characters are the day: `2024-02-29T00:00:00Z` becomes `2024-02-29`. An
        // impossible day such as `2023-02-30` ends as null, and the project stays.
        projects.set(project.id, { ...project, since: inboxCalendarDay(startDate?.slice(0, 10) ?? null) })
      }
      const dropped = (entries?.length ?? 0) - projects.size
      if (dropped > 0) log.warn('inbox.projects_unreadable', { dropped })
      return [...projects.values()]
    },
  }
}

/** Details that don't fit are left out: the row is worth showing without them. */
function detailsOf({ kind, details }: Item): InboxDetails | null {
  // A kind without a schema ends the chain early, and a failed parse has no data; both give null.
  return DETAILS_SCHEMAS[kind]?.safeParse(details).data ?? null
}

/** The item's page in the web app. */
function itemPath(item: Item): string | null {
  // The id goes into the path as it is, so just letters, digits, underscores and hyphens pass.
  // `../settings` gives no link, as it would lead to another page.
  const under = (folder: string) => (/^[\w-]+$/.test(item.id) ? `${folder}/${item.id}` : null)
  switch (item.kind) {
    case 'decision':
      return under('/inbox/actions')
    case 'question':
      return withQuery('/chat', 'thread', item.detail.threadId)
    case 'knowledge':
      return '/inbox'
    case 'review':
      return withQuery('/inbox', 'presentationId', item.detail.presentationId)
    case 'call':
      return under('/cortex/calls')
  }
}

function withQuery(path: string, key: string, value: string | null): string {
  // Encodes the value, so `a&b` becomes `thread=a%26b` and can't start a second parameter. A null
  // or empty value leaves the plain path, which still opens the general page.
  return value ? `${path}?${new URLSearchParams({ [key]: value })}` : path
}
