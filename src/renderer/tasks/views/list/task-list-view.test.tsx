// The list on the tasks screen, with a bridge that the test answers.
import { act, fireEvent, screen, within } from '@testing-library/react'
import { expect, test } from 'vitest'
import { click, openTasksPage, titles } from '../../../../../tests/open-tasks-page'
import type { StoredListView } from '../../../../bridge/tasks/saved-views'
import type { ListViewData } from '../../../../bridge/tasks/task-view'
import { DONE, listDataFixture, taskFixture } from '../../common/task-fixtures'
import { TASKS_COPY, UNDO_COPY } from '../../common/tasks-copy'

/**
 * `as const` keeps the status a literal, so that one value can answer reads, saves and adds alike.
 */
const UNAVAILABLE = { status: 'unavailable', retryAfterMs: null } as const
/**
 * Counts a subtask that the view's data doesn't hold, so its row has a caret and opening it has to
 * ask for `tasks.listSubtasks`.
 */
const PARENT = taskFixture('Parent', { subtasks: { count: 1, done: 0 } })
const CHILD = taskFixture('Child', { parentId: PARENT.id })
const DATA = listDataFixture({ tasks: [PARENT] })
/**
 * Its compact density is not the one the list opens with, so a chosen "Compact" shows that this
 * view was applied.
 */
const SAVED: StoredListView = {
  ...{ v: 1, sort: null, conditions: [], group: 'priority', subtasks: 'collapsed', density: 'compact' },
  ...{ hiddenColumns: [], columnOrder: [] },
}
const FILTERED_VIEW: StoredListView = { ...SAVED, conditions: [{ field: 'due', op: 'is', value: 'today' }] }
/**
 * Offers a filter by due date but has no condition yet. A condition must come from a saved view or
 * from the test's own clicks.
 */
const FILTERED_DATA: ListViewData = {
  ...DATA,
  filter: { offered: true, conditions: [], fields: [{ key: 'due', label: 'Due', type: 'date' }] },
}

/**
 * Throws unless exactly one button has the name, so a call without `expect` is a check as well.
 */
const button = (name: string | RegExp) => screen.getByRole('button', { name })
const isChosen = (name: string) => screen.getByRole('radio', { name }).getAttribute('aria-checked') === 'true'

/**
 * Needs exactly one text box on the screen. The async `act` lets the promises that Enter starts
 * settle, and the box is returned so that a test can look at it afterwards.
 */
async function enter(text: string) {
  const input = screen.getByRole<HTMLInputElement>('textbox')
  fireEvent.change(input, { target: { value: text } })
  await act(async () => void fireEvent.keyDown(input, { key: 'Enter' }))
  return input
}

const openList = (data: ListViewData = DATA) => openTasksPage(data)

test('the cells of a row are heard with its task', async () => {
  await openList()
  // There is no `expect`, as `getByRole` throws when the row or its status button is missing.
  within(screen.getByRole('group', { name: 'Parent' })).getByRole('button', { name: 'Status: To do' })
})

// A task can be shown in a list that isn't its home, and the link has to name the home list. The
// first case has a list whose space is found, the second one that is in no space, for which
// "Projects" is expected.
test.each([
  ['Week', 'Handbook'],
  ['in no space of the tree', 'Projects'],
])('the link of a task that is at home in the list %s names the space %s', async (listId, spaceId) => {
  const bridge = await openList(listDataFixture({ tasks: [taskFixture('Guest', { listId })] }))
  fireEvent.click(screen.getByText('Guest'), { ctrlKey: true })
  expect(bridge.requests('tasks.openOnWeb')).toEqual([[{ kind: 'task', spaceId, listId, taskId: 'Guest' }]])
})

test('a half-typed name is saved when its task leaves the list', async () => {
  const bridge = await openList()
  await click('Rename Parent')
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Par' } })
  fireEvent.focus(window) // Which has the view read again.
  // The answer no longer has Parent, so its row goes away together with the open box. Nobody
  // pressed Enter, yet the typed text must be sent.
  await bridge.answer('tasks.view', { status: 'ok', data: listDataFixture({}) })
  expect(bridge.requests('tasks.update')).toEqual([['Parent', { title: 'Par' }, '']])
})

test('a name can be typed on while its branch changes its group, and moves there when the box closes', async () => {
  const other = taskFixture('Other')
  const bridge = await openList(listDataFixture({ tasks: [PARENT, other] }))
  await click('Show subtasks of Parent')
  await bridge.answer('tasks.listSubtasks', { status: 'ok', subtasks: { Parent: [CHILD] } })
  await click('Rename Child')
  fireEvent.change(screen.getByRole('textbox'), { target: { value: 'Chi' } })
  fireEvent.focus(window)
  // Parent comes back as done, which puts it in a later group, while the name box of its subtask
  // is still open.
  const tasks = [{ ...PARENT, status: DONE }, other, taskFixture('Added')]
  await bridge.answer('tasks.view', { status: 'ok', data: listDataFixture({ tasks }) })
  expect(titles()).toEqual(['Parent', 'Other', 'Added'])
  // The held branch keeps its old place but already shows the new status.
  within(screen.getByRole('group', { name: 'Parent' })).getByRole('button', { name: 'Status: Done' })

  // Enter closes the box and ends the hold, so Parent and its subtask now move behind the open
  // tasks.
  await enter('Child seat')
  expect(bridge.requests('tasks.update')).toEqual([['Child', { title: 'Child seat' }, '']])
  expect(titles()).toEqual(['Other', 'Added', 'Parent', 'Child seat'])
})

test('a subtask shows its edit, keeps it over the next read, and goes when it is deleted', async () => {
  const bridge = await openList()
  await click('Show subtasks of Parent')
  // The first read of the subtasks fails, and the row's own "Try again" must ask for them once
  // more.
  await bridge.answer('tasks.listSubtasks', UNAVAILABLE)
  await click('Try again')
  await bridge.answer('tasks.listSubtasks', { status: 'ok', subtasks: { Parent: [CHILD] } })
  await click('Rename Child')
  await enter('Renamed')
  expect(titles()).toEqual(['Parent', 'Renamed'])

  await bridge.answer('tasks.update', { status: 'ok', task: { ...CHILD, title: 'Renamed' }, changeId: 'change' })
  // The add only serves to have the view read again. That answer has Parent alone, so the renamed
  // subtask must survive from what the page keeps itself.
  await click('Add task to Hall')
  await enter('Another')
  await bridge.answer('tasks.create', UNAVAILABLE) // Which has the view read again.
  await bridge.answer('tasks.view', { status: 'ok', data: { ...DATA } })
  expect(titles()).toEqual(['Parent', 'Renamed'])

  await click('Actions for Renamed')
  await click('Delete task', 'menuitem')
  expect(titles()).toEqual(['Parent'])
  // The row has gone, but the request is held back for as long as the delete can be undone.
  expect(bridge.requests('tasks.deleteTask')).toEqual([])
})

test('a delete is sent when the next change can be undone, and a refused one brings the task back', async () => {
  const other = taskFixture('Other')
  const bridge = await openList(listDataFixture({ tasks: [PARENT, other] }))
  await click('Actions for Parent')
  await click('Delete task', 'menuitem')
  await click('Rename Other')
  // This undo belongs to the text box. If it reached the page's undo, Parent would be back in the
  // list below.
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'z', ctrlKey: true }) // The box's own undo.
  await enter('Renamed')
  expect([titles(), bridge.requests('tasks.deleteTask')]).toEqual([['Renamed'], []])

  // Only once the rename is confirmed does it become the change that can be undone, and that sends
  // the waiting delete.
  await bridge.answer('tasks.update', { status: 'ok', task: { ...other, title: 'Renamed' }, changeId: 'change' })
  expect(bridge.requests('tasks.deleteTask')).toEqual([['Parent', null]])
  await bridge.answer('tasks.deleteTask', { status: 'refused' })
  expect(titles()).toEqual(['Parent', 'Renamed'])
  screen.getByText(UNDO_COPY.deleteRefused)
})

test('a save or an add that fails shows at its row, or in the note once the list is left', async () => {
  const bridge = await openList()
  await click('Rename Parent')
  await enter('Renamed')
  await bridge.answer('tasks.update', UNAVAILABLE)
  // `getByText` also throws on two matches, which is how a message shown twice would be noticed.
  screen.getByText(TASKS_COPY.saveFailed) // Once only.

  await click('Try again')
  await click('Add task to Hall')
  await enter('Another')
  // Switching to the board takes the rows away while the second save and the add are still
  // waiting, so both failures have to appear outside the list.
  await click('Board')
  await bridge.answer('tasks.update', UNAVAILABLE)
  screen.getByText(TASKS_COPY.saveFailed)
  await bridge.answer('tasks.create', { status: 'refused' })
  screen.getByText(`“Another”: ${TASKS_COPY.addRefused}`)
})

test("the saved view and the list's fields are read again with the view after they failed", async () => {
  const bridge = await openList()
  await bridge.answer('tasks.savedListView', UNAVAILABLE)
  await bridge.answer('tasks.listFields', UNAVAILABLE)
  // Focusing the window has the view read again, and the two failed reads must go along with it.
  fireEvent.focus(window)
  await bridge.answer('tasks.view', { status: 'ok', data: { ...DATA, fields: [] } })
  await bridge.answer('tasks.listFields', { status: 'ok', fields: [] })
  await bridge.answer('tasks.savedListView', { status: 'ok', saved: { view: SAVED, updatedAt: 'then' } })
  await click('View')
  // Compact comes from the saved view alone, so it proves that the second answer was used.
  expect(isChosen('Compact')).toBe(true)
})

test('a row that was opened while all were expanded reads its subtasks once they are collapsed', async () => {
  const bridge = await openList()
  await click('View')
  await click('Expanded', 'radio')
  await bridge.answer('tasks.view', {
    status: 'ok',
    data: listDataFixture({ tasks: [PARENT], subtasks: { Parent: [CHILD] } }),
  })
  await click('Hide subtasks of Parent')
  await click('Show subtasks of Parent')
  // While all are expanded the subtasks come with the view, so folding and unfolding a row asks
  // for nothing.
  expect(bridge.requests('tasks.listSubtasks')).toEqual([])
  // Now the view no longer brings subtasks, but the row still counts as open, so its own read has
  // to start.
  await click('Collapsed', 'radio')
  await bridge.answer('tasks.listSubtasks', { status: 'ok', subtasks: { Parent: [CHILD] } })
  expect(titles()).toEqual(['Parent', 'Child'])
})

test('an add that was not confirmed keeps its text, and leaving the box does not send it again', async () => {
  const bridge = await openList()
  await click('Add task in To do')
  // The spaces at the ends and the double ones inside are tidied before sending, as the request
  // below shows.
  const input = await enter('  Tune   the canopy ')
  await bridge.answer('tasks.create', UNAVAILABLE)
  // Moving the focus away normally could submit what is in the box; after an unconfirmed add it
  // must not, or the task might be made twice.
  await act(async () => button('View').focus())
  expect(bridge.requests('tasks.create')).toEqual([[{ listId: 'Hall', title: 'Tune the canopy', status: 'open' }, '']])
  expect(screen.getByRole('alert').textContent).toMatch(/^“Tune the canopy”: .* may already be in the list/)
  expect(input.value).toBe('') // The next name is typed there.

  fireEvent.keyDown(input, { key: 'Escape' })
  // Escape closes the box and gives the focus back to the button that opened it.
  expect(document.activeElement).toBe(button('Add task in To do'))
})

test('names that are typed in a row are all sent, and a refused one can be sent again', async () => {
  const bridge = await openList()
  const sent = () => bridge.requests('tasks.create').map(([{ title }]) => title)
  await click('Add task to Hall')
  await enter('First')
  const input = await enter('Second')
  // A third name is half typed when the answer for the first arrives. Neither that answer nor the
  // later retry may touch it.
  fireEvent.change(input, { target: { value: 'Thi' } })
  await bridge.answer('tasks.create', { status: 'refused' })
  expect([input.value, sent()]).toEqual(['Thi', ['First', 'Second']])

  await bridge.answer('tasks.create', { status: 'refused' })
  expect(screen.getByRole('alert').textContent).toContain('Second')
  button('Try again').focus()
  // Sends "Second" again without using the box's text, and puts the focus back in the box so that
  // typing can go on.
  await click('Try again')
  expect(document.activeElement).toBe(input)
  expect([input.value, sent()]).toEqual(['Thi', ['First', 'Second', 'Second']])
  await bridge.answer('tasks.create', { status: 'refused' })
  fireEvent.keyDown(input, { key: 'Escape' })
  // With the box closed there is no place beside it for the messages, so the note names both
  // refused tasks.
  screen.getByText(`“First”: ${TASKS_COPY.addRefused} “Second”: ${TASKS_COPY.addRefused}`)
})

test('hiding a status unticks its tasks', async () => {
  await openList(listDataFixture({ tasks: [PARENT, taskFixture('Ended', { status: DONE })] }))
  await click('Select all rows', 'checkbox')
  await click('Options for Done')
  await click('Hide status', 'menuitem')
  // Both tasks were ticked. A tick left on a hidden one would let an action reach a task that
  // nobody sees.
  screen.getByText('1 selected')
})

test('an added task stays in sight while it lies on a page that is not loaded', async () => {
  // A function, so that each answer is a new object, as a real read would give.
  const firstPage = () => listDataFixture({ tasks: [PARENT], nextCursor: 'more' })
  const bridge = await openList(firstPage())
  await click('Add task to Hall')
  await enter('New')
  await bridge.answer('tasks.create', { status: 'ok', task: taskFixture('New') })
  await bridge.answer('tasks.view', { status: 'ok', data: firstPage() })
  // The answer has only the first page, without the new task, so its row must come from what the
  // page remembers of the add.
  expect(titles()).toEqual(['Parent', 'New'])

  await click('Load more')
  await bridge.answer('tasks.listMore', {
    status: 'ok',
    tasks: [taskFixture('Old'), taskFixture('New')],
    nextCursor: null,
  })
  // Once its page is loaded the task takes the place it has there, and appears once, not twice.
  expect(titles()).toEqual(['Parent', 'Old', 'New'])
})

test('a saved view that lands late brings its filter, leaves the person’s settings, and a newer one wins over a save', async () => {
  const bridge = await openList(FILTERED_DATA)
  await click('View')
  await click('Assignee', 'radio')
  // The person chose a grouping before this answer came. The filter is taken from the saved view,
  // but its grouping and density are not.
  await bridge.answer('tasks.savedListView', { status: 'ok', saved: { view: FILTERED_VIEW, updatedAt: 'first' } })
  expect([isChosen('Assignee'), isChosen('Compact')]).toEqual([true, false])

  await click('Save view')
  // The save carries the stamp of the view it builds on, "first", which is how a newer one can be
  // noticed.
  expect(bridge.requests('tasks.saveListView')).toMatchObject([
    [{}, { group: 'assignee', conditions: FILTERED_VIEW.conditions }, 'first'],
  ])
  // The stored view is newer, so it replaces the person's settings. Nothing differs from it then,
  // and "Save view" goes.
  await bridge.answer('tasks.saveListView', { status: 'conflict', saved: { view: SAVED, updatedAt: 'second' } })
  expect([isChosen('Priority'), isChosen('Compact')]).toEqual([true, true])
  expect(screen.queryByRole('button', { name: 'Save view' })).toBeNull()
})

test('a saved view is applied whole after settings that were reset before it came', async () => {
  const bridge = await openList(FILTERED_DATA)
  await click('View')
  await click('Assignee', 'radio')
  // Resetting leaves no choice of the person's to protect, unlike in the test above, so the late
  // view counts in full.
  await click('Reset')
  await bridge.answer('tasks.savedListView', { status: 'ok', saved: { view: FILTERED_VIEW, updatedAt: 'first' } })
  expect(screen.getByRole('list', { name: 'Filters' })).toBeTruthy()
  expect(screen.queryByRole('button', { name: 'Save view' })).toBeNull()
})

test('a filter that was saved here and taken off stays off after a look at another tab', async () => {
  const bridge = await openList(FILTERED_DATA)
  await bridge.answer('tasks.savedListView', { status: 'ok', saved: null })
  await click('Filter')
  await click('Due', 'menuitem')
  await click('Today', 'menuitemradio')
  await click(/^View/)
  await click('Assignee', 'radio')
  await click('Save view')
  // The same saved view answers both the save and the later read, so its filter is offered a
  // second time.
  const saved = { view: FILTERED_VIEW, updatedAt: 'first' }
  await bridge.answer('tasks.saveListView', { status: 'ok', saved })
  await click(/^Filter/)
  await click('Clear filters')

  // Leaving the list and coming back has the saved view read again. The filter that was cleared
  // since must not return with it.
  await click('Workload')
  await click('List')
  await bridge.answer('tasks.savedListView', { status: 'ok', saved })
  expect(screen.queryByRole('list', { name: 'Filters' })).toBeNull()
})

test('a field that may have been made shows up, and is not made twice', async () => {
  const bridge = await openList()
  await bridge.answer('tasks.listFields', { status: 'ok', fields: [] })
  await click('View')
  await click('New field')
  await enter(' Phase ')
  await click('Create')
  // After this answer nobody knows whether the field was made. The next read of the view has it,
  // so the second "Create" must not ask again.
  await bridge.answer('tasks.addField', UNAVAILABLE)
  await bridge.answer('tasks.view', { status: 'ok', data: { ...DATA, fields: [{ id: 'phase', name: 'Phase' }] } })
  await click('Create')
  expect(bridge.requests('tasks.addField')).toEqual([['Hall', { name: 'Phase', type: 'text' }]])
  expect(bridge.requests('tasks.listFields')).toHaveLength(2)
})

test('a field that is refused once its form is closed is named in the note', async () => {
  const bridge = await openList()
  await bridge.answer('tasks.listFields', { status: 'ok', fields: [] })
  await click('View')
  await click('New field')
  await enter('Phase')
  await click('Create')
  // The second click on "View" closes the menu and the form in it, while the request is still
  // waiting.
  await click('View')
  await bridge.answer('tasks.addField', { status: 'refused' })
  screen.getByText(/^“Phase”: /)
})

test('the day of a filter is complete only with its whole year', async () => {
  await openList(FILTERED_DATA)
  await click('Filter')
  await click('Due', 'menuitem')
  await click('Operator: is')
  await click('is before', 'menuitemradio')
  // A date box already reports a whole date when only the first digit of the year is typed, here 2
  // as year 0002. Were that taken as complete, the "Day" box would be gone before the next line
  // could fill it.
  fireEvent.change(screen.getByLabelText('Day'), { target: { value: '0002-03-07' } })
  fireEvent.change(screen.getByLabelText('Day'), { target: { value: '2026-03-07' } })
  expect(document.activeElement).toBe(button('Value: Mar 7'))
})

test('a renamed status can be undone, and an old server turns status changes off', async () => {
  const bridge = await openList()
  await click('Options for To do')
  await click('Rename', 'menuitem')
  await enter('Next')
  await bridge.answer('tasks.changeStatuses', { status: 'ok', columns: [] })
  // Pressed outside any text box, so it is the page's undo. It sends the old label, "To do", as a
  // second change.
  fireEvent.keyDown(document.body, { key: 'z', ctrlKey: true })
  // From this answer on, the menu entry is disabled, not merely failing again.
  await bridge.answer('tasks.changeStatuses', { status: 'not-available' })
  expect(bridge.requests('tasks.changeStatuses').map(([, change]) => change)).toEqual([
    { update: { key: 'open', label: 'Next' } },
    { update: { key: 'open', label: 'To do' } },
  ])
  await click('Options for To do')
  expect(screen.getByRole('menuitem', { name: 'Rename' }).getAttribute('aria-disabled')).toBe('true')
})
