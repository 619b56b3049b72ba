import { isDeepStrictEqual } from 'node:util'
import { errorName } from '../../../bridge/error-name'
import {
  EMAIL_DRAFT_BODY_MAX,
  type EmailDiscardResult,
  type EmailDraft,
  type EmailEditText,
  type EmailNotMade,
  type EmailSaveResult,
  type EmailSendResult,
  type EmailWriteKind,
  type FinishedWrite,
  type ShortDraft,
} from '../../../bridge/inbox/email-drafts'
import { within } from '../../../bridge/time/start-timer'
import { ALL_SENT_LIMIT_MS } from '../../backend/api/create-work-under-way'
import { createUnsentTexts, type UnsentDeps, type UnsentText } from '../../backend/create-unsent-texts'
import type { OnShutdown } from '../../backend/quit-hooks'
import type { WorkspaceChoiceStore } from '../../backend/workspace/create-workspace-choice'
import { createEmailRoutes, type DraftAddress, type EmailRoutesDeps, type ListedDrafts } from './create-email-routes'
import { createEmailWrites } from './create-email-writes'

/** A send or a discard that has waited this long behind a save would come as a surprise. */
const EMAIL_WRITE_WAIT_MS = 20_000
const CHANGED = { status: 'changed' } as const

type Deps = EmailRoutesDeps & {
  readonly workspace: WorkspaceChoiceStore
  readonly unsent: UnsentDeps
  readonly onShutdown: OnShutdown
}
type NotAsked = EmailNotMade | { readonly status: 'signed-out' }
type Envelope = Pick<EmailDraft, 'recipientEmail' | 'cc' | 'bcc' | 'subject'>
/** Saves are numbered. The result is null when the save threw. */
type Saves = { asked: number; made: { readonly number: number; readonly result: EmailSaveResult | null } | null }

/** The bridge area `email`. A reply is sent only after its newest text came back saved. */
export function createEmail({ workspace, unsent, onShutdown, ...deps }: Deps) {
  const { log } = deps
  const routes = createEmailRoutes(deps)
  const lanes = createEmailWrites()
  let session = newSession(0, null)
  let savesAsked = 0

  /** All that is known of one sign-in. A write that outlives it records into a session that nobody reads any more. */
  function newSession(generation: number, userId: string | null, active = false) {
    return {
      generation,
      active,
      listed: new Map<
        string,
        { readonly home: string | null; readonly draft: ShortDraft; readonly envelope: Envelope }
      >(),
      /** Each reply as it was last read or saved here, unless a save's answer was lost since. */
      stored: new Map<string, string>(),
      edits: createUnsentTexts({ ...unsent, kind: 'email-reply', userId, log }),
      saves: new Map<string, Saves>(),
    }
  }

  const chosenId = () => workspace.get()?.id ?? null
  const scopeOf = (workspaceId: string | null) => `${session.generation}:${workspaceId ?? ''}`

  function homeOf(draftId: string) {
    const known = session.listed.get(draftId)
    return known ? known.home : chosenId()
  }

  function dropEdits(why: string, isLost: (draftId: string, edit: UnsentText) => boolean) {
    const lost = session.edits.all().filter(([draftId, edit]) => isLost(draftId, edit))
    for (const [draftId] of lost) session.edits.delete(draftId)
    if (lost.length > 0) log.warn('email.edits_dropped', { count: lost.length, why })
  }
  const dropEditsOutside = (workspaceIds: readonly string[]) =>
    dropEdits('workspace-lost', (_, { workspaceId }) => workspaceId !== null && !workspaceIds.includes(workspaceId))
  workspace.onChanged(({ options }) => {
    if (options.length > 0) dropEditsOutside(options.map(({ id }) => id))
  })

  function write<Result>(
    kind: EmailWriteKind,
    draftId: string,
    run: (address: DraftAddress, before: FinishedWrite | null) => Promise<Result>,
    finish: (result: Result | NotAsked | null) => FinishedWrite,
  ) {
    const askedIn = session
    const home = homeOf(draftId)
    const result = lanes.ask<Result | NotAsked>({
      ...{ kind, draftId, finish },
      lane: `${session.generation}|${draftId}`,
      scope: scopeOf(home),
      draft: session.listed.get(draftId)?.draft ?? null,
      waitMs: kind === 'save' ? undefined : EMAIL_WRITE_WAIT_MS,
      async run(before) {
        if (session === askedIn && session.active) return run({ draftId, home }, before)
        log.warn('email.not_made_signed_out', { kind })
        return { status: 'signed-out' }
      },
      notMade(why) {
        log.warn('email.not_made', { kind, why })
        return { status: 'not-made', why }
      },
    })
    if (!result) log.warn('email.busy', { kind })
    return result
  }

  async function save({ draftId, draftBody }: EmailEditText): Promise<EmailSaveResult> {
    const { saves, edits, stored } = session
    const number = ++savesAsked
    const record = saves.get(draftId) ?? { asked: number, made: null }
    record.asked = number
    saves.set(draftId, record)

    async function run(address: DraftAddress) {
      let result: EmailSaveResult | null = null
      try {
        // What nobody typed here may have been corrected on another computer.
        const isTyped = draftBody !== stored.get(draftId)
        result =
          (!isTyped && (await objection(address, (now) => now.draftBody === draftBody))) ||
          (await routes.save(address, draftBody))
        if (result.status === 'saved') stored.set(draftId, result.draftBody)
        else if (isTyped && 'mayBeDone' in result) stored.delete(draftId)
        return result
      } finally {
        record.made = { number, result }
      }
    }
    const answer = await write('save', draftId, run, (result) => ({ kind: 'save', result }))
    if (!answer) throw new Error('A save is never refused as busy')

    // The platform may store it a little differently, as without its last blanks.
    const held = edits.get(draftId)?.text
    if (answer.status === 'saved' && (held === draftBody || held === answer.draftBody)) edits.delete(draftId)
    const isGone = answer.status === 'not-found' || answer.status === 'already-handled'
    if (isGone && edits.delete(draftId)) log.warn('email.edit_lost', { status: answer.status })
    return answer
  }

  /** Why a reply must not be saved or sent: the draft isn't what the app showed, or can't be read. */
  async function objection({ draftId, home }: DraftAddress, isAsShown: (now: EmailDraft) => boolean) {
    const answer = await routes.list(home)
    if (answer.status !== 'ok') return answer
    const now = answer.page.drafts.find(({ id }) => id === draftId)
    return !now || isAsShown(now) ? null : CHANGED
  }

  async function sendReply(draftId: string): Promise<EmailSendResult> {
    const { edits, saves, listed } = session
    const shown = listed.get(draftId)?.envelope
    const newestSave = saves.get(draftId)?.asked

    async function run(address: DraftAddress, before: FinishedWrite | null): Promise<EmailSendResult> {
      const made = saves.get(draftId)?.made
      const isNewest = made && made.number === newestSave
      if (isNewest && made.result?.status === 'saved') {
        const hasSameEnvelope = (now: EmailDraft) => isDeepStrictEqual(envelopeOf(now), shown)
        return (shown && (await objection(address, hasSameEnvelope))) ?? routes.send(address)
      }
      if (isNewest && made.result?.status === 'changed') return CHANGED
      log.warn('email.send_not_saved')
      if (isNewest) return { status: 'not-saved', save: made.result }
      return { status: 'not-saved', save: before?.kind === 'save' ? before.result : null }
    }
    const answer = await write('send', draftId, run, (result) => ({ kind: 'send', result }))
    if (answer?.status === 'accepted') edits.delete(draftId)
    return answer ?? { status: 'busy' }
  }

  async function discard(draftId: string): Promise<EmailDiscardResult> {
    const { edits, saves } = session
    const answer = await write('discard', draftId, routes.discard, (result) => ({ kind: 'discard', result }))
    if (!answer) return { status: 'busy' }
    if (answer.status === 'ok' || answer.status === 'already-handled' || answer.status === 'not-found') {
      edits.delete(draftId)
      saves.delete(draftId)
    }
    return answer
  }

  /**
   * A reply from an earlier run goes with its draft, which was handled or belongs to a lost workspace. One that somebody
   * types in goes when its save says so.
   */
  async function forgetHandledEdits(home: string | null, { page, draftIds }: ListedDrafts) {
    const { edits } = session
    await edits.loaded
    if (session.edits !== edits) return
    for (const { id } of page.drafts) {
      const edit = edits.get(id)
      if (edit && edit.workspaceId !== home) edits.set(id, { ...edit, workspaceId: home })
    }
    // The server asks for no choice only of somebody who has a single workspace left.
    if (home === null) dropEditsOutside([])
    if (page.mailbox !== 'connected') return
    dropEdits('handled', (id, { isFromBefore, workspaceId }) => {
      return isFromBefore === true && workspaceId === home && !draftIds.includes(id)
    })
  }

  /**
   * Before the app quits: sends what was approved, and saves what was typed. Answers how many edits are still unsaved.
   */
  async function settle(limitMs: number): Promise<number> {
    const logFailure = (error: unknown) => log.error('email.held_save_failed', { error: errorName(error) })
    const { edits } = session
    const saveEdits = () =>
      edits
        .all()
        // One that nobody has touched since an earlier run could undo what the draft has become.
        .filter(([, { isFromBefore }]) => !isFromBefore)
        .filter(([draftId, { text }]) => text.length <= EMAIL_DRAFT_BODY_MAX && !lanes.isEnding(draftId))
        .map(([draftId, { text }]) => save({ draftId, draftBody: text }).catch(logFailure))

    async function finish() {
      await Promise.all([...saveEdits(), lanes.idle()])
      await Promise.all(saveEdits()) // A reply that couldn't be sent leaves its text.
      return true
    }
    const settled = await within(finish(), limitMs)
    const held = edits.all().length
    if (!settled) log.warn('email.settle_cut', { limitMs, held })
    await edits.written()
    return held
  }
  onShutdown(() => settle(ALL_SENT_LIMIT_MS))

  return {
    save,
    sendReply,
    discard,
    settle,
    cancelWaiting: lanes.cancelWaiting,

    async list() {
      const askedIn = session
      const home = chosenId()
      const mark = lanes.listing()
      const answer = await routes.list(home)
      if (answer.status !== 'ok' || session !== askedIn || !session.active) return answer

      const { drafts } = answer.page
      for (const listed of drafts) {
        const { id, outcome, recipientEmail, recipientName, subject, clientName, createdAt } = listed
        const draft = { outcome, recipientEmail, recipientName, subject, clientName, createdAt }
        session.listed.set(id, { home, draft, envelope: envelopeOf(listed) })
        session.stored.set(id, listed.draftBody)
      }
      lanes.listed(
        mark,
        scopeOf(home),
        drafts.map(({ id }) => id),
      )
      await forgetHandledEdits(home, answer)
      return { status: 'ok' as const, page: answer.page }
    },

    writes: () => ({ workspaceId: chosenId(), writes: lanes.held(scopeOf(chosenId())) }),
    writeShown: ({ draftId, writeId }: { readonly draftId: string; readonly writeId: number }) =>
      lanes.shown(draftId, writeId),

    /** Keeps text that isn't saved yet. Null forgets it. */
    async holdEdit({ draftId, draftBody }: { readonly draftId: string; readonly draftBody: string | null }) {
      const { active, edits } = session
      if (!active) return { onDisk: false }
      if (draftBody === null) edits.delete(draftId)
      else edits.set(draftId, { text: draftBody, workspaceId: homeOf(draftId) })
      return { onDisk: await edits.isSafe() }
    },
    async heldEdits(): Promise<EmailEditText[]> {
      const [{ edits }, home] = [session, chosenId()]
      await edits.loaded
      return edits
        .all()
        .filter(([, { workspaceId }]) => workspaceId === home)
        .map(([draftId, { text }]) => ({ draftId, draftBody: text }))
    },

    setActive(active: boolean, _cause?: 'asked' | 'lost', userId: string | null = null) {
      if (!routes.setActive(active)) return
      void session.edits.written()
      session = newSession(session.generation + 1, userId, active)
      lanes.clear()
    },
  }
}

const envelopeOf = ({ recipientEmail, cc, bcc, subject }: EmailDraft): Envelope => ({
  recipientEmail,
  cc,
  bcc,
  subject,
})
