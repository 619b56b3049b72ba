/*
 * Keeps the email drafts and the sent mail, and writes a draft as the JSON that the app reads. A
 * caller's drafts are made from the seeds at the first read and then kept, so a later read finds
 * the same objects with whatever was changed in them. The settings and the outbox belong to the
 * whole platform state, not to one person. `draftJson` and `cannotSendReasonOf` work on a draft
 * that comes out of this store.
 */
import type { MailboxState } from '../../../src/bridge/inbox/email-drafts'
import { DAY_MS, MINUTE_MS } from '../../../src/bridge/time/time-units'
import { stableId } from '../company/stable-id'
import { cortexStore } from '../cortex/cortex-store'
import type { Caller } from '../route'
import { defineStore, type PlatformState } from '../state'
import { DRAFT_SEEDS, type DraftSeed } from './draft-seeds'

export type Draft = ReturnType<typeof seedDraft>
type SentMail = { readonly draftId: string; readonly to: string; readonly subject: string; readonly body: string }

/** Everybody's drafts, and the mail that went out. The commands change the mailbox of all people at once. */
export const mailboxStore = defineStore((state) => {
  const drafts = new Map<string, Draft[]>()
  const outbox: SentMail[] = []
  const settings: { mailbox: MailboxState; allowsCopies: boolean } = { mailbox: 'connected', allowsCopies: true }

  // Hands out the stored array itself, so a change to a draft in it shows in the next read. The
  // key joins workspace and person, which gives somebody in two workspaces two separate sets.
  function draftsOf({ person, workspace }: Caller): Draft[] {
    const owner = `${workspace.id} ${person.id}`
    const seeds = workspace === state.company.workspaces.tidewell ? DRAFT_SEEDS : []
    const own = drafts.get(owner) ?? seeds.map((seed) => seedDraft(state, owner, seed))
    drafts.set(owner, own)
    return own
  }
  const pendingOf = (caller: Caller) => draftsOf(caller).filter(({ status }) => status === 'pending')
  return { settings, outbox, draftsOf, pendingOf }
})

/**
 * `fields` is spread last, so whatever a seed carries besides the destructured names replaces the
 * default above it. `Draft` is inferred from this result.
 */
function seedDraft(state: PlatformState, owner: string, seed: DraftSeed) {
  const { client: clientName, minutesAgo, asked, sources = [], offersDays, ...fields } = seed
  // A client that isn't found leaves the address empty and the name null.
  const contact = state.company.clients.find(({ name }) => name === clientName)?.contact
  const createdAt = new Date(state.startedAt - minutesAgo * MINUTE_MS).toISOString()
  return {
    id: stableId('email', `${owner} ${clientName}`),
    status: 'pending',
    outcome: 'draft-ready',
    recipientEmail: contact?.email ?? '',
    recipientName: contact?.name ?? null,
    ccEmails: [],
    bccEmails: [],
    draftBody: '',
    edited: false,
    quotedOriginal: { from: contact?.name ?? '', at: createdAt, body: asked },
    client: { name: clientName },
    createdAt,
    sources,
    availabilityTimes: offersDays?.map((days) => morningOf(state.startedAt + days * DAY_MS)),
    ...fields,
  }
}

/**
 * Nine o'clock in the time zone of the process, which is why the label can say 09:00 while
 * `startsAt` is in UTC. With a start on Monday at 15:30 and two days on offer, it gives Wednesday
 * at 09:00.
 */
function morningOf(time: number) {
  const startsAt = new Date(new Date(time).setHours(9, 0, 0, 0))
  const day = startsAt.toLocaleDateString('en-GB', { weekday: 'long', day: 'numeric', month: 'long' })
  return { startsAt: startsAt.toISOString(), label: `${day}, 09:00` }
}

/** Why the app can't send it, or null. */
export function cannotSendReasonOf(draft: Draft): string | null {
  // A reason stored in the draft comes before the check of the text. A body of mere spaces counts
  // as empty.
  return draft.cannotSendReason ?? (draft.draftBody.trim() === '' ? 'empty_draft' : null)
}

export function draftJson(state: PlatformState, { workspace }: Caller, draft: Draft) {
  // `sources` holds titles and stays out of the answer. Titles that match a document of the
  // workspace's library become citations, and the others are dropped.
  const { sources, ...fields } = draft
  const documents = [...cortexStore(state).libraryOf(workspace).documents.values()]
  const cannotSendReason = cannotSendReasonOf(draft)
  return {
    ...fields,
    knowledgeCitations: documents
      .filter(({ title }) => sources.includes(title))
      .map(({ title, slug }) => ({ title, href: `/cortex/${slug}` })),
    groundingDescribesStoredBody: !draft.edited,
    canSend: cannotSendReason === null,
    cannotSendReason,
  }
}
