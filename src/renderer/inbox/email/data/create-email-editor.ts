import { EMAIL_HELD_BODY_MAX, type EmailDraft } from '../../../../bridge/inbox/email-drafts'
import { createSnapshot } from '../../../shared/reads/create-snapshot'
import { asThrown } from '../../data/read-state'
import { emailSaveFailedWords } from '../email-copy'
import { type EmailSaveOutcome, emailSaveOutcome } from './email-outcomes'
import type { SavedReply } from './email-overlays'
import { replyTooLong, sameReply } from './reply-text'

const EMAIL_SAVE_GIVE_UP_MS = 15_000

/** "held": the box shows an edit that main kept and that isn't saved. "closed": the draft was handled elsewhere. */
export type EmailEditStatus =
  | { readonly status: 'none' | 'saving' | 'saved' | 'held' }
  | { readonly status: 'failed' | 'closed'; readonly message: string }

export type EditorContext = {
  /** The open draft as the list shows it. */
  readonly listed: EmailDraft | null
  /** A send or a discard is under way or done. */
  readonly locked: boolean
  readonly onSaved: (draftId: string, saved: Omit<SavedReply, 'at'>) => void
}

type EditorView = {
  readonly draftId: string | null
  readonly editing: boolean
  readonly text: string
  /** The newest reply that is known to be saved. */
  readonly confirmed: string
  /** Saves are out, and haven't been given up on. */
  readonly saving: boolean
  readonly savingHeld: boolean
  /** A quit wouldn't lose the text. */
  readonly kept: boolean
  readonly status: EmailEditStatus
}

const NONE = { status: 'none' } as const
const SAVING = { status: 'saving' } as const
export const UNTOUCHED = { editing: false, saving: false, savingHeld: false, kept: true, status: NONE }

/** One for each opening of a draft, so that late answers can tell that they are late. `again`: one more save is wanted. */
const newVisit = (key: string | null) => ({ key, touched: false, savesOut: 0, again: false })

/** The open draft's reply. Text is never dropped: it is saved, or held by main, or the person may not leave. */
export function createEmailEditor() {
  const store = createSnapshot<EditorView>({ ...UNTOUCHED, draftId: null, text: '', confirmed: '' })
  const view = store.get
  const waitingChecks = new Set<(mayLeave: boolean) => void>()
  let context: EditorContext = { listed: null, locked: false, onSaved() {} }
  let visit = newVisit(null)
  let giveUpTimer: ReturnType<typeof setTimeout> | undefined
  /** Cancel or the send control is being pressed, so losing the focus must not save. */
  let holdsBlur = false

  const is = (...statuses: EmailEditStatus['status'][]) => statuses.includes(view().status.status)
  const isSettled = () => visit.savesOut === 0 && !visit.again
  const isUnchanged = () => sameReply(view().text, view().confirmed)
  const isReadOnly = () => view().draftId === null || is('closed') || context.locked
  const listedReply = (draftId = view().draftId) => (context.listed?.id === draftId ? context.listed.draftBody : null)

  async function hold() {
    const { draftId, text } = view()
    if (draftId === null) return
    const [heldIn, isUnsaved, isTooLong] = [visit, !(isSettled() && isUnchanged()), text.length > EMAIL_HELD_BODY_MAX]
    const draftBody = isUnsaved && !isTooLong ? text : null
    const held = await vemra.email.holdEdit({ draftId, draftBody }).catch(asThrown('email.hold_edit_failed'))
    const kept = !isUnsaved || (!isTooLong && held !== 'thrown' && held.onDisk)
    if (visit === heldIn && kept !== view().kept) store.change({ kept })
  }

  async function offerHeldEdit(draftId: string) {
    const asked = visit
    const edits = await vemra.email.heldEdits().catch(asThrown('email.held_edits_failed'))
    if (edits === 'thrown' || visit !== asked || visit.touched) return
    const held = edits.find((edit) => edit.draftId === draftId)?.draftBody
    const listed = listedReply()
    if (held === undefined || listed === null) return
    if (sameReply(held, listed)) {
      store.change({ text: listed, confirmed: listed })
      void hold()
    } else store.change({ editing: true, text: held, confirmed: listed, status: { status: 'held' } })
  }

  function answerChecks(mayLeave: boolean) {
    for (const answer of waitingChecks) answer(mayLeave)
  }

  function settleChecks() {
    if (isSettled()) answerChecks(is('closed') || (is('saved', 'none') && isUnchanged()))
  }

  function startGiveUpTimer() {
    clearTimeout(giveUpTimer)
    giveUpTimer = setTimeout(() => {
      visit.again = false
      store.change({ saving: false, status: { status: 'failed', message: emailSaveFailedWords('unavailable') } })
      answerChecks(false)
    }, EMAIL_SAVE_GIVE_UP_MS)
  }

  async function startSave(draftId: string) {
    const asked = visit
    const { text, confirmed } = view()
    visit.savesOut += 1
    store.change({ saving: true, status: SAVING })
    startGiveUpTimer()
    const answer = await vemra.email.save({ draftId, draftBody: text }).catch(asThrown('email.save_failed'))
    const outcome = emailSaveOutcome(answer)
    if (outcome.status === 'saved') {
      const { draftBody, edited } = outcome
      context.onSaved(draftId, { draftBody, edited, changed: !sameReply(draftBody, confirmed) })
    }
    if (visit === asked) takeAnswer(draftId, outcome)
  }

  function takeAnswer(draftId: string, outcome: EmailSaveOutcome) {
    visit.savesOut -= 1
    if (outcome.status === 'saved') store.change({ confirmed: outcome.draftBody })
    if (visit.savesOut > 0) return

    clearTimeout(giveUpTimer)
    const { again } = visit
    visit.again = false
    store.change({ saving: false, savingHeld: false })
    if (outcome.status === 'changed')
      store.change({ editing: false, status: NONE }) // The list brings the newest reply.
    else if (outcome.status !== 'saved') store.change({ status: outcome })
    else if (isUnchanged()) store.change({ status: { status: 'saved' } })
    else if (again && !replyTooLong(view().text)) void startSave(draftId)
    else store.change({ status: NONE })
    settleChecks()
  }

  function save() {
    const { draftId, text, saving } = view()
    if (draftId === null || isReadOnly()) return
    if (replyTooLong(text)) return answerChecks(false)
    if (visit.savesOut > 0) {
      visit.again = true
      if (!saving) startGiveUpTimer()
      store.change({ saving: true, ...(is('failed') && { status: SAVING }) })
    } else if (isUnchanged()) {
      if (is('failed', 'held')) {
        store.change({ status: NONE })
        void hold()
      }
      settleChecks()
    } else {
      store.change({ savingHeld: is('held') })
      void startSave(draftId)
    }
  }

  function waitForSave(): Promise<boolean> {
    return new Promise((resolve) => {
      const timer = setTimeout(() => answer(false), EMAIL_SAVE_GIVE_UP_MS)
      function answer(mayLeave: boolean) {
        clearTimeout(timer)
        waitingChecks.delete(answer)
        resolve(mayLeave)
      }
      waitingChecks.add(answer)
      if (visit.savesOut === 0) save()
    })
  }

  function holdBlur(pressing: boolean) {
    holdsBlur = pressing
  }

  return {
    view,
    subscribe: store.subscribe,
    save,
    pressCancel: holdBlur,
    pressSend: holdBlur,
    done: () => store.change({ editing: false }),

    setContext(next: EditorContext) {
      context = next
      const { editing, text, confirmed } = view()
      const listed = listedReply()
      // An open box follows, too, until something is typed: it would put back what was corrected on another computer.
      if (listed === null || (editing && !isUnchanged()) || !isSettled() || is('held')) return
      if (text !== listed || confirmed !== listed) store.change({ text: listed, confirmed: listed })
    },

    open(key: string | null, draftId: string | null) {
      if (key === visit.key) return
      clearTimeout(giveUpTimer)
      answerChecks(true)
      visit = newVisit(key)
      const text = listedReply(draftId) ?? ''
      store.change({ ...UNTOUCHED, draftId, text, confirmed: text })
      if (draftId !== null) void offerHeldEdit(draftId)
    },

    start() {
      const listed = listedReply()
      if (listed === null || context.locked) return
      if (!view().editing && visit.savesOut === 0 && !is('held')) {
        store.change({ text: listed, confirmed: listed, ...(!is('closed') && { status: NONE }) })
      }
      store.change({ editing: true })
    },

    change(text: string) {
      if (isReadOnly()) return
      visit.touched = true
      store.change({ text, ...(is('saved') && { status: NONE }) })
      void hold()
    },

    leaveBox() {
      if (holdsBlur) holdsBlur = false
      else save()
    },

    cancel() {
      holdsBlur = false
      if (view().saving) return
      // A late save of the abandoned text is followed by a save of the restored one.
      visit.again = visit.savesOut > 0
      store.change({ text: view().confirmed, editing: false, ...(!is('closed') && { status: NONE }) })
      void hold()
      settleChecks()
    },

    /** Whether the person may leave the draft. */
    check(): boolean | Promise<boolean> {
      if (isReadOnly() || (isSettled() && !is('held') && isUnchanged())) return true
      return replyTooLong(view().text) ? false : waitForSave()
    },

    /** Starts the save that a send waits behind, and returns its text. Null when nothing may be sent. */
    saveForSend(draftId: string, onScreen: string): string | null {
      holdsBlur = false
      if (view().draftId !== draftId || is('closed') || replyTooLong(onScreen)) return null
      if (!view().editing) store.change({ text: onScreen })
      visit.again = false
      void startSave(draftId)
      return view().text
    },
  }
}
