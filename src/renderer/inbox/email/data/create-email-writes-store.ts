import type { EmailDraft, EmailWrite } from '../../../../bridge/inbox/email-drafts'
import { lateNoteFromHere, withSubject } from '../../../shared/navigation/late-notes'
import { createSnapshot, withEntry } from '../../../shared/reads/create-snapshot'
import type { PillControls } from '../../count/use-inbox-pill'
import { asThrown } from '../../data/read-state'
import type { EndKind } from '../email-copy'
import {
  ALREADY_HANDLED,
  type EmailWriteEffects,
  type EmailWriteOutcome,
  type EmailWriteView,
  emailDiscardOutcome,
  emailHeldOutcome,
  emailSendOutcome,
} from './email-outcomes'
import { type EmailEntries, type EmailWriteEntry, emailDraftFromWrite } from './email-overlays'
import { emailTick } from './email-tick'

const NO_ENTRIES: EmailEntries = new Map()
const UNANSWERED = { answeredAt: null, finishedAt: null, own: false, shown: false, unconfirmed: false }

/** The list that is on screen. */
export type EmailListHandle = {
  readonly scope: () => string
  readonly reload: () => void
  /** The tick of the newest read that was started. */
  readonly readAt: () => number
  readonly draft: (draftId: string) => EmailDraft | null
}
export type EmailWritesStore = ReturnType<typeof createEmailWritesStore>
type Scope = { readonly key: string; readonly workspace: string }
type DoneWrite = Extract<EmailWrite, { readonly phase: 'done' }>

/** Sends and discards: those pressed here, and those that main holds from before a reload. */
export function createEmailWritesStore(pill: PillControls) {
  const store = createSnapshot<{ readonly byScope: ReadonlyMap<string, EmailEntries> }>({ byScope: new Map() })
  /** By scope and draft: main's id of the newest finished write, or "answered" for an own one whose id isn't known. */
  const finished = new Map<string, number | 'answered'>()
  const takenIn = new Set<number>()
  const reported = new Set<number>()
  /** By scope: when a reload was wanted while its list wasn't on screen. */
  const reloadsWanted = new Map<string, number>()
  let current: Scope | null = null
  let attached: EmailListHandle | null = null

  const keyOf = (scope: string, draftId: string) => `${scope} ${draftId}`
  const entries = (scope: string | null) => store.get().byScope.get(scope ?? '') ?? NO_ENTRIES
  const listOf = (scope: string) => (attached?.scope() === scope ? attached : null)

  function setEntry(scope: string, draftId: string, entry: EmailWriteEntry | undefined) {
    store.change({ byScope: withEntry(store.get().byScope, scope, withEntry(entries(scope), draftId, entry)) })
  }

  function apply(scope: string, effects: EmailWriteEffects, shownRead: number | null) {
    if (effects.lowerCount && shownRead !== null) pill.lower(scope, shownRead, 'email')
    else if (effects.lowerCount || effects.rereadCount) pill.reread()
    if (!effects.reloadList) return
    const list = listOf(scope)
    if (list) list.reload()
    else reloadsWanted.set(scope, emailTick())
  }

  async function press(scope: string, draft: EmailDraft, kind: EndKind, request: () => Promise<EmailWriteOutcome>) {
    const shownRead = pill.shownRead()
    const say = lateNoteFromHere()
    const pressed = { ...UNANSWERED, draft, fromCopy: false }
    finished.delete(keyOf(scope, draft.id))
    setEntry(scope, draft.id, { ...pressed, view: { status: 'busy', kind }, own: true })

    const { view, effects, unconfirmed } = await request()
    if (view.status === 'busy') return setEntry(scope, draft.id, { ...pressed, view })
    finished.set(keyOf(scope, draft.id), 'answered')
    const answeredAt = emailTick()
    // The reload that a result asks for must not take it away: it counts as seen once it is rendered.
    const finishedAt = listOf(scope) && !effects.reloadList ? answeredAt : null
    setEntry(scope, draft.id, { ...pressed, view, answeredAt, finishedAt, unconfirmed })
    apply(scope, effects, shownRead)
    // Whoever has gone on believes that it went out.
    if ('message' in view && !listOf(scope)) say(withSubject(view.message, draft.subject.trim() || draft.recipientName))
  }

  /** Null when it failed, or when the answer is about another workspace. */
  async function readWrites(scope: string) {
    const answer = await vemra.email.writes().catch(asThrown('email.writes_failed'))
    if (answer === 'thrown' || current?.key !== scope || (answer.workspaceId ?? '') !== current.workspace) return null
    return answer.writes.filter(({ kind }) => kind !== 'save')
  }

  function report(draftId: string, writeId: number) {
    if (reported.has(writeId)) return
    reported.add(writeId)
    vemra.email.writeShown({ draftId, writeId }).catch(asThrown('email.write_shown_failed'))
  }

  function findDraft(scope: string, { draftId, draft: held }: EmailWrite) {
    const listed = listOf(scope)?.draft(draftId)
    if (listed) return { draft: listed, fromCopy: false }
    const earlier = entries(scope).get(draftId)
    if (earlier?.draft) return { draft: earlier.draft, fromCopy: earlier.fromCopy }
    return { draft: held && emailDraftFromWrite(draftId, held), fromCopy: held !== null }
  }

  function takeInDone(scope: string, write: DoneWrite) {
    const { draftId, writeId } = write
    const known = finished.get(keyOf(scope, draftId))
    const isApplied = known === 'answered' || known === writeId
    if (!isApplied && takenIn.has(writeId)) return
    takenIn.add(writeId)
    finished.set(keyOf(scope, draftId), writeId)
    if (isApplied) {
      if (entries(scope).get(draftId)?.shown) report(draftId, writeId)
      return
    }
    const found = findDraft(scope, write)
    const outcome = emailHeldOutcome(write, found.draft?.outcome ?? 'draft-ready')
    if (!outcome) return
    const { view, unconfirmed, effects } = outcome
    setEntry(scope, draftId, { ...UNANSWERED, ...found, view, unconfirmed, answeredAt: emailTick() })
    apply(scope, effects, null)
  }

  /** Ends the wait for writes from elsewhere that main no longer holds. */
  function dropVanished(scope: string, list: EmailListHandle, writes: readonly EmailWrite[]) {
    for (const [draftId, entry] of entries(scope)) {
      if (!isFollowed(entry) || writes.some((write) => write.draftId === draftId)) continue
      const handled = { ...entry, view: ALREADY_HANDLED, answeredAt: emailTick() }
      setEntry(scope, draftId, list.draft(draftId) ? undefined : handled)
    }
  }

  async function refresh() {
    if (!current) return
    const scope = current.key
    const writes = await readWrites(scope)
    if (!writes) return
    for (const write of writes) {
      if (entries(scope).get(write.draftId)?.own) continue
      if (write.phase === 'done') takeInDone(scope, write)
      else if (write.kind !== 'save') {
        const view: EmailWriteView = { status: 'busy', kind: write.kind }
        setEntry(scope, write.draftId, { ...UNANSWERED, ...findDraft(scope, write), view })
      }
    }
    const list = listOf(scope)
    if (list) dropVanished(scope, list, writes)
  }

  const isBusy = (scope: string, draftId: string) => entries(scope).get(draftId)?.view.status === 'busy'

  return {
    subscribe: store.subscribe,
    entries,
    refresh,

    setScope(scope: Scope | null) {
      current = scope
      void refresh()
    },

    /** `save` starts a save of the text on screen, which main queues the send behind. Null: it can't be saved. */
    send(scope: string, draft: EmailDraft, save: () => string | null) {
      if (isBusy(scope, draft.id) || save() === null) return
      void press(scope, draft, 'send', async () =>
        emailSendOutcome(await vemra.email.sendReply(draft.id).catch(asThrown('email.send_failed'))),
      )
    },

    discard(scope: string, draft: EmailDraft) {
      if (isBusy(scope, draft.id)) return
      void press(scope, draft, 'discard', async () =>
        emailDiscardOutcome(draft.outcome, await vemra.email.discard(draft.id).catch(asThrown('email.discard_failed'))),
      )
    },

    /** The result is on screen, so main may forget it. */
    shown(scope: string, draftId: string) {
      const entry = entries(scope).get(draftId)
      if (!entry || entry.shown || entry.view.status === 'busy') return
      setEntry(scope, draftId, { ...entry, shown: true, finishedAt: entry.finishedAt ?? emailTick() })
      const known = finished.get(keyOf(scope, draftId))
      if (typeof known === 'number') report(draftId, known)
      else void refresh() // It learns the id, and reports it.
    },

    attach(list: EmailListHandle) {
      attached = list
      const wantedAt = reloadsWanted.get(list.scope())
      reloadsWanted.delete(list.scope())
      if (wantedAt !== undefined && list.readAt() < wantedAt) list.reload()
      void refresh()
      return () => {
        if (attached === list) attached = null
      }
    },
  }
}

/** Busy with a write whose answer goes to another page, so that main has to be asked. */
export const isFollowed = ({ view, own }: EmailWriteEntry) => view.status === 'busy' && !own
