// Typed answers and their sends, for every scope that the frame has seen. A send ends in one of two ways: this store's
// own call returns, or main's answer states list it. Whichever comes first settles it, and the other is ignored.
import {
  INBOX_HELD_ANSWER_MAX,
  type InboxAnswerResult,
  type InboxAnswerState,
  isAnswerTooLong,
  isBlankAnswer,
} from '../../../bridge/inbox/inbox-answers'
import type { InboxRow } from '../../../bridge/inbox/inbox-list'
import { lateNoteFromHere, withSubject } from '../../shared/navigation/late-notes'
import { createSnapshot } from '../../shared/reads/create-snapshot'
import type { PillControls } from '../count/use-inbox-pill'
import type { InboxData } from '../data/inbox-data'
import { inboxAnswerOutcome } from '../data/inbox-outcomes'
import { asThrown } from '../data/read-state'
import { inboxRowTitle } from '../rows/row-text'
import {
  type AnswerEntries,
  answerSendingLearned,
  EMPTY_ANSWER,
  type InboxAnswerEntry,
  type InboxPageHandle,
  inboxAnswersListed,
  questionKey,
} from './answer-entries'

/** Never the number of a shown count, so the pill reads again rather than lowering. */
const SENT_ELSEWHERE = -1
const NO_ENTRIES: AnswerEntries = new Map()

export type AnswersStore = ReturnType<typeof createAnswersStore>

type State = {
  readonly byScope: ReadonlyMap<string, AnswerEntries>
  /** `byScope` as of its last change other than typing. */
  readonly withoutTyping: ReadonlyMap<string, AnswerEntries>
  readonly readyScopes: ReadonlySet<string>
}

export function createAnswersStore(pill: PillControls) {
  const store = createSnapshot<State>({ byScope: new Map(), withoutTyping: new Map(), readyScopes: new Set() })
  /** By scope and question: the pill's shown read when the answer was sent. */
  const ownSends = new Map<string, number>()
  /** By scope and question: own calls that threw before their send's id was known. */
  const failedUnnamed = new Set<string>()
  const settledSendIds = new Set<number>()
  let lastSeq = 0
  /** Main could write what is typed into its file. */
  let isKeptOnDisk = true
  let page: InboxPageHandle | null = null

  const entries = (scope: string) => store.get().byScope.get(scope) ?? NO_ENTRIES
  const entryOf = (scope: string, id: string) => entries(scope).get(id) ?? EMPTY_ANSWER
  const pageOf = (scope: string) => (page?.scope === scope ? page : null)
  const ready = (scope: string) => store.get().readyScopes.has(scope)

  function setEntries(scope: string, next: AnswerEntries, { isTyping = false } = {}) {
    const byScope = new Map(store.get().byScope).set(scope, next)
    store.change(isTyping ? { byScope } : { byScope, withoutTyping: byScope })
  }

  function change(scope: string, id: string, changes: Partial<InboxAnswerEntry>, options?: { isTyping: boolean }) {
    setEntries(scope, new Map(entries(scope)).set(id, { ...entryOf(scope, id), ...changes }), options)
  }

  /** Main keeps what is typed, until it is sent or its question is gone. */
  function hold(questionId: string, draft: string) {
    const answer = draft.trim() === '' || draft.length > INBOX_HELD_ANSWER_MAX ? null : draft
    vemra.inbox.holdAnswer({ questionId, answer }).then(
      ({ onDisk }) => {
        isKeptOnDisk = onDisk
      },
      (error) => {
        isKeptOnDisk = false
        console.error('inbox.hold_answer_failed', error)
      },
    )
  }

  async function send(scope: string, row: InboxRow) {
    const id = questionKey(row)
    const key = `${scope}:${id}`
    const { sending, locked, draft } = entryOf(scope, id)
    if (!ready(scope) || ownSends.has(key) || sending) return
    if (locked === null && (isBlankAnswer(draft) || isAnswerTooLong(draft))) return

    const text = locked ?? draft
    const say = lateNoteFromHere()
    ownSends.set(key, pill.shownRead())
    failedUnnamed.delete(key)
    pageOf(scope)?.pendingChanged()
    change(scope, id, { open: true, row, sending: { sendId: null, own: true, text }, outcome: null })

    const request = { questionId: row.id, answer: text }
    const sent = await vemra.inbox.answerQuestion(request).catch(asThrown('inbox.answer_failed'))
    const stillSending = entryOf(scope, id).sending
    if (!pageOf(scope)?.isShown()) {
      const { message } = inboxAnswerOutcome(sent === 'thrown' ? sent : sent.result)
      if (message?.failed) say(withSubject(message.text, inboxRowTitle(row)))
    }
    if (sent !== 'thrown') settle(scope, id, sent.sendId, sent.result)
    else if (stillSending) {
      if (stillSending.sendId === null) failedUnnamed.add(key)
      settle(scope, id, stillSending.sendId, 'thrown')
    }
    ownSends.delete(key)
  }

  function settle(scope: string, id: string, sendId: number | null, result: InboxAnswerResult | 'thrown') {
    if (sendId !== null) {
      if (settledSendIds.has(sendId)) return
      settledSendIds.add(sendId)
    }
    const { message, panel, dim, effects } = inboxAnswerOutcome(result)
    if (effects.lowerCount) pill.lower(scope, ownSends.get(`${scope}:${id}`) ?? SENT_ELSEWHERE)
    if (effects.rereadCount) pill.reread()

    const shownPage = pageOf(scope)
    const kept = shownPage && { page: shownPage, until: shownPage.readsStarted() }
    shownPage?.pendingChanged()
    if (effects.reloadList) shownPage?.reloadPending()

    const { sending, locked, draft } = entryOf(scope, id)
    const closed = panel === 'closed'
    change(scope, id, {
      sending: null,
      open: !closed,
      draft: closed ? '' : draft,
      locked: { open: locked, closed: null, locked: sending?.text ?? locked ?? draft }[panel],
      outcome: { message, closed, dim, kept, seq: ++lastSeq },
    })
  }

  /** Asks main which answers are on their way and how others ended. `scope` must be the current one. */
  async function refresh(scope: string) {
    if (!ready(scope)) void takeHeldAnswers(scope)
    const states = await vemra.inbox.answerStates().catch(asThrown('inbox.answer_states_failed'))
    if (states !== 'thrown') takeStates(scope, states)
    if (!ready(scope)) store.change({ readyScopes: new Set(store.get().readyScopes).add(scope) })
  }

  async function takeHeldAnswers(scope: string) {
    const held = await vemra.inbox.heldAnswers().catch(asThrown('inbox.held_answers_failed'))
    if (held === 'thrown') return
    for (const { questionId, answer } of held) {
      const { draft, sending, outcome } = entryOf(scope, questionId)
      if (draft === '' && !sending && !outcome) change(scope, questionId, { draft: answer })
    }
  }

  function takeStates(scope: string, states: readonly InboxAnswerState[]) {
    const sendingIds = new Set<number | null>()
    const listedRow = (id: string) => pageOf(scope)?.row(id) ?? null
    for (const state of states) {
      const id = state.questionId
      if (state.state === 'sending' && !settledSendIds.has(state.sendId)) {
        sendingIds.add(state.sendId)
        change(scope, id, answerSendingLearned(entryOf(scope, id), state.sendId, state.text, listedRow(id)))
      } else if (state.state === 'settled') {
        settle(scope, id, state.sendId, state.result)
      } else if (state.state === 'failed') {
        if (failedUnnamed.delete(`${scope}:${id}`)) settledSendIds.add(state.sendId)
        else settle(scope, id, state.sendId, 'thrown')
      }
    }
    for (const state of states) {
      if (state.state !== 'sent-not-cleared') continue
      const id = state.questionId
      change(scope, id, { locked: state.text, row: entryOf(scope, id).row ?? listedRow(id) })
    }
    // Another window was handed these outcomes.
    for (const [id, { sending }] of entries(scope)) {
      if (sending && !sending.own && !sendingIds.has(sending.sendId)) change(scope, id, { sending: null })
    }
  }

  return {
    subscribe: store.subscribe,
    entries,
    /** For the list, which shows no drafts and so needn't render on a keystroke. */
    entriesWithoutTyping: (scope: string) => store.get().withoutTyping.get(scope) ?? NO_ENTRIES,
    ready,
    /** Whether a quit would lose an answer, in any workspace, on screen or not. */
    holdsText: () =>
      [...store.get().byScope.values()]
        .flatMap((scope) => [...scope.values()])
        .some(({ draft }) => draft.trim() !== '' && (!isKeptOnDisk || draft.length > INBOX_HELD_ANSWER_MAX)),
    refresh: (scope: string) => void refresh(scope),
    send: (scope: string, row: InboxRow) => void send(scope, row),

    setDraft(scope: string, id: string, draft: string) {
      const { sending, locked, draft: before } = entryOf(scope, id)
      // A question that is being answered stays in the list, so the list hears of the first letter and of the last.
      const isTyping = (draft.trim() === '') === (before.trim() === '')
      if (sending || locked !== null) return
      change(scope, id, { draft }, { isTyping })
      hold(id, draft)
    },

    setOpen(scope: string, row: InboxRow, open: boolean) {
      const id = questionKey(row)
      if (!entryOf(scope, id).sending) change(scope, id, { open, row })
    },

    attach(handle: InboxPageHandle) {
      page = handle
      void refresh(handle.scope)
      return () => {
        if (page === handle) page = null
      }
    },

    /** Call with every read of the pending list, before anything is laid over it. */
    listed(handle: InboxPageHandle, data: InboxData, shownRead: number) {
      const known = entries(handle.scope)
      const next = inboxAnswersListed(known, data, handle, shownRead)
      if (next) {
        for (const [id, { draft }] of known) if (draft !== '' && !next.get(id)?.draft) hold(id, '')
        setEntries(handle.scope, next)
      }
      // Of an answer from before the person joined a second workspace, only a list tells where it belongs.
      void takeHeldAnswers(handle.scope)
    },
  }
}
