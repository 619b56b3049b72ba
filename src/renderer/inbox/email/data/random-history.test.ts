// The service, its lanes, the writes store and the editor together, against a server that answers at random.
import { expect, onTestFinished, test, vi } from 'vitest'
import { FIRST_SEED } from '../../../../../tests/first-seed'
import { seededRandom } from '../../../../../tests/seeded-random'
import type { ApiAnswer, ApiRequest } from '../../../../main/backend/api/api-answer'
import { createCallsRequests } from '../../../../main/backend/api/create-calls-requests'
import { fakeKeptTexts } from '../../../../main/backend/fake-kept-texts'
import { createWorkspaceChoice } from '../../../../main/backend/workspace/create-workspace-choice'
import { createEmail } from '../../../../main/inbox/email/create-email'
import { createEmailEditor } from './create-email-editor'
import { createEmailWritesStore } from './create-email-writes-store'
import { emailDraftFromWrite } from './email-overlays'

/**
 * Each history has its own seed and 40 random steps.
 */
const HISTORIES = 1_000
const STEPS = 40
const HOME = 'w1'
const DRAFT = emailDraftFromWrite('d1', {
  outcome: 'draft-ready',
  recipientEmail: 'sunniva@example.com',
  recipientName: null,
  subject: 'Re: Balcony',
  clientName: null,
  createdAt: '',
})
const ignore = () => undefined

test('only approved text is sent, in its workspace; a sent reply never shows as failed; no edit is left behind', async () => {
  // Only these two timers are faked. Dates and promises stay real, and the 16-second move below is
  // what makes timeouts fire.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  for (let seed = FIRST_SEED; seed < FIRST_SEED + HISTORIES; seed++) {
    // The seed is in the failure message, so that a failing history can be run again alone.
    expect(await faultsIn(seededRandom(seed)), `seed ${seed}`).toEqual([])
    vi.clearAllTimers()
  }
})

/** Carries out each request at one step and answers it at a later one. Some requests and answers get lost. */
function fakeServer(random: () => number, faults: string[]) {
  // Requests wait here until a step releases them, once before they are carried out and once
  // before they are answered.
  const steps: (() => void)[] = []
  /** Presses of send and discard are numbered, and `sentBy` is the one whose request sent the mail. */
  const draft = {
    body: 'Drafted',
    isPending: true,
    approved: new Set<string>(),
    presses: 0,
    sendRequests: 0,
    sentBy: -1,
  }
  const ok = (body: object): ApiAnswer => ({ kind: 'ok', status: 200, body })

  // The first send or discard ends the pending state, and each later write is refused with 409.
  // The two checks above that test also see requests that are then refused.
  function carryOut({ method, path, query, body }: ApiRequest, press: number): ApiAnswer {
    if (query?.merchantId !== HOME) faults.push('a write went to another workspace')
    if (path.endsWith('/send') && ++draft.sendRequests > draft.presses) faults.push('one press was sent twice')
    const code = 'action_not_pending_or_not_found'
    if (!draft.isPending) return { kind: 'refused', status: 409, code, retryAfterMs: null, body: {} }
    if (method === 'PATCH') {
      draft.body = Reflect.get(Object(body), 'draftBody')
      return ok({ draftBody: draft.body, edited: true })
    }
    draft.isPending = false
    if (path.endsWith('/discard')) return ok({ ok: true })
    draft.sentBy = press
    // The stored body is what goes out, so a save that arrives late or out of order shows up here.
    if (!draft.approved.has(draft.body)) faults.push('a text that nobody approved was sent')
    return ok({ dispatched: true })
  }

  async function send(request: ApiRequest): Promise<ApiAnswer> {
    // Lists are answered at once and never take a place in the queue.
    if (request.method === 'GET') {
      const stored = { ccEmails: [], bccEmails: [], groundingDescribesStoredBody: false }
      return ok({ mailbox: 'connected', drafts: [{ ...DRAFT, ...stored, quotedOriginal: DRAFT.original }] })
    }
    // Read before the wait, because more presses may follow while this request is queued and
    // sentBy must name the one that made it.
    const press = draft.presses
    await new Promise<void>((resolve) => steps.push(resolve))
    // Lost on the way out: nothing was carried out, and the answer says so with neverSent.
    if (random() < 0.1) return { kind: 'unreachable', neverSent: true }
    const answer = carryOut(request, press)
    await new Promise<void>((resolve) => steps.push(resolve))
    // Lost on the way back: the write did happen, but the caller only learns that the server was
    // unreachable.
    return random() < 0.15 ? { kind: 'unreachable' } : answer
  }
  // Releases a random waiter, so requests can overtake one another. With an empty queue, splice
  // returns nothing and the call does nothing.
  return { draft, send, step: () => steps.splice(Math.floor(random() * steps.length), 1)[0]?.() }
}

async function startMain(vemra: Pick<ReturnType<typeof fakeServer>, 'send'>) {
  const log = { debug: ignore, info: ignore, warn: ignore, error: ignore }
  const workspace = createWorkspaceChoice({ filePath: null, log })
  workspace.offer([HOME, 'w2'].map((id) => ({ id, name: id })))
  workspace.choose(HOME)
  const createRequests = () => createCallsRequests({ vemra, workspace, log })
  const email = createEmail({
    createRequests,
    workspace,
    vemraOrigin: null,
    unsent: fakeKeptTexts(),
    onShutdown: ignore,
    log,
  })
  email.setActive(true)
  await email.list()
  return { email, workspace }
}

/** A freshly loaded page with the draft open. The page before it gets no more answers. */
function loadPage(email: ReturnType<typeof createEmail>, draftBody: string) {
  const operations = Object.entries(email).map(([name, run]) => [
    name,
    async (...args: unknown[]) => {
      const answer = await Reflect.apply(run, null, args)
      // After a reload another bridge is in place, and the old page's promise never settles, as if
      // that page were gone.
      return Reflect.get(globalThis, 'vemra') === bridge ? answer : new Promise(ignore)
    },
  ])
  const bridge: object = { email: Object.fromEntries(operations) }
  vi.stubGlobal('vemra', bridge)

  const editor = createEmailEditor()
  const writes = createEmailWritesStore({ shownRead: () => 0, lower: ignore, reread: ignore })
  const entry = () => writes.entries(HOME).get(DRAFT.id)
  // A missing entry counts as failed, which means unlocked. Busy, done and closed views lock the
  // editor.
  const isLocked = () => (entry()?.view.status ?? 'failed') !== 'failed'
  let listed = { ...DRAFT, draftBody }
  function render() {
    // Takes the place of the list: the saved text reaches the editor with the next render.
    const onSaved = (_id: string, saved: { draftBody: string }) => {
      listed = { ...listed, draftBody: saved.draftBody }
    }
    editor.setContext({ listed, locked: isLocked(), onSaved })
  }
  writes.setScope({ key: HOME, workspace: HOME })
  // The editor needs its context before the draft is opened.
  render()
  editor.open(DRAFT.id, DRAFT.id)
  return { editor, writes, entry, isLocked, render }
}

async function faultsIn(random: () => number) {
  const faults: string[] = []
  const server = fakeServer(random, faults)
  const { email: service, workspace } = await startMain(server)
  // The page gets the wrapped sendReply, so the test knows when each send is out.
  const email = { ...service, sendReply }
  let sendsOut = 0
  /** An approval holds only while its send is out, so neither an older text nor a late repeat may follow it. */
  async function sendReply(draftId: string) {
    sendsOut += 1
    const answer = await service.sendReply(draftId)
    sendsOut -= 1
    // With two sends out, the first answer leaves the approvals in place and the second clears
    // them.
    if (sendsOut === 0) server.draft.approved.clear()
    return answer
  }
  let page = loadPage(email, server.draft.body)

  function type() {
    page.editor.start()
    page.editor.change(`Text ${random()}`)
  }
  function approve() {
    // Approval and press are recorded inside the callback, so a press for which the store never
    // asks for a save counts as neither.
    page.writes.send(HOME, DRAFT, () => {
      const { text } = page.editor.view()
      server.draft.approved.add(text)
      server.draft.presses += 1
      return page.editor.saveForSend(DRAFT.id, text)
    })
  }
  function leave() {
    const { editor, isLocked } = page
    const { text, confirmed } = editor.view()
    // Leaving is a fault only if the editor allows it while its text differs from the confirmed
    // one and the draft could still be edited.
    if (editor.check() === true && text !== confirmed && !isLocked() && server.draft.isPending) {
      faults.push('unsaved text was left behind')
    }
  }
  function discard() {
    // A discard pressed during a busy write isn't counted as a press.
    if (page.entry()?.view.status !== 'busy') server.draft.presses += 1
    page.writes.discard(HOME, DRAFT)
  }
  function reload() {
    page = loadPage(email, server.draft.body)
  }
  // Turns the service off and on, picks the workspace again and reads the list before a new page
  // loads with the server's text.
  async function signInAgain() {
    email.setActive(false)
    email.setActive(true)
    workspace.choose(HOME)
    await email.list()
    reload()
  }
  // Repeats act as weights: three of these eight moves advance the server, and this list is picked
  // 80% of the time, so about 30% of all steps do.
  const common = [type, type, approve, leave, () => page.editor.leaveBox(), server.step, server.step, server.step]
  const rare = [
    ...[discard, reload, signInAgain],
    () => page.editor.cancel(),
    () => page.writes.refresh(),
    () => workspace.choose(random() < 0.5 ? HOME : 'w2'),
    () => vi.advanceTimersByTime(16_000),
  ]

  for (let step = 0; step < STEPS; step++) {
    const moves: (() => unknown)[] = random() < 0.8 ? common : rare
    await moves[Math.floor(random() * moves.length)]?.()
    // Gives promise chains 30 turns to settle before the page renders and is checked. Queued
    // server steps and faked timers stay where they are.
    for (let turn = 0; turn < 30; turn++) await null
    page.render()
    const entry = page.entry()
    const isPlainFailure = entry?.view.status === 'failed' && !entry.unconfirmed
    // Only the latest press is judged. Before any mail is sent, sentBy is -1 and can't equal the
    // number of presses.
    if (server.draft.sentBy === server.draft.presses && isPlainFailure) faults.push('a sent reply shows as failed')
  }
  return faults
}
