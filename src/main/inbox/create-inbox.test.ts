/*
 * Drives the inbox service through its own methods against a platform that is started anew for
 * each test, then checks both the answers and what changed in the platform's stores. `signedIn`
 * does the setup: it signs a person in, chooses a workspace and starts a service. Commands and
 * faults make the platform refuse, drop or garble requests. Tests about quitting shut one service
 * down and start a second over the same kept texts and workspace.
 */
import { expect, onTestFinished, test } from 'vitest'
import { apiClientFor } from '../../../stand_in/platform/api-client-for'
import { callStore } from '../../../stand_in/platform/calls/call-store'
import { FULL_REVIEW_CALL_ID } from '../../../stand_in/platform/calls/create-call-history'
import { runCommand } from '../../../stand_in/platform/commands'
import { PEOPLE, type Person } from '../../../stand_in/platform/company/people'
import { cortexStore } from '../../../stand_in/platform/cortex/cortex-store'
import type { DecisionSeed } from '../../../stand_in/platform/inbox/inbox-seeds'
import { type Item, openInboxes } from '../../../stand_in/platform/inbox/inbox-store'
import { requestAs } from '../../../stand_in/platform/request-as'
import { startPlatform } from '../../../stand_in/platform/start-platform'
import { taskTitled } from '../../../stand_in/platform/tasks/tasks-for'
import type { InboxListName, InboxRow } from '../../bridge/inbox/inbox-list'
import { MY_WORK_GLANCE_KEYS, MY_WORK_GLANCE_VIEW, MY_WORK_VIEWS, type MyWorkQuery } from '../../bridge/inbox/my-work'
import { createCallsRequests, type RequestsOptions } from '../backend/api/create-calls-requests'
import { fakeKeptTexts } from '../backend/fake-kept-texts'
import { fakeQuit } from '../backend/fake-quit'
import { createInbox } from './create-inbox'

/**
 * What is made here outside `start` is shared by the services of one test, so it lives on when a
 * service is shut down.
 */
async function signedIn(person: Person = PEOPLE.maren) {
  const platform = await startPlatform({ plain: true })
  onTestFinished(() => platform.stop())
  const { vemra, workspace, log } = apiClientFor(platform, person)
  const { id, name } = platform.company.workspaces.tidewell
  workspace.offer([{ id, name }])
  workspace.choose(id)
  // Gives a text for any address, so that no picture is fetched.
  const pictures = { get: async (address: unknown) => `picture at ${address}`, clear() {} }
  // Made once and passed to each service, which is how a later one finds what an earlier one kept.
  const unsent = fakeKeptTexts()
  const deps = {
    createRequests: (options: RequestsOptions) => createCallsRequests({ vemra, workspace, ...options }),
    agentPictures: pictures,
    photos: pictures,
    vemraOrigin: 'https://app.example.com',
    clock: { now: Date.now, timeZone: () => 'UTC' },
    unsent,
    log,
  }
  function start() {
    // Each service gets quit hooks of its own, so a test shuts down just the one it means.
    const quit = fakeQuit()
    const service = createInbox({ ...deps, ...quit.hooks })
    // Needed before any answer is sent: while the service isn't active, outcomes of answers are
    // not recorded.
    service.setActive(true, 'lost', person.id)
    return { inbox: service, quit }
  }
  const { inbox, quit } = start()

  // Follows the cursors to the last page and joins the rows in order. It throws on a failed read,
  // which would otherwise look like an empty list.
  async function rows(status: InboxListName = 'pending', cursor?: string): Promise<InboxRow[]> {
    const answer = await inbox.list({ status, cursor })
    if (answer.status !== 'ok') throw new Error(answer.status)
    return [...answer.page.rows, ...(answer.page.nextCursor ? await rows(status, answer.page.nextCursor) : [])]
  }
  // Matches the start of a title in the pending list. Without a match it gives the id `missing`,
  // so the test fails at what it does next.
  const idOf = async (title: string) => (await rows()).find((row) => row.title?.startsWith(title))?.id ?? 'missing'
  return { platform, inbox, quit, start, workspace, rows, idOf }
}

test('pages through all kinds, and the count is the items, the mentions and the e-mail drafts together', async () => {
  const { inbox, rows } = await signedIn()
  const all = await rows()
  expect(all.length).toBeGreaterThan(20)
  expect(new Set(all.map(({ kind }) => kind)).size).toBe(5)
  // Mentions and drafts are not among the pending rows, so they are added: 25 rows would make a
  // total of 36.
  expect(await inbox.count()).toEqual({ status: 'ok', total: all.length + 3 + 8, email: 8, mentions: 3 })
  expect(Object.fromEntries(all.map(({ title, about }) => [title, about]))).toMatchObject({
    'Send the revised fee to Sunniva': 'sunniva@harbour-hall.example.com · Revised fee for the balcony',
    'Tell the site team about the new start time': '#site-team · We start at seven tomorrow.',
    'Check for new tenders every morning': 'Tender · Weekdays at 07:00',
    'Stop the Friday digest': 'Follow-up · No schedule',
    'Keep write-ups to one page': 'Minutes',
    'Raise the priority of a measurement': 'Measure row 3, seat 4 · Seat measurements',
    'Move a measurement to the rehearsal rooms': 'Measure row 2, seat 1 · → Rehearsal rooms',
    'Order oak panel samples': 'Harbour Hall / Rehearsal rooms',
    'Reorder microphone windscreens': 'Windscreen, 90 mm',
    'Import last year’s measurements': 'measurements.csv',
    'Publish the studio’s new profile': null,
  })
})

test('an approval takes effect, and a second decision is a conflict wherever it is made', async () => {
  const { platform, inbox, rows, idOf } = await signedIn()
  // Both ids are looked up first, because `idOf` searches the pending list and a decided item is
  // no longer there.
  const [task, filing] = [await idOf('Order oak'), await idOf('File the classroom')]
  expect(await inbox.approve(task)).toEqual({ status: 'ok' })
  expect(taskTitled(platform, 'Order oak panel samples').list.name).toBe('Rehearsal rooms')
  expect(await inbox.reject(task)).toMatchObject({ status: 'conflict', decisionStatus: 'applied' })

  // Noor decides through the platform's API, so this inbox has no part in it and learns of it from
  // the conflict.
  await requestAs(platform, PEOPLE.noor, 'POST', `/api/desktop/agent-actions/${filing}/approve`)
  expect(await inbox.approve(filing)).toMatchObject({ status: 'conflict' })
  const { documents } = cortexStore(platform).libraryOf(platform.company.workspaces.tidewell)
  expect(documents.has('classroom-measurements-second-visit')).toBe(true)
  expect((await rows('completed')).find(({ id }) => id === filing)?.filing).toEqual({ undone: false })
})

test('a message goes out only as it was read, and not while it can’t be compared', async () => {
  const { platform, inbox, rows } = await signedIn()
  const find = async () => (await rows()).find(({ title }) => title === 'Send the revised fee to Sunniva')
  const shown = await find()
  const [id, message] = [shown?.id ?? '', shown?.details?.kind === 'decision' ? shown.details.send : null]
  // Puts another message in place of the one that was read. The item is replaced by a copy, and
  // `message` still holds the old text.
  for (const { items } of openInboxes(platform).values()) {
    const item = items.get(id) as Item<DecisionSeed> | undefined
    if (item) items.set(id, { ...item, seed: { ...item.seed, send: { to: 'press@example.com', body: 'New price' } } })
  }
  const answer = await inbox.approve(id, message)
  // The result carries the new text, which the page needs to ask the person again.
  expect(answer).toMatchObject({ status: 'changed', row: { id, details: { send: { body: 'New price' } } } })

  // Read again, so that the comparison would succeed from here on if the list could be fetched.
  const now = await find()
  const read = now?.details?.kind === 'decision' ? now.details.send : null
  // Only reading the list is dropped. The approval itself could get through, so `unavailable`
  // shows that it waits for the comparison.
  platform.faults.add({ kind: 'drop', method: 'GET', path: '/api/desktop/inbox/items' })
  expect(await inbox.approve(id, read)).toEqual({ status: 'unavailable', retryAfterMs: null })
  platform.faults.clear()
  expect(await inbox.approve(id, read)).toEqual({ status: 'ok' })
  // The item is no longer pending, so there is nothing to compare. The decision is sent all the
  // same, and the platform answers with the conflict.
  expect(await inbox.approve(id, read)).toMatchObject({ status: 'conflict' })
})

test("a call's to-do that is approved in the inbox is approved on the call's page", async () => {
  const { platform, inbox, rows } = await signedIn()
  const todo = (await rows()).find(({ kind, agentName }) => kind === 'decision' && agentName === 'Minutes')
  // Passed without a message, so the approval goes out with no look at the pending list.
  expect(await inbox.approve(todo?.id ?? 'missing')).toEqual({ status: 'ok' })
  // The call's verdicts are kept under the same id as the inbox item.
  expect(callStore(platform).find(FULL_REVIEW_CALL_ID)?.verdicts[todo?.id ?? '']).toBe('applied')
})

test('a 403 about one thing keeps the workspace, and a bare one forgets it', async () => {
  const { platform, inbox, workspace, idOf } = await signedIn(PEOPLE.chloe)
  const id = await idOf('Order oak')
  // This 403 brings a text for the person, which makes it a refusal of one action.
  expect(await inbox.approve(id)).toMatchObject({ status: 'refused', forbidden: true, userMessage: expect.any(String) })
  const viewOnly = taskTitled(platform, 'Measure row 1, seat 1')
  // As a viewer of the list, Chloe may see the task but not change it.
  viewOnly.list.members.set(PEOPLE.chloe.id, 'viewer')
  expect(await inbox.markTaskDone(viewOnly.id)).toEqual({ status: 'forbidden' })
  // Checked after both refusals, since either could have cost the workspace choice.
  expect(workspace.get()).not.toBeNull()

  // From here the platform answers 403 with nothing that ties it to one item, which is read as a
  // lost workspace.
  runCommand('refuse 403 forbidden', platform)
  expect(await inbox.approve(id)).toEqual({ status: 'forbidden' })
  // Polled, so that the test doesn't rely on the choice being gone by the time the answer returns.
  await expect.poll(workspace.get).toBeNull()
})

test('a task leaves the list when it is done, and comes back when it is reopened', async () => {
  const { inbox } = await signedIn()
  const ids = async () => {
    const answer = await inbox.tasks()
    return answer.status === 'ok' ? answer.tasks.tasks.map(({ id }) => id) : []
  }
  const [first = ''] = await ids()
  expect(await inbox.markTaskDone(first)).toEqual({ status: 'ok' })
  expect(await ids()).not.toContain(first)
  // Reopened by the id from before, as the list no longer has it.
  await inbox.reopenTask(first)
  expect(await ids()).toContain(first)
})

test('two asks share one send, whose outcome is handed out once', async () => {
  const { platform, inbox, idOf } = await signedIn()
  const questionId = await idOf('Which lots')
  const first = inbox.answerQuestion({ questionId, answer: 'Both' })
  // The upper-case id must lead to the same send, and `Neither` must not be sent.
  const second = inbox.answerQuestion({ questionId: questionId.toUpperCase(), answer: 'Neither' })
  // Read before anything is awaited, while the send is still under way. It shows the first ask's
  // text.
  expect(inbox.answerStates()).toEqual([{ state: 'sending', questionId, sendId: 1, text: 'Both' }])
  expect(await second).toEqual(await first)
  // The platform's own record proves that one answer arrived, not two.
  expect([...openInboxes(platform).values()][0]?.answers).toEqual([{ questionId, answer: 'Both' }])
  expect(inbox.answerStates()).toEqual([{ state: 'settled', questionId, sendId: 1, result: { status: 'ok' } }])
  // The read before this one took the outcome out.
  expect(inbox.answerStates()).toEqual([])
})

test('an answer that reached the agent is only cleared by the next try, whatever was typed', async () => {
  const { platform, inbox, idOf, rows } = await signedIn()
  const questionId = await idOf('Which lots')
  const statusOf = async (answer: string) => (await inbox.answerQuestion({ questionId, answer })).result.status
  // Lets the answer reach the agent but leaves the question open.
  runCommand('inbox uncleared', platform)
  expect(await statusOf('Both')).toBe('sent-not-cleared')
  // Refuses a single POST. A first try would end as `maybe-sent`, but here the text is known to
  // have arrived, so the status stays `sent-not-cleared`.
  runCommand('refuse 503 POST x1', platform)
  expect(await statusOf('Neither')).toBe('sent-not-cleared')
  // With the refusal used up, this try clears the question.
  expect(await statusOf('Neither')).toBe('ok')
  // `Neither` was passed twice and is not in the record, because the kept text `Both` was used for
  // both tries.
  expect([...openInboxes(platform).values()][0]?.answers).toEqual([{ questionId, answer: 'Both' }])

  await rows() // The list shows that the question is gone, so no page needs its outcome.
  expect(inbox.answerStates()).toEqual([])
})

test('an ask of the next sign-in waits for the earlier send and sends nothing', async () => {
  const { inbox, idOf } = await signedIn()
  const questionId = await idOf('Which lots')
  // Not awaited on purpose: the send has to be running when the sign-in changes.
  void inbox.answerQuestion({ questionId, answer: 'Both' })
  // Off and on again moves the generation by two, so the running send belongs to another scope
  // though person and workspace are the same.
  inbox.setActive(false)
  inbox.setActive(true)
  const waited = { sendId: 2, result: { status: 'waited' } }
  // An ask that only waits still takes a number of its own, hence 2.
  expect(await inbox.answerQuestion({ questionId, answer: 'Neither' })).toEqual(waited)
  // The first send's outcome isn't here, since it belongs to the earlier sign-in and was dropped.
  expect(inbox.answerStates()).toEqual([{ state: 'settled', questionId, ...waited }])
})

test('tells an answer that may have arrived from one that has not', async () => {
  const { platform, inbox, idOf } = await signedIn()
  const questionId = await idOf('Which lots')
  // The order of the rows matters. The last one sets no fault and expects `already-answered`,
  // which can only come about if an earlier `maybe-sent` try did reach the platform.
  for (const [command, result] of [
    ['inbox no-credits', { status: 'not-sent', reason: 'out-of-credits' }],
    ['refuse 429', { status: 'rate-limited' }],
    ['refuse 500', { status: 'maybe-sent' }],
    ['nonsense', { status: 'maybe-sent' }],
    ['lose', { status: 'maybe-sent' }],
    ['clear', { status: 'already-answered' }],
  ] as const) {
    runCommand(command, platform)
    // The command is passed as the message, so a failure names its row.
    expect((await inbox.answerQuestion({ questionId, answer: 'Both' })).result, command).toMatchObject(result)
    // Both resets run after each row, so that one fault doesn't reach into the next.
    runCommand('clear', platform)
    runCommand('inbox normal', platform)
  }
})

test('my work is not available on a server without it', async () => {
  const { platform, inbox } = await signedIn()
  runCommand('missing', platform)
  expect(await inbox.myWork({ view: 'today', filter: null })).toEqual({ status: 'not-available' })
})

test("my work's figures, counts and groups agree, and follow a task that is done", async () => {
  const { platform, inbox } = await signedIn()
  // Flattens the sections into one list, as the figures count tasks across all groups.
  async function read(query: MyWorkQuery) {
    const answer = await inbox.myWork(query)
    if (answer.status !== 'ok') throw new Error(answer.status)
    return { ...answer.myWork, tasks: answer.myWork.sections.flatMap(({ tasks }) => tasks) }
  }
  const { id } = taskTitled(platform, 'Send Sunniva the revised cost estimate')
  // Done before the first read, so the figures compared below must already include the change.
  await inbox.markTaskDone(id)

  const { views, glance, tasks } = await read({ view: 'done', filter: 'recentlyDone' })
  // The task that was done last is expected at the top.
  expect(tasks[0]).toMatchObject({ id, done: true, closed: true })
  // Reads each view without a filter and compares its number of tasks with the figure from the
  // first read. Nothing changes in between, so the two must agree.
  for (const view of MY_WORK_VIEWS) expect((await read({ view, filter: null })).tasks.length, view).toBe(views?.[view])
  for (const filter of MY_WORK_GLANCE_KEYS) {
    // A glance figure counts within one view, so its filter is read together with that view.
    expect((await read({ view: MY_WORK_GLANCE_VIEW[filter], filter })).tasks.length, filter).toBe(glance?.[filter])
  }
})

test('a half-written answer outlives a quit, in its workspace, until it is sent', async () => {
  const { inbox, quit, start, workspace, rows } = await signedIn()
  const question = (await rows()).find(({ kind }) => kind === 'question')
  // The id is put in lower case, because the held answer is compared exactly with what comes back.
  const held = { questionId: question?.id.toLowerCase() ?? '', answer: 'Lot 2 only, because' }
  await inbox.holdAnswer(held)
  // Must be finished before the next service starts, which reads what this one has kept.
  await quit.shutDown()

  const next = start()
  expect(await next.inbox.heldAnswers()).toEqual([held])
  workspace.offer([...workspace.options(), { id: 'other', name: 'Other' }])
  workspace.choose('other')
  // The text is still kept, but belongs to the first workspace and must not show in this one.
  expect(await next.inbox.heldAnswers()).toEqual([])
  // The first option is the workspace that was offered at sign-in, as the other was added after
  // it.
  workspace.choose(workspace.options()[0]?.id ?? '')
  // Sending the answer is what ends its keeping. The third service below finds nothing, even after
  // another shutdown.
  expect(await next.inbox.answerQuestion(held)).toMatchObject({ result: { status: 'ok' } })
  await next.quit.shutDown()
  expect(await start().inbox.heldAnswers()).toEqual([])
})

test('an answer typed in somebody’s only workspace is back in that one after they have joined another', async () => {
  const { inbox, quit, start, workspace, idOf } = await signedIn(PEOPLE.priya)
  const [tidewell] = workspace.options()
  if (!tidewell) throw new Error('No workspace')
  // Leaves the workspace on offer but not chosen, so the answer is held while no choice is made.
  workspace.clear()
  const held = { questionId: (await idOf('Which lots')).toLowerCase(), answer: 'Lot 2 only' }
  await inbox.holdAnswer(held)
  await quit.shutDown()

  const other = { id: 'other', name: 'Other' }
  workspace.offer([tidewell, other])
  workspace.choose(other.id)
  const next = start()
  await next.inbox.list({})
  // The answer must not turn up in the newly joined workspace, although that is the first one
  // chosen since it was typed.
  expect(await next.inbox.heldAnswers()).toEqual([])
  workspace.choose(tidewell.id)
  await next.inbox.list({})
  expect(await next.inbox.heldAnswers()).toEqual([held])
})
