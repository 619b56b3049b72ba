// One staged proposal: its latest read, its open form with what is typed in it, and the one operation that may run.
// The status only ever comes from a read, never from the answer to a decision.
import type { Approval, DecisionAnswer, ProposalAction, ProposalEdit } from '../../../../bridge/chat/proposal-action'
import type { DesktopApi } from '../../../../bridge/contract'
import { lateNoteFromHere, withSubject } from '../../../shared/navigation/late-notes'
import { createSnapshot } from '../../../shared/reads/create-snapshot'
import { holdUntilSent } from '../../../shared/unsent/unsent-work'
import { webDecided } from '../../../shared/web/web-signals'
import { afterDecision, type EditProblem, editProblem, type Threw, threw } from './answer-problems'
import { EDIT_COPY, PROPOSAL_COPY } from './proposal-copy'
import { slackSaveFailedHeadline } from './slack-draft-copy'

const NO_REREAD: readonly string[] = ['unsupported', 'threw', 'not-configured', 'signed-out']
/** After these the recap form has nothing left to save to. */
const CLOSES_RECAP: readonly string[] = ['saved', 'changed', 'already-decided', 'not-found']

export type ProposalApi = Pick<DesktopApi['chat'], 'readAction' | 'approveAction' | 'rejectAction' | 'editAction'>
export type Proposal = ReturnType<typeof createProposal>

export type ProposalRead =
  | { readonly status: 'loading' | 'failed' | 'not-found' | 'unsupported' }
  | { readonly status: 'ready'; readonly action: ProposalAction }

export type RecapForm = {
  readonly kind: 'recap'
  readonly subject: string
  readonly body: string
  readonly recipient: string | null
}
export type SlackForm = {
  readonly kind: 'draft'
  readonly text: string
  /** What the person saw when the editor opened, or last loaded the latest version. */
  readonly base: { readonly text: string; readonly destination: Approval['expectedDestination'] }
  /** The proposal has moved away from `base`. */
  readonly isChanged: boolean
}
type ProposalForm =
  { readonly kind: 'decision' } | { readonly kind: 'reject'; readonly reason: string } | RecapForm | SlackForm

export type ProposalState = {
  readonly read: ProposalRead
  readonly form: ProposalForm
  /** Lasts until the read that follows it has landed. */
  readonly running: 'approve' | 'reject' | 'edit' | null
  /** What went wrong with the last decision. */
  readonly problem: string | null
  /** What went wrong with the last edit. */
  readonly notice: EditProblem | null
  readonly reasonRequired: boolean
  /** The revision at which an assignee was sent and not confirmed. It can't be approved. */
  readonly unconfirmedRevision: number | null
}

const DECISION = { kind: 'decision' } as const

/** `title` names it in a message that comes once its card has gone. */
export function createProposal(api: ProposalApi, threadId: string | null, actionId: string, title = '') {
  const { get, change, subscribe } = createSnapshot<ProposalState>({
    read: { status: threadId ? 'loading' : 'failed' },
    form: DECISION,
    running: null,
    problem: null,
    notice: null,
    reasonRequired: false,
    unconfirmedRevision: null,
  })

  let cards = 0

  function shownAction(): ProposalAction | null {
    const { read } = get()
    return read.status === 'ready' ? read.action : null
  }

  /** Keeps showing the earlier read meanwhile. */
  async function refresh(): Promise<void> {
    if (!threadId) return
    const answer = await api.readAction(threadId, actionId).catch(threw('chat.read_action_failed'))
    const { status } = answer
    if (answer.status === 'ok') {
      const isSettled = answer.action.status !== 'pending' && get().problem === PROPOSAL_COPY.unconfirmed
      change({ read: { status: 'ready', action: answer.action }, ...(isSettled && { problem: null }) })
    } else change({ read: { status: status === 'not-found' || status === 'unsupported' ? status : 'failed' } })
  }

  /** One look of many: if it fails, the next one may not. */
  async function lookAgain() {
    const { read, running } = get()
    if (!threadId || running) return
    const answer = await api.readAction(threadId, actionId).catch(threw('chat.read_action_failed'))
    const isNewest = get().read === read && !get().running // A decision may have been made and read meanwhile.
    if (answer.status === 'ok' && isNewest) change({ read: { status: 'ready', action: answer.action } })
  }

  function reload() {
    if (!threadId) return
    change({ read: { status: 'loading' } })
    void refresh()
  }

  async function decide(running: 'approve' | 'reject', send: (threadId: string) => Promise<DecisionAnswer>) {
    if (!threadId || get().running) return
    const say = lateNoteFromHere()
    change({ running, problem: null, notice: null, reasonRequired: false })
    const answer = await send(threadId).catch(threw('chat.decide_action_failed'))
    const after = afterDecision(answer)
    if (answer.status === 'unsupported') change({ read: { status: 'unsupported' } })
    if (after.reread) {
      if (answer.status !== 'unavailable' || answer.mayBeDone) webDecided()
      await refresh()
    }
    const isUnanswered = answer.status === 'threw' || answer.status === 'unavailable'
    const problem = isUnanswered ? problemUnanswered(shownAction(), answer) : after.problem
    change({ running: null, problem, reasonRequired: answer.status === 'reason-required' })
    if (problem && cards === 0) say(withSubject(problem, title))
  }

  const approveWith = (approval: Approval) =>
    decide('approve', (thread) => api.approveAction(thread, actionId, approval))

  /**
   * Reads again, and says whether the proposal still is what the card showed. If not, the person is told. This is for
   * the bodies that the server can't hold a request to: a card may have been open for hours.
   */
  async function isStillAsShown(running: 'approve' | 'edit'): Promise<boolean> {
    const seen = shownAction()
    if (!seen || get().running) return false
    change({ running, problem: null, notice: null })
    await refresh()
    const problem = problemAfterCheck(seen, shownAction())
    change({ running: null, problem })
    return problem === null
  }

  async function approve() {
    const action = shownAction()
    if (!action) return
    // Also an e-mail: the server holds it to the recipient, the subject and the text, but not to those in copy.
    if (action.body === null || (await isStillAsShown('approve'))) await approveWith(action.approval)
  }

  /** Resolves to the answer's status, or to null when nothing was sent. */
  async function edit(wanted: ProposalEdit, headline: string) {
    const action = shownAction()
    if (!threadId || !action || get().running) return null
    const say = lateNoteFromHere()
    change({ running: 'edit', problem: null, notice: null })
    const answer = await api
      .editAction(threadId, actionId, action.revision, wanted)
      .catch(threw('chat.edit_action_failed'))
    if (!NO_REREAD.includes(answer.status)) await refresh()
    const notice = editProblem(answer, headline)
    change({ running: null, notice })
    if (notice && cards === 0) say(withSubject(notice.message, title))
    return answer.status
  }

  /** Also takes what is typed. Nothing changes while an operation runs. */
  function setForm(form: ProposalForm) {
    if (!get().running) change({ form, notice: null, ...(form.kind !== get().form.kind && { problem: null }) })
  }

  /** Opens the editor on the latest read. Whatever was typed is dropped. */
  function openSlackDraft() {
    const action = shownAction()
    if (action?.body?.kind !== 'slack') return
    const { text } = action.body.draft
    setForm({ kind: 'draft', text, base: { text, destination: action.approval.expectedDestination }, isChanged: false })
  }

  /** Saves the words if they need it, then approves exactly those words, to the destination that the person saw. */
  async function postSlackDraft(form: SlackForm) {
    const { text, base } = form
    const action = shownAction()
    if (action?.body?.kind !== 'slack' || get().running) return
    const { draft } = action.body
    const hasMoved =
      draft.text !== base.text || !isSameDestination(action.approval.expectedDestination, base.destination)
    if (hasMoved) return change({ form: { ...form, isChanged: true } })

    if (!draft.stored || text !== action.approval.expectedText) {
      const status = await edit({ kind: 'slack-text', text }, slackSaveFailedHeadline(draft))
      if (status === 'changed') return change({ form: { ...form, isChanged: true }, notice: null })
      if (status !== 'saved') return
      change({ form: { ...form, base: { ...base, text } } })
    }
    const latest = shownAction()
    if (latest?.status !== 'pending') return
    if (latest.approval.expectedText !== text) return change({ form: { ...form, isChanged: true } })
    await approveWith({ ...latest.approval, ...(base.destination && { expectedDestination: base.destination }) })
    change({ form: DECISION })
  }

  async function saveRecap({ subject, body, recipient }: RecapForm) {
    const { notice } = get()
    if (!(await isStillAsShown('edit'))) {
      // Somebody else's words are on screen now. Left open, the form would replace them with the next press.
      if (shownAction()) change({ form: DECISION })
      // What became of the save before isn't known yet, so "That didn't go through" could be wrong.
      else if (notice?.message === EDIT_COPY.unconfirmed) change({ problem: null, notice })
      return
    }
    const status = await edit(
      { kind: 'recap', subject, body, recipient: recipient?.trim() ?? null },
      EDIT_COPY.recapNotSaved,
    )
    if (status && CLOSES_RECAP.includes(status)) change({ form: DECISION })
  }

  /** The choice goes onto the import as it is now: somebody may have given it another target since it was shown. */
  async function chooseStatusField(fieldGid: string | null) {
    if (get().running) return
    change({ running: 'edit', notice: null })
    await refresh()
    change({ running: null })
    await edit({ kind: 'status-field', fieldGid }, EDIT_COPY.statusFieldNotSaved)
  }

  async function chooseAssignee(userId: string | null, name: string | null) {
    const revision = shownAction()?.revision ?? null
    const status = await edit({ kind: 'assignee', userId, name }, EDIT_COPY.assigneeNotSaved)
    if (status) change({ unconfirmedRevision: status === 'threw' || status === 'unavailable' ? revision : null })
  }

  return {
    get,
    /** Each subscriber is a card on screen. */
    subscribe(listener: () => void) {
      const stop = subscribe(listener)
      cards++
      return () => {
        cards--
        stop()
      }
    },
    /** Or is at work, on screen, or held back from an approval. */
    holdsInput() {
      const { form, running, unconfirmedRevision } = get()
      return form.kind !== 'decision' || running !== null || unconfirmedRevision !== null || cards > 0
    },
    holdsText: () => holdsText(get()),
    refresh,
    lookAgain,
    reload,
    setForm,
    closeForm: () => setForm(DECISION),
    openSlackDraft,

    // A quit waits for each from the press on: some read the proposal first, or save an edit before they post it.
    approve: () => holdUntilSent(approve()),
    reject: (reason: string | null) =>
      holdUntilSent(decide('reject', (thread) => api.rejectAction(thread, actionId, reason))),
    postSlackDraft: (form: SlackForm) => holdUntilSent(postSlackDraft(form)),
    saveRecap: (form: RecapForm) => holdUntilSent(saveRecap(form)),
    chooseAssignee: (userId: string | null, name: string | null) => holdUntilSent(chooseAssignee(userId, name)),
    chooseStatusField: (fieldGid: string | null) => holdUntilSent(chooseStatusField(fieldGid)),

    reloadAssignee() {
      if (get().running) return
      change({ unconfirmedRevision: null, notice: null })
      reload()
    },
  }
}

/** Words in an open form that stand nowhere else. A proposal that was decided needs none. */
function holdsText({ read, form }: ProposalState): boolean {
  const action = read.status === 'ready' ? read.action : null
  if (action ? action.status !== 'pending' : read.status === 'not-found' || read.status === 'unsupported') return false
  switch (form.kind) {
    case 'decision':
      return false
    case 'reject':
      return form.reason.trim() !== ''
    case 'draft':
      return form.text !== form.base.text
    case 'recap': {
      const draft = action?.body?.kind === 'recap' ? action.body.draft : null
      return form.subject !== draft?.subject || form.body !== draft.markdown || form.recipient !== draft.recipient
    }
  }
}

function problemAfterCheck(seen: ProposalAction, latest: ProposalAction | null): string | null {
  if (!latest) return PROPOSAL_COPY.notDone
  if (latest.status !== 'pending') return PROPOSAL_COPY.decided
  return JSON.stringify(latest.body) === JSON.stringify(seen.body) ? null : EDIT_COPY.changed
}

/** Only the read that followed can tell whether the decision went through. The server may still be carrying it out. */
function problemUnanswered(action: ProposalAction | null, answer: DecisionAnswer | Threw): string | null {
  if (action && action.status !== 'pending') return null
  return action && !('mayBeDone' in answer) ? PROPOSAL_COPY.notDone : PROPOSAL_COPY.unconfirmed
}

function isSameDestination(a: Approval['expectedDestination'], b: Approval['expectedDestination']): boolean {
  return a?.channel === b?.channel && a?.threadTs === b?.threadTs
}
