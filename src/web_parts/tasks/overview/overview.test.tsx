/*
 * Exercises the Overview from the server's body to the screen, with a fake bridge in place of the
 * server. `openOverview` reads the data through `overviewOf` and renders the canvas; a test then
 * acts, looks at what shows before the answer, and gives that answer with `reply`. The order of
 * those steps matters, since most changes show before they are saved. The last tests call the pure
 * helpers directly.
 */
import { act, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { type FakeBridge, fakeBridge } from '../../../../tests/fake-bridge'
import { WebPageFrame } from '../web-page-frame'
import { OverviewCanvas } from './overview-canvas'
import { overviewOf } from './overview-read'
import { withCardBack, withCardMoved } from './use-overview-cards'
import { listColumnVisibility } from './widgets/lists-widget'
import { progressText } from './widgets/progress-cell'
import { workloadBars } from './widgets/workload-widget'

/**
 * The letter fills the first eight characters, so `charAt(0)` is enough to tell cards apart.
 */
const id = (letter: string) => `${letter.repeat(8)}-4b7d-4e25-9a3e-5d0c8b7a6f21`
const card = (letter: string, cardType: string) => ({ id: id(letter), cardType, position: 0, config: {} })
const CARDS = [card('a', 'at_a_glance'), card('b', 'lists'), card('c', 'workload')]
/**
 * Two of these have no `tone`, which the schema has to fill in.
 */
const STATS = [
  { key: 'done', label: 'Done', value: 4 },
  { key: 'overdue', label: 'Overdue', value: 2, tone: 'critical' },
  { key: 'total', label: 'All tasks', value: 9 },
]

let bridge: FakeBridge
// A new bridge for each test, so `requests()` doesn't count those of an earlier one.
beforeEach(() => {
  bridge = fakeBridge()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
/**
 * `act` lets React finish the updates that the answer causes before the next line looks at the
 * screen. The body goes as JSON text.
 */
const reply = (status: number, body: object = {}) =>
  act(() => bridge.answer('tasks.webRequest', { kind: 'answer', status, body: JSON.stringify(body) }))
/**
 * Paths are cut after "overview", so a card's path reads `/cards/…` without its space. A path
 * without that word stays whole.
 */
const requests = () =>
  bridge
    .requests('tasks.webRequest')
    .map(([{ method, path, body }]) => [method, path.split('overview')[1] ?? path, body])
const titles = () => screen.getAllByRole('region').map((region) => region.getAttribute('aria-label'))

function openOverview(data: object = { glanceStats: STATS, lists: [], workload: { byStatus: { open: 3, done: 1 } } }) {
  const read = overviewOf({
    overview: { redesign: true, cards: CARDS, layoutSaved: true, canCreateList: true, data },
  })?.read
  // Fails early with a clear message, and narrows the type so that `cards` and `data` can be used
  // below.
  if (!read?.redesign) throw new Error('The Overview can’t be read')
  const onListsChanged = vi.fn()
  render(
    <WebPageFrame workspaceId="w">
      <OverviewCanvas
        scope={{ kind: 'space', spaceId: id('5') }}
        initialCards={read.cards}
        data={read.data}
        canCreateList
        onListsChanged={onListsChanged}
      />
    </WebPageFrame>,
  )
  return { user: userEvent.setup(), onListsChanged }
}

// Shows that quick changes are saved in turn and that each save carries the full set of figures.
test('figures are turned on and off in a menu that stays open', async () => {
  const { user } = openOverview()
  const figures = () => screen.getAllByRole('term').map(({ textContent }) => textContent)
  expect(figures()).toEqual(['Done', 'Overdue'])
  await user.click(screen.getByRole('button', { name: 'At a glance options' }))
  await user.click(screen.getByRole('menuitemcheckbox', { name: 'All tasks' }))
  await user.click(screen.getByRole('menuitemcheckbox', { name: 'Done' }))
  // Two boxes were clicked, but the second save waits until the first is answered.
  expect(requests()).toHaveLength(1)
  await reply(200, { card: {} })
  expect(figures()).toEqual(['Overdue', 'All tasks'])
  // Holds both changes: "total" is in and "done" is out. "open" and "due_this_week" are saved too,
  // though the data has no such figures and the screen shows none.
  const body = JSON.stringify({ config: { visibleCells: ['open', 'overdue', 'due_this_week', 'total'] } })
  expect(requests().at(-1)).toEqual(['PATCH', `/cards/${id('a')}`, body])
})

test('a hidden column of the lists comes back from the head of their table', async () => {
  const { user } = openOverview()
  expect(screen.queryByRole('columnheader', { name: /Priority/ })).toBeNull()
  await user.click(screen.getByRole('button', { name: 'Add column' }))
  await user.click(screen.getByRole('menuitem', { name: 'Priority' }))
  // `getByRole` throws when nothing matches, so this line is the assertion.
  screen.getByRole('columnheader', { name: /Priority/ })
})

test('a card that couldn’t be removed is back in its place', async () => {
  const { user } = openOverview()
  await user.click(screen.getByRole('button', { name: 'Lists options' }))
  await user.click(screen.getByRole('menuitem', { name: 'Remove card' }))
  // The card is gone before the server has answered.
  expect(titles()).toEqual(['At a glance', 'Tasks by status'])
  await reply(403, { error: 'not_allowed' })
  // It returns between its old neighbours, not at the end.
  expect(titles()).toEqual(['At a glance', 'Lists', 'Tasks by status'])
})

test('a card is added at the end', async () => {
  const { user } = openOverview()
  await user.click(screen.getByRole('button', { name: 'Add card' }))
  await user.click(await screen.findByText('How many tasks are open, late or done'))
  // The answer names no type and no settings: the type comes from the request, and the settings
  // fall back to an empty object.
  await reply(201, { card: { id: id('d'), position: 3 } })
  expect(titles()).toEqual(['At a glance', 'Lists', 'Tasks by status', 'At a glance'])
})

// Covers a refusal, where nothing was created, and a success whose answer has no id, where the
// list probably exists.
test.each([
  {
    status: 409,
    body: { error: 'name_taken' },
    said: "Couldn't create the List. A List with this name already exists.",
  },
  { status: 201, body: {}, said: /was probably created/ },
])('a list that wasn’t created keeps its name: $said', async ({ status, body, said }) => {
  const { user, onListsChanged } = openOverview()
  await user.click(screen.getByRole('button', { name: 'New List' }))
  await user.keyboard('{Enter}')
  screen.getByText('List name is required.')
  // The spaces around the name are trimmed before it is sent.
  await user.keyboard(' Foyer {Enter}')
  expect(requests().at(-1)?.[2]).toBe(JSON.stringify({ name: 'Foyer', spaceId: id('5') }))
  await reply(status, body)
  within(screen.getByRole('region', { name: 'Lists' })).getByText(said)
  screen.getByDisplayValue('Foyer')
  // After the 201 the list may exist, so the parent is told to look again. After the 409 there is
  // nothing new to show.
  expect(onListsChanged).toHaveBeenCalledTimes(status === 201 ? 1 : 0)
})

test('after a new list the keyboard goes on from its button', async () => {
  const { user } = openOverview()
  await user.click(screen.getByRole('button', { name: 'New List' }))
  await user.keyboard('Foyer{Enter}')
  await reply(201, { id: id('6') })
  // The focus may return later than the answer's render, so the check is repeated, and the button
  // is looked up afresh each time.
  await vi.waitFor(() => expect(document.activeElement).toBe(screen.getByRole('button', { name: 'New List' })))
})

test('what the server couldn’t give says so, card by card', () => {
  openOverview({ glanceStats: null, lists: [], workload: 'none' })
  // One for the figures and one for the workload. An empty `lists` was read without trouble, so
  // that card says it is empty instead.
  expect(screen.getAllByRole('button', { name: 'Try again' })).toHaveLength(2)
  screen.getByText('No Lists yet')
})

test('a moved card takes the place of another, and goes back without undoing anything else', () => {
  const order = (cards: readonly { readonly id: string }[]) => cards.map((one) => one.id.charAt(0)).join('')
  const four = [...CARDS, card('d', 'lists')]
  const moved = withCardMoved(four, id('a'), id('c'))
  expect(order(moved)).toBe('bcad')
  expect(order(withCardMoved(four, id('d'), id('b')))).toBe('adbc')
  // b is removed after a has moved, which leaves c, a, d. Putting a back must not bring b back, so
  // a goes before c, the next card of the old order that is still there.
  const without = moved.filter((one) => one.id !== id('b'))
  expect(order(withCardBack(without, four, id('a')))).toBe('acd')
})

// The edges: more done than there are is held at 100%, none of none gives a dash instead of a
// division by zero, and a third is rounded to 33%. A mode of "bar" has no text, and without a mode
// the count is shown.
test.each([
  [3, 4, 'bar_count_percent', '3/4 75%'],
  [5, 4, 'bar_count_percent', '5/4 100%'],
  [0, 0, 'bar_count_percent', '—'],
  [1, 3, 'percent', '33%'],
  [1, 3, 'bar', null],
  [1, 3, undefined, '1/3'],
] as const)('%i of %i in the mode %s is %s', (done, total, mode, text) => {
  expect(progressText(done, total, mode)).toBe(text)
})

test('bars are measured by the longest, and stored columns that aren’t flags are ignored', () => {
  // The longest bar is open with 3, so done with 1 is 33% of it. "mine" has no bar and isn't
  // measured either: with 9 as the longest, open would be 33%.
  expect(workloadBars({ open: 3, done: 1, mine: 9 }).map(({ percent }) => percent)).toEqual([33, 100, 0, 0, 0, 0])
  // "yes" isn't a boolean, so `progress` keeps its default of true.
  expect(listColumnVisibility({ columnVisibility: { progress: 'yes', start: true } })).toMatchObject({
    progress: true,
    start: true,
  })
})
