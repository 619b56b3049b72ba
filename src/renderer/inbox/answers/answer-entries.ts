// What is known of the answer to one question, and the pure rules over it.
import type { InboxRow } from '../../../bridge/inbox/inbox-list'
import { type InboxData, withRowsBack } from '../data/inbox-data'
import type { OutcomeMessage } from '../data/inbox-outcomes'

/** One visit to the inbox page, as the answers store sees it. */
export type InboxPageHandle = {
  readonly scope: string
  /** The pending list is on screen. */
  readonly isShown: () => boolean
  readonly readsStarted: () => number
  readonly reloadPending: () => void
  readonly pendingChanged: (after?: number) => void
  readonly row: (questionId: string) => InboxRow | null
}

export type InboxAnswerEntry = {
  readonly draft: string
  /** The answer box is open. */
  readonly open: boolean
  /** `own`: sent and awaited by this store, which learns the send's id later. */
  readonly sending: { readonly sendId: number | null; readonly own: boolean; readonly text: string } | null
  /** The text that reached the agent without clearing the question. Only it can be sent again. */
  readonly locked: string | null
  readonly outcome: {
    readonly message: OutcomeMessage | null
    /** The question is done with. */
    readonly closed: boolean
    readonly dim: boolean
    /** The visit during which it settled, and how many pending reads that had started. */
    readonly kept: { readonly page: InboxPageHandle; readonly until: number } | null
    /** Rises with every outcome. */
    readonly seq: number
  } | null
  readonly row: InboxRow | null
}

/** By `questionKey`. */
export type AnswerEntries = ReadonlyMap<string, InboxAnswerEntry>
export type InboxAnswerView = ReturnType<typeof inboxAnswerView>

export const EMPTY_ANSWER: InboxAnswerEntry = {
  draft: '',
  open: false,
  sending: null,
  locked: null,
  outcome: null,
  row: null,
}

/** Main names questions in lower case. */
export const questionKey = (row: InboxRow) => row.id.toLowerCase()

/** Its question's panel is open, with text in it. The question stays meanwhile, even if it has left the list. */
const isBeingWritten = ({ open, draft }: InboxAnswerEntry) => open && draft.trim() !== ''

function isAnswerKept({ outcome }: InboxAnswerEntry, page: InboxPageHandle, shownRead: number): boolean {
  return outcome?.kept?.page === page && shownRead <= outcome.kept.until
}

export function inboxAnswerView(entry: InboxAnswerEntry, page: InboxPageHandle, shownRead: number, ready: boolean) {
  const outcome = entry.outcome?.closed && !isAnswerKept(entry, page, shownRead) ? null : entry.outcome
  const closed = outcome?.closed ?? false
  return {
    open: entry.open && !closed,
    text: entry.sending?.text ?? entry.locked ?? entry.draft,
    sending: entry.sending !== null,
    locked: entry.locked !== null,
    /** Main has said which answers are on their way, so a send can't be a second one. */
    ready,
    message: outcome?.message ?? null,
    closed,
    dim: outcome?.dim ?? false,
    seq: outcome?.seq ?? 0,
  }
}

/** The entry, once main has said that an answer to its question is on its way. */
export function answerSendingLearned(
  entry: InboxAnswerEntry,
  sendId: number,
  text: string,
  row: InboxRow | null,
): InboxAnswerEntry {
  if (entry.sending?.own) return { ...entry, sending: { ...entry.sending, sendId: entry.sending.sendId ?? sendId } }
  const sending = { sendId, own: false, text }
  return { ...entry, open: true, draft: entry.draft || text, sending, outcome: null, row: entry.row ?? row }
}

/** Drops the entries of questions that have left the list. Null when nothing changes. */
export function inboxAnswersListed(
  entries: AnswerEntries,
  data: InboxData,
  page: InboxPageHandle,
  shownRead: number,
): AnswerEntries | null {
  const listedRows = new Map(data.rows.filter(({ kind }) => kind === 'question').map((row) => [questionKey(row), row]))

  function reconciled(entry: InboxAnswerEntry, listed: InboxRow | undefined): InboxAnswerEntry | null {
    if (listed) return entry.row ? entry : { ...entry, row: listed }
    // The question of a typed answer may be on a page that wasn't read yet.
    const mayBeUnread = entry.draft !== '' && data.nextCursor !== null
    if (entry.sending || mayBeUnread || isBeingWritten(entry) || isAnswerKept(entry, page, shownRead)) return entry
    if (entry.locked === null) return null
    const holdsOnlyLock = entry.draft === '' && !entry.open && !entry.outcome && !entry.row
    return holdsOnlyLock ? entry : { ...EMPTY_ANSWER, locked: entry.locked }
  }

  const next = new Map<string, InboxAnswerEntry>()
  for (const [id, entry] of entries) {
    const kept = reconciled(entry, listedRows.get(id))
    if (kept) next.set(id, kept)
  }
  return [...entries].every(([id, entry]) => next.get(id) === entry) ? null : next
}

/** The pending list with the questions that are being answered, or just were. */
export function inboxDataWithAnswers(
  data: InboxData,
  entries: AnswerEntries,
  page: InboxPageHandle,
  shownRead: number,
) {
  const staying = [...entries.values()].filter(
    (entry) => entry.sending || isBeingWritten(entry) || isAnswerKept(entry, page, shownRead),
  )
  const rows = staying.flatMap(({ row }) => row ?? [])
  return withRowsBack(data, rows)
}
