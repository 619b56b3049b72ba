/*
 * Runs `createEmail` against a freshly started platform in each test, so a save, send or discard
 * passes through the lanes, the routes and the platform's answers. `signedIn` sets up the
 * platform, one service and its first listing, and `start` adds services that share the same kept
 * texts, as a second computer or a later run would. Faults added to the platform decide how a
 * request ends, and `outbox` shows what went out. The order of calls matters, because listing a
 * draft sets the text and recipients that later writes are checked against.
 */
import { expect, onTestFinished, test } from 'vitest'
import { apiClientFor } from '../../../../stand_in/platform/api-client-for'
import { runCommand } from '../../../../stand_in/platform/commands'
import { PEOPLE } from '../../../../stand_in/platform/company/people'
import { DRAFTS } from '../../../../stand_in/platform/email/email-domain'
import { mailboxStore } from '../../../../stand_in/platform/email/mailbox-store'
import type { Fault } from '../../../../stand_in/platform/faults'
import type { Caller } from '../../../../stand_in/platform/route'
import { startPlatform } from '../../../../stand_in/platform/start-platform'
import { EMAIL_DRAFT_BODY_MAX } from '../../../bridge/inbox/email-drafts'
import { createCallsRequests } from '../../backend/api/create-calls-requests'
import { fakeKeptTexts } from '../../backend/fake-kept-texts'
import { createEmail } from './create-email'

async function signedIn() {
  const platform = await startPlatform({ plain: true })
  onTestFinished(() => platform.stop())
  const { vemra, workspace, log, logged } = apiClientFor(platform, PEOPLE.maren)
  const { tidewell } = platform.company.workspaces
  workspace.offer([tidewell])
  workspace.choose(tidewell.id)
  const unsent = fakeKeptTexts()
  function start(userId: string) {
    const service = createEmail({
      ...{ workspace, unsent, log, onShutdown() {} },
      createRequests: (options) => createCallsRequests({ vemra, workspace, ...options }),
      vemraOrigin: 'https://app.example.com',
    })
    // Until this call the session is inactive, and a write in it would answer `signed-out` without
    // reaching the platform.
    service.setActive(true, 'lost', userId)
    return service
  }
  const email = start(PEOPLE.maren.id)

  // More than a read: each successful list also renews the envelope and text that the service
  // takes as shown for every draft on it.
  async function drafts() {
    const answer = await email.list()
    return answer.status === 'ok' ? answer.page.drafts : []
  }
  // Because of this first listing, a test starts with its drafts already shown. Without it, a send
  // would have no envelope to compare.
  const draftIds = (await drafts()).map(({ id }) => id)
  const [draftId = ''] = draftIds
  // The save isn't awaited on purpose. It takes its number and its place in the lane before its
  // first await, so the send asked right after it waits behind it and knows it as the newest save.
  function approve(draftBody = 'Dear Sunniva, yes.') {
    void email.save({ draftId, draftBody })
    return email.sendReply(draftId)
  }
  return { platform, email, start, logged, drafts, draftId, draftIds, approve, outbox: mailboxStore(platform).outbox }
}

test('a reply goes out once, behind its save, and its result waits until it was shown', async () => {
  const { email, drafts, draftId, approve, outbox, logged } = await signedIn()
  expect((await drafts())[0]?.sources?.map(({ link }) => link)).toEqual([
    expect.stringContaining('https://app.example.com/cortex/'),
    expect.stringContaining('https://app.example.com/cortex/'),
  ])
  // Nothing was saved in this session, so there is no save result to report and the send stops
  // before the route.
  expect(await email.sendReply(draftId)).toEqual({ status: 'not-saved', save: null })

  // By the time `discard` is called, the send is already in the draft's lane, and a lane takes no
  // second ending write.
  const [sent, discarded] = await Promise.all([approve(), email.discard(draftId)])
  expect([sent.status, discarded.status]).toEqual(['accepted', 'busy'])
  const { writes } = email.writes()
  // The lane keeps one finished record, that of the newest write, so the send has replaced the
  // save before it.
  expect(writes).toMatchObject([{ phase: 'done', kind: 'send', draft: { recipientName: 'Sunniva Lie' } }])
  for (const write of writes) email.writeShown(write)
  expect(email.writes().writes).toEqual([])

  // This text equals the last saved one, so the save reads the list first. A draft missing there
  // is no objection, so the platform's own refusal becomes the answer, and the send passes it on.
  expect(await approve()).toMatchObject({ status: 'not-saved', save: { status: 'already-handled' } })
  expect(outbox).toMatchObject([{ body: 'Dear Sunniva, yes.' }])
  expect(logged.join()).not.toMatch(/sunniva|balcony/i)
})

// The first three leave open whether the mail went. The 502 isn't a door code and is at least 500,
// so it reads as `unconfirmed`, while 429 with `rate_limited` is refused before the request is
// carried out.
test.each<[Fault, string]>([
  [{ kind: 'lose' }, 'unconfirmed'],
  [{ kind: 'nonsense' }, 'unconfirmed'],
  [{ kind: 'refuse', status: 502, code: 'upstream_error' }, 'unconfirmed'],
  [{ kind: 'refuse', status: 429, code: 'rate_limited' }, 'rate-limited'],
  [{ kind: 'refuse', status: 409, code: 'gmail_needs_reconnect' }, 'gmail-needs-reconnect'],
])('a send that meets %j is %s', async (fault, status) => {
  const { platform, approve } = await signedIn()
  // Limited to POST, so the save, a PATCH, still succeeds and the fault meets only the send.
  platform.faults.add({ ...fault, method: 'POST', path: DRAFTS })
  expect(await approve()).toMatchObject({ status })
})

test('a reply goes only to the recipients that the app showed', async () => {
  const { platform, drafts, draftId, approve, outbox } = await signedIn()
  const caller = { person: PEOPLE.maren, workspace: platform.company.workspaces.tidewell } as Caller
  const stored = mailboxStore(platform)
    .draftsOf(caller)
    .find(({ id }) => id === draftId)
  // Changes the copies on the platform after the app has listed the draft. The typed text still
  // saves, but the send reads the list again and finds a different envelope.
  Object.assign(stored ?? {}, { ccEmails: ['press@example.com'] })
  expect(await approve()).toEqual({ status: 'changed' })
  expect(outbox).toEqual([])

  platform.faults.add({ kind: 'drop', method: 'GET', path: DRAFTS })
  // New text is needed here: it differs from the stored one, so the save skips the list and
  // succeeds, and the dropped read stops the send. With the same text, the save would meet the
  // fault first.
  expect(await approve('Typed anew')).toEqual({ status: 'unavailable', retryAfterMs: null })
  platform.faults.clear()
  // Listing again makes the added copy part of what the app showed, so the same approval now
  // passes.
  await drafts()
  expect(await approve()).toMatchObject({ status: 'accepted' })
})

test('a reply that was corrected on another computer goes out neither as it was nor unseen', async () => {
  const { platform, email, start, drafts, draftId, approve, outbox } = await signedIn()
  const shown = (await drafts()).find(({ id }) => id === draftId)?.draftBody ?? ''
  // Only one PATCH is refused, so the save from the other service gets through.
  platform.faults.add({ kind: 'refuse', status: 429, code: 'rate_limited', times: 1, method: 'PATCH', path: DRAFTS })
  await email.save({ draftId, draftBody: 'Refused, and given up' })
  const other = start(PEOPLE.maren.id)
  await other.list()
  await other.save({ draftId, draftBody: 'Corrected' })
  // The refused edit left the listed text as the stored one. Approving that text counts as not
  // typed, so the save compares it with the platform, finds `Corrected` and answers `changed`,
  // which the send repeats.
  expect(await approve(shown)).toEqual({ status: 'changed' })
  expect((await drafts()).find(({ id }) => id === draftId)).toMatchObject({ draftBody: 'Corrected' })
  expect(await approve('Corrected')).toMatchObject({ status: 'accepted' })
  expect(outbox).toMatchObject([{ body: 'Corrected' }])
})

test('a reply whose edit was given up after a lost answer goes out as it was drafted', async () => {
  const { platform, email, drafts, draftId, approve, outbox } = await signedIn()
  const drafted = (await drafts()).find(({ id }) => id === draftId)?.draftBody ?? ''
  platform.faults.add({ kind: 'lose', method: 'PATCH', path: DRAFTS })
  await email.save({ draftId, draftBody: 'Half a sent' })
  platform.faults.clear()
  // The lost answer made the service forget the stored text, as the platform may hold `Half a
  // sent`. The drafted text therefore counts as typed and is saved over it, where a comparison
  // could have ended in `changed`.
  await approve(drafted)
  expect(outbox).toMatchObject([{ body: drafted }])
})

test('a refusal of copies says so', async () => {
  const { platform, approve } = await signedIn()
  runCommand('mailbox no-copies', platform)
  expect(await approve()).toMatchObject({ status: 'refused', copiesOff: true })
})

test('quitting sends what was approved, and saves the held edits that fit', async () => {
  const { email, drafts, draftIds, approve, outbox } = await signedIn()
  const [draftId = '', otherId = '', typedId = ''] = draftIds
  // Left running, so the send is still under way when `settle` starts. `settle` then skips the
  // held edit of this draft and waits for the lane instead.
  const sending = approve()
  email.holdEdit({ draftId, draftBody: 'Dear Sunniva, yes.' })
  email.holdEdit({ draftId: typedId, draftBody: 'Typed last' })
  // One character over the limit, so `settle` never tries to save it. It is the one edit counted
  // below.
  email.holdEdit({ draftId: otherId, draftBody: 'x'.repeat(EMAIL_DRAFT_BODY_MAX + 1) })
  expect(await email.settle(50_000)).toBe(1)
  expect(await sending).toMatchObject({ status: 'accepted' })
  expect(outbox).toMatchObject([{ body: 'Dear Sunniva, yes.' }])
  expect((await drafts()).find(({ id }) => id === typedId)).toMatchObject({ draftBody: 'Typed last', edited: true })
})

test('a reply that a quit couldn’t save is there for its writer alone, and goes with its e-mail', async () => {
  const { platform, email, start, draftIds } = await signedIn()
  const [draftId = '', sentId = ''] = draftIds
  // Without a method, the fault also covers the PATCH requests, so neither edit can be saved and
  // both stay held.
  platform.faults.add({ kind: 'drop', path: DRAFTS })
  const typed = { draftId, draftBody: 'Dear Sunniva, this took an hour.' }
  email.holdEdit(typed)
  email.holdEdit({ draftId: sentId, draftBody: 'Typed too' })
  expect(await email.settle(50_000)).toBe(2)

  platform.faults.clear()
  // The kept texts are shared by all these services, but each session reads them for its own user.
  expect(await start(PEOPLE.priya.id).heldEdits()).toEqual([])
  const next = start(PEOPLE.maren.id)
  expect(await next.heldEdits()).toEqual([typed, { draftId: sentId, draftBody: 'Typed too' }])
  // Another service discards the draft, so `next` still holds its edit until its own list shows
  // the draft gone. Only then is the edit from the earlier run dropped.
  await start(PEOPLE.maren.id).discard(sentId)
  await next.list()
  expect(await next.heldEdits()).toEqual([typed])

  // Nobody has looked at it since, so a quit leaves what the platform has.
  await next.settle(50_000)
  // `settle` passes over edits marked as from before, so the text is neither saved nor dropped and
  // a further run finds it again.
  expect(await start(PEOPLE.maren.id).heldEdits()).toEqual([typed])
})
