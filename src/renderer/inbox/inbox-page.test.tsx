/*
 * Drives the whole inbox page through a fake bridge whose requests are answered by hand, so that
 * each test decides which answer comes first, late or not at all. A test opens the page with
 * `openInbox`, acts on it as a person would, then answers the requests that this caused. A third
 * argument to `bridge.answer` picks a request by its place: 0 is the first of its kind and -1 the
 * latest. A `getBy` query that stands alone on a line is an assertion too, since it throws when
 * nothing matches.
 */
import { act, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type AnswerOf, fakeBridge } from '../../../tests/fake-bridge'
import { KeptPagesProvider } from '../shared/reads/kept-pages'
import { INBOX_STALE_AFTER_MS } from '../shared/reads/use-window-return'
import { webDecided } from '../shared/web/web-signals'
import { InboxAnswersProvider } from './answers/inbox-answers-provider'
import { useInboxPill } from './count/use-inbox-pill'
import { listOf, mentionOf, myWorkOf, rowOf, tasksOf } from './inbox-fixtures'
import { InboxPage } from './inbox-page'

const USER = { id: 'u1', name: 'Maren Solberg', email: 'maren@example.com' }
const WORKSPACES = [
  { id: 'w1', name: 'Tidewell' },
  { id: 'w2', name: 'Quiet Schools' },
]
/**
 * An index past the end gives a state in which no workspace is chosen.
 */
const workspaceState = (index: number) =>
  ({ status: 'ready', chosen: WORKSPACES[index] ?? null, options: WORKSPACES }) as const
/**
 * As it stands, this says that the request never arrived. A test adds `mayBeDone` where the
 * outcome is unknown.
 */
const UNAVAILABLE = { status: 'unavailable', retryAfterMs: null } as const
const QUESTION = rowOf('question', 'q1')

/**
 * The pill and the answers sit above the page, so hiding the page unmounts neither. That lets a
 * test leave the inbox and come back to the same count.
 */
function Frame({ showsInbox }: { showsInbox: boolean }) {
  const pill = useInboxPill(USER.id)
  return (
    <InboxAnswersProvider userId={USER.id} pill={pill}>
      <p data-testid="count">{pill.counts?.total}</p>
      {showsInbox && <InboxPage user={USER} pill={pill} recording={false} />}
    </InboxAnswersProvider>
  )
}

/**
 * Renders the page and answers its opening reads, so a test starts with no list or task read of
 * the inbox still out. The read of my work is left open, which is why later tests answer that one
 * by place.
 */
async function openInbox(first: AnswerOf<'inbox.list'>, tasks: AnswerOf<'inbox.tasks'> = tasksOf()) {
  const bridge = fakeBridge({ workspace: { getState: async () => workspaceState(0) } })
  const tree = (showsInbox: boolean) => (
    <KeptPagesProvider userId={USER.id}>
      <Frame showsInbox={showsInbox} />
    </KeptPagesProvider>
  )
  const { rerender } = await act(async () => render(tree(true)))
  // The tests reckon from this total: one item fewer is 4.
  await bridge.answer('inbox.count', { status: 'ok', total: 5, email: 0, mentions: 3 })
  await bridge.answer('inbox.answerStates', [])
  await bridge.answer('inbox.list', first)
  await bridge.answer('inbox.tasks', tasks)
  // Unmounts only the page and mounts it again. `meanwhile` runs while the page is away, for
  // signals that it can't hear itself.
  async function leaveAndReturn(meanwhile = () => {}) {
    await act(async () => rerender(tree(false)))
    act(meanwhile)
    await act(async () => rerender(tree(true)))
  }
  return { bridge, leaveAndReturn }
}

const button = (name: string | RegExp) => screen.getByRole('button', { name })
const press = (name: string | RegExp) => userEvent.click(button(name))
/**
 * Null when there is no such row, so a test can assert absence without a throw.
 */
const row = (name: string) => screen.queryByRole('listitem', { name })
/**
 * Before the first count, or after it was dropped, this is an empty string rather than "0".
 */
const count = () => screen.getByTestId('count').textContent

/**
 * Moves the clock first, since the focus handler compares the time of the last read with the time
 * it finds now.
 */
function returnToWindow(afterMs: number) {
  vi.setSystemTime(Date.now() + afterMs)
  fireEvent.focus(window)
}

/**
 * Works from "Needs you" only, as it looks for that heading. The search stays within the dialog,
 * so a button of the same name on the page behind it can't match.
 */
async function chooseView(name: RegExp) {
  await press(/^Needs you/)
  await userEvent.click(within(screen.getByRole('dialog')).getByRole('button', { name }))
}

// Only the clock is faked. Real timeouts keep running, which `userEvent` and `waitFor` rely on.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => vi.useRealTimers())

test('a failed next page can be retried, and one that a reload overtook is dropped', async () => {
  const { bridge } = await openInbox(listOf([rowOf('review', 'r1')], { nextCursor: 'c1' }))
  await press('Load more')
  await bridge.answer('inbox.list', UNAVAILABLE)
  expect(screen.getByRole('alert').textContent).toBe("Couldn't load more items.")
  // The second click must not ask again: the opening read, the failed page and this one make
  // three.
  await userEvent.dblClick(button('Load more'))
  // Half the limit is too soon for a reload, so the number of requests stays at three.
  returnToWindow(INBOX_STALE_AFTER_MS / 2)
  expect(bridge.requests('inbox.list')).toHaveLength(3)

  returnToWindow(INBOX_STALE_AFTER_MS)
  // Answers the reload, the fourth request, before the page that was asked for earlier. The late
  // page belongs to the old list and must not be added to the new one.
  await bridge.answer('inbox.list', listOf([rowOf('review', 'r2')]), 3)
  await bridge.answer('inbox.list', listOf([rowOf('review', 'late')]), 2)
  expect([row('r1'), row('late')]).toEqual([null, null])
  expect(row('r2')).not.toBeNull()
})

test('the next visit shows the kept rows at once, and says nothing when its read fails', async () => {
  const { bridge, leaveAndReturn } = await openInbox(listOf([rowOf('review', 'r1')]))
  await leaveAndReturn()
  // The failure stays silent because the kept rows are still there to read.
  await bridge.answer('inbox.list', UNAVAILABLE)
  expect(row('r1')).not.toBeNull()
  expect(screen.queryByRole('alert')).toBeNull()
})

test('what was decided in a chat or a call is counted at once, and is not shown by the next visit', async () => {
  const { bridge, leaveAndReturn } = await openInbox(listOf([rowOf('decision', 'd1')]))
  act(webDecided)
  await bridge.answer('inbox.count', { status: 'ok', total: 4, email: 0, mentions: 3 })
  expect(count()).toBe('4')
  // The signal also made the list read anew. That read fails, so only what the page remembers of
  // the signal can keep d1 away on the next visit.
  await bridge.answer('inbox.list', UNAVAILABLE)
  await leaveAndReturn()
  expect(row('d1')).toBeNull()

  await bridge.answer('inbox.list', listOf([rowOf('decision', 'd1')]))
  // Now the signal comes while no page is mounted, after a read that had brought d1 back.
  await leaveAndReturn(webDecided)
  expect(row('d1')).toBeNull()
})

test('what was decided in a floating chat beside "Sent" is read anew in both lists', async () => {
  const { bridge } = await openInbox(listOf([]))
  await chooseView(/^Sent/)
  await bridge.answer('inbox.list', listOf([]))
  act(webDecided)
  // The first two requests are the opening read and the one for "Sent". The signal adds one for
  // each list, though only "Sent" is on screen.
  expect(bridge.requests('inbox.list').slice(2)).toEqual([[{ status: 'pending' }], [{ status: 'completed' }]])
})

test('a decision that never left was not made, and one without an answer may have been', async () => {
  const { bridge } = await openInbox(listOf([rowOf('decision', 'd1'), rowOf('decision', 'd2')]))
  await press('Approve: d1')
  // Without `mayBeDone` the decision surely wasn't made, so the row can say that it failed.
  await bridge.answer('inbox.approve', UNAVAILABLE)
  screen.getByText(/^Couldn't approve this. Vemra couldn't be reached/)
  await press('Approve: d2')
  // Here the server may have acted before the connection broke, so the row must not claim a
  // failure.
  await bridge.answer('inbox.approve', { ...UNAVAILABLE, mayBeDone: true })
  screen.getByText('No answer came. It may have been approved.')
})

test('a message that was changed since it was read shows anew, with a line that says so', async () => {
  const send = { to: 'sunniva@example.com', subject: 'Fee', when: null, body: 'Before Friday.' }
  const withMessage = (body: string) =>
    rowOf('decision', 'd1', { details: { kind: 'decision', where: null, send: { ...send, body } } })
  const { bridge } = await openInbox(listOf([withMessage('Before Friday.')]))
  await press('d1')
  const panel = within(screen.getByRole('complementary'))
  await userEvent.click(panel.getByRole('button', { name: 'Approve: d1' }))
  // The approval carries the message as the person read it, which lets the other side notice that
  // it has changed since.
  expect(bridge.requests('inbox.approve')).toEqual([['d1', send]])
  await bridge.answer('inbox.approve', { status: 'changed', row: withMessage('90,000 euros.') })
  panel.getByText('90,000 euros.')
  panel.getByText(/^This message was changed/)

  // The second half of a double click was meant for the old one.
  const approve = panel.getByRole('button', { name: 'Approve: d1' })
  // A `detail` of 2 marks the second click of a double click. It lands on the button of the new
  // message, which the person hasn't read yet, so no second request may leave.
  fireEvent.click(approve, { detail: 2 })
  expect(bridge.requests('inbox.approve')).toHaveLength(1)
})

test("a refused decision keeps its buttons; one that a colleague made stays readable through the list's reload", async () => {
  const { bridge } = await openInbox(listOf([rowOf('decision', 'd1')]))
  await press('Approve: d1')
  // While the approval is out, the opposite decision is held back, so the two can't race.
  await press('Reject: d1')
  expect(bridge.requests('inbox.reject')).toEqual([])
  await bridge.answer('inbox.approve', { status: 'refused', forbidden: true, userMessage: 'Ask Daniel.' })
  screen.getByText("Couldn't approve this. Ask Daniel.")

  await press('Reject: d1')
  const texts = { decisionStatus: 'applied', message: null, userMessage: 'Noor was first.' }
  // A conflict means that the decision was made elsewhere, and it sets off a reload of the list.
  await bridge.answer('inbox.reject', { status: 'conflict', code: 'action_not_pending_or_not_found', ...texts })
  // The reload no longer holds d1, yet its sentence stays on screen and has the focus.
  await bridge.answer('inbox.list', listOf([]))
  expect(document.activeElement).toBe(screen.getByText('Noor was first.'))
  // The conflict itself doesn't lower the count. It stays at 5 until the next one is read.
  expect(count()).toBe('5')
  // The row is still shown but no longer waits, so the heading counts 0.
  screen.getByRole('heading', { name: 'Needs you 0' })
})

test("another workspace starts afresh, and the old one's answer lowers no count", async () => {
  const { bridge } = await openInbox(listOf([rowOf('decision', 'd1')]))
  await press('Approve: d1')
  // The approval is still out when the workspace changes. The old row and the old count must both
  // go at once.
  await bridge.emit('workspace.onStateChanged', workspaceState(1))
  expect([row('d1'), count()]).toEqual([null, ''])
  await bridge.answer('inbox.count', { status: 'ok', total: 2, email: 0, mentions: 0 })
  // The late approval belongs to the old workspace. Had it been counted here, the 2 would have
  // become 1.
  await bridge.answer('inbox.approve', { status: 'ok' })
  expect(count()).toBe('2')

  await bridge.answer('inbox.list', { status: 'forbidden' })
  // A forbidden list offers the other workspaces to choose from.
  await press('Tidewell')
  await waitFor(() => expect(bridge.requests('workspace.choose')).toEqual([['w1']]))
})

test('a read mention hands the focus to the row in its place, and the last one to the heading', async () => {
  const { bridge } = await openInbox(listOf([], { notices: [mentionOf('m1'), mentionOf('m2')] }))
  await chooseView(/^Mentions/)
  // Both buttons are called "Mark read", so the description tells which mention is meant.
  await userEvent.click(screen.getByRole('button', { name: 'Mark read', description: 'm2' }))
  await bridge.answer('inbox.markMentionRead', { status: 'ok' })
  expect(row('m1')?.contains(document.activeElement)).toBe(true)
  expect(count()).toBe('4')

  await press('Mark read')
  // A mention that was already gone leaves the list too, but lowers no count: 5 became 4 with the
  // first one and stays 4.
  await bridge.answer('inbox.markMentionRead', { status: 'not-found' })
  expect(document.activeElement).toBe(button('Mentions'))
  expect(count()).toBe('4')
})

test('a typed answer to a question on the second page survives a read of the first', async () => {
  const firstPage = listOf([rowOf('review', 'r1')], { nextCursor: 'c1' })
  const { bridge, leaveAndReturn } = await openInbox(firstPage)
  // The question is on the second page, and a read of the first page drops it. It has to be loaded
  // again before it can be opened.
  async function openQuestion() {
    await press('Load more')
    await bridge.answer('inbox.list', listOf([QUESTION]))
    await press('q1')
  }
  await openQuestion()
  await userEvent.keyboard('Both')
  await leaveAndReturn()
  await bridge.answer('inbox.list', firstPage)
  await openQuestion()
  // Checks two things at once: the field has the focus, and the draft outlived the unmounted page.
  expect(document.activeElement).toHaveProperty('value', 'Both')
})

test('follows an answer that was sent elsewhere, and locks one that reached the agent without clearing', async () => {
  const { bridge } = await openInbox(listOf([QUESTION]))
  // The answer was sent from elsewhere, so the page learns of it only from the states that it asks
  // for again and again.
  await bridge.answer('inbox.answerStates', [{ state: 'sending', questionId: 'q1', sendId: 7, text: 'Both' }])
  await press('q1')
  // Neither key may send the text a second time while it is on its way. The last line of the test
  // would show such a request.
  await userEvent.keyboard('{Escape}{Control>}{Enter}{/Control}')
  button('Sending…')

  // Waits for the next round of asking in real time, hence the long timeout.
  await waitFor(() => expect(bridge.requests('inbox.answerStates').length).toBeGreaterThan(2), { timeout: 10_000 })
  const result = { status: 'sent-not-cleared' } as const
  await bridge.answer('inbox.answerStates', [{ state: 'settled', questionId: 'q1', sendId: 7, result }])
  // The text reached the agent, so it is locked. What is typed now is not taken up, and the
  // request below still carries "Both".
  await userEvent.keyboard(' and more')
  await press('Send answer')
  expect(bridge.requests('inbox.answerQuestion')).toEqual([[{ questionId: 'q1', answer: 'Both' }]])
})

test("the panel stays for another row's opener or title and for a drag, and closes on a click outside", async () => {
  await openInbox(listOf([rowOf('review', 'r1'), rowOf('review', 'r2')]))
  await press('r2')
  await press('r1')
  await userEvent.click(screen.getByText('r2'))
  const target = screen.getByTestId('count')
  // The button goes down at 0 and up at 50, as when text is selected. That isn't a click outside,
  // so the panel must stay.
  await userEvent.pointer([
    { keys: '[MouseLeft>]', target, coords: { clientX: 0 } },
    { keys: '[/MouseLeft]', target, coords: { clientX: 50 } },
  ])
  // Without a heading in the panel the click would land outside, close the panel and fail the next
  // line.
  await userEvent.click(screen.getByRole('complementary', { name: 'r2' }).querySelector('h2') ?? target)
  screen.getByRole('complementary', { name: 'r2' })
  await userEvent.click(target)
  await waitFor(() => expect(screen.queryByRole('complementary')).toBeNull())
  // The focus returns to r2, which was open last, and not to r1.
  expect(document.activeElement).toBe(button('r2'))
})

test('a done task stays through a read that was already out, and a failed change says why', async () => {
  const { bridge } = await openInbox(listOf([]), tasksOf('t1', 't2'))
  await userEvent.dblClick(button('Mark done: t1'))
  // This read starts before the change is confirmed, so its answer may not know of it.
  returnToWindow(INBOX_STALE_AFTER_MS)
  await bridge.answer('inbox.markTaskDone', { status: 'ok' })
  // The answer lacks t1, but the row has to stay so that it can be reopened below.
  await bridge.answer('inbox.tasks', tasksOf('t2'))
  expect(bridge.requests('inbox.markTaskDone')).toHaveLength(1)

  await press('Reopen: t1')
  await bridge.answer('inbox.reopenTask', { status: 'conflict', code: 'no_open_status', message: 'No open status.' })
  screen.getByText("Couldn't update this task. No open status.")
  // A read that began after the change was settled is believed, and t1 goes.
  returnToWindow(INBOX_STALE_AFTER_MS)
  await bridge.answer('inbox.tasks', tasksOf('t2'))
  expect(row('t1')).toBeNull()
})

test('segments and their menus narrow the list, and a menu stays open after a pick', async () => {
  await openInbox(listOf([rowOf('decision', 'd1'), QUESTION]), tasksOf('t1'))
  // `filter` keeps the names for which `row` finds an element, in the order of this array.
  const shown = () => ['d1', 'q1', 't1'].filter(row)
  await press('Agents options')
  await userEvent.click(screen.getByRole('menuitemradio', { name: 'Question' }))
  // The choice narrows the agents' items only, so the task stays.
  expect(shown()).toEqual(['q1', 't1'])
  screen.getByRole('menu')
  await userEvent.click(screen.getByRole('radio', { name: 'My tasks' }))
  expect(shown()).toEqual(['t1'])
  await press('My tasks options')
  await userEvent.click(screen.getByRole('menuitemcheckbox', { name: 'Urgent' }))
  // t1 has no priority, so "Urgent" leaves nothing. The words are those for an empty task list,
  // not for a filter without matches.
  screen.getByText('Nothing assigned to you')
})

/**
 * Accepts either heading, so it works from the inbox and from my work. `expanded: false` picks the
 * closed switch.
 */
async function chooseBox(name: RegExp) {
  await userEvent.click(screen.getByRole('button', { name: /^(Needs you|My work)/, expanded: false }))
  await userEvent.click(screen.getByRole('tab', { name }))
}

test("my work keeps its tasks when a refresh fails, but not under another view's tab", async () => {
  const { bridge } = await openInbox(listOf([]))
  await chooseBox(/^My work/)
  await bridge.answer('inbox.myWork', myWorkOf('open', 't1'), -1)
  returnToWindow(INBOX_STALE_AFTER_MS)
  await bridge.answer('inbox.myWork', UNAVAILABLE, -1)
  screen.getByText("Couldn't load your work.")
  expect(row('t1')).not.toBeNull()

  await press(/^Due today/)
  await userEvent.click(screen.getByRole('tab', { name: 'Done' }))
  // Each view is asked for on its own, and the filter "Due today" doesn't carry over to "Done".
  expect(bridge.requests('inbox.myWork').slice(-2).flat()).toEqual([
    { view: 'today', filter: 'dueToday' },
    { view: 'done', filter: null },
  ])
  // Place 4 is the read for "Done" and 3 the one for "Today". The later read fails first, then the
  // overtaken one arrives. Neither its task nor the kept t1 may show under "Done".
  await bridge.answer('inbox.myWork', UNAVAILABLE, 4)
  await bridge.answer('inbox.myWork', myWorkOf('today', 'late'), 3)
  expect([row('t1'), row('late')]).toEqual([null, null])
  screen.getByRole('alert')
})

test('a list that couldn’t be refreshed says so as an alert, and a double click on "Try again" reads once', async () => {
  const { bridge } = await openInbox(listOf([QUESTION]))
  returnToWindow(INBOX_STALE_AFTER_MS)
  await bridge.answer('inbox.list', UNAVAILABLE)
  expect(screen.getByRole('alert').textContent).toBe("Couldn't refresh your inbox.")

  await chooseBox(/^My work/)
  await bridge.answer('inbox.myWork', myWorkOf('open', 't1'), -1)
  returnToWindow(INBOX_STALE_AFTER_MS)
  await bridge.answer('inbox.myWork', UNAVAILABLE, -1)
  expect(screen.getByRole('alert').textContent).toBe("Couldn't load your work.")
  const asked = bridge.requests('inbox.myWork').length
  await userEvent.dblClick(button('Try again'))
  // Compared with the number before, since opening and refreshing have asked already.
  expect(bridge.requests('inbox.myWork')).toHaveLength(asked + 1)
})

test('a tick in my work is busy until the next read, a refused one says why, and the inbox reads its tasks again', async () => {
  const { bridge } = await openInbox(listOf([]), tasksOf('t1', 't2'))
  await chooseBox(/^My work/)
  await bridge.answer('inbox.myWork', myWorkOf('open', 't1', 't2'), -1)
  await press('Mark done: t2')
  await bridge.answer('inbox.markTaskDone', { status: 'conflict', code: 'no_done_status', message: 'No done status.' })
  await press('Mark done: t1')
  await bridge.answer('inbox.markTaskDone', { status: 'ok' })
  // The task stays in place but can't be ticked twice while the list catches up.
  expect(button('Mark done: t1').getAttribute('aria-disabled')).toBe('true')

  await bridge.answer('inbox.myWork', myWorkOf('open', 't2'), -1)
  // The button that had the focus left with t1, so the focus moves on to the next task.
  expect(document.activeElement).toBe(button('t2'))
  screen.getByText("Couldn't update this task. No done status.")
  await chooseBox(/^Inbox/)
  // One read on opening and one on return: the tick changed a task that the inbox lists too.
  expect(bridge.requests('inbox.tasks')).toHaveLength(2)
})

test('in my work, tasks keep their places until the hand rests, but another view shows at once', async () => {
  // Timeouts are faked here as well, so the test decides when the hand has rested. `userEvent`
  // would wait on them, hence `fireEvent` throughout.
  vi.useFakeTimers({ toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout'] })
  const { bridge } = await openInbox(listOf([]))
  fireEvent.click(button(/^Needs you/))
  fireEvent.click(screen.getByRole('tab', { name: /^My work/ }))
  await bridge.answer('inbox.myWork', myWorkOf('open', 't1', 't2'), -1)
  const places = () =>
    [...document.querySelectorAll('[data-task-id]')].map((task) => {
      // A task that has left keeps its place as an invisible row, so those below it don't jump.
      const id = task.getAttribute('data-task-id')
      return task.matches('.invisible') ? `${id} has left` : id
    })
  // Each move goes to a new position, 100 further on.
  let clientX = 0
  function moveHand() {
    clientX += 100
    fireEvent.pointerMove(document.body, { clientX })
  }
  async function readWhileMoving(...ids: string[]) {
    moveHand()
    returnToWindow(INBOX_STALE_AFTER_MS)
    await bridge.answer('inbox.myWork', myWorkOf('open', ...ids), -1)
  }

  // The same read twice, to show that a repeat neither moves a row nor drops the gap.
  await readWhileMoving('new', 't2')
  await readWhileMoving('new', 't2')
  expect(places()).toEqual(['t1 has left', 't2', 'new'])
  // After two seconds without a move the gap closes and the order of the last read takes over.
  await act(() => vi.advanceTimersByTimeAsync(2_000))
  expect(places()).toEqual(['new', 't2'])

  await readWhileMoving('t1', 'new', 't2')
  // The read puts t1 first, but while the hand moves it is added at the end.
  expect(places(), 'one that comes back, as after an undo').toEqual(['new', 't2', 't1'])

  await readWhileMoving('t1', 't2')
  fireEvent.click(button('New task'))
  expect(places(), 'while a new one is typed').toEqual(['new has left', 't2', 't1'])

  // Leaving for the inbox and coming back settles the places, so the last read's order, t1 then
  // t2, is the one that the next read is held against.
  for (const name of [/^Inbox/, /^My work/]) {
    fireEvent.click(screen.getByRole('button', { name: /^(Needs you|My work)/, expanded: false }))
    fireEvent.click(screen.getByRole('tab', { name }))
  }
  await bridge.answer('inbox.myWork', myWorkOf('open', 't2'), -1)
  expect(places(), 'after a look at the inbox').toEqual(['t1 has left', 't2'])

  moveHand()
  // The hand has just moved, yet nothing is held: places matter only within one view.
  fireEvent.click(screen.getByRole('tab', { name: 'Today' }))
  await bridge.answer('inbox.myWork', myWorkOf('today', 't3'), -1)
  expect(places(), 'another view').toEqual(['t3'])
})

test('a task that my work no longer lists stays open until the person has left its panel', async () => {
  const { bridge } = await openInbox(listOf([]))
  await chooseBox(/^My work/)
  await bridge.answer('inbox.myWork', myWorkOf('open', 't1', 't2'), -1)
  await press('t1')
  const panel = () => screen.queryByRole('region', { name: 't1' })
  returnToWindow(INBOX_STALE_AFTER_MS)
  // The read no longer lists t1, but its panel is in use and mustn't vanish under the person's
  // hands.
  await bridge.answer('inbox.myWork', myWorkOf('open', 't2'), -1)
  expect(panel()).not.toBeNull()

  // Acting on another task takes the focus out of the panel, so the next read may close it.
  await press('Mark done: t2')
  returnToWindow(INBOX_STALE_AFTER_MS)
  await bridge.answer('inbox.myWork', myWorkOf('open', 't2'), -1)
  expect(panel()).toBeNull()
})

test('a server without my work takes its tab away', async () => {
  const { bridge } = await openInbox(listOf([]))
  await chooseBox(/^My work/)
  await bridge.answer('inbox.myWork', { status: 'not-available' }, -1)
  // The page went back to the inbox by itself, or there would be no "Needs you" to press.
  await press(/^Needs you/)
  expect(screen.getAllByRole('tab')).toHaveLength(2)
})

test('a panel that was open when the person chose another box stays closed on their return', async () => {
  await openInbox(listOf([rowOf('review', 'r1')]))
  await press(/^Needs you.*waiting/)
  // `fireEvent` sends the click alone, without pointer events, and the open switch is still there
  // for its tab to be picked.
  fireEvent.click(button('r1'))
  fireEvent.click(screen.getByRole('tab', { name: /^My work/ }))
  await chooseBox(/^Inbox/)
  expect(screen.queryByRole('complementary')).toBeNull()
})

test('every list that failed is read again once the network is back, and only one read of it is out', async () => {
  const { bridge } = await openInbox(UNAVAILABLE, UNAVAILABLE)
  await bridge.answer('inbox.myWork', UNAVAILABLE)
  await chooseView(/^Sent/)
  await bridge.answer('inbox.list', UNAVAILABLE)
  // Three signals in a row must not start a second read while the first is out.
  for (let times = 0; times < 3; times++) fireEvent(window, new Event('online'))
  const lists = ['inbox.list', 'inbox.tasks', 'inbox.myWork'] as const
  // Pending and "Sent" were each read once and are read once more, which makes four. Tasks and my
  // work go from one to two.
  expect(lists.map((list) => bridge.requests(list).length)).toEqual([4, 2, 2])
})
