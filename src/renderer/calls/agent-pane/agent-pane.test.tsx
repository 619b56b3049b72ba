/*
 * Drives the whole pane through the DOM, against a fake bridge whose requests mostly wait until a
 * test answers them. That makes the state between a click and its answer visible, which is where
 * rows leave early, buttons are locked and focus moves. A test renders a call from a few items,
 * presses buttons by their accessible names, answers, and then checks texts, focus and the
 * requests sent. A later read of the call is played by rendering again with other items.
 */
import { fireEvent, render, screen, within } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import type { AskRow } from '../../../bridge/answers/ask-row'
import type { StreamPiece } from '../../../bridge/answers/stream-piece'
import type { CallDetail, StructuredItem } from '../../../bridge/calls/call-record'
import { FAILED_MESSAGE, REVIEW_COPY } from '../review/review-copy'
import type { PushAnswer } from '../todos/push-todos-outcome'
import { PUSH_TODOS_COPY } from '../todos/todos-copy'
import { AgentPane } from './agent-pane'

const OK = { status: 'ok' } as const
const HANDLED = { status: 'already-handled', message: 'Noor approved this.' } as const
const NOT_FOUND = { status: 'not-found' } as const
/**
 * `mayBeDone` marks a request that may have taken effect although no answer came. The tests below
 * expect other words for it than for a plain failure.
 */
const UNAVAILABLE = { status: 'unavailable', retryAfterMs: null, mayBeDone: true } as const
const MOMENTS = { recordingSeekable: true, onJump() {}, onShowInTranscript() {} }
/**
 * Id and name are the same, so a request for the list "Café" can be checked by its name.
 */
const list = (listName: string) => ({ listId: listName, listName })
const LOCATIONS = [
  {
    spaceId: 's',
    spaceName: 'Projects',
    folders: [{ folderId: 'f', folderName: 'Hall', lists: [list('Site work'), list('Café')] }],
  },
]

type Review = NonNullable<Extract<StructuredItem, { section: 'decisions' }>['review']>

const todo = (text: string, review?: Partial<Review>): StructuredItem => ({
  section: 'actionItems',
  text,
  ownerName: null,
  dueDate: null,
  review: review && { actionId: text, status: 'pending', ...review },
})

/**
 * `onRefresh` resolves to false, meaning that no newer read has come on screen. A test that needs
 * one hands it in through `showRead`, which renders the same call with other items.
 */
function renderPane(structuredItems: StructuredItem[], more: Partial<CallDetail> = {}) {
  const bridge = fakeBridge({ calls: { listLocations: async () => ({ status: 'ok', locations: LOCATIONS }) } })
  const onRefresh = vi.fn(async () => false)
  const pane = (items: StructuredItem[]) => {
    const call = {
      callId: 'call',
      structuredItems: items,
      sectionStatuses: [],
      unattributedStagedTodoCount: 0,
      viewerMayReview: true,
      summaryMarkdown: null,
      startedAtISO: null,
      transcriptRows: [],
      ...more,
    } as CallDetail // All that the pane reads.
    return <AgentPane call={call} moments={MOMENTS} callsAreaOff={false} onRefresh={onRefresh} />
  }
  const { rerender } = render(pane(structuredItems))
  return { bridge, onRefresh, showRead: (items: StructuredItem[]) => rerender(pane(items)) }
}

const button = (name: string | RegExp) => screen.getByRole('button', { name })
const press = (name: string | RegExp) => fireEvent.click(button(name))
const showTab = (name: RegExp) => fireEvent.click(screen.getByRole('tab', { name }))
const pendingBlock = () => screen.getByRole('region', { name: /^Waiting for approval/ })
/**
 * `queryAll` gives an empty array for a block without rows, where `getAll` would throw. The block
 * itself must still be there.
 */
const pendingTexts = () =>
  within(pendingBlock())
    .queryAllByRole('listitem')
    .map((row) => row.textContent)

beforeEach(() => {
  Element.prototype.scrollIntoView = async () => {}
  // Every media query matches, the one for reduced motion included, so the section spy jumps at
  // once and sets no pin or timer.
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
})

test('a decided row leaves at once and hands on the focus; a failed one comes back', async () => {
  // Focus goes to the row below, or to the one above when the last row leaves, and to the block
  // itself once it is empty: B hands on to C, C to A, and A to the block.
  const { bridge, onRefresh } = renderPane([todo('A', {}), todo('B', {}), todo('C', {})])
  press('Approve: B')
  expect(document.activeElement?.textContent).toBe('C')
  press('Reject: C')
  expect(document.activeElement?.textContent).toBe('A')
  press('Approve: A')
  expect(document.activeElement).toBe(pendingBlock())

  // The approvals of A and B have no answer yet, so C alone comes back.
  await bridge.answer('calls.rejectItem', NOT_FOUND)
  expect(pendingTexts()).toEqual(['C'])
  expect(screen.getByRole('alert').textContent).toBe(FAILED_MESSAGE.reject)
  expect(onRefresh).not.toHaveBeenCalled()

  // The summary tab leaves the message alone, and so does the return to the section it belongs to.
  // Passing through another section, here the blockers, clears it.
  showTab(/^Summary/)
  showTab(/^To-dos/)
  screen.getByRole('alert')
  showTab(/^Blockers/)
  showTab(/^To-dos/)
  expect(screen.queryByRole('alert')).toBeNull()
})

test('a decision outlasts a stale read, and gives way to what the server says', async () => {
  const { bridge, showRead } = renderPane([todo('A', {})])
  press('Reject: A')
  await bridge.answer('calls.rejectItem', HANDLED)
  screen.getByText(HANDLED.message)
  // This read still has A as pending, as if it had been made before the decision, so the local
  // rejection stands.
  showRead([todo('A', {})])
  screen.getByText('Rejected: 1')
  // Now the read carries an outcome of its own, which replaces the local one: A goes from rejected
  // to approved.
  showRead([todo('A', { status: 'applied' })])
  button('Approved 1')
})

test('the second half of a double click decides neither the row that moved up, nor all in a call that it has just opened', () => {
  const { bridge } = renderPane([todo('A', {}), todo('B', {})])
  // `detail` is the click count that browsers put on a click, so 2 marks the second half of a
  // double click. Of these three clicks just the one with 1 gets through, which leaves a single
  // request, for A.
  fireEvent.click(button('Approve 2 to-dos'), { detail: 2 })
  fireEvent.click(button('Approve: A'), { detail: 1 })
  fireEvent.click(button('Approve: B'), { detail: 2 })
  expect(bridge.requests('calls.approveItem')).toEqual([['A']])
})

// The answers go to A, B and C in that order, and `left` names the rows that come back. "Already
// handled" settles a row but isn't counted as approved: OK, HANDLED, OK reads as 2 approved and 1
// handled, with nothing left. A failed or unanswered row returns, and the text then counts "of 3".
test.each([
  { answers: [OK, OK, OK], text: 'Approved 3', left: [] },
  { answers: [OK, HANDLED, OK], text: 'Approved 2 · 1 already handled', left: [] },
  { answers: [HANDLED, HANDLED, HANDLED], text: REVIEW_COPY.allAlreadyHandled, left: [] },
  {
    answers: [OK, NOT_FOUND, HANDLED],
    text: 'Approved 1 of 3 · 1 already handled. 1 failed — try again.',
    left: ['B'],
  },
  {
    answers: [OK, UNAVAILABLE, OK],
    text: 'Approved 2 of 3. No answer came for 1, which may have been approved.',
    left: ['B'],
  },
])('approving all skips a held to-do and reports: $text', async ({ answers, text, left }) => {
  const { bridge, onRefresh } = renderPane([
    todo('A', {}),
    todo('B', {}),
    todo('C', {}),
    todo('Held', { heldWithoutList: true }),
  ])
  // A held to-do can't be approved: it is still pending at the end, and the button for all counts
  // 3 of the 4 rows.
  press('Approve: Held')
  press('Approve 3 to-dos')
  for (const answer of answers) await bridge.answer('calls.approveItem', answer)
  screen.getByText(text, { selector: 'p' })
  expect(pendingTexts()).toEqual([...left, 'Held'])
  // One read serves the whole batch, whether its rows were approved, already handled or failed.
  expect(onRefresh).toHaveBeenCalledTimes(1)
})

test('somebody who may not review is pointed to the inbox', () => {
  // The spread puts undefined over the default of true. The pane asks for exactly true, so a
  // missing permission hides the buttons.
  renderPane([todo('A', {})], { viewerMayReview: undefined })
  expect(within(pendingBlock()).queryByRole('button')).toBeNull()
  screen.getByText(REVIEW_COPY.pendingInInbox)
})

test('opens on the kind that waits, and says why another is empty', () => {
  const decision: StructuredItem = { section: 'decisions', text: 'D', review: { actionId: 'd', status: 'pending' } }
  // "Raised" has no review, so the decision is the one item that waits, and its tab opens although
  // there is a to-do as well. The failed blockers must not read as if nothing had been raised.
  renderPane([todo('Raised'), decision], { sectionStatuses: [{ section: 'blockers', status: 'failed', flags: [] }] })
  screen.getByRole('tab', { name: /^Decisions/, selected: true })
  showTab(/^Blockers/)
  expect(screen.getByRole('tabpanel').textContent).toContain('Blockers couldn’t be written.')
  expect(screen.queryByText(REVIEW_COPY.nothingRaised)).toBeNull()
})

test('ticks tell to-dos of one text apart, decide what is copied, and go when a to-do moves', async () => {
  const writeText = vi.fn(async () => {})
  vi.stubGlobal('navigator', { clipboard: { writeText } })
  renderPane([todo('Same', {}), todo('Same'), todo('Gone', { status: 'rejected' })])
  // Two to-dos read "Same", but only the one with a review is in the pending block. Ticking it
  // must select one item, not both.
  fireEvent.click(within(pendingBlock()).getByRole('checkbox'))
  screen.getByText('1 selected')
  press('Copy to-dos')
  await screen.findAllByText('Copied 1 to-do.')
  // Approval moves the to-do out of the pending block and drops its tick, so the count is of all 3
  // again. Copying without ticks takes everything but the rejected one, hence two lines.
  press('Approve: Same')
  screen.getByText('3 to-dos')
  press('Copy to-dos')
  await screen.findAllByText('Copied 2 to-dos.')
  expect(writeText.mock.calls).toEqual([['Same'], ['Same\nSame']])
})

test('nothing is read for the ask panel until it opens; then no tab is selected', () => {
  const { bridge } = renderPane([])
  expect(bridge.requests('ask.getThread')).toEqual([])
  press('Ask about this call')
  expect(bridge.requests('ask.getThread')).toEqual([['call']])
  expect(document.activeElement).toBe(screen.getByRole('textbox'))
  expect(screen.queryByRole('tab', { selected: true })).toBeNull()
  // The arrow key works although no tab is selected, and it leads out of the ask panel back to the
  // review.
  fireEvent.keyDown(screen.getByRole('tab', { name: 'Summary' }), { key: 'ArrowRight' })
  screen.getByRole('tab', { name: /^To-dos/, selected: true })
})

test('an answer is added to the log anew once it is whole, and stays when it has been saved', async () => {
  const { bridge } = renderPane([])
  press('Ask about this call')
  await bridge.answer('ask.getThread', { status: 'ok', threadId: 't', rows: [] })
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'How much?' } })
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter' })
  // The pane makes up the request id and sends it as the second argument. The pieces must carry
  // the same id to reach this question.
  const requestId = bridge.requests('ask.start')[0]?.[1] ?? ''
  const send = (piece: StreamPiece) => bridge.emit('ask.onPiece', { requestId, seq: 0, piece })
  await send({ kind: 'text', messageId: 'm', delta: '€4,800.' })
  const growing = await screen.findByText('€4,800.')
  expect(growing.closest('[aria-busy=true]')).not.toBeNull()

  await send({ kind: 'ended', reason: 'finished' })
  const whole = screen.getByText('€4,800.')
  // A log announces elements that are added to it. The growing one was added while busy, so the
  // finished text has to arrive as a new element outside the busy part.
  expect(whole).not.toBe(growing)
  expect(whole.closest('[aria-busy=true]')).toBeNull()
  const rows: readonly AskRow[] = [
    { kind: 'question', id: 'q', text: 'How much?', createdAt: '', unanswered: false },
    { kind: 'answer', id: 'a', markdown: '€4,800.', tools: [], nextSteps: [], createdAt: '' },
  ]
  await bridge.answer('ask.getThread', { status: 'ok', threadId: 't', rows })
  // The saved rows must keep this very element, since a replacement would count as one more
  // addition to the log.
  expect(screen.getByText('€4,800.')).toBe(whole)
})

/**
 * Leaves the push sent but unanswered, with Café chosen and the dialog open.
 */
async function startPush() {
  const pane = renderPane([todo('A'), todo('B')])
  press('Add to a list')
  fireEvent.click(await screen.findByRole('button', { name: 'Café' }))
  press('Add to-dos')
  return pane
}

// Only an `ok` closes the dialog, even when it created nothing. The call is read again in each
// case but the plain refusal. `satisfies` checks every answer against the real type and lets the
// other columns through.
test.each([
  { answer: { status: 'ok', created: 2, failed: [] }, text: 'Pushed 2 to-dos to Café.', staysOpen: false, reads: 1 },
  { answer: { status: 'ok', created: 0, failed: [] }, text: PUSH_TODOS_COPY.nothingNew, staysOpen: false, reads: 1 },
  { answer: { status: 'push-in-progress' }, text: PUSH_TODOS_COPY.conflict, staysOpen: true, reads: 1 },
  { answer: UNAVAILABLE, text: PUSH_TODOS_COPY.unconfirmed, staysOpen: true, reads: 1 },
  { answer: { status: 'refused' }, text: PUSH_TODOS_COPY.error, staysOpen: true, reads: 0 },
] satisfies { answer: PushAnswer; [more: string]: unknown }[])(
  'a push ends with: $text',
  async ({ answer, text, staysOpen, reads }) => {
    const { bridge, onRefresh } = await startPush()
    // While the push is unanswered, a second press sends nothing and Cancel doesn't close the
    // dialog. The request list therefore holds one entry.
    press('Add to-dos')
    press('Cancel')
    expect(bridge.requests('calls.pushTodos')).toEqual([['call', 'Café']])
    await bridge.answer('calls.pushTodos', answer)
    screen.getByText(text, { selector: 'p' })
    expect(screen.queryByRole('dialog') !== null).toBe(staysOpen)
    expect(onRefresh).toHaveBeenCalledTimes(reads)
  },
)

test('a push that fails in part cannot be sent again, and its result outlasts the dialog', async () => {
  const { bridge, showRead } = await startPush()
  await bridge.answer('calls.pushTodos', { status: 'ok', created: 1, failed: [{ title: 'B' }] })
  // A fresh read must not make the button work again: the number of requests stays at 1. After the
  // dialog is closed, the result is still shown as an alert.
  showRead([todo('A', { status: 'applied' }), todo('B')])
  screen.getByText(/^2 to-dos raised/)
  press('Add to-dos')
  expect(bridge.requests('calls.pushTodos')).toHaveLength(1)
  press('Close')
  expect(screen.getByRole('alert').textContent).toBe('Created 1 of 2 to-dos — 1 failed.')
})

test('a search finds a list in a closed folder, which closes again afterwards', async () => {
  renderPane([todo('A')])
  press('Add to a list')
  // Folders start open, as `startPush` finds Café without opening one, so this click closes Hall.
  fireEvent.click(await screen.findByRole('button', { name: 'Hall' }))
  const listsFor = (value: string) => {
    fireEvent.change(screen.getByRole('searchbox'), { target: { value } })
    // `pressed: false` picks out the buttons that can be pressed in and aren't, which leaves out
    // the folder and the dialog's own buttons.
    return screen.queryAllByRole('button', { pressed: false }).map((row) => row.textContent)
  }
  // "cafe" finds "Café", so case and accents don't count. A blank search is no search: Hall is
  // closed again and shows no lists. The array is evaluated from left to right, so the blank
  // search comes second.
  expect([listsFor('cafe'), listsFor(' ')]).toEqual([['Café'], []])
})
