import { errorName } from '../../../bridge/error-name'
import {
  EMAIL_DRAFT_BODY_MAX,
  type EmailDiscardResult,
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
import type { OnShutdown } from '../../backend/quit-hooks'
import type { WorkspaceChoiceStore } from '../../backend/workspace/create-workspace-choice'
import { createEmailRoutes, type DraftAddress, type EmailRoutesDeps } from './create-email-routes'
import { createEmailWrites } from './create-email-writes'

/** A send or a discard that has waited this long behind a save would come as a surprise. */
const EMAIL_WRITE_WAIT_MS = 20_000

type Deps = EmailRoutesDeps & { readonly workspace: WorkspaceChoiceStore; readonly onShutdown: OnShutdown }
type NotAsked = EmailNotMade | { readonly status: 'signed-out' }
/** Saves are numbered. The result is null when the save threw. */
type Saves = { asked: number; made: { readonly number: number; readonly result: EmailSaveResult | null } | null }

/** All that is known of one sign-in. A write that outlives it records into a session that nobody reads any more. */
const newSession = (generation: number, active: boolean) => ({
  generation,
  active,
  listed: new Map<string, { readonly home: string | null; readonly draft: ShortDraft }>(),
  edits: new Map<string, { readonly text: string; readonly home: string | null }>(),
  saves: new Map<string, Saves>(),
})

/** The bridge area `email`. A reply is sent only after its newest text came back saved. */
export function createEmail({ workspace, onShutdown, ...deps }: Deps) {
  const { log } = deps
  const routes = createEmailRoutes(deps)
  const lanes = createEmailWrites()
  let session = newSession(0, false)
  let savesAsked = 0

  const chosenId = () => workspace.get()?.id ?? null
  const scopeOf = (workspaceId: string | null) => `${session.generation}:${workspaceId ?? ''}`

  function homeOf(draftId: string) {
    const known = session.listed.get(draftId)
    return known ? known.home : chosenId()
  }

  function dropEditsOutside(workspaceIds: readonly string[]) {
    const lost = [...session.edits].filter(([, { home }]) => home !== null && !workspaceIds.includes(home))
    for (const [draftId] of lost) session.edits.delete(draftId)
    if (lost.length > 0) log.warn('email.edits_dropped', { count: lost.length, why: 'workspace-lost' })
  }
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
    const { saves, edits } = session
    const number = ++savesAsked
    const record = saves.get(draftId) ?? { asked: number, made: null }
    record.asked = number
    saves.set(draftId, record)

    async function run(address: DraftAddress) {
      let result: EmailSaveResult | null = null
      try {
        result = await routes.save(address, draftBody)
        return result
      } finally {
        record.made = { number, result }
      }
    }
    const answer = await write('save', draftId, run, (result) => ({ kind: 'save', result }))
    if (!answer) throw new Error('A save is never refused as busy')

    if (answer.status === 'saved' && answer.draftBody === edits.get(draftId)?.text) edits.delete(draftId)
    const isGone = answer.status === 'not-found' || answer.status === 'already-handled'
    if (isGone && edits.delete(draftId)) log.warn('email.edit_lost', { status: answer.status })
    return answer
  }

  async function sendReply(draftId: string): Promise<EmailSendResult> {
    const { saves } = session
    const newestSave = saves.get(draftId)?.asked

    async function run(address: DraftAddress, before: FinishedWrite | null): Promise<EmailSendResult> {
      const made = saves.get(draftId)?.made
      const isNewest = made && made.number === newestSave
      if (isNewest && made.result?.status === 'saved') return routes.send(address)
      log.warn('email.send_not_saved')
      if (isNewest) return { status: 'not-saved', save: made.result }
      return { status: 'not-saved', save: before?.kind === 'save' ? before.result : null }
    }
    return write('send', draftId, run, (result) => ({ kind: 'send', result })) ?? { status: 'busy' }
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
   * Before the app quits: sends what was approved, and saves what was typed. Answers how many edits are still unsaved.
   */
  async function settle(limitMs: number): Promise<number> {
    const logFailure = (error: unknown) => log.error('email.held_save_failed', { error: errorName(error) })
    const saveEdits = () =>
      [...session.edits]
        .filter(([draftId, { text }]) => text.length <= EMAIL_DRAFT_BODY_MAX && !lanes.isEnding(draftId))
        .map(([draftId, { text }]) => save({ draftId, draftBody: text }).catch(logFailure))

    async function finish() {
      await Promise.all([...saveEdits(), lanes.idle()])
      await Promise.all(saveEdits()) // A reply that couldn't be sent leaves its text.
      return true
    }
    const settled = await within(finish(), limitMs)
    if (!settled) log.warn('email.settle_cut', { limitMs, held: session.edits.size })
    return session.edits.size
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
      for (const { id, outcome, recipientEmail, recipientName, subject, clientName, createdAt } of drafts) {
        const draft = { outcome, recipientEmail, recipientName, subject, clientName, createdAt }
        session.listed.set(id, { home, draft })
      }
      const draftIds = drafts.map(({ id }) => id)
      lanes.listed(mark, scopeOf(home), draftIds)
      // The server asks for no choice only of somebody who has a single workspace left.
      if (home === null) dropEditsOutside([])
      return answer
    },

    writes: () => ({ workspaceId: chosenId(), writes: lanes.held(scopeOf(chosenId())) }),
    writeShown: ({ draftId, writeId }: { readonly draftId: string; readonly writeId: number }) =>
      lanes.shown(draftId, writeId),

    /** Keeps text that isn't saved yet. Null forgets it. */
    holdEdit({ draftId, draftBody }: { readonly draftId: string; readonly draftBody: string | null }) {
      if (!session.active) return
      if (draftBody === null) session.edits.delete(draftId)
      else session.edits.set(draftId, { text: draftBody, home: homeOf(draftId) })
    },
    heldEdits: (): EmailEditText[] =>
      [...session.edits]
        .filter(([, { home }]) => home === chosenId())
        .map(([draftId, { text }]) => ({ draftId, draftBody: text })),

    setActive(active: boolean) {
      if (!routes.setActive(active)) return
      if (session.edits.size > 0) log.warn('email.edits_dropped', { count: session.edits.size, why: 'signed-out' })
      session = newSession(session.generation + 1, active)
      lanes.clear()
    },
  }
}
