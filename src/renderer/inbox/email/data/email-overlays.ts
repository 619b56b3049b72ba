// What the person just did to a draft stays on screen until they have seen it and a later list shows it.
import type { EmailDraft, EmailSaved, ShortDraft } from '../../../../bridge/inbox/email-drafts'
import { ALREADY_HANDLED, type EmailWriteView } from './email-outcomes'

/** A draft's send or discard. The times are ticks of `emailTick`. */
export type EmailWriteEntry = {
  readonly view: EmailWriteView
  readonly draft: EmailDraft | null
  /** The draft was rebuilt from main's short record. */
  readonly fromCopy: boolean
  readonly answeredAt: number | null
  /** When the result was first on screen. */
  readonly finishedAt: number | null
  /** Pressed on this page, and not answered yet. */
  readonly own: boolean
  readonly shown: boolean
  readonly unconfirmed: boolean
}
export type EmailEntries = ReadonlyMap<string, EmailWriteEntry>
export type SavedReply = Omit<EmailSaved, 'status'> & { readonly changed: boolean; readonly at: number }
type ListRead = { readonly readAt: number; readonly draftIds: ReadonlySet<string> }

const isOutdated = ({ finishedAt, unconfirmed }: EmailWriteEntry, readAt: number) =>
  !unconfirmed && finishedAt !== null && readAt >= finishedAt

export function emailRowWrite(entry: EmailWriteEntry | undefined, readAt: number): EmailWriteView | null {
  return entry && !isOutdated(entry, readAt) ? entry.view : null
}

export function emailDetailWrite(entry: EmailWriteEntry | undefined, read: ListRead | null, draftId: string) {
  if (!entry) return null
  const { view, answeredAt } = entry
  if (view.status !== 'failed' || answeredAt === null || !read || read.readAt < answeredAt) return view
  if (!read.draftIds.has(draftId)) return ALREADY_HANDLED
  return isOutdated(entry, read.readAt) ? null : view
}

/** A row doesn't change or leave while it says that its write is under way or done. */
function keepsPressedDraft(entry: EmailWriteEntry | undefined, readAt: number): boolean {
  const status = emailRowWrite(entry, readAt)?.status
  return status === 'busy' || status === 'done'
}

const newestFirst = (one: EmailDraft, other: EmailDraft) =>
  (Date.parse(other.createdAt) || 0) - (Date.parse(one.createdAt) || 0) || one.id.localeCompare(other.id)

export function emailDraftsWithWrites(drafts: readonly EmailDraft[], entries: EmailEntries, readAt: number) {
  const rows = new Map(drafts.map((draft) => [draft.id, draft]))
  for (const [draftId, entry] of entries) {
    const isListedInFull = entry.fromCopy && rows.has(draftId)
    if (entry.draft && !isListedInFull && keepsPressedDraft(entry, readAt)) rows.set(draftId, entry.draft)
  }
  return rows.size > drafts.length ? [...rows.values()].sort(newestFirst) : [...rows.values()]
}

/** A list that was read before the save's answer may still hold the older reply. */
export function emailDraftAfterSave(draft: EmailDraft, saved: SavedReply | undefined, readAt: number): EmailDraft {
  if (!saved || readAt > saved.at) return draft
  const { draftBody, edited, changed } = saved
  return { ...draft, draftBody, edited, sourcesDescribeSavedReply: draft.sourcesDescribeSavedReply && !changed }
}

export function emailDraftFromWrite(draftId: string, held: ShortDraft): EmailDraft {
  return {
    ...held,
    id: draftId,
    cc: [],
    bcc: [],
    draftBody: '',
    edited: false,
    question: null,
    choices: null,
    reason: null,
    nextStep: null,
    original: { from: '', at: '', body: '' },
    sources: null,
    sourcesDescribeSavedReply: false,
    offeredTimes: null,
    canSend: false,
    cannotSendReason: 'unknown',
    webLink: null,
  }
}
