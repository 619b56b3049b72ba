/*
 * Runs the whole tasks page against a fake bridge and checks what a person sees after each answer.
 * `openTasks` stores a place, renders the page and answers its first reading of the tree; a test
 * then acts on the page and answers the requests by name, in the order in which the page makes
 * them. Notes and local storage outlive a single test, so the notes are cleared before each one
 * and `openTasks` overwrites the stored place.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { type AnswerOf, fakeBridge } from '../../../tests/fake-bridge'
import type { AuthUser } from '../../bridge/account/auth-state'
import type { TaskScope } from '../../bridge/tasks/task-view'
import { AreaColumnProvider } from '../shared/layout/area-column'
import { setToastPlace } from '../shared/overlays/toast-list'
import { toastRegion } from '../shared/overlays/toast-region'
import { KeptPagesProvider } from '../shared/reads/kept-pages'
import { listDataFixture, TREE_FIXTURE, taskFixture } from './common/task-fixtures'
import { listScope, spaceScope } from './screen/placed-scope'
import { taskPlaceStorageKey } from './screen/tasks-place'
import { TasksPage } from './tasks-page'

// Another person's sign-in takes the notes that outlived the last test.
beforeEach(() =>
  act(() => {
    setToastPlace({ userId: 'somebody else', scope: null, workspaceName: null })
    setToastPlace(null)
  }),
)

const USER = { id: 'ada', email: 'ada@example.com' } as AuthUser // The page reads only the id.
const TREE = { status: 'ok', spaces: TREE_FIXTURE } as const
const UNAVAILABLE = { status: 'unavailable', retryAfterMs: null } as const
/**
 * `mayBeDone` sets a lost answer apart from a request that never left, and decides below whether
 * an undo is offered.
 */
const NO_ANSWER = { ...UNAVAILABLE, mayBeDone: true } as const

/**
 * `getByRole` throws when several elements match, so `inside` narrows the search where a name may
 * be repeated, such as "Add to List" in the rows.
 */
const button = (name: string, inside: HTMLElement = document.body) => within(inside).getByRole('button', { name })
const row = (name: string) => screen.getByRole('treeitem', { name })
const title = () => screen.getByRole('heading', { level: 1 }).textContent
const alert = () => screen.getByRole('alert').textContent
const choose = (name: string) => fireEvent.click(screen.getByRole('menuitem', { name }))

async function openTasks(scope: TaskScope = listScope('Projects', 'Hall'), tree: AnswerOf<'tasks.tree'> = TREE) {
  // Stored before the render, because the page takes its starting place from here.
  localStorage.setItem(taskPlaceStorageKey(USER.id), JSON.stringify(scope))
  const bridge = fakeBridge({ workspace: { getState: async () => ({ status: 'ready', chosen: null, options: [] }) } })
  const column = document.createElement('div')
  const { container } = render(
    <KeptPagesProvider userId={USER.id}>
      <AreaColumnProvider value={{ place: 'column', element: column, top: null }}>
        <TasksPage user={USER} />
      </AreaColumnProvider>
    </KeptPagesProvider>,
  )
  // `screen` searches only the document, so the column has to be attached for its rows to be
  // found. Inside the container it is also removed along with the rendered page.
  container.append(column)
  // Lets the effects and the promises that are already resolved, such as the workspace state,
  // settle before the tree is answered.
  await act(async () => {})
  await bridge.answer('tasks.tree', tree)
  return bridge
}

/**
 * Submits the new name but leaves the request unanswered, so that each test chooses the outcome.
 * The field is returned for submitting again or for pressing a key in it.
 */
function startRename(name: string, newName: string) {
  fireEvent.contextMenu(row(name))
  choose('Rename')
  const field = screen.getByRole<HTMLInputElement>('textbox')
  fireEvent.change(field, { target: { value: newName } })
  fireEvent.submit(field)
  return field
}

test('a refused rename keeps what was typed, and the tree shows nothing before it is read again', async () => {
  const bridge = await openTasks()
  const field = startRename('Hall', ' Seats ')
  await bridge.answer('tasks.rename', { status: 'name-taken' })
  expect(alert()).toBe('A List with this name already exists.')
  // The field keeps the spaces as typed, although the request carries the trimmed "Seats", as the
  // last request below shows.
  expect(field.value).toBe(' Seats ')

  fireEvent.submit(field)
  // Unlike 'name-taken', 'unavailable' leaves open whether the change was made, so this failure
  // also makes the page read the tree again.
  await bridge.answer('tasks.rename', UNAVAILABLE)
  expect(alert()).toContain('may or may not have been renamed')
  await bridge.answer('tasks.tree', UNAVAILABLE) // It is read again, so that the person can check.

  fireEvent.submit(field)
  await bridge.answer('tasks.rename', { status: 'ok' })
  expect(bridge.requests('tasks.rename').at(-1)).toEqual([{ kind: 'list', id: 'Hall' }, 'Seats'])
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(document.activeElement).toBe(row('Hall'))
})

test('a change that fails after its panel was closed says so in a note', async () => {
  const bridge = await openTasks()
  // Escape closes the panel while the rename is still under way, so the refusal finds no panel to
  // show it in.
  fireEvent.keyDown(startRename('Hall', 'Stage'), { key: 'Escape' })
  await bridge.answer('tasks.rename', { status: 'refused' })
  expect(screen.getByText(/Couldn’t rename the List/)).toBeTruthy()
})

test('a viewer is told why a folder cannot be changed, and a space offers only its members', async () => {
  await openTasks(listScope('Handbook', 'Week'))
  fireEvent.contextMenu(row('Guides'))
  // The items are shown but marked as disabled, and choosing one must open no field.
  expect(screen.getAllByRole('menuitem').map((item) => item.ariaDisabled)).toEqual(['true', 'true', 'true'])
  choose('Rename')
  expect(screen.queryByRole('textbox')).toBeNull()
  fireEvent.contextMenu(row('Handbook'))
  expect(screen.getAllByRole('menuitem').map((item) => item.textContent)).toEqual(['Members'])
})

// With Hall open, removing it opens Harbour, removing Harbour opens Projects, and removing the
// space Projects opens Handbook. Seats is not open, so removing it leaves Hall where it is.
test.each([
  ['Hall', 'Archive', 'Harbour'],
  ['Harbour', 'Delete', 'Projects'],
  ['Projects', 'Archive', 'Handbook'],
  ['Seats', 'Archive', 'Hall'],
])('with Hall open, removing %s (%s) leaves %s open', async (name, verb, opened) => {
  const bridge = await openTasks()
  fireEvent.contextMenu(row(name))
  choose(verb)
  // The button that confirms has the same word as the menu item; `button` matches by role, so it
  // finds only the former.
  fireEvent.click(button(verb))
  await bridge.answer('tasks.remove', { status: 'ok' })
  expect(title()).toBe(opened)
})

test('an archived list can be brought back until an undo has done so', async () => {
  const bridge = await openTasks()
  fireEvent.contextMenu(row('Hall'))
  choose('Archive')
  fireEvent.click(button('Archive'))
  await bridge.answer('tasks.remove', { status: 'ok' })
  const notes = within(toastRegion())
  // The first two answers must leave the Undo button in place, since the next pass clicks it
  // again. Only 'not-archived', which shows that the list is back, ends the offer.
  for (const answer of [UNAVAILABLE, { status: 'refused' }, { status: 'not-archived' }] as const) {
    fireEvent.click(notes.getByRole('button', { name: 'Undo' }))
    await bridge.answer('tasks.restoreList', answer)
  }
  expect(notes.queryByRole('button', { name: 'Undo' })).toBeNull()
})

// The number is how many Undo buttons are left. A refusal after a lost answer still leaves 1,
// because it says nothing about whether the first try went through; with `UNAVAILABLE` alone,
// which lacks `mayBeDone`, there is none.
test.each([
  ['no answer', [NO_ANSWER], 1],
  ['no answer and then a refusal', [NO_ANSWER, { status: 'refused' }], 1],
  ['a refusal', [{ status: 'refused' }], 0],
  ['a request that was never sent', [UNAVAILABLE], 0],
] as const)('a list whose archiving got %s can be brought back if it has to be', async (_, answers, offers) => {
  const bridge = await openTasks()
  fireEvent.contextMenu(row('Hall'))
  choose('Archive')
  for (const answer of answers) {
    // The dialog stays open after a failure, so a second answer in the row needs only another
    // click on the same button.
    fireEvent.click(button('Archive'))
    await bridge.answer('tasks.remove', answer)
  }
  fireEvent.click(button('Cancel'))
  expect(within(toastRegion()).queryAllByRole('button', { name: 'Undo' })).toHaveLength(offers)
  expect(title()).toBe('Hall')
})

test.each(['Hall', 'Projects'])(
  'a deleted task is gone before %s is archived, and does not come back with it',
  async (place) => {
    const bridge = await openTasks()
    await bridge.answer('tasks.view', { status: 'ok', data: listDataFixture({ tasks: [taskFixture('Tune')] }) })
    fireEvent.click(button('Actions for Tune'))
    choose('Delete task')
    fireEvent.contextMenu(row(place))
    choose('Archive')
    fireEvent.click(button('Archive'))
    // Checked while the archiving is still unanswered: the deletion has to be sent without waiting
    // for that outcome.
    expect(bridge.requests('tasks.deleteTask')).toEqual([['Tune', null]])
  },
)

test('a view that is open in another company leaves this one at its List, and stays stored', async () => {
  const stored = { ...spaceScope('Elsewhere'), tab: 'table', viewId: 'view' }
  // The tree has no space "Elsewhere", so the page falls back to Projects in its list view, while
  // the stored place must stay as it was.
  const bridge = await openTasks(stored)
  expect(bridge.requests('tasks.view')).toMatchObject([[{ spaceId: 'Projects', view: 'list' }]])
  expect(JSON.parse(localStorage.getItem(taskPlaceStorageKey(USER.id)) ?? '')).toEqual(stored)
})

test('an open view is read again on a new day', async () => {
  // Months count from 0, so this is 4 March, one minute before midnight. The clock is faked before
  // the page opens, so that the page's own timers run on it.
  vi.useFakeTimers({ now: new Date(2026, 2, 4, 23, 59) })
  const bridge = await openTasks()
  expect(bridge.requests('tasks.view')).toHaveLength(1)
  // Two minutes lead to 00:01 on 5 March, just past the change of day.
  await act(() => vi.advanceTimersByTimeAsync(2 * 60_000))
  expect(bridge.requests('tasks.view')).toHaveLength(2)
  // Later tests run in the same process and would otherwise wait on a clock that stands still.
  vi.useRealTimers()
})

test('a new list opens only once the tree holds it', async () => {
  const bridge = await openTasks()
  fireEvent.click(button('Add to List', row('Tenders')))
  choose('New sibling list')
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Misc' } })
  fireEvent.click(button('Create'))
  // Tenders lies directly in the space, so its sibling is created with `folderId` null.
  expect(bridge.requests('tasks.createList')).toEqual([[{ spaceId: 'Projects', folderId: null, name: 'Misc' }]])
  await bridge.answer('tasks.createList', { status: 'ok', id: 'Later' })
  // This tree does not hold the id "Later" yet, so Hall has to stay open.
  await bridge.answer('tasks.tree', TREE)
  expect(title()).toBe('Hall')

  fireEvent.focus(window)
  // Renaming "Misc" to "Later" throughout the fixture yields a tree that holds the new id. The
  // focus event before it is what makes the page read the tree again.
  await bridge.answer('tasks.tree', JSON.parse(JSON.stringify(TREE).replaceAll('Misc', 'Later')))
  expect(title()).toBe('Later')
})

test('a restored space opens in place of the archived ones, also when a note has the number of spaces', async () => {
  // `slice(1, 2)` keeps only the second space, so Projects is missing until the full `TREE` is
  // answered after the restore.
  const bridge = await openTasks(undefined, { status: 'ok', spaces: TREE_FIXTURE.slice(1, 2) })
  fireEvent.click(button('Archived spaces'))
  const spaces = [{ id: 'Projects', name: 'Projects', archivedDay: null }]
  await bridge.answer('tasks.archivedSpaces', { status: 'ok', spaces })
  fireEvent.click(button('Restore Projects'))
  // A name given as a string must match in full, so this finds the button that confirms and not
  // "Restore Projects".
  fireEvent.click(button('Restore'))
  await bridge.answer('tasks.restoreSpace', { status: 'ok' })
  await bridge.answer('tasks.tree', TREE)
  expect(title()).toBe('Projects')
  expect(document.activeElement).toBe(row('Projects'))
})

test('adding several people goes on past a refusal, and a second try counts those added as done', async () => {
  const bridge = await openTasks()
  fireEvent.click(button('Share'))
  const people = ['Bo', 'Cy', 'Di'].map((name) => ({ userId: name, name, email: null }))
  await bridge.answer('tasks.addable', { status: 'ok', people })
  // Picked in another order than listed, so that the check on the requests shows that they follow
  // the picks.
  for (const name of ['Di', 'Bo', 'Cy']) fireEvent.click(screen.getByRole('option', { name }))

  fireEvent.click(button('Add'))
  // The answers go to Di, Bo and Cy in turn: Bo is refused, yet Cy is still sent, which makes 1
  // failure of 3.
  for (const status of ['ok', 'refused', 'ok'] as const) await bridge.answer('tasks.addMember', { status })
  expect(bridge.requests('tasks.addMember').map(([, who]) => who)).toEqual(
    ['Di', 'Bo', 'Cy'].map((userId) => ({ userId })),
  )
  expect(alert()).toContain('Couldn’t add 1 of 3 members.')

  fireEvent.click(button('Add'))
  // The second try sends all three again. 'already-member' for Di and Cy counts as done, so no
  // alert is left and the selection is emptied.
  for (const status of ['already-member', 'ok', 'already-member'] as const)
    await bridge.answer('tasks.addMember', { status })
  expect(screen.queryByRole('alert')).toBeNull()
  expect(screen.queryAllByRole('option', { selected: true, name: /Bo|Cy|Di/ })).toEqual([])
})

test('somebody who is no lead sees who has access, and no way to change it', async () => {
  // With `listId` null, the folder Guides itself is open, and Share is about the folder.
  const bridge = await openTasks({ spaceId: 'Handbook', folderId: 'Guides', listId: null })
  fireEvent.click(button('Share'))
  await bridge.answer('tasks.members', UNAVAILABLE)
  fireEvent.click(button('Try again'))
  await bridge.answer('tasks.members', {
    status: 'ok',
    members: [{ userId: 'b', name: 'Bo', email: null, role: 'lead' }],
  })
  const dialog = within(screen.getByRole('dialog'))
  expect(dialog.getByRole('listitem').textContent).toContain('Lead')
  // "Close" as the only button shows that there is nothing to add, remove or change a member with.
  expect(dialog.getAllByRole('button').map((control) => control.textContent)).toEqual(['Close'])
  expect(dialog.queryByRole('combobox')).toBeNull()
})

test.each([
  ['admin', true],
  ['member', false],
])('a workspace %s can create a space: %s', async (role, isOffered) => {
  const bridge = await openTasks()
  const profile = { name: 'Ada', email: USER.email, photo: null, role, timeZone: 'UTC' }
  await bridge.answer('account.profile', { status: 'ok', profile })
  // `queryByRole` gives null where `getByRole` would throw, which the member's case needs.
  expect(screen.queryByRole('button', { name: 'New Space' }) !== null).toBe(isOffered)
})

test('a tree that could not be read is read again on request', async () => {
  // `undefined` keeps the default place, so Hall has to open once the second reading brings the
  // tree.
  const bridge = await openTasks(undefined, UNAVAILABLE)
  fireEvent.click(button('Try again', screen.getByRole('navigation', { name: 'Spaces' })))
  await bridge.answer('tasks.tree', TREE)
  expect(title()).toBe('Hall')
})
