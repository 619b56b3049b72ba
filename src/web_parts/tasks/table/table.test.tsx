/*
 * Drives the whole table inside a page frame with mouse and keys, against a fake bridge, and then
 * checks the functions for estimates, totals and layouts alone. Most tests look at two things: the
 * label of the focused element and the parsed bodies of the requests that went out. An answer
 * comes only when a test calls for one, so what is seen before that doesn't depend on the server.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import { WebPageFrame } from '../web-page-frame'
import { estimateEdit } from './cells/estimate-cell'
import { mergeReportedOrder, parseListTabColumnLayout, withReportedOrder } from './layout/column-layout'
import { tableOf } from './table-read'
import { computeTableTotals } from './table-totals'
import { TableViewClient } from './table-view-client'

/**
 * Repeats one letter, so 'e' gives an id that starts with eeeeeeee. The tests for names rely on
 * those eight characters.
 */
const id = (letter: string) => `${letter.repeat(8)}-4b7d-4e25-9a3e-5d0c8b7a6f21`
const LIST = id('0')
const BUDGET = { id: id('b'), listId: LIST, name: 'Budget', type: 'money', config: { currency: 'EUR' } }
/**
 * The maximum is what the tests of a refusal need: 640 fits and 1000 doesn't.
 */
const SEATS = { id: id('5'), listId: LIST, name: 'Seats', type: 'number', config: { max: 900 } }
const HALFWAY = {
  id: id('9'),
  listId: LIST,
  name: 'Progress',
  type: 'number',
  config: { min: 0, max: 100, display: 'progress' },
}
const REPORTS = { id: id('8'), listId: LIST, name: 'Reports', type: 'files', config: {} }
/**
 * 'short' has just the five characters allowed, and 'too long' has eight.
 */
const NOTES = { id: id('7'), listId: LIST, name: 'Notes', type: 'long_text', config: { maxLength: 5 } }
const FIELDS = [BUDGET, SEATS, HALFWAY, REPORTS, NOTES]
const HOUR_MS = 3_600_000

const task = (letter: string, fields: object = {}) => ({
  id: id(letter),
  title: `Task ${letter}`,
  status: 'open',
  listId: LIST,
  ...fields,
})
/**
 * The tasks go through the real reader, so the component gets what it would get from a response.
 * The null among the user names is there for that: the reader turns it into an empty name.
 */
function readOf(tasks: readonly object[], canEdit = true) {
  const read = tableOf({
    lists: [
      {
        id: LIST,
        name: 'Hall',
        statuses: [
          { key: 'open', label: 'To do' },
          { key: 'done', label: 'Done' },
        ],
      },
    ],
    tasks,
    customFields: FIELDS,
    userNamesById: { [id('a')]: 'Ada', [id('e')]: '', [id('f')]: null },
    canEditByTaskId: Object.fromEntries(tasks.map((one) => [Reflect.get(one, 'id'), canEdit])),
  })
  if (!read) throw new Error('The table can’t be read')
  return read
}

let bridge: FakeBridge
beforeEach(() => {
  // The column layout is kept in local storage and would otherwise reach the next test.
  localStorage.clear()
  bridge = fakeBridge()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

/**
 * Without `canEdit`, undefined is passed on, and the default of `readOf` makes each task editable.
 */
function openTable(tasks: readonly object[], canEdit?: boolean) {
  render(
    <WebPageFrame workspaceId="w">
      <TableViewClient
        {...readOf(tasks, canEdit)}
        spaceId={id('5')}
        folderId={null}
        layoutScope={{ kind: 'list', id: LIST }}
        currentUserId="ada"
        isOutdated={false}
      />
    </WebPageFrame>,
  )
  return userEvent.setup()
}
const cell = (name: string) => screen.getByRole('group', { name })
const focused = () => document.activeElement?.getAttribute('aria-label')
const sent = () => bridge.requests('tasks.webRequest').map(([{ body }]) => JSON.parse(body ?? 'null'))
/**
 * `act` lets React apply what follows from the answer before the test goes on.
 */
const reply = (status: number) =>
  act(() => bridge.answer('tasks.webRequest', { kind: 'answer', status, body: '{"error":"not_allowed"}' }))

test('titles and estimates are typed down the table without the mouse', async () => {
  const user = openTable([task('a'), task('c')])
  await user.click(screen.getByRole('button', { name: 'Edit title for Task a' }))
  await user.keyboard('Hang the curtain{Enter}')
  expect(focused()).toBe('Task, Task c')
  await user.keyboard('{Enter}Tune the organ{Enter}')
  // There is no row below, so the same cell is selected again. Its label already has the new
  // title.
  expect(focused()).toBe('Task, Tune the organ')

  // Five steps lead from the title over status, assignee, priority and due date to the estimate.
  // Hours are typed and milliseconds sent: 1.5 becomes 5,400,000.
  await user.keyboard('{ArrowRight}{ArrowRight}{ArrowRight}{ArrowRight}{ArrowRight}{Enter}1.5{Enter}')
  await reply(200)
  await reply(200)
  expect(sent()).toMatchObject([
    { title: 'Hang the curtain' },
    { title: 'Tune the organ' },
    { timeEstimateMs: 1.5 * HOUR_MS },
  ])
  screen.getByRole('button', { name: 'Estimate for Tune the organ: 1h 30m. Edit' })
})

test('numbers are typed down a column with Arrow Down, and one that is skipped stays', async () => {
  const user = openTable([task('a'), task('c', { timeEstimateMs: 2 * HOUR_MS }), task('d')])
  await user.click(screen.getByRole('button', { name: /^Estimate for Task a/ }))
  // Arrow Down opens the next estimate at once. The second one leaves the 2h of Task c untouched,
  // so nothing is sent for it. The third finds no row below and selects the cell of Task d.
  await user.keyboard('1.5{ArrowDown}{ArrowDown}3{ArrowDown}')
  expect(focused()).toBe('Estimate, Task d')
  expect(sent()).toMatchObject([{ timeEstimateMs: 1.5 * HOUR_MS }, { timeEstimateMs: 3 * HOUR_MS }])
})

test('a progress is typed like any number, and Tab goes on from a cell with files', async () => {
  const user = openTable([task('a'), task('c')])
  await user.click(cell('Progress, Task c'))
  // A progress is typed in a picker, so the arrow only selects the cell above, and the next line
  // needs Enter to open it.
  await user.keyboard('30{ArrowUp}')
  expect(focused()).toBe('Progress, Task a')
  await user.keyboard('{Enter}40%{Tab}')
  screen.getByRole('alert')
  // Without the percent sign the 40 is accepted. The first Tab then goes to the files, where there
  // is nothing to type, and the second to the notes.
  await user.keyboard('{Backspace}{Tab}{Tab}short{Tab}')
  await reply(200)
  await reply(200)
  const fields = sent().map(({ customFieldsPatch }) => customFieldsPatch)
  expect(fields).toEqual([{ [HALFWAY.id]: 30 }, { [HALFWAY.id]: 40 }, { [NOTES.id]: 'short' }])
})

test('somebody without a name goes by their id, and nobody else does', () => {
  openTable(['a', 'e', 'f'].map((letter) => task(letter, { assigneeUserId: id(letter) })))
  for (const name of ['Ada', 'User · eeeeeeee', 'User · ffffffff']) screen.getByText(name)
})

test('Escape leaves an estimate as it was, and the cell selected', async () => {
  const user = openTable([task('a', { timeEstimateMs: 2 * HOUR_MS })])
  await user.click(screen.getByRole('button', { name: 'Estimate for Task a: 2h. Edit' }))
  screen.getByDisplayValue('2')
  await user.keyboard('7{Escape}')
  // The cell is selected in a step that waits for the end of the Escape event. No further key
  // hurries it here, so the test has to wait.
  await vi.waitFor(() => expect(focused()).toBe('Estimate, Task a'))
  expect(sent()).toEqual([])
})

test('an estimate stays open when the window loses the focus, and Enter still leads down', async () => {
  const user = openTable([task('a'), task('c')])
  await user.click(screen.getByRole('button', { name: /^Estimate for Task a/ }))
  await user.keyboard('1.')
  // When the whole window loses the focus, the field gets a blur but stays the active element.
  // `onCommitted` asks `document.hasFocus` to tell this from leaving the cell, and keeps the
  // editor open.
  vi.spyOn(document, 'hasFocus').mockReturnValueOnce(false)
  fireEvent.blur(screen.getByRole('spinbutton')) // It is still the active element.
  // The blur has saved '1.' as one hour. The 5 goes on from that text and makes it 1.5, hence two
  // requests.
  await user.keyboard('5{Enter}')
  expect(focused()).toBe('Estimate, Task c')
  await reply(200)
  await vi.waitFor(() => expect(sent()).toMatchObject([{ timeEstimateMs: HOUR_MS }, { timeEstimateMs: 1.5 * HOUR_MS }]))
})

test('a figure that its field refuses keeps the cell open, with the text', async () => {
  const user = openTable([task('a', { customFieldsJson: { [SEATS.id]: 640 } })])
  await user.click(screen.getByRole('button', { name: 'Seats for Task a: 640. Edit' }))
  // Each time: the same refusal as before is still one.
  for (const key of ['{Tab}', '{Enter}', '{ArrowDown}']) {
    // From the second round on, the refused 1000 is still in the field, so it is cleared to type
    // the same again.
    await user.clear(document.activeElement as HTMLInputElement)
    await user.keyboard(`1000${key}`)
    screen.getByRole('alert')
    expect(document.activeElement).toBe(screen.getByDisplayValue('1000'))
  }
  // Another cell must not take over while this one holds a refused text. On the bare page the
  // focus falls to the body, and `onCellBlur` opens the cell again once the event is over, hence
  // the wait.
  for (const other of [screen.getByRole('button', { name: /^Estimate for Task a/ }), document.body]) {
    await user.click(other)
    await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByDisplayValue('1000')))
  }
  expect(sent()).toEqual([])
})

test('a text that may be two amounts lets the focus go on, so that the next amount doesn’t land in its task', async () => {
  const user = openTable([task('a'), task('c')])
  // With a decimal comma, '1,250' may mean 1.25 or 1250.
  const locale = vi.spyOn(Number.prototype, 'toLocaleString').mockReturnValue('1,5')
  onTestFinished(() => locale.mockRestore())
  await user.click(screen.getByRole('button', { name: /^Budget for Task a/ }))
  // The first Enter moves on although the text wasn't saved, the second opens the budget of Task
  // c, and the 40 lands there. If the focus had stayed, the 40 would have gone to Task a.
  await user.keyboard('1,250{Enter}{Enter}40{Enter}')
  const requests = bridge.requests('tasks.webRequest').map(([{ path, body }]) => [path, JSON.parse(body ?? 'null')])
  const forty = { customFieldsPatch: { [BUDGET.id]: { amount: 40 } } }
  expect(requests).toMatchObject([[`/api/issues/${id('c')}`, forty]])
})

test('Tab doesn’t leave a long text that its field refuses', async () => {
  const user = openTable([task('a')])
  await user.click(screen.getByRole('button', { name: NOTES.name }))
  await user.keyboard('too long{Tab}')
  expect(document.activeElement).toBe(screen.getByDisplayValue('too long'))
  // Control and A select the refused text, so that 'short' replaces it.
  await user.keyboard('{Control>}a{/Control}short{Tab}')
  expect(sent()).toMatchObject([{ customFieldsPatch: { [NOTES.id]: 'short' } }])
})

test('a picked status is saved, and the cell below is selected', async () => {
  const user = openTable([task('a'), task('c')])
  await user.click(within(cell('Status, Task a')).getByRole('button'))
  await user.keyboard('{ArrowDown}{Enter}')
  // The picker handles Enter first. Only when it has closed is the cell below selected, in a later
  // step.
  await vi.waitFor(() => expect(focused()).toBe('Status, Task c'))
  await vi.waitFor(() => expect(sent()).toMatchObject([{ status: 'done' }]))
  // The new status showed before the answer. A refusal by the server brings the old one back.
  await reply(403)
  within(cell('Status, Task a')).getByText('To do')
})

test('keys that follow each other at once act in order', async () => {
  openTable([task('a'), task('c')])
  // Without a delay, the next key comes before the timer of the last one. The steps that still
  // wait must then be run by the next keydown itself.
  const user = userEvent.setup({ delay: null })
  await user.click(within(cell('Status, Task a')).getByRole('button'))
  await user.keyboard('{Escape}{ArrowRight}')
  expect(focused()).toBe('Assignee, Task a')
  // The way is back to the status, open it, go to the second choice and pick it. The cell below
  // has to be selected before the last arrow acts, or that would start from the row of Task a.
  await user.keyboard('{ArrowLeft}{Enter}{ArrowDown}{Enter}{ArrowLeft}')
  expect(focused()).toBe('Task, Task c')
})

test('a row that can’t be edited has no cells to select, and no hint', () => {
  openTable([task('a')], false)
  expect(screen.queryByRole('group')).toBeNull()
  expect(screen.queryByText(/Arrow keys/)).toBeNull()
  // The title is still a button that bears the task's name, without the words for editing.
  screen.getByRole('button', { name: 'Task a' })
})

test('totals add what can be added', () => {
  // All rows share one id, so a single relabelled id blanks the fields of all of them.
  const money = (budget: unknown, estimate: number | null = null, listId = LIST) =>
    task('a', { listId, timeEstimateMs: estimate, customFieldsJson: { [BUDGET.id]: budget, [HALFWAY.id]: 50 } })
  const { tasks } = readOf([
    money(0.1, HOUR_MS),
    money({ amount: 0.2, currency: 'EUR' }, HOUR_MS / 2),
    money({ amount: 900, currency: 'GBP' }),
    money('many'),
    money(7, null, id('1')),
  ])
  // 0.1 and 0.2 add up to a little more than 0.3 in floating point, and rounding to cents gives
  // 0.30. The pounds, the word and the 7 from another list are left out. Seats has no value and
  // progress is never summed, so neither has a key.
  expect(computeTableTotals(tasks, FIELDS)).toEqual({ estimate: '1h 30m', [BUDGET.id]: '€0.30' })
  expect(computeTableTotals([], FIELDS)).toEqual({})
  // Their cells are blank.
  expect(computeTableTotals(tasks, FIELDS, [id('a')])).toEqual({ estimate: '1h 30m' })
})

// An empty text or a zero clears a stored estimate. A null result means that nothing is to be
// written, as with a zero where nothing is stored. A quarter of an hour is 900,000 ms.
test.each([
  ['', 5 * HOUR_MS, { write: null }],
  ['0', 5 * HOUR_MS, { write: null }],
  ['0', null, null],
  ['5', 5 * HOUR_MS, null],
  ['.25', null, { write: HOUR_MS / 4 }],
  ['1e', null, { refusal: 'must be a number' }],
  ['-1', null, { refusal: 'Must be at least 0.' }],
])('an estimate of %o after %o is %o', (typed, stored, edit) => {
  expect(estimateEdit(typed, stored)).toEqual(edit)
})

test('a moved column keeps those that the table doesn’t show in their places', () => {
  // The table doesn't show x, which follows b in the full order, so it is put after b again.
  expect(mergeReportedOrder(['a', 'b', 'x', 'c'], ['c', 'a', 'b'])).toEqual(['c', 'a', 'b', 'x'])
  // Each bad entry goes alone: the 7 among the keys, the width that is a string, the negative one,
  // and the sort without a key.
  const layout = parseListTabColumnLayout({
    order: ['a', 7, 'b'],
    widths: { a: 200, b: '9', c: -1 },
    sort: { key: '' },
  })
  expect(layout).toEqual({ order: ['a', 'b'], widths: { a: 200 } })
  // The new column first joins the saved order after b, its neighbour in the place. The reported
  // order then moves it between a and b, and the widths are carried over.
  expect(withReportedOrder(layout, ['a', 'b', 'new'], ['a', 'new', 'b'])).toEqual({
    order: ['a', 'new', 'b'],
    widths: { a: 200 },
  })
  expect(parseListTabColumnLayout({ widths: { a: 200 } })).toEqual({ widths: { a: 200 } })
  expect(parseListTabColumnLayout([])).toBeNull()
})
