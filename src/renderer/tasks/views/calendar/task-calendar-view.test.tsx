// The calendar on the tasks screen, with a bridge that the test answers.
import { act, fireEvent, screen } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { click, openTasksPage } from '../../../../../tests/open-tasks-page'
import type { Task } from '../../../../bridge/tasks/task'
import type { CalendarViewData } from '../../../../bridge/tasks/task-view'
import { daysDataFixture, HALL, taskFixture } from '../../common/task-fixtures'

/**
 * A leap day and a Tuesday. One day on is already March, so the tests cross a month's end with a
 * single step.
 */
const TODAY = '2028-02-29'

/**
 * Only `Date` is faked: real timers keep running, which `waitFor` and the page's own delays need.
 * The clock must be set before the page opens. Noon without a zone is local time, so the day is
 * the same wherever the test runs.
 */
function openCalendar(tasks: readonly Task[], occurrences: CalendarViewData['occurrences'] = []) {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${TODAY}T12:00`) })
  // Registered at once, so the real clock comes back even when the test fails halfway.
  onTestFinished(() => void vi.useRealTimers())
  return openTasksPage({ ...daysDataFixture(TODAY, tasks), view: 'calendar', occurrences, narrowing: null })
}

/**
 * Looks upwards from the focused element, so a chip inside a day counts as that day. Gives
 * undefined when the focus is outside the days.
 */
const focusedDay = () => document.activeElement?.closest('[data-calendar-day]')?.getAttribute('data-calendar-day')

test('a move that fails goes back with the focus, says so, and can be sent again', async () => {
  const bridge = await openCalendar([taskFixture('Tune', { dueDay: TODAY })])
  const chip = screen.getByRole('button', { name: 'Tune, To do' })
  act(() => chip.focus())
  // Space lifts the chip, the arrows move it and Enter drops it. The expected day is one step
  // right of 29 February, so ArrowUp has to leave the day alone here: a week back would end on 23
  // February.
  for (const code of ['Space', 'ArrowRight', 'ArrowUp', 'Enter']) {
    // Each key gets its own awaited `act`, so the state that one key sets is rendered before the
    // next key is handled.
    await act(async () => void fireEvent.keyDown(chip, { code, key: code }))
  }
  expect(focusedDay()).toBe('2028-03-01')

  // Until this answer the chip already stands on the new day. The refusal has to take both the
  // chip and the focus back.
  await bridge.answer('tasks.update', { status: 'unavailable', retryAfterMs: null })
  expect(focusedDay()).toBe(TODAY)
  expect(screen.getByRole('alert').textContent).toContain('Tune: ')
  await click('Try again')
  // Trying again must repeat the same request. Had no second one been sent, `second` would be
  // undefined and the comparison would fail.
  const [first, second] = bridge.requests('tasks.update')
  expect(second).toEqual(first)
})

test('a repeat opens the card of a dated task, and the panel of an undated one', async () => {
  // `sourceTaskId` is what ties a repeat to its task, and its own id differs from the task's. Both
  // repeats fall on 2 March, inside the week on screen.
  const repeatOf = (id: string) =>
    ({ id: `${id}-1`, sourceTaskId: id, title: id, dueDay: '2028-03-02', listId: 'Hall', priority: 'none' }) as const
  // Tune has a chip on today for its card to stand at. Sweep has no due day, so there is no chip
  // and the panel must open instead.
  const tasks = [taskFixture('Tune', { dueDay: TODAY }), taskFixture('Sweep')]
  const bridge = await openCalendar(tasks, [repeatOf('Tune'), repeatOf('Sweep')])
  await click('Tune, repeat')
  screen.getByRole('dialog', { name: 'Tune' })
  await click('Close')
  await click('Sweep, repeat')
  // The request for Sweep's details is the sign that its panel opened. It may come a little after
  // the click, hence the wait.
  await vi.waitFor(() => expect(bridge.requests('tasks.detail').flat()).toContain('Sweep'))
})

test('this month leads to the week of today, and another to the week of its first day', async () => {
  const bridge = await openCalendar([])
  // Reads the latest request, since each change of range or step asks for other days.
  const daysAsked = () => bridge.requests('tasks.view').at(-1)?.[0].days
  await click('Month', 'radio')
  // Whole weeks from Monday to Sunday: 1 February 2028 is a Tuesday, so the month starts on 31
  // January, and 29 February belongs to the week that ends on 5 March.
  expect(daysAsked()).toEqual({ from: '2028-01-31', to: '2028-03-05' })
  await click('Previous month')
  await click('Week', 'radio')
  // 1 January 2028 is a Saturday, so its week begins on Monday 27 December.
  expect(daysAsked()).toEqual({ from: '2027-12-27', to: '2028-01-02' })
  await click('Month', 'radio')
  // Back in the month range, the title follows the day on which that week begins, so it is
  // December and not January.
  screen.getByRole('heading', { name: 'December 2027' })
  await click('Today')
  await click('Week', 'radio')
  screen.getByRole('group', { name: 'Tuesday, February 29, 2028' })
})

test('a second choice of a list counts for the task that is being named', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${TODAY}T12:00`) })
  onTestFinished(() => void vi.useRealTimers())
  // With two lists that can take tasks, the view has to ask which one. A single list would be used
  // without a menu.
  const lists = [HALL, { ...HALL, id: 'Seats', name: 'Seats' }]
  const scope = { spaceId: 'Projects', folderId: 'Harbour', listId: null }
  const data = { ...daysDataFixture(TODAY, []), scope, lists }
  const bridge = await openTasksPage({ ...data, view: 'calendar', occurrences: [], narrowing: null })
  async function addTo(list: string) {
    await click(/^Add task on Tuesday, February 29/)
    await click(list, 'option')
  }
  // The first choice opens the name box. The lists that can be added to are answered after it,
  // which lets the box show its list by name.
  await addTo('Hall')
  const folders = [{ id: 'Harbour', name: 'Harbour', row: true, lists }]
  await bridge.answer('tasks.addableLists', { status: 'ok', spaces: [{ id: 'Projects', name: 'Projects', folders }] })
  const name = screen.getByRole<HTMLInputElement>('textbox', { name: 'Task name' })
  fireEvent.change(name, { target: { value: 'Tune' } })
  // Choosing again while the name is being typed must change the list and keep the text.
  await addTo('Seats')
  screen.getByRole('button', { name: 'List: Seats' })
  expect(name.value).toBe('Tune')
  await act(async () => void fireEvent.submit(name))
  // The outer array has one entry, so this also checks that a single task was created, in the list
  // chosen last.
  expect(bridge.requests('tasks.create')).toMatchObject([[{ listId: 'Seats', title: 'Tune', dueDay: TODAY }]])
})
